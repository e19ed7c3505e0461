#pragma once
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Task.h"

namespace Orvane {

// One request. It runs on the thread of all requests, and goes on when nobody holds it any more. Its result may be read
// once isDone(): after `co_await request->Done();` in a task, after asking once a frame, or after Wait().
class Http : public std::enable_shared_from_this<Http> {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;
    struct Options {
        std::string url;                         // http, https or file; without "://" it is a plain path
        std::string method = {};                 // "": GET, or POST when there is something to post
        Fields form = {};                        // posted URL-encoded
        std::optional<std::string> body = {};    // posted as it is, without a form
        Fields headers = {};
        std::string file = {};    // where the body of a good answer is written; its folder has to exist
        int64_t offset = 0;       // asks for the bytes from here on; `file` keeps those before
        int64_t limit = 0;        // a body with more bytes than this, from its beginning on, is an error; 0: any length
        double timeout = 0;       // seconds for the whole request; 0: until nothing has come for a minute
    };
    static constexpr const char* TOO_LONG = "the answer is too long";    // error() of an answer beyond the limit

    static std::shared_ptr<Http> Send(Options options);
    static std::shared_ptr<Http> Get(std::string url, double timeout = 0);
    static std::shared_ptr<Http> Post(std::string url, Fields form);

    bool isDone() const { return mIsDone.load(std::memory_order_acquire); }
    Task<> Done();    // for tasks: waits while frames go on
    void Wait();      // blocks this thread
    void Abort();     // done at once, with an error; its file is closed and stays

    int64_t receivedBytes() const { return mReceived; }    // of the body, without the offset
    // The body's length, without the offset; -1: the server hasn't told it.
    int64_t totalBytes() const { return mTotal; }

    // Once it is done. An answer that says "not found" is no error: its status tells.
    const std::string& error() const;                        // why there is no whole answer; "" when there is one
    int status() const { return isDone() ? mStatus : 0; }    // 0: none came; a file that was read gives 200
    bool isGood() const { return isDone() && mError.empty() && mStatus >= 200 && mStatus < 300; }
    std::string failure() const;        // why it isn't good: the error or the status
    const std::string& body() const;    // "" when a file took it

    static void LimitConnections(int perHost);                         // how many at a time; 0: any number
    static bool IsUrl(std::string_view text);                          // well formed, with "://"; no plain path
    static bool IsWeb(std::string_view text);                          // the same, and http or https: reads no files
    static std::string FileUrl(std::string_view path);                 // "/a b" gives "file:///a%20b"
    static std::optional<std::string> PathOf(std::string_view url);    // the other way; nothing for other addresses
    static std::string Escape(std::string_view text);                  // for a part of a URL

private:
    friend class HttpThread;
    explicit Http(Options options);
    bool Receive(std::string_view data, int status, int64_t total);
    void Finish(int status, std::string error);    // does nothing when the request is done already
    void End(int status, std::string error);
    bool OpenFile();

    Options mOptions;
    bool mIsLocal;
    std::mutex mLock;    // held by whoever writes what follows, until it is done
    std::condition_variable mDone;
    std::string mBody, mError;
    int mStatus = 0;
    int mFile = -1;
    int64_t mSkipped = 0;    // bytes that were left out, when the answer begins before the offset
    std::atomic<int64_t> mReceived = 0, mTotal = -1;
    std::atomic<bool> mIsDone = false;
};

}
