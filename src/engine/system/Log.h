#pragma once
#include <exception>
#include <string>
#include <string_view>

#include "base/Delegate.h"

namespace Orvane {

enum class LogKind { Error, Assert, Warning, Info, Exception };

// The engine's own log. Any thread writes to it; listeners hear on the main thread: what the main thread logs at once,
// what others log in the next frame, what a listener logs itself after it has returned.
class Log {
public:
    using Listener = Delegate<void(std::string text, std::string stack, LogKind kind)>;

    static void Info(std::string_view text) { Write(LogKind::Info, text); }
    static void Warning(std::string_view text) { Write(LogKind::Warning, text); }
    static void Error(std::string_view text) { Write(LogKind::Error, text); }
    static void Exception(std::exception_ptr error, std::string_view where = {});
    static void Write(LogKind kind, std::string_view text, std::string stack = {});

    static void Subscribe(Listener listener);
    static void Unsubscribe(const Listener& listener);

    static inline bool isOnConsole = true;    // also to the standard error stream
    static inline bool isBrief = false;       // leaves Info out there
    static void Deliver();                    // tells the listeners what other threads have logged; called by the frame
    static std::string Stack();               // the functions that are running, innermost first, one a line
    static std::string FunctionAt(void* address);    // its name with its arguments; "" when it isn't known
};

std::string TextOf(std::exception_ptr error);

// Calls it, and logs what it throws, so that whoever is next gets its turn.
template <class F> void Guard(F&& call) {
    try {
        call();
    } catch (...) { Log::Exception(std::current_exception()); }
}

}
