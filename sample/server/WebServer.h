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
        std::string method, path, query, body;    // the path is decoded; the query is as it was sent, without the "?"
        Fields headers;                           // names in lower case
        Fields form() const;                      // the fields of a posted form
    };

    struct Answer {
        int status = 200;         // 0: the connection is closed without an answer
        std::string body = {};    // requests for a range get only that part
        Fields headers = {};

        // Faults, for tests.
        double delay = 0;             // seconds before the first byte
        double bytesPerSecond = 0;    // speed of the body; 0: no limit
        int64_t breakAfter = -1;      // the connection breaks after so many bytes of the body
        bool knowsRanges = true;
    };
    using Handler = std::function<Answer(const Request& request)>;

    explicit WebServer(uint16_t port = 0);    // 0: any free port
    ~WebServer();
    uint16_t port() const;
    std::string Url(std::string_view path = "/") const;

    void On(std::string path, Handler handler);    // replaces an earlier handler of this path
    void On(std::string path, Answer answer);
    // Serves the files below `folder`: "/res/" and "a/b.txt" give "/res/a/b.txt".
    void Serve(std::string prefix, std::string folder);
    // `change` is called for every answer before it is sent.
    void Spoil(std::function<void(const Request& request, Answer& answer)> change);

    int Count(std::string_view path) const;    // requests so far
    std::vector<Request> requests() const;     // all of them, in the order in which they came

private:
    struct State;
    std::unique_ptr<State> mState;
};

}
