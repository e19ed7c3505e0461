#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "base/Task.h"
#include "core/VxSingleton.h"

namespace Orvane {

// Owns the routines that run over several frames. Other threads hand it commands, and objects to destroy, for the main
// thread.
class VxCoroutine : public VxSingleton<VxCoroutine> {
public:
    struct IQueueCmd {
        virtual ~IQueueCmd() = default;
        virtual void Execute() = 0;
    };

    // Starts a task that ends with this service at the latest. Null when the service doesn't exist.
    static Ref<Routine> Execute(std::function<Task<>()> routine);

    // From any thread. Commands run after the updates of a frame: one a frame, or as many as there are.
    void AddCmd(std::unique_ptr<IQueueCmd> cmd, bool bOne);
    void SafeDestroy(Ref<SceneObject> object);    // one a frame, the newest first

    void Loop() override;
    void LateLoop() override;
    void Uninit() override;

private:
    template <class T> struct Locked {
        std::mutex lock;
        std::deque<T> items;
        void Add(T item) {
            std::lock_guard guard(lock);
            items.push_back(std::move(item));
        }
        T Take(bool newest = false) {    // an empty one when there is none
            std::lock_guard guard(lock);
            if (items.empty()) return {};
            T item = std::move(newest ? items.back() : items.front());
            newest ? items.pop_back() : items.pop_front();
            return item;
        }
        void Clear() {
            std::deque<T> dropped;    // destroyed after the lock is released, since their destructors may add others
            std::lock_guard guard(lock);
            dropped.swap(items);
        }
    };
    Locked<std::unique_ptr<IQueueCmd>> queueCmds, queueOneCmds;
    Locked<Ref<SceneObject>> justDelObjs;
    struct Hosted : Living {
        std::function<Task<>()> start;    // its captures have to stay while the task runs
        Ref<Routine> routine;
    };
    std::vector<std::shared_ptr<Hosted>> mRoutines;
};

}
