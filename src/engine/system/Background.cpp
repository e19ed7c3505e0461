#include "engine/system/Background.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/system/Log.h"

namespace Orvane {

namespace {
    struct Pool {
        std::mutex lock;
        std::condition_variable hasWork;
        std::deque<std::function<void()>> waiting;

        Pool() {
            unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u);
            while (count-- > 0) std::thread([this] { Run(); }).detach();
        }
        void Run() {
            for (;;) {
                std::function<void()> work;
                {
                    std::unique_lock guard(lock);
                    hasWork.wait(guard, [this] { return !waiting.empty(); });
                    work = std::move(waiting.front());
                    waiting.pop_front();
                }
                Guard(work);
            }
        }
    };
}

void RunInBackground(std::function<void()> work) {
    static Pool& pool = *new Pool;    // its threads end with the process
    {
        std::lock_guard guard(pool.lock);
        pool.waiting.push_back(std::move(work));
    }
    pool.hasWork.notify_one();
}

}
