#include "engine/SortingGroup.h"

#include "engine/Renderer.h"
#include "engine/SceneObject.h"

namespace Orvane {

void SortingGroup::OnActiveChanged() {
    sCount += isActive() ? 1 : -1;
    for (Renderer* renderer : object().GetComponentsInChildren<Renderer>(true)) renderer->OnSortingGroupChanged();
}

}
