#include "data/AoiSkillData.h"

#include "context/SceneHelper.h"
#include "data/FightData.h"
#include "data/PropData.h"
#include "net/ProtoHelper.h"

namespace Orvane {

namespace {
    SpObject ServerIds(const std::vector<int64_t>& ids) {    // those of local entities begin at 2^31
        SpObject list = ProtoHelper::GetObj();
        for (int64_t id : ids)
            if (id < INT32_MAX) list.Append(id);
        return list;
    }
}

void AoiSkillData::Send() const {
    ProtoHelper::Send("skill", {{"skill", skillID},
                                {"pos", ProtoHelper::Vector3ToSpObj(pos)},
                                {"forward", ProtoHelper::Vector3ToSpObj(forward)},
                                {"time", seed},
                                {"tars", ServerIds(targetList)},
                                {"step", step},
                                {"bullet", bullet},
                                {"eids", ServerIds(reqList)}});
}

void AoiSkillData::QueryTargets(const std::vector<int32_t>& targets, FightData& attacker) {
    targetList.clear();
    if (targets.empty()) return;
    SpObject ids;
    auto ask = [&](FightData& data) {
        if (!data.mCurProp->IsNeedReq() || !data.mCurProp->CanReq()) return;
        ids.Append(data.id());
        data.mCurProp->SetReqTime();
    };
    ask(attacker);
    for (int64_t id : targets) {
        FightData* fighter = id == 0 ? nullptr : FighterOf(SceneHelper::GetEntityData(id));
        if (id != 0 && !fighter) continue;
        if (fighter) ask(*fighter);
        targetList.push_back(id);
    }
    if (ids) ProtoHelper::Send("queryEntityAttr", {{"eids", ids}});
}

}
