#pragma once
#include "context/EventDispatcher.h"
#include "core/TweenManager.h"
#include "engine/drawing/Camera.h"
#include "entities/BaseEntity.h"
#include "flow/FlowManager.h"
#include "scene/AoiMgr.h"
#include "scene/PushMgr.h"
#include "scene/ServerMessages.h"
#include "support/Client.h"
#include "support/World.h"

namespace Orvane {

// A World whose entities have views, seen from (0, 0, -30), with functions that send messages of the server.
struct SceneStage : World {
    LogWatch log;
    SceneManager& scene = *GlobalContext::sceneManager;

    SceneStage() {
        GlobalConstant::IS_SHOW_LOG = true;    // logs warnings, too
        GlobalContext::tweenManager = TweenManager::Instance();
        auto* eye = SceneObject::Create("eye");
        eye->tag = "MainCamera";
        eye->AddComponent<Camera>()->transform().set_position({0, 0, -30});
        login().entityId = 50;
    }
    static void Pass(int frames) {
        while (frames-- > 0) Frame::Run(0.02);
    }
    int64_t Create(int32_t etype, const Vector3& pos = {}, int64_t id = 0) {
        auto core = Make<NpcCoreData>();
        core->etype = etype;
        core->set_position(pos);
        if (id != 0) core->set_id(id);
        return scene.CreateEntity(core);
    }
    void EnterScene() {    // does what a change of scene does
        scene.DoChangeBefore();
        scene.CreateHero();
        scene.DoChangeAfter();
        GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeAfterEnd, ValueList{});
    }
    template <class Manager>
    static void Tell(Manager& manager, void (Manager::*receive)(VxProto&), int32_t type, std::string msg) {
        ServerMessages told;
        told.messages = {{type, std::move(msg)}};
        (manager.*receive)(told);
    }
    void Aoi(int32_t type, std::string_view name, std::string_view json) {
        Tell(*scene.mAoiMgr, &AoiMgr::AoiEvent, type, Encoded(name, json));
    }
    void Push(int32_t type, std::string_view name, std::string_view json) {
        Tell(*scene.mPushMgr, &PushMgr::PushEvent, type, Encoded(name, json));
    }
};

}
