#pragma once
#include <vector>

#include "base/OrderedMap.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "resources/FlxValue.h"

namespace Orvane {

// What an entity looks like: its model, and what it wears, rides and is followed by (rows of the table "magical_list").
class OutLookData : public VxData {
public:
    OutLookData() : VxData(DataDefine::OutLook, true, false) {}

    int32_t curModel() const { return mModelID; }
    void set_curModel(int32_t id) { Change(OwnModel(), id); }
    int32_t rideModelId() const { return mRideModelId; }
    void set_rideModelId(int32_t id) { Change(mRideModelId, id); }
    void set_materialId(int32_t id) { Change(mMaterialId, id); }

    int32_t GetMaigicByPart(int32_t showType) const;    // id of what is worn at this MagicType, 0: nothing
    // ModelID is a profession: takes the model of its row in "player"; otherwise a model id.
    void UpdateModelID(int32_t modelID);
    // Replaces everything that is worn; listeners are called only with `update`.
    void ParseMagic(const std::vector<int32_t>& magicList, bool update, bool showGuardianSpirit);
    void UpdateMagic(const std::vector<int32_t>& magicList, bool showEffect);    // adds these to what is worn

    FlxMap config;                             // row of "player" for the profession
    int32_t mModelID = 0;                      // the model that is seen
    std::vector<int32_t> effectList;           // rows of "effect" of all that is worn
    std::vector<int32_t> flowList;             // worn things that follow as entities of their own
    OrderedMap<int32_t, int32_t> mMagicDic;    // what is worn, by MagicType
    int32_t headID = 0, bodyID = 0, leftWeaponID = 0, rightWeaponID = 0;
    int32_t mMaterialId = 0;
    int32_t mRideModelId = 0;    // 0: it doesn't ride

private:
    int32_t& OwnModel();    // mModelID; while it is transformed, the model that it gets back afterwards
    void Change(int32_t& field, int32_t value) {
        if (field == value) return;
        field = value;
        DirtyData();
    }
    void Wear(int32_t id, const FlxMap& row);
};

}
