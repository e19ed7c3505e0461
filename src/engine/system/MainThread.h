#pragma once
#include <functional>

namespace Orvane {

// Hands work over to the main thread: it runs there at the beginning of the next frame, in order.
class MainThread {
public:
    static bool IsThis();    // the thread on which the program started
    static void Post(std::function<void()> work);
    static void RunPosted();    // called by the frame, and by what blocks the main thread while it waits
};

}
