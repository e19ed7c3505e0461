#include "engine/system/MainThread.h"

#include <sys/syscall.h>
#include <unistd.h>

#include <mutex>
#include <utility>
#include <vector>

#include "engine/system/Log.h"

namespace Orvane {

namespace {
    std::mutex postedLock;
    std::vector<std::function<void()>>& posted = *new std::vector<std::function<void()>>;
}

bool MainThread::IsThis() {
    thread_local const bool isMain = getpid() == syscall(SYS_gettid);
    return isMain;
}

void MainThread::Post(std::function<void()> work) {
    std::lock_guard guard(postedLock);
    posted.push_back(std::move(work));
}

void MainThread::RunPosted() {
    std::vector<std::function<void()>> now;
    {
        std::lock_guard guard(postedLock);
        if (posted.empty()) return;
        now.swap(posted);
    }
    for (auto& work : now) Guard(work);
}

}
