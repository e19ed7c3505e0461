#include "core/VxCoroutine.h"

#include <utility>

namespace Orvane {

Ref<Routine> VxCoroutine::Execute(std::function<Task<>()> routine) {
    if (!Exists()) return {};
    auto hosted = Make<Hosted>();
    hosted->start = std::move(routine);
    hosted->routine = hosted->start().routine();
    if (!Exists()) return {};    // the routine has destroyed this service
    auto& routines = Instance()->mRoutines;
    std::erase_if(routines, [](auto& known) { return !known->routine; });
    if (hosted->routine) routines.push_back(hosted);
    return hosted->routine;
}

void VxCoroutine::AddCmd(std::unique_ptr<IQueueCmd> cmd, bool bOne) {
    (bOne ? queueOneCmds : queueCmds).Add(std::move(cmd));
}
void VxCoroutine::SafeDestroy(Ref<SceneObject> object) { justDelObjs.Add(object); }

void VxCoroutine::Loop() { Destroy(justDelObjs.Take(true)); }

void VxCoroutine::LateLoop() {
    if (auto cmd = queueOneCmds.Take()) cmd->Execute();
    while (auto cmd = queueCmds.Take()) cmd->Execute();
}

void VxCoroutine::Uninit() {
    queueCmds.Clear();
    queueOneCmds.Clear();
    auto routines = std::exchange(mRoutines, {});
    for (auto& hosted : routines)
        if (hosted->routine) hosted->routine->Stop();
}

}
