#pragma once
#include "base/Fields.h"

namespace Orvane {

// Base of the config records. A record class names its columns once, in order, and whoever fills or shows records
// uses that list:
//
//     struct SoundConfig : VxConfig {
//         std::string path;
//         float volume = 0;
//         FIELDS(SoundConfig, path, volume)
//     };
class VxConfig : public Living {
public:
    virtual ~VxConfig() = default;
    virtual void ProcessOnLoad(const Value& node) { (void)node; }    // from JSON
    virtual void StreamOnLoad(bool isArray, const Value& data);      // from a row of a stream; overrides call it first
};

}
