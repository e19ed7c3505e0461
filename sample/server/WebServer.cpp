#include "server/WebServer.h"

#include <algorithm>
#include <mutex>

#include "base/File.h"
#include "base/Text.h"
#include "server/Listener.h"

namespace Orvane {

namespace {
    constexpr size_t MAX_HEAD = 64 << 10, MAX_BODY = 64 << 20, PIECE = 64 << 10;

    std::string Decode(std::string_view text, bool isForm) {
        std::string decoded;
        for (size_t i = 0; i < text.size(); ++i) {
            uint8_t code = 0;
            bool isCode = text[i] == '%' && i + 2 < text.size() &&
                          std::from_chars(&text[i + 1], &text[i + 3], code, 16).ptr == &text[i + 3];
            if (isCode) decoded += char(code), i += 2;
            else decoded += isForm && text[i] == '+' ? ' ' : text[i];
        }
        return decoded;
    }

    // Reduces the answer to the range that was asked for.
    void TakeRange(std::string_view range, WebServer::Answer& answer) {
        if (answer.status != 200 || !range.starts_with("bytes=")) return;
        auto size = int64_t(answer.body.size());
        auto ends = Split(range.substr(6), "-");
        if (ends.size() != 2) return;
        auto from = ParseNumber<int64_t>(ends[0]), to = ParseNumber<int64_t>(ends[1]);
        int64_t begin = from ? *from : std::max(size - to.value_or(0), int64_t(0));
        int64_t end = from && to ? std::min(*to + 1, size) : size;
        if (begin >= end) {
            answer.status = 416;
            answer.body.clear();
            answer.headers["Content-Range"] = "bytes */" + std::to_string(size);
        } else {
            answer.status = 206;
            answer.body = answer.body.substr(size_t(begin), size_t(end - begin));
            answer.headers["Content-Range"] = Format("bytes {0}-{1}/{2}", begin, end - 1, size);
        }
    }
}

struct WebServer::State : Listener {
    mutable std::mutex lock;    // protects the members below
    OrderedMap<std::string, std::shared_ptr<Handler>> handlers;
    OrderedMap<std::string, std::string> folders;
    std::shared_ptr<std::function<void(const Request&, Answer&)>> spoil;
    std::vector<Request> requests;

    using Listener::Listener;

    asio::awaitable<void> Talk(tcp::socket socket) override {
        std::string buffer;
        try {
            socket.set_option(tcp::no_delay(true));
            for (bool goesOn = true; goesOn;) {
                size_t head = co_await asio::async_read_until(socket, asio::dynamic_buffer(buffer, MAX_HEAD),
                                                              "\r\n\r\n", use_awaitable);
                Request request = Parse(std::string_view(buffer).substr(0, head));
                buffer.erase(0, head);
                size_t length = ParseNumber<size_t>(request.headers["content-length"]).value_or(0);
                if (length > MAX_BODY) break;
                if (buffer.size() < length)
                    co_await asio::async_read(socket, asio::dynamic_buffer(buffer, MAX_BODY),
                                              asio::transfer_exactly(length - buffer.size()), use_awaitable);
                request.body = buffer.substr(0, length);
                buffer.erase(0, length);
                goesOn = !EqualsIgnoreCase(request.headers["connection"], "close");
                goesOn = co_await Reply(socket, request) && goesOn;
            }
        } catch (const std::exception&) {}    // the client has gone
    }

    static Request Parse(std::string_view head) {
        Request request;
        auto lines = Split(head, "\r\n", true);
        auto words = Split(lines.empty() ? "" : lines[0], " ");
        words.resize(3);
        request.method = words[0];
        size_t mark = std::min(words[1].find('?'), words[1].size());
        request.path = Decode(words[1].substr(0, mark), false);
        if (mark < words[1].size()) request.query = words[1].substr(mark + 1);
        for (size_t i = 1; i < lines.size(); ++i)
            if (size_t colon = lines[i].find(':'); colon != std::string::npos)
                request.headers[ToLower(lines[i].substr(0, colon))] =
                    Trim(std::string_view(lines[i]).substr(colon + 1));
        return request;
    }

    Answer Find(const Request& request) {
        std::shared_ptr<Handler> handler;
        std::string file;
        {
            std::lock_guard guard(lock);
            requests.push_back(request);
            if (auto* known = handlers.Find(request.path)) handler = *known;
            for (auto& [prefix, folder] : folders)
                if (request.path.starts_with(prefix))
                    file = SafeJoin(folder, request.path.substr(prefix.size())).value_or(file);
        }
        if (handler) return (*handler)(request);
        if (auto content = ReadFile(file)) return {200, std::move(*content)};
        return {404, "not found"};
    }

    asio::awaitable<bool> Reply(tcp::socket& socket, const Request& request) {
        Answer answer;
        try {
            answer = Find(request);
            std::unique_lock guard(lock);
            auto change = spoil;
            guard.unlock();
            if (change) (*change)(request, answer);
        } catch (const std::exception& error) { answer = {500, error.what()}; }
        if (auto* range = request.headers.Find("range"); range && answer.knowsRanges) TakeRange(*range, answer);

        co_await Rest(answer.delay);
        if (answer.status == 0) co_return false;
        std::string head = Format("HTTP/1.1 {0} -\r\nContent-Length: {1}\r\n", answer.status, answer.body.size());
        for (auto& [name, value] : answer.headers) head += name + ": " + value + "\r\n";
        head += "\r\n";
        co_await asio::async_write(socket, asio::buffer(head), use_awaitable);
        if (request.method == "HEAD") co_return true;

        bool breaks = answer.breakAfter >= 0 && size_t(answer.breakAfter) < answer.body.size();
        std::string_view rest =
            std::string_view(answer.body).substr(0, breaks ? size_t(answer.breakAfter) : answer.body.size());
        size_t piece = answer.bytesPerSecond > 0 ? size_t(std::max(answer.bytesPerSecond / 50, 1.0)) : PIECE;
        while (!rest.empty()) {
            auto now = rest.substr(0, piece);
            co_await asio::async_write(socket, asio::buffer(now), use_awaitable);
            rest.remove_prefix(now.size());
            if (answer.bytesPerSecond > 0) co_await Rest(double(now.size()) / answer.bytesPerSecond);
        }
        co_return !breaks;
    }
};

WebServer::Fields WebServer::Request::form() const {
    Fields fields;
    for (auto& part : Split(body, "&", true)) {
        size_t sign = std::min(part.find('='), part.size());
        fields[Decode(part.substr(0, sign), true)] = sign < part.size() ? Decode(part.substr(sign + 1), true) : "";
    }
    return fields;
}

WebServer::WebServer(uint16_t port) : mState(std::make_unique<State>(port)) { mState->Start(); }
WebServer::~WebServer() { mState->Stop(); }
uint16_t WebServer::port() const { return mState->port(); }
std::string WebServer::Url(std::string_view path) const { return Format("http://127.0.0.1:{0}{1}", port(), path); }

void WebServer::On(std::string path, Handler handler) {
    std::lock_guard guard(mState->lock);
    mState->handlers[path] = std::make_shared<Handler>(std::move(handler));
}

void WebServer::On(std::string path, Answer answer) {
    On(std::move(path), [answer = std::move(answer)](const Request&) { return answer; });
}

void WebServer::Serve(std::string prefix, std::string folder) {
    std::lock_guard guard(mState->lock);
    mState->folders[prefix] = std::move(folder);
}

void WebServer::Spoil(std::function<void(const Request&, Answer&)> change) {
    std::lock_guard guard(mState->lock);
    mState->spoil = std::make_shared<std::function<void(const Request&, Answer&)>>(std::move(change));
}

int WebServer::Count(std::string_view path) const {
    std::lock_guard guard(mState->lock);
    return int(std::count_if(mState->requests.begin(), mState->requests.end(),
                             [&](auto& request) { return request.path == path; }));
}

std::vector<WebServer::Request> WebServer::requests() const {
    std::lock_guard guard(mState->lock);
    return mState->requests;
}

}
