#pragma once
#include "resources/VxConfig.h"

namespace Orvane::inline Config {

// A record that is more than its columns: it is given its data once the fields are filled. Rows of an array come as a
// list, whichever way they are loaded.
struct LoadedConfig : VxConfig {
    void ProcessOnLoad(const Value& node) override { OnLoaded(node); }
    void StreamOnLoad(bool isArray, const Value& data) override {
        VxConfig::StreamOnLoad(isArray, data);
        OnLoaded(data);
    }
    virtual void OnLoaded(const Value& data) = 0;
};

}
