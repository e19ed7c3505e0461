#include "engine/system/Http.h"

#include <curl/curl.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <thread>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "engine/system/Waits.h"

namespace Orvane {

namespace {
    bool IsGood(int status) { return status >= 200 && status < 300; }
    const std::string NONE;

    // "http" of "HTTP://a/b"; nothing of a plain path. Whoever tells addresses from paths asks here: a text that one
    // function took for an address of the web and another for a path would let scripts read files of the user.
    std::optional<std::string> SchemeOf(std::string_view text) {
        size_t end = text.find("://");
        return end == text.npos ? std::nullopt : std::optional(ToLower(text.substr(0, end)));
    }
}

// All requests run on this thread. It sleeps while there are none, and ends with the process.
class HttpThread {
public:
    static HttpThread& Get() {
        static HttpThread thread;
        return thread;
    }

    void Add(std::shared_ptr<Http> request) {
        {
            std::lock_guard guard(mLock);
            mFresh.push_back(std::move(request));
        }
        Wake();
    }
    void Wake() { curl_multi_wakeup(mMulti); }
    void Limit(int perHost) {
        mLimit = perHost;
        Wake();
    }

private:
    struct Transfer {
        std::shared_ptr<Http> request;
        CURL* easy;
        curl_slist* headers = nullptr;
        std::string posted;
        char error[CURL_ERROR_SIZE] = "";

        explicit Transfer(std::shared_ptr<Http> request) : request(std::move(request)), easy(curl_easy_init()) {}
        Transfer(const Transfer&) = delete;
        ~Transfer() {
            curl_easy_cleanup(easy);
            curl_slist_free_all(headers);
        }
        template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(easy, option, value); }
        int Status() const {
            long status = 0;
            curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
            char* scheme = nullptr;
            curl_easy_getinfo(easy, CURLINFO_SCHEME, &scheme);
            return status == 0 && scheme && EqualsIgnoreCase(scheme, "file") ? 200 : int(status);
        }
    };

    HttpThread() {
        curl_global_init(CURL_GLOBAL_ALL);
        mMulti = curl_multi_init();
        mThread = std::thread([this] { Run(); });
    }
    ~HttpThread() {
        mIsEnding = true;
        Wake();
        mThread.join();
        curl_multi_cleanup(mMulti);
        curl_global_cleanup();
    }

    void Run() {
        for (int limit = 0; !mIsEnding;) {
            if (int wanted = mLimit; wanted != limit)
                curl_multi_setopt(mMulti, CURLMOPT_MAX_HOST_CONNECTIONS, long(limit = wanted));
            std::vector<std::shared_ptr<Http>> fresh;
            {
                std::lock_guard guard(mLock);
                fresh.swap(mFresh);
            }
            for (auto& request : fresh) Begin(request);
            Drop([](const Transfer& transfer) { return transfer.request->isDone(); });

            int running = 0;
            curl_multi_perform(mMulti, &running);
            for (int left = 0; CURLMsg* message = curl_multi_info_read(mMulti, &left);) {
                if (message->msg != CURLMSG_DONE) continue;
                CURL* easy = message->easy_handle;
                auto& transfer =
                    **std::find_if(mTransfers.begin(), mTransfers.end(), [&](auto& at) { return at->easy == easy; });
                std::string error;
                if (CURLcode code = message->data.result)
                    error = transfer.error[0] ? transfer.error : curl_easy_strerror(code);
                transfer.request->Finish(transfer.Status(), error);
                Drop([&](const Transfer& at) { return at.easy == easy; });
            }
            curl_multi_poll(mMulti, nullptr, 0, 60000, nullptr);
        }
        for (auto& transfer : mTransfers) transfer->request->Finish(0, "the program ends");
        Drop([](const Transfer&) { return true; });
    }

    void Begin(const std::shared_ptr<Http>& request) {
        auto& options = request->mOptions;
        auto transfer = std::make_unique<Transfer>(request);
        transfer->Set(CURLOPT_URL, Replace(options.url, " ", "%20").c_str());
        transfer->Set(CURLOPT_PROTOCOLS_STR, request->mIsLocal ? "file" : "http,https");
        transfer->Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        transfer->Set(CURLOPT_FOLLOWLOCATION, 1L);
        transfer->Set(CURLOPT_MAXREDIRS, 10L);
        transfer->Set(CURLOPT_NOSIGNAL, 1L);
        transfer->Set(CURLOPT_QUICK_EXIT, 1L);    // else all requests wait while a name server is silent
        transfer->Set(CURLOPT_CONNECTTIMEOUT, 30L);
        // Seconds after which an unused connection isn't used again: it may be dead without a sign, since the device has
        // slept or has another network now.
        transfer->Set(CURLOPT_MAXAGE_CONN, 5L);
        transfer->Set(CURLOPT_LOW_SPEED_LIMIT, 1L);    // below one byte a second for a minute: an error
        transfer->Set(CURLOPT_LOW_SPEED_TIME, 60L);
        if (options.timeout > 0) transfer->Set(CURLOPT_TIMEOUT_MS, std::max(long(options.timeout * 1000), 1L));
        if (options.offset > 0) transfer->Set(CURLOPT_RANGE, (std::to_string(options.offset) + "-").c_str());
        transfer->Set(CURLOPT_ERRORBUFFER, transfer->error);
        transfer->Set(CURLOPT_WRITEDATA, transfer.get());
        transfer->Set(
            CURLOPT_WRITEFUNCTION, +[](char* data, size_t size, size_t count, Transfer* transfer) -> size_t {
                curl_off_t total = -1;
                curl_easy_getinfo(transfer->easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
                return transfer->request->Receive({data, size * count}, transfer->Status(), total) ? size * count : 0;
            });

        if (request->mIsLocal) {    // a folder would read as an empty file
            if (FolderExists(Http::PathOf(options.url).value_or("")))
                return request->Finish(0, "a folder: " + options.url);
        }

        bool isPost = options.body || !options.form.empty() || options.method == "POST";
        if (isPost) {
            for (auto& [name, value] : options.form)
                transfer->posted +=
                    (transfer->posted.empty() ? "" : "&") + Http::Escape(name) + "=" + Http::Escape(value);
            if (options.body) transfer->posted = *options.body;
            transfer->Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(transfer->posted.size()));
            transfer->Set(CURLOPT_POSTFIELDS, transfer->posted.c_str());
        }
        if (options.method == "HEAD") transfer->Set(CURLOPT_NOBODY, 1L);
        else if (!options.method.empty() && options.method != "GET" && options.method != "POST")
            transfer->Set(CURLOPT_CUSTOMREQUEST, options.method.c_str());

        auto fields = options.headers;
        fields.emplace_back("Expect", "");    // the body is sent at once, without asking the server first
        if (options.body) fields.insert(fields.begin(), {"Content-Type", "application/octet-stream"});
        for (size_t i = 0; i < fields.size(); ++i) {
            auto& [name, value] = fields[i];
            auto isSame = [&](auto& later) { return EqualsIgnoreCase(later.first, name); };
            if (std::any_of(fields.begin() + long(i) + 1, fields.end(), isSame)) continue;
            std::string line = name + ": " + value;
            if (line.find_first_of("\r\n") != line.npos)
                return request->Finish(0, "a header has more than one line: " + name);
            transfer->headers = curl_slist_append(transfer->headers, line.c_str());
        }
        transfer->Set(CURLOPT_HTTPHEADER, transfer->headers);

        curl_multi_add_handle(mMulti, transfer->easy);
        mTransfers.push_back(std::move(transfer));
    }

    template <class F> void Drop(F isOver) {
        std::erase_if(mTransfers, [&](auto& transfer) {
            if (!isOver(*transfer)) return false;
            curl_multi_remove_handle(mMulti, transfer->easy);
            return true;
        });
    }

    CURLM* mMulti;
    std::mutex mLock;
    std::vector<std::shared_ptr<Http>> mFresh;
    std::vector<std::unique_ptr<Transfer>> mTransfers;    // this thread's own
    std::atomic<int> mLimit = 0;
    std::atomic<bool> mIsEnding = false;
    std::thread mThread;
};

namespace {
    constexpr size_t MAX_BODY = 64 << 20;    // what is longer goes into a file
}

Http::Http(Options options) : mOptions(std::move(options)) {
    if (!SchemeOf(mOptions.url)) mOptions.url = FileUrl(mOptions.url);
    mIsLocal = SchemeOf(mOptions.url) == "file";
}

std::shared_ptr<Http> Http::Send(Options options) {
    std::shared_ptr<Http> request(new Http(std::move(options)));
    HttpThread::Get().Add(request);
    if (request->mIsLocal && Clock::IsSet()) request->Wait();    // so that a run under a test's clock repeats exactly
    return request;
}

std::shared_ptr<Http> Http::Get(std::string url, double timeout) {
    Options options;
    options.url = std::move(url);
    options.timeout = timeout;
    return Send(std::move(options));
}

std::shared_ptr<Http> Http::Post(std::string url, Fields form) {
    Options options;
    options.url = std::move(url);
    options.method = "POST";
    options.form = std::move(form);
    return Send(std::move(options));
}

Task<> Http::Done() {
    return Until([self = shared_from_this()] { return self->isDone(); });
}

void Http::Wait() {
    std::unique_lock guard(mLock);
    mDone.wait(guard, [this] { return isDone(); });
}

void Http::Abort() {
    Finish(0, "aborted");
    HttpThread::Get().Wake();
}

const std::string& Http::error() const { return isDone() ? mError : NONE; }
std::string Http::failure() const {
    return isGood() ? "" : isDone() && mError.empty() ? "status " + std::to_string(mStatus) : error();
}
const std::string& Http::body() const { return isDone() ? mBody : NONE; }

bool Http::Receive(std::string_view data, int status, int64_t total) {
    std::lock_guard guard(mLock);
    if (isDone()) return false;
    if (status == 200 && !mIsLocal) {    // the server sends all of it, not only from the offset on
        if (total != -1) total -= mOptions.offset;
        size_t skipped = size_t(std::min(int64_t(data.size()), mOptions.offset - mSkipped));
        mSkipped += int64_t(skipped);
        data.remove_prefix(skipped);
    }
    mTotal = total;
    if (IsGood(status)) mReceived += int64_t(data.size());    // the text of an error answer doesn't count
    if (mOptions.limit > 0 && mOptions.offset + mReceived > mOptions.limit) return End(status, TOO_LONG), false;
    if (mOptions.file.empty() || !IsGood(status)) {
        if (!mIsLocal && mBody.size() + data.size() > MAX_BODY) return End(status, TOO_LONG), false;
        return mBody.append(data), true;
    }

    if (mFile < 0 && !OpenFile()) return false;
    while (!data.empty()) {
        ssize_t count = write(mFile, data.data(), data.size());
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) return End(status, "can not write " + mOptions.file + ": " + FileError()), false;
        data.remove_prefix(size_t(count));
    }
    return true;
}

bool Http::OpenFile() {
    mFile = open(mOptions.file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0644);
    if (mFile >= 0 && ftruncate(mFile, mOptions.offset) == 0 && lseek(mFile, mOptions.offset, SEEK_SET) >= 0)
        return true;
    End(mStatus, "can not write " + mOptions.file + ": " + FileError());
    return false;
}

void Http::Finish(int status, std::string error) {
    std::lock_guard guard(mLock);
    if (isDone()) return;
    bool isEmptyFile = error.empty() && IsGood(status) && !mOptions.file.empty() && mFile < 0;
    if (!isEmptyFile || OpenFile()) End(status, std::move(error));
}

void Http::End(int status, std::string error) {
    if (mFile >= 0 && close(std::exchange(mFile, -1)) != 0 && error.empty())
        error = "can not write " + mOptions.file + ": " + FileError();
    mStatus = status;
    mError = std::move(error);
    mIsDone.store(true, std::memory_order_release);
    mDone.notify_all();
}

void Http::LimitConnections(int perHost) { HttpThread::Get().Limit(std::max(perHost, 0)); }

bool Http::IsUrl(std::string_view text) {
    CURLU* url = curl_url();
    bool isGood = curl_url_set(url, CURLUPART_URL, std::string(text).c_str(),
                               CURLU_NON_SUPPORT_SCHEME | CURLU_ALLOW_SPACE) == CURLUE_OK;
    curl_url_cleanup(url);
    return isGood && SchemeOf(text);
}

bool Http::IsWeb(std::string_view text) {
    auto scheme = SchemeOf(text);
    return (scheme == "http" || scheme == "https") && IsUrl(text);
}

std::optional<std::string> Http::PathOf(std::string_view url) {
    if (SchemeOf(url) != "file") return std::nullopt;
    url.remove_prefix(strlen("file://"));
    int size = 0;
    char* path = curl_easy_unescape(nullptr, url.data(), int(url.size()), &size);
    std::string text = path ? std::string(path, size_t(size)) : "";
    curl_free(path);
    return text;
}

std::string Http::FileUrl(std::string_view path) {
    std::string url = "file://";
    for (auto& part : Split(std::filesystem::absolute(path).string(), "/", true)) url += "/" + Escape(part);
    return url;
}

std::string Http::Escape(std::string_view text) {
    std::string escaped;
    for (char c : text) {
        bool isPlain =
            (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || Contains("-._~", {&c, 1});
        if (isPlain) escaped += c;
        else escaped += "%" + ToHex(&c, 1, true);
    }
    return escaped;
}

}
