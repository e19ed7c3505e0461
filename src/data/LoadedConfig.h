#pragma once
#include "resources/VxConfig.h"

namespace Orvane::inline Config {

// Base of records that calculate some fields from others. OnLoaded is called once the columns are read; `data` is the
// row, or the list of rows if the table has several for one key.
struct LoadedConfig : VxConfig {
    void ProcessOnLoad(const Value& node) override { OnLoaded(node); }
    void StreamOnLoad(bool isArray, const Value& data) override {
        VxConfig::StreamOnLoad(isArray, data);
        OnLoaded(data);
    }
    virtual void OnLoaded(const Value& data) = 0;
};

}
