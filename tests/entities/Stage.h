#pragma once
#include "base/File.h"
#include "components/Figures.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavMeshData.h"
#include "entities/BaseEntity.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

// Entities with views on a ground of 100 by 100. Their models are capsules with one child, loaded one frame after they
// were asked for. They have no motions, so each motion takes a second.
struct Stage : Services, World {
    std::vector<std::shared_ptr<BaseEntity>> views;
    Models* models;

    explicit Stage(std::vector<std::string> tables) {    // tables of the sample; other tables are made by the tests
        tables.insert(tables.end(), {"model", "state_motion_map"});
        for (auto& table : tables) SetTable(table, *ReadFile("sample/Assets/Res/Config/" + table + ".json"));
        auto loader = std::make_unique<Models>();
        models = loader.get();
        ResourceHelper::resLoader = std::move(loader);
        FlxMap rows = ConfigHelper::GetFlxConfigValue("model").AsMap();
        for (int32_t i = 0; i < rows.length(); ++i)
            models->templates[ConfigHelper::GetModelPath(rows.ValueAt(i).AsMap())] = [](SceneObject& object) {
                auto* capsule = object.AddComponent<CapsuleCollider>();
                capsule->set_center({0, 1, 0});
                capsule->set_radius(0.4f);
                capsule->set_height(2);
                AddChild(object, "figure");
            };
        NavScenery scenery;
        scenery.ground = {{{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}}, {0, 1, 2, 0, 2, 3}};
        NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
    }

    // Creates the view of this data, in view and not hidden.
    template <class T> T& Show(EntityData* data) {
        auto view = Make<T>();
        views.push_back(view);
        data->isInView = true;
        data->set_isInHide(false);
        view->set_id(data->id());
        view->InitData(std::static_pointer_cast<EntityData>(data->shared_from_this()));
        view->Init();
        return *view;
    }
    void Pass(double seconds, int frames = 1) {
        for (; frames > 0; --frames) {
            GlobalContext::tweenManager->Loop();
            Frame::Run(seconds);
            for (size_t i = 0; i < views.size(); ++i) {
                if (EntityData* data = views[i]->data()) data->Loop();
                views[i]->Loop();
                views[i]->LateLoop();
            }
        }
    }
};

}
