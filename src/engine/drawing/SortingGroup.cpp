#include "engine/drawing/SortingGroup.h"

#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

void SortingGroup::OnActiveChanged() {
    sCount += isActive() ? 1 : -1;
    for (Renderer* renderer : object().GetComponentsInChildren<Renderer>(true)) renderer->OnSortingGroupChanged();
}

}
