#include "core/VxCoroutine.h"

namespace Orvane {

namespace {
    Task<> Host(std::function<Task<>()> routine) { co_await routine(); }     // keeps the closure while its task runs
}

Ref<Routine> VxCoroutine::Execute(std::function<Task<>()> routine) {
    if (!Exists()) return {};
    auto& routines = Instance()->mRoutines;
    std::erase_if(routines, [](auto& known) { return !known; });
    Ref<Routine> started = Host(std::move(routine)).routine();
    if (started && Exists()) Instance()->mRoutines.push_back(started);
    return started;
}

void VxCoroutine::AddCmd(std::unique_ptr<IQueueCmd> cmd, bool bOne) { (bOne ? queueOneCmds : queueCmds).Add(std::move(cmd)); }
void VxCoroutine::SafeDestroy(Ref<SceneObject> object) { justDelObjs.Add(object); }

void VxCoroutine::Loop() { Destroy(justDelObjs.Take(true)); }

void VxCoroutine::LateLoop() {
    if (auto cmd = queueOneCmds.Take()) cmd->Execute();
    while (auto cmd = queueCmds.Take()) cmd->Execute();
}

void VxCoroutine::Uninit() {
    queueCmds.Clear();
    queueOneCmds.Clear();
    auto routines = std::move(mRoutines);
    for (auto& routine : routines) if (routine) routine->Stop();
}

}
