#include "core/ProgressInfo.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "engine/system/Log.h"

namespace Orvane {

void ProgressInfo::Set(std::optional<std::string> tips, float progress, ProgressType ptype, float nextProgress) {
    if (tips && tips != this->tips) {
        Clear();
        this->tips = std::move(tips);
        type = ptype;
    }
    this->progress = progress;
    this->nextProgress = nextProgress;
    SaveProgress(progress, ptype);
}

void ProgressInfo::SaveProgress(float progress, ProgressType ptype) { ptypeProgress[int32_t(ptype)] = progress; }

float ProgressInfo::GetProgressByType(ProgressType ptype) const {
    const float* saved = ptypeProgress.Find(int32_t(ptype));
    return saved ? *saved : 0;
}

void ProgressInfo::Clear() {
    float next = nextProgress;
    *this = {};
    nextProgress = next;
}

// Of an exception only its message is shown, not the stack that begins with "at".
void ProgressInfo::SetError(std::optional<std::string> error) {
    if (error) {
        size_t exception = error->find("Exception");
        if (exception != error->npos) error->resize(std::min(error->find("at", exception), error->size()));
    }
    autoIncrement = !error;
    this->error = std::move(error);
}

void ProgressInfo::SetAutoIncrement(bool autoIncrement) {
    if (!error) this->autoIncrement = autoIncrement;
}

void ProgressInfo::SetCount(int32_t curCount, int32_t totalCount) {
    this->curCount = curCount;
    this->totalCount = totalCount;
}

void ProgressInfo::SetDownloadedInfo(int64_t downloadedSize, int64_t totalSize, int64_t speed) {
    this->downloadedSize = downloadedSize;
    this->totalSize = totalSize;
    downloadedSpeed = speed;
}

void ProgressInfo::SetMB(float progress, int64_t total) {
    Log::Info("SetMB :" + NumberText(progress));
    this->progress = progress;
    double megabytes = double(total) / (1024 * 1024);
    totalDecoSize = float(RoundEven(megabytes, 2));
    curDecoSize = float(RoundEven(megabytes * progress, 2));
}

}
