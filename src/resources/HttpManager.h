#pragma once
#include <cstdint>
#include <deque>
#include <string>

#include "base/OrderedMap.h"
#include "base/Task.h"
#include "core/VxSingleton.h"

namespace Orvane {

using HttpCallback = Delegate<void(std::string)>;

// Text requests of the client and its scripts. The answer goes to a callback, or to everybody as OnHttpResponse with
// the request's id (0: to nobody). Failures are only logged. In each frame one request is sent, and one answer passed
// on.
class HttpManager : public VxSingleton<HttpManager> {
public:
    using Fields = OrderedMap<std::string, std::string>;    // posted as a form

    void Get(int32_t id, std::string url) { mRequestQuene.push_back({std::move(url), false, {}, {}, id}); }
    void Get(std::string url, HttpCallback callback) {
        mRequestQuene.push_back({std::move(url), false, {}, std::move(callback), 0});
    }
    void Post(int32_t id, std::string url, Fields param) {
        mRequestQuene.push_back({std::move(url), true, std::move(param), {}, id});
    }
    void Post(std::string url, Fields param, HttpCallback callback) {
        mRequestQuene.push_back({std::move(url), true, std::move(param), std::move(callback), 0});
    }
    void AddResponseData(int32_t id, std::string text) {
        if (id != 0) mResponseQuene.push_back({id, std::move(text)});
    }

    void Loop() override;
    void DoClean() override;    // what was sent already may still answer

private:
    struct HttpRequest {
        std::string url;
        bool isPost;
        Fields param;
        HttpCallback callbackFunc;
        int32_t callbackId;
    };
    struct HttpResponse {
        int32_t id;
        std::string response;
    };
    Task<> Send(HttpRequest request);

    std::deque<HttpRequest> mRequestQuene;
    std::deque<HttpResponse> mResponseQuene;
};

}
