#include "scene/SceneManager.h"

#include "core/EventDispatcher.h"
#include "core/GlobalConstant.h"
#include "core/GlobalContext.h"
#include "scene/ChunkSystem.h"
#include "scene/DataMgr.h"

namespace Orvane::inline Game {

void SceneManager::DoLoad() { mDataMgr = std::make_shared<DataMgr>(*this); }

Camera* SceneManager::GetChunkLoadCamera() const { return GlobalContext::chunkSystem ? GlobalContext::chunkSystem->GetChunkLoadCamera() : nullptr; }

void SceneManager::SendEvent(MgrEvent id, int64_t value) {
    mEvent.Exec(int(id), value);
    if (int(id) < GlobalConstant::START_EVENT_CODE) GlobalContext::eventDispatcher->Execute(int(id), value);
}

}
