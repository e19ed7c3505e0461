#pragma once
#include "base/Life.h"
#include "base/Value.h"

namespace Orvane {

// Base of the config records. A record class names its columns once, in order, and whoever fills or shows records
// uses that list:
//
//     struct SoundConfig : VxConfig {
//         std::string path;
//         float volume = 0;
//         template <class F> static void Fields(F& field) { field("path", &SoundConfig::path); field("volume", &SoundConfig::volume); }
//     };
class VxConfig : public Living {
public:
    virtual ~VxConfig() = default;
    virtual void ProcessOnLoad(const Value& node) { (void)node; }         // from JSON
    virtual void StreamOnLoad(bool isArray, const Value& data);           // from a row of a config stream; overrides call it first

    // Fills the fields that a row names; set by the config tables.
    static inline void (*fillFields)(VxConfig& record, const Value& row) = nullptr;
};

}
