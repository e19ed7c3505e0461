#pragma once
#include "data/BuffData.h"
#include "data/EntityHandlers.h"
#include "support/World.h"

namespace Orvane {

// A row of the table "buff" and its rows of "buff_effect", as JSON without the outer brackets. By default a buff lasts
// 10 seconds and its effects are of layer 1.
struct BuffRow {
    int32_t id;
    std::string columns, effects = "{}";
};

// A World with these buffs and a hero in SINGLE mode.
struct BuffWorld : World {
    explicit BuffWorld(const std::vector<BuffRow>& rows) {
        Value buffs = Value::Map(), effects = Value::Map();
        for (auto& row : rows) {
            Value buff = Json::Parse("{" + row.columns + "}"), list = Json::Parse("[" + row.effects + "]");
            for (auto [name, value] :
                 {std::pair{"id", row.id}, {"duration", 10}, {"maxLayer", 9}, {"buffEffectId", row.id}})
                if (!buff.Has(name)) buff.Set(name, value);
            for (auto& effect : list.EditList())
                if (!effect.Has("layer")) effect.Set("layer", 1);
            buffs.Set(std::to_string(row.id), buff);
            effects.Set(std::to_string(row.id), list);
        }
        SetTable("buff", Json::Write(buffs));
        SetTable("buff_effect", Json::Write(effects));
        hero->SetMode(EntityMode::SINGLE);
    }
    void After(double seconds) {
        Frame::Run(seconds);
        for (auto& [id, data] : datas().mEntityDatas) data->Loop();
    }

    HeroData* hero = AddHero(1);
    BuffData& buffs = *hero->buffData;
};

// Collects the events of an entity's buffs: "+1 *1 -1" for buff 1 that was added, started and removed.
struct BuffEvents : Living {
    explicit BuffEvents(BuffData& buffs) { buffs.notify->Bind(Bind<&BuffEvents::On>(this)); }
    void On(VxData* node) {
        auto& told = *static_cast<BuffNotifyData*>(node);
        text += (text.empty() ? "" : " ") + std::string(1, " +*-"[int(told.buffEvent)]) + std::to_string(told.buffID);
        if (told.effectID) text += "/" + std::to_string(told.effectID);
    }
    std::string Take() { return std::exchange(text, ""); }
    std::string text;
};

}
