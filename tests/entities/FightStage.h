#pragma once
#include <filesystem>

#include "base/File.h"
#include "core/RandomHelper.h"
#include "data/StateData.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/motion/Animation.h"
#include "engine/motion/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavMeshData.h"
#include "engine/system/Waits.h"
#include "entities/FightEntity.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "support/World.h"

namespace Orvane {

// The sample's models as simple objects: with their capsules, and with motions of the right lengths. Effects have no
// objects.
struct SampleFigures : AssetBundleResLoader {
    // The path is relative to the working directory, which must contain the sample. A missing file
    // throws.
    static Value Source(const std::string& path) { return Json::Parse(ReadFile("sample/" + path).value()); }

    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        co_await NextFrame();
        // Anything but a model is an empty object with the path as its name.
        Ref<SceneObject> model = path.starts_with("Model/") ? Figure(path) : SceneObject::Create(path);
        callback(model.get());
        co_return model;
    }
    // The capsule sits on the root and the visible part on a child, tagged Player. Its Animator
    // has no controller yet; the motions are loaded separately by LoadResourceAsync.
    static SceneObject* Figure(const std::string& path) {
        Value source = Source("Assets/Res/" + path);
        auto* model = SceneObject::Create("model");
        if (source.Has("CapsuleCollider")) {
            const Value& shape = source["CapsuleCollider"];
            auto* capsule = model->AddComponent<CapsuleCollider>();
            // Only the height of the centre is taken over, so the capsule stands upright over the
            // object's origin.
            capsule->set_center({0, shape["center"].list()[1].ToFloat(), 0});
            capsule->set_radius(shape["radius"].ToFloat());
            capsule->set_height(shape["height"].ToFloat());
        }
        auto* figure = SceneObject::Create("figure", &model->transform);
        figure->tag = "Player";
        figure->AddComponent<MeshRenderer>()->set_mesh(Mesh::Quad());
        figure->AddComponent<Animator>();
        return model;
    }

    OrderedMap<std::string, Asset<Template>> motions;    // by path
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t, Bundle::Kind) override {
        if (auto* known = motions.Find(path)) co_return *known;    // files in memory are loaded at once
        co_await NextFrame();
        if (!path.ends_with("motion.prefab")) co_return Asset<Resource>();
        Asset<Template>& file = motions[path];
        // Another load of the same path may have filled the entry during the wait above, so it is
        // tested again. From here on nothing waits, and the reference into the map stays valid.
        if (!file) {
            auto* root = SceneObject::Create("motion", &SceneObject::Shelf().transform);
            auto controller = Make<AnimatorController>();
            Value source = Source("Assets/Res/" + path);
            for (auto& [name, clip] : source["Animator"]["clips"].map()) {
                controller->clips.push_back(AnimationClip::Read(Source(clip.text()))());
                // The clip goes by its name in the motion's table, whatever its own file says.
                controller->clips.back()->name = name;
            }
            root->AddComponent<Animator>()->set_controller(controller);
            file = Make<Template>(*root);
        }
        co_return file;
    }
    // Nothing is counted here. A test that wants to check releases overrides this.
    bool Release(const std::string&) override { return true; }
};

// A ground of 100 by 100 on which entities fight in SINGLE mode, with the sample's tables.
struct FightStage : World {
    // `rows` are added to the tables: {"expression_skill": {"91": {...}}, "frame_action": {"201": [...]}}
    explicit FightStage(const char* rows = "{}") {
        Value added = Json::Parse(rows);
        for (auto& file : std::filesystem::directory_iterator("sample/Assets/Res/Config")) {
            std::string table = file.path().stem().string();
            if (!file.is_regular_file() || table == "prop_type") continue;    // the World has its own
            Value known = Json::Parse(ReadFile(file.path().string()).value());
            // A single row replaces the known one with its key, while the parts of a list are
            // added after the known parts. With the example above, 91 is set as a whole and 201
            // keeps its old entries. Tables that have no file in the sample are ignored.
            if (added.Has(table))
                for (auto& [key, row] : added[table].map()) {
                    if (!row.IsList()) known.Set(key, row);
                    else
                        for (auto& part : row.list()) known.EditMap()[key].Add(part);
                }
            SetTable(table, Json::Write(known));
        }
        ResourceHelper::resLoader = std::make_unique<SampleFigures>();
        GlobalContext::performManager = PerformManager::Instance();
        // A fixed seed, so that each test meets the same random numbers in every run.
        RandomHelper::globalRandom().seed(7);
        NavScenery scenery;
        // The four corners of a square, split into two triangles along the diagonal from corner 0
        // to corner 2.
        scenery.ground = {{{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}}, {0, 1, 2, 0, 2, 3}};
        NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
        SceneObject::Create("eye")->AddComponent<Camera>()->transform().set_position({0, 0, -60});
    }

    // Fills in what all kinds of entity need. The id isn't set, so callers choose one or leave
    // that to the scene.
    template <class T = MonsterCoreData>
    static std::shared_ptr<T> Core(int32_t etype, int64_t configId, const Vector3& place, float yaw = 0) {
        auto core = Make<T>();
        core->etype = etype;
        core->configID = configId;
        core->set_position(place);
        core->rotation = FromEuler(0, yaw, 0);
        return core;
    }
    // Creates a monster, after some frames in which the others go on.
    FightData* Monster(int64_t configId, const Vector3& place, float yaw = 0, Camp camp = Camp::Monster) {
        auto core = Core(EntityType::MONSTER, configId, place, yaw);
        core->initState = EntityState::Stand;
        int64_t id = GlobalContext::sceneManager->CreateEntity(core);
        // Ten frames, in which the model can load. The data is looked up by its id only
        // afterwards, so the entity must survive them. Its camp is set after them too, and doesn't
        // apply before.
        After(0.2);
        FightData* data = GlobalContext::sceneManager->mDataMgr->GetEntityData(id)->AsFight();
        data->set_camp(camp);
        return data;
    }
    // Needs a view that exists already, as the pointer is used without a test.
    static FightEntity& View(EntityData* data) {
        return *GlobalContext::sceneManager->GetObjectById<FightEntity>(data->id());
    }
    static int32_t State(FightData* data) { return data->stateData->state(); }
    static int64_t Hp(FightData* data) { return data->propertyData()->GetLongProp("hp"); }

    static void After(double seconds) {
        // Rounds to whole frames of 0.02 seconds: 0.2 gives int(10.5) = 10 frames, and less than
        // 0.01 gives none.
        for (int i = int(seconds * 50 + 0.5); i > 0; --i) Frame::Run(0.02);
    }
};

}
