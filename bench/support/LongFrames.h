#pragma once
#include <execinfo.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/syscall.h>
#include <time.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/objects/Frame.h"
#include "engine/system/Log.h"

namespace Orvane {

// Runs frames and measures how long the main thread works in each. A frame is also long if it waits that long for a
// lock or a file, but not if it waits for a processor that other programs have. For frames above the limit it prints
// which functions ran: a signal notes them each millisecond.
class LongFrames {
public:
    explicit LongFrames(double limit = 0.016) : mLimit(limit) {
        void* first[1];
        backtrace(first, 1);    // loads a library; that can't be done in a signal
        struct sigaction action {};
        action.sa_handler = [](int) { Note(); };
        action.sa_flags = SA_RESTART;
        sigaction(SIGPROF, &action, nullptr);
        sigevent event{};
        event.sigev_notify = SIGEV_THREAD_ID;
        event.sigev_signo = SIGPROF;
        event._sigev_un._tid = pid_t(syscall(SYS_gettid));
        timer_create(CLOCK_MONOTONIC, &event, &mTimer);
    }
    ~LongFrames() {
        timer_delete(mTimer);
        close(mTimes);
    }
    LongFrames(const LongFrames&) = delete;

    void Run() {
        sCount = 0;
        double begin = TimeAwake(), work = Seconds(CLOCK_THREAD_CPUTIME_ID);
        Tick(1000000);
        Frame::Run();
        Tick(0);
        work = Seconds(CLOCK_THREAD_CPUTIME_ID) - work;
        double passed = TimeAwake() - begin;
        ++frames;
        sum += work;
        longest = std::max(longest, work);
        count += work > mLimit;
        if (std::max(work, passed) <= mLimit) return;
        printf("Frame %d worked for %.1f ms and waited for %.1f ms:\n", frames, work * 1000, (passed - work) * 1000);
        Print();
    }

    int frames = 0, count = 0;      // count: of those that worked for longer than the limit
    double sum = 0, longest = 0;    // seconds of work

private:
    static constexpr int DEPTH = 60, MOST = 2000;
    struct Sample {
        void* functions[DEPTH];    // innermost first
        int depth;
    };
    static inline Sample* const sSamples = new Sample[MOST];
    static inline volatile int sCount = 0;

    static void Note() {
        if (sCount == MOST) return;
        sSamples[sCount].depth = backtrace(sSamples[sCount].functions, DEPTH);
        sCount = sCount + 1;
    }

    static double Seconds(clockid_t clock) {
        timespec now{};
        clock_gettime(clock, &now);
        return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
    }

    // Seconds since the system's start, without those in which this thread waited for a processor.
    double TimeAwake() const {
        for (long long waited = -1;;) {
            double now = Seconds(CLOCK_MONOTONIC);
            char text[64] = {};
            long long ran = 0, before = std::exchange(waited, 0);
            if (pread(mTimes, text, sizeof text - 1, 0) > 0) sscanf(text, "%lld %lld", &ran, &waited);
            if (waited == before) return now - double(waited) * 1e-9;    // else it has waited just now
        }
    }

    void Tick(long nanoseconds) {
        itimerspec each{{0, nanoseconds}, {0, nanoseconds}};
        timer_settime(mTimer, 0, &each, nullptr);
    }

    // From Frame::Run inwards: each time the function that most samples were in, with their number.
    static void Print() {
        std::vector<std::vector<std::string>> stacks;
        std::map<void*, std::string> names;
        for (int i = 0; i < sCount; ++i) {
            auto& stack = stacks.emplace_back();
            for (int d = sSamples[i].depth; d-- > 3;) {    // the innermost are those of the signal
                void* address = sSamples[i].functions[d];
                auto [name, isNew] = names.try_emplace(address);
                if (isNew) name->second = Log::FunctionAt(address).substr(0, 150);
                if (name->second.starts_with("Orvane::Frame::Run(")) stack.clear();
                else if (!name->second.empty()) stack.push_back(name->second);
            }
        }
        for (size_t depth = 0; !stacks.empty(); ++depth) {
            std::map<std::string, int> counts;
            for (auto& stack : stacks)
                if (depth < stack.size()) ++counts[stack[depth]];
            auto most =
                std::max_element(counts.begin(), counts.end(), [](auto& a, auto& b) { return a.second < b.second; });
            if (most == counts.end() || most->second < 3) break;
            printf("%6d %s\n", most->second, most->first.c_str());
            std::erase_if(stacks, [&](auto& stack) { return depth >= stack.size() || stack[depth] != most->first; });
        }
        fflush(stdout);
    }

    double mLimit;
    int mTimes = open("/proc/thread-self/schedstat", O_RDONLY);
    timer_t mTimer{};
};

}
