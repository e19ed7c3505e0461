#include "engine/system/Log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdio>
#include <deque>
#include <mutex>
#include <unordered_map>
#include <vector>

#include "engine/system/MainThread.h"

namespace Orvane {

namespace {
    struct Entry {
        std::string text, stack;
        LogKind kind;
    };
    std::mutex waitingLock;
    std::deque<Entry>& waiting = *new std::deque<Entry>;
    std::vector<Log::Listener>& listeners = *new std::vector<Log::Listener>;
    bool isDelivering = false;

    const char* NameOf(LogKind kind) {
        const char* names[] = {"error", "assert", "warning", "info", "exception"};
        return names[int(kind)];
    }
}

void Log::Write(LogKind kind, std::string_view text, std::string stack) {
    if (stack.empty() && kind != LogKind::Info && kind != LogKind::Warning) stack = Stack();
    {
        std::lock_guard guard(waitingLock);
        if (isOnConsole && !(isBrief && kind == LogKind::Info))
            fprintf(stderr, "[%s] %.*s\n", NameOf(kind), int(text.size()), text.data());
        waiting.push_back({std::string(text), std::move(stack), kind});
    }
    if (MainThread::IsThis()) Deliver();
}

void Log::Exception(std::exception_ptr error, std::string_view where) {
    Write(LogKind::Exception, where.empty() ? TextOf(error) : std::string(where) + ": " + TextOf(error));
}

void Log::Deliver() {
    if (isDelivering) return;
    isDelivering = true;
    for (;;) {
        Entry entry;
        {
            std::lock_guard guard(waitingLock);
            if (waiting.empty()) break;
            entry = std::move(waiting.front());
            waiting.pop_front();
        }
        for (size_t i = 0; i < listeners.size(); ++i) {
            auto listener = listeners[i];
            try {
                listener(entry.text, entry.stack, entry.kind);
            } catch (const std::exception& error) {
                fprintf(stderr, "[exception] in a log listener: %s\n", error.what());
            }
        }
    }
    isDelivering = false;
}

void Log::Subscribe(Listener listener) {
    Unsubscribe(listener);
    listeners.push_back(std::move(listener));
}

void Log::Unsubscribe(const Listener& listener) {
    std::erase_if(listeners, [&](auto& known) { return !known || known == listener; });
}

std::string Log::FunctionAt(void* address) {
    Dl_info info{};
    if (!dladdr(address, &info) || !info.dli_sname) return {};
    int status = 0;
    char* name = abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status);
    std::string text = name ? name : info.dli_sname;
    free(name);
    return text;
}

std::string Log::Stack() {
    static thread_local std::unordered_map<void*, std::string> known;    // each look-up walks through all symbols
    void* frames[32];
    int count = backtrace(frames, 32);
    std::string text;
    for (int i = 2; i < count; ++i) {
        auto [entry, isNew] = known.try_emplace(frames[i]);
        if (isNew) entry->second = FunctionAt(frames[i]);
        if (!entry->second.empty()) text += entry->second + '\n';
    }
    return text;
}

std::string TextOf(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& what) { return what.what(); } catch (...) {
        return "unknown exception";
    }
}

}
