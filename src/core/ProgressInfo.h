#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"

namespace Orvane {

enum class ProgressType { None, Decompress, DownloadRes, LoadRes, Finish };

// What the loading windows show.
struct ProgressInfo {
    std::optional<std::string> tips;       // text of the current step; Set with another text begins a new step
    std::vector<std::string> extraTips;    // shown in turn in place of tips
    std::optional<std::string> error;      // while set, progress is not computed automatically
    float progress = 0;                    // of the current step, 0 to 1; the windows write back what they show
    float nextProgress = 0;                // the value that the bar moves towards
    float loadResProgress = 0;
    std::string countFormat;
    int32_t curCount = 0, totalCount = 0;                              // files
    int64_t downloadedSize = 0, totalSize = 0, downloadedSpeed = 0;    // bytes, and bytes per second
    bool autoIncrement = true;                   // the window computes progress from the byte counts
    float totalDecoSize = 0, curDecoSize = 0;    // megabytes: to unpack in all, unpacked so far
    ProgressType type = ProgressType::None;
    OrderedMap<int32_t, float> ptypeProgress;    // the last progress of each kind

    void Set(std::optional<std::string> tips, float progress, ProgressType ptype, float nextProgress);
    void SaveProgress(float progress, ProgressType ptype);
    float GetProgressByType(ProgressType ptype) const;
    void Clear();
    void SetError(std::optional<std::string> error);
    void SetAutoIncrement(bool autoIncrement);
    void SetCount(int32_t curCount, int32_t totalCount);
    void SetDownloadedInfo(int64_t downloadedSize, int64_t totalSize, int64_t speed);
    void SetExtraTips(std::vector<std::string> extraTips) { this->extraTips = std::move(extraTips); }
    void SetCountFormat(std::string countFormat) { this->countFormat = std::move(countFormat); }
    void SetMB(float progress, int64_t total);
};

}
