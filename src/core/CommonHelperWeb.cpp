#include "base/Numbers.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "engine/system/Http.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"

namespace Orvane {

std::string CommonHelper::GetUrlWithTimestamp(std::string_view url) {
    return ContactStr(url, Contains(url, "?") ? "&" : "?", std::to_string(Round(double(Clock::Wall()) / 1e6)));
}

Task<> CommonHelper::CheckInternetConnectionWithTimestamp(std::string url, int32_t timeoutSeconds,
                                                          Delegate<void(bool)> callback) {
    if (!Http::IsUrl(url)) {
        callback(false);
        co_return;
    }
    auto request = Http::Get(GetUrlWithTimestamp(url), timeoutSeconds < 2 ? 1 : timeoutSeconds);
    double begin = Time::realtime();
    while (!request->isDone()) {
        bool hasAnswered = request->receivedBytes() > 0;
        if (hasAnswered || Time::realtime() - begin >= timeoutSeconds) {
            request->Abort();
            callback(hasAnswered);
            co_return;
        }
        co_await NextFrame();
    }
    callback(request->isGood());
}

}
