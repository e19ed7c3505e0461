#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "engine/system/Settings.h"
#include "sample/SampleGame.h"
#include "scene/SceneManager.h"

using namespace Orvane;

namespace {
struct Level : SampleGame {
    void SetUp() override {
        Settings::SetText("valley", R"({"quest":{"id":1,"count":0,"experience":0.999,"coins":0,"level":16}})");
        SampleGame::SetUp();
    }
    static bool Comes(int32_t level, int64_t fullLife) {
        return PlayUntil([&] {
            HeroData* hero = GlobalContext::sceneManager->GetHeroData();
            return SceneHelper::GetHeroLvl(0) == level && hero->propertyData()->GetLongProp("hpMax") == fullLife;
        });
    }
};
}

TEST_F(Level, OutlastsTheGameAndGrowsWithTheNextMonster) {
    EXPECT_TRUE(Comes(16, 1330));
    EXPECT_TRUE(Comes(17, 1375));
    EXPECT_TRUE(PlayUntil([] { return SceneObject::Find("Audio_403") != nullptr; }));    // its sound
}
