#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/OrderedMap.h"

namespace Orvane {

// A web server on 127.0.0.1, on a thread of its own until it is destroyed. Handlers run on that thread.
class WebServer {
public:
    using Fields = OrderedMap<std::string, std::string>;

    struct Request {
        std::string method, path, query, body;    // the path is decoded; the query isn't, and has no "?"
        Fields headers;                           // names in lower case
        Fields form() const;                      // the fields of a posted form
    };

    struct Answer {
        int status = 200;         // 0: the connection closes without a word
        std::string body = {};    // a request for a range gets its part of it
        Fields headers = {};

        // What a bad day looks like.
        double delay = 0;             // seconds before the first byte
        double bytesPerSecond = 0;    // of the body; 0: as fast as it goes
        int64_t breakAfter = -1;      // the connection breaks after so many bytes of the body
        bool knowsRanges = true;
    };
    using Handler = std::function<Answer(const Request& request)>;

    explicit WebServer(uint16_t port = 0);    // 0: any free one
    ~WebServer();
    uint16_t port() const;
    std::string Url(std::string_view path = "/") const;

    void On(std::string path, Handler handler);    // the latest one for a path holds
    void On(std::string path, Answer answer);
    void Serve(std::string prefix, std::string folder);    // the files below a folder; "/res/" + "a/b.txt"
    void Spoil(
        std::function<void(const Request& request, Answer& answer)> change);    // has the last word on every answer

    int Count(std::string_view path) const;    // requests so far
    std::vector<Request> requests() const;     // all of them, in the order in which they came

private:
    struct State;
    std::unique_ptr<State> mState;
};

}
