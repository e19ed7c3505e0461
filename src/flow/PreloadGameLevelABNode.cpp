#include <unordered_set>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "core/LogHelper.h"
#include "flow/FlowManager.h"
#include "flow/StartChangeSceneFlowNode.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"
#include "resources/StreamManager.h"
#include "scene/SceneManager.h"

namespace Orvane::inline Node {

namespace {
    // Asset paths in the order in which they are met, each once.
    class PathList {
    public:
        std::vector<std::string> paths;

        void Model(int32_t modelId) { Add(ConfigHelper::GetModelPath(ModelRow(modelId))); }
        void Motions(int32_t modelId) { Add(ConfigHelper::GetModelMotionPath(ModelRow(modelId))); }
        void Effect(int32_t effectId) { Model(ConfigHelper::GetFlxConfig("effect", effectId)["modelId"].AsInt()); }
        void Sound(int32_t soundId) { Add(ConfigHelper::GetFlxConfig("sound", soundId)["soundPath"].AsString()); }

        void FrameEvents(int32_t modelId) {
            Each(ConfigHelper::GetFlxConfigVector("frame_action", modelId), [this](const FlxMap& motion) {
                Each(motion["actionEffect"].AsVector(),
                     [this](const FlxMap& effect) { Ids(effect["effectIds"].AsVector(), &PathList::Effect); });
                Sounds(motion);
                Each(motion["bullet"].AsVector(), [this](const FlxMap& bullet) { Bullet(bullet["bulletId"].AsInt()); });
            });
        }
        void Bullet(int32_t bulletId) {
            if (!mBullets.insert(bulletId).second) return;
            FlxMap row = ConfigHelper::GetFlxConfig("frame_bullet", bulletId);
            if (row.length() == 0) return;
            Model(bulletId);
            if (int32_t next = row["durationEndBulletId"].AsInt(); next > 0) Bullet(next);
            Bullet(row["hitTargetBulletId"].AsInt());
            Sounds(row);
        }
        void Ids(const FlxVector& ids, void (PathList::*add)(int32_t)) {
            for (int32_t i = 0; i < ids.length(); ++i) (this->*add)(ids[i].AsInt());
        }

    private:
        static FlxMap ModelRow(int32_t modelId) { return ConfigHelper::GetFlxConfig("model", modelId); }
        template <class F> static void Each(const FlxVector& rows, F use) {
            for (int32_t i = 0; i < rows.length(); ++i) use(rows[i].AsMap());
        }
        void Sounds(const FlxMap& frames) {
            Each(frames["audios"].AsVector(), [this](const FlxMap& audio) { Sound(audio["audioId"].AsInt()); });
        }
        void Add(std::string path) {
            if (!path.empty() && mKnown.insert(path).second) paths.push_back(std::move(path));
        }

        std::unordered_set<std::string> mKnown;
        std::set<int32_t> mBullets;
    };

    // The rows of `table` for what the scene's distribution has placed.
    template <class F> void EachPlaced(const FlxMap& distribution, const char* table, F use) {
        std::set<int32_t> known;
        for (int32_t i = 0; i < distribution.length(); ++i) {
            int32_t id = distribution.ValueAt(i).AsMap()["configId"].AsInt();
            if (!known.insert(id).second) continue;
            if (FlxMap row = ConfigHelper::GetFlxConfig(table, id); row.length() > 0) use(row);
        }
    }
}

void PreloadGameLevelABNode::Enter() {
    auto listener = Bind<&PreloadGameLevelABNode::OnABAllLoadComplete>(this);
    GlobalContext::eventDispatcher->Register(VxEventType::OnABAllLoadComplete, listener);
}

void PreloadGameLevelABNode::Exit() {
    auto listener = Bind<&PreloadGameLevelABNode::OnABAllLoadComplete>(this);
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnABAllLoadComplete, listener);
}

void PreloadGameLevelABNode::Excute() {
    if (!Lock()) return;
    GlobalContext::flowManager->BeforeChangeScene();
    int32_t levelId = GlobalContext::sceneManager->GetSceneData().levelId;
    LogHelper::Warning(Format("{0} preload {1}", levelId, GetPreloadList(levelId).size()));
}

std::vector<std::string> PreloadGameLevelABNode::GetPreloadList(int32_t levelId) {
    PathList list;
    if (levelId == -1 || GlobalContext::isAuditMode) return {};
    auto* placed = GlobalContext::streamcfgManager();
    const PlayerInfo& player = PlayerInfo::player();
    bool isWorld = levelId <= 4999;

    if (!isWorld)
        EachPlaced(placed->GetDoodadDistributeConfigList(), "doodad",
                   [&](const FlxMap& row) { list.Model(row["modelId"].AsInt()); });
    EachPlaced(placed->GeMonsterDistributeConfigList(), "monster", [&](const FlxMap& row) {
        if (isWorld && row["monsterType"].AsInt() != 3) return;
        int32_t model = row["modelId"].AsInt();
        list.Model(model);
        list.Motions(model);
        list.FrameEvents(model);
    });
    list.Ids(ConfigHelper::GetMapConfig(levelId)["intoEffert"].AsVector(), &PathList::Effect);
    if (player.level < 100)
        EachPlaced(placed->GetNpcDistributeConfigList(), "npc", [&](const FlxMap& row) {
            list.Model(row["modelId"].AsInt());
            list.Motions(row["modelId"].AsInt());
        });
    for (int32_t prof = 1; prof <= ParamConfigHelper::GetInt("profCount", 0); ++prof) {
        int32_t model = ConfigHelper::GetFlxConfig("player", prof)["modelId"].AsInt();
        list.Model(model);
        list.Motions(model);
        if (prof == player.prof) list.FrameEvents(model);
    }
    if (levelId >= 1000 && levelId <= 99998)
        list.Sound(ConfigHelper::GetFlxConfig(isWorld ? "world" : "level", levelId)["soundId"].AsInt());
    return list.paths;
}

}
