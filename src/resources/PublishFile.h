#pragma once
#include <cstdint>
#include <string>

namespace Orvane {

// The content of "publish.txt": which version a package or the device has.
struct PublishFile {
    std::string date;
    int32_t appVersion = 0;
    int32_t resVersion = 0;

    template <class F> static void Fields(F& field) {
        field("date", &PublishFile::date);
        field("appVersion", &PublishFile::appVersion);
        field("resVersion", &PublishFile::resVersion);
    }
};

}
