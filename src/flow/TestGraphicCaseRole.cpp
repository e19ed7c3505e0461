#include <algorithm>
#include <cmath>

#include "components/MaterialPreset.h"
#include "components/VxModel.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/RandomHelper.h"
#include "core/TimerManager.h"
#include "data/BaseCoreData.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "entities/BaseEntity.h"
#include "flow/TestGraphicCase.h"
#include "scene/SceneManager.h"

namespace Orvane::inline Test {

void TestGraphicCase::UpdateHeroRenderers() {
    mHeroRenderers.clear();
    if (Transform* body = mHero ? mHero->transform() : nullptr)
        for (Renderer* renderer : body->object().GetComponentsInChildren<Renderer>())
            mHeroRenderers.push_back(renderer);
}

void TestGraphicCase::ZoomCamera(bool isNear) {
    ValueList args;
    if (isNear) args = {180, 10.0f, 0.6945927f, 45.0f, 0.5f, Value(std::make_shared<Vector3>(0, 1.5f, 0))};
    GlobalContext::eventDispatcher->Execute(VxEventType::OnDebugChangeCamera, args);
}

void TestGraphicCase::ChangeRoleModel(int32_t modelId) {
    HeroData* hero = SceneHelper::GetHeroData();
    if (!hero) return;
    hero->outlook->set_curModel(modelId);
    UpdateHeroRenderers();
    HideModelRoles();
    TimerManager::Instance()->AddTimer(200, 0, Bind<&TestGraphicCase::HideModelRoles>(this));
}

void TestGraphicCase::ChangeRoleShader(RoleShaderType type) {
    auto color = [](float r, float g, float b, float a) { return Value(std::make_shared<Color>(r, g, b, a)); };
    int32_t preset;
    ValueList args;
    switch (type) {
        case RoleShaderType::Texture: preset = MaterialPreset::Texture; break;
        case RoleShaderType::VxCharacter: preset = MaterialPreset::Character; break;
        case RoleShaderType::VxPlayer: preset = MaterialPreset::Player; break;
        case RoleShaderType::VxPlayerXray:
            preset = MaterialPreset::Xray;
            args = {color(0.05f, 0.82f, 0.93f, 0.5f), 2.0f, 10.0f, false, false};
            break;
        case RoleShaderType::VxPlayerUI:
            preset = MaterialPreset::UILight;
            args = {0.5f, 60.0f, 0.5f};
            break;
        case RoleShaderType::VxPlayerUltimate:
            preset = MaterialPreset::PlayerUltimate;
            args = {mFlowCubemap.get(),
                    color(1, 1, 1, 0.25f),
                    0.2f,
                    color(0.75f, 1, 0, 0.5f),
                    25.0f,
                    0.5f,
                    color(1, 1, 1, 0.5f),
                    20.0f,
                    0.28f};
            break;
        default: return;
    }
    if (mHero) mHero->SetMaterialEffect(preset, args);
    for (int64_t id : std::vector(mTestRoles))
        if (auto* role = SceneHelper::GetObjectById<BaseEntity>(id)) role->SetMaterialEffect(preset, args);
}

void TestGraphicCase::AddRoles(int32_t modelId, int32_t count) {
    for (int64_t id : std::exchange(mTestRoles, {})) GlobalContext::sceneManager->RemoveEntity(id);
    if (!mHero) return;
    for (int32_t i = 0; i < count; ++i) {
        float distance = 10 * std::sqrt(RandomHelper::RandomFloat()),
              angle = RandomHelper::RandomFloat() * 360 / DEGREES;
        AddRole(modelId, mHero->position() + Vector3(std::cos(angle), 0, std::sin(angle)) * distance);
    }
}

void TestGraphicCase::AddRole(int32_t modelId, const Vector3& position) {
    auto core = Make<BaseCoreData>();
    core->etype = EntityType::LOOK;
    core->prof = modelId;
    EntityData* data = GlobalContext::sceneManager->CreateEntityAndData(core);
    if (!data) return;
    data->outlook->UpdateModelID(modelId);
    mTestRoles.push_back(data->id());
    auto* role = SceneHelper::GetObjectById<BaseEntity>(data->id());
    auto* model = role ? dynamic_cast<VxModel*>(role->GetComponent("model")) : nullptr;
    if (!model) return;
    SceneObject* parent = SceneObject::Find("TestRoles");
    if (!parent) parent = SceneObject::Create("TestRoles");
    model->UpdateLayer(Layer("Entity"));    // these are also applied to an object that is loaded later
    model->SetInitialParent(&parent->transform);
    model->SetIntialTransform(position, {});
}

void TestGraphicCase::ShowRole(bool show) {
    Show(mHeroRenderers, show);
    ShowRoles(show, true);
}

void TestGraphicCase::ShowRoles(bool show, bool isTestRoles) {
    Renderers& hidden = isTestRoles ? mTestRolesRenderers : mModelRoleRenderers;
    if (show) return Show(hidden, true);
    hidden.clear();
    SceneObject* root = SceneObject::Find(isTestRoles ? "TestRoles" : "Models");
    if (!root) return;
    for (Renderer* renderer : root->GetComponentsInChildren<Renderer>()) {
        auto isIt = [&](auto& known) { return known.get() == renderer; };
        if (!renderer->enabled() || std::any_of(mHeroRenderers.begin(), mHeroRenderers.end(), isIt)) continue;
        renderer->set_enabled(false);
        hidden.push_back(renderer);
    }
}

}
