#include "resources/HttpManager.h"

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/system/Http.h"

namespace Orvane {

void HttpManager::Loop() {
    if (!mRequestQuene.empty()) {
        HttpRequest request = std::move(mRequestQuene.front());
        mRequestQuene.pop_front();
        Send(std::move(request));
    }
    if (!mResponseQuene.empty()) {
        HttpResponse response = std::move(mResponseQuene.front());
        mResponseQuene.pop_front();
        GlobalContext::eventDispatcher->Execute(VxEventType::OnHttpResponse, int64_t(response.id), response.response);
    }
}

void HttpManager::DoClean() {
    mRequestQuene.clear();
    mResponseQuene.clear();
}

Task<> HttpManager::Send(HttpRequest request) {
    if (!Http::IsWeb(request.url)) {    // scripts send requests, too, and must not read files of the system
        LogHelper::Warning("url is invalid :" + request.url);
        co_return;
    }
    auto http =
        request.isPost ? Http::Post(request.url, {request.param.begin(), request.param.end()}) : Http::Get(request.url);
    co_await http->Done();
    if (!http->error().empty()) LogHelper::Warning(request.url + "      " + http->error());
    else if (request.callbackFunc) request.callbackFunc(http->body());
    else AddResponseData(request.callbackId, http->body());
}

}
