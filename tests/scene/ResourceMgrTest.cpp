#include "scene/ResourceMgr.h"

#include <gtest/gtest.h>

#include "components/Figures.h"
#include "platform/PerformManager.h"
#include "resources/ResLoaderMgr.h"
#include "scene/SceneStage.h"

using namespace Orvane;

namespace {
// Entity 50 is the hero. A model comes one frame after its load has begun.
struct Requests : SceneStage {
    Models* models = new Models;
    std::string told;
    struct Owner : Living {
        std::string* told;
        void OnLoaded(SceneObject* object, bool isSuccess) { *told += isSuccess ? object->name + " " : "none "; }
    };
    std::unique_ptr<Owner> owner = std::make_unique<Owner>();

    Requests() {
        ResourceHelper::resLoader.reset(models);
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        GlobalContext::performManager = PerformManager::Instance();
        for (const char* path : {"a", "b"}) models->templates[path] = [](SceneObject&) {};
        owner->told = &told;
        EnterScene();
    }
    void Ask(const char* path, int64_t id) {
        scene.PutLoadEntityGameObjectTask(path, false, Bind<&Owner::OnLoaded>(owner.get()), id, true);
    }
    std::string After(int frames) {
        Pass(frames);
        return std::exchange(told, {});
    }
};
}

TEST(ResourceMgr, LoadsOneModelAFrame) {
    Requests requests;
    requests.Ask("a", 7);
    requests.Ask("missing", 7);
    requests.Ask("b", 8);
    EXPECT_EQ(requests.After(2), "a ");
    EXPECT_EQ(requests.After(2), "none b ");

    requests.Ask("a", 7);
    requests.Ask("b", 8);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnEntityObjRemove, int64_t(7), "");
    EXPECT_EQ(requests.After(5), "b ");

    size_t made = requests.models->made.size();
    requests.Ask("a", 7);
    requests.Pass(1);
    requests.Ask("b", 7);
    requests.owner.reset();
    requests.Pass(5);
    EXPECT_EQ(requests.models->made.size(), made) << "nobody would get them";
}

TEST(ResourceMgr, OnlyTheHerosModelsAreLoadedWhenTheDeviceBecomesSlow) {
    Requests requests;
    GlobalContext::performManager->mLowState = true;
    requests.Ask("a", 50);
    requests.Ask("b", 7);
    requests.Ask("a", 50);
    EXPECT_EQ(requests.After(10), "a ");
    EXPECT_EQ(requests.After(4), "b a ");
}
