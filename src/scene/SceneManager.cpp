#include "scene/SceneManager.h"

#include "core/GlobalContext.h"
#include "scene/ChunkSystem.h"
#include "scene/DataMgr.h"

namespace Orvane::inline Game {

void SceneManager::DoLoad() { mDataMgr = std::make_shared<DataMgr>(*this); }

Camera* SceneManager::GetChunkLoadCamera() const { return GlobalContext::chunkSystem ? GlobalContext::chunkSystem->GetChunkLoadCamera() : nullptr; }

}
