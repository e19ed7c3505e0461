#include "entities/ItemEntity.h"

#include "components/VxModel.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/NavAgent.h"

namespace Orvane {

bool ItemEntity::SetPosition(const Vector3& pos) {
    mModel->SetPosition(pos, false);
    return true;
}

void ItemEntity::UpdateVisible(bool, bool) { SetActive(true, false); }

void ItemEntity::SetChildModelActive(bool active) {
    Transform* model = transform();
    for (size_t i = 0; model && i < model->childCount(); ++i) model->GetChild(i)->object().SetActive(active);
}

void ItemEntity::OnGameObjectChanged(ValueList args) {
    BaseEntity::OnGameObjectChanged(std::move(args));
    SceneObject* object = GetGameObject();
    if (!mEntityData || !object) return;
    set_inView(true);
    if (auto* agent = object->GetComponent<NavAgent>()) agent->set_enabled(false);
    if (auto* collider = object->GetComponent<Collider>()) collider->set_enabled(false);
    SetChildModelActive(true);
}

}
