#pragma once
#include <cstdint>
#include <string>

namespace Orvane {

// What the program knows of the machine. The fields can be set.
class Device {
public:
    static std::string uniqueId();    // made at random on the first start, and kept in the settings
    static inline std::string model = "PC";
    static inline std::string graphicsName = "none";    // set by Graphics::Start
    static int32_t memory();                            // megabytes
    static inline float batteryLevel = 1;               // 0 to 1; -1: unknown
    static inline float screenDensity = 0;              // dots per inch; 0: unknown
    static inline std::string clipboard;                // the text that was copied last
};

}
