#include "data/OutLookData.h"

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/EntityConfig.h"
#include "data/FightData.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

int32_t OutLookData::GetMaigicByPart(int32_t showType) const {
    const int32_t* worn = mMagicDic.Find(showType);
    return worn ? *worn : 0;
}

int32_t& OutLookData::OwnModel() {
    auto* owner = dynamic_cast<FightData*>(parent());
    bool isTransformed = owner && owner->cosPlayData && !owner->cosPlayData->running.empty();
    return isTransformed ? owner->cosPlayData->mBeforeModelID : mModelID;
}

void OutLookData::UpdateModelID(int32_t modelID) {
    config = ConfigHelper::GetFlxConfig("player", modelID);
    OwnModel() = config.length() ? config["modelId"].AsInt() : modelID;
    DirtyData();
}

void OutLookData::ParseMagic(const std::vector<int32_t>& magicList, bool update, bool showGuardianSpirit) {
    mMagicDic.clear();
    flowList.clear();
    effectList.clear();
    mRideModelId = headID = bodyID = leftWeaponID = rightWeaponID = 0;
    for (int32_t id : magicList) {
        if (id <= 0) continue;
        FlxMap row = ConfigHelper::GetFlxConfig("magical_list", id);
        if (row.length() == 0) {
            LogHelper::Error(Format("OutLookData:ParseMagic() can't find id = {0}", id));
            continue;
        }
        int32_t profession = row["profession"].AsInt();
        if (profession != 0 && profession != OwnModel()) {
            LogHelper::Warning(
                Format("OutLookData:ParseMagic() magicID not matching profession !!{0}", row["id"].AsInt()));
            continue;
        }
        if (row["showType"].AsInt() == MagicType::GUARDIAN_SPIRIT && !showGuardianSpirit) continue;
        Wear(id, row);
    }
    if (update) DirtyData();
}

void OutLookData::Wear(int32_t id, const FlxMap& row) {
    int32_t part = row["showType"].AsInt(), model = row["model1"].AsInt();
    if (const int32_t* worn = mMagicDic.Find(part))
        LogHelper::Error(Format("OutLookData:ParseMagic() error has same type {0} and {1} !!", *worn, id));
    mMagicDic.Set(part, id);
    switch (part) {
        case MagicType::FASHION:
            headID = model;
            bodyID = row["model2"].AsInt();
            break;
        case MagicType::WEAPON:
            leftWeaponID = model;
            rightWeaponID = row["model2"].AsInt();
            break;
        case MagicType::PET: OwnModel() = model; break;
        case MagicType::RIDE: mRideModelId = model; break;
        default:
            if (row["exprType"].AsInt() == 2) flowList.push_back(id);
    }
    for (const char* column : {"effectId1", "effectId2"})
        if (int32_t effect = row[column].AsInt(); effect > 0) effectList.push_back(effect);
}

void OutLookData::UpdateMagic(const std::vector<int32_t>& magicList, bool showEffect) {
    if (!magicList.empty()) {
        for (int32_t id : magicList) {
            if (id <= 0) continue;
            FlxMap row = ConfigHelper::GetFlxConfig("magical_list", id);
            if (row.length()) mMagicDic.Set(row["showType"].AsInt(), id);
            else LogHelper::Error(Format("OutLookData:UpdateMagic() can't find id = {0}", id));
        }
        std::vector<int32_t> all;
        for (auto& [part, id] : mMagicDic) all.push_back(id);
        ParseMagic(all, false, true);
    }
    if (!showEffect) effectList.clear();
    DirtyData();
}

}
