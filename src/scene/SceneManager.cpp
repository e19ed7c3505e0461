#include "scene/SceneManager.h"

#include "core/GlobalContext.h"
#include "scene/ChunkSystem.h"

namespace Orvane::inline Game {

Camera* SceneManager::GetChunkLoadCamera() const { return GlobalContext::chunkSystem ? GlobalContext::chunkSystem->GetChunkLoadCamera() : nullptr; }

}
