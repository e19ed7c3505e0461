#pragma once
#include <string_view>
#include <unordered_map>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "core/VxData.h"
#include "core/VxKeyValue.h"
#include "data/AsynTimer.h"
#include "data/EntityDefine.h"

namespace Orvane {

inline namespace Config {
    enum class PropValueType : int32_t;
}

enum class PropNotifyType : int32_t { NEVER, ALL, PART };

struct PropDefine {
    static float RealValue(float value) { return value * 0.0001f; }    // of a property that is kept times 10,000
    // A number of a script or a table as properties read it: int32 or int64 when it is whole, else float. They pass over
    // doubles.
    static Value FromNumber(Value value);
};

// One property. Its row in "prop_type" says how values are read; the last one is also kept as it was given. Buffs and
// recovery don't change the value, they add a variation.
class PropBaseData : public VxData {
public:
    explicit PropBaseData(std::string name);

    const Value& value() const { return mValue; }
    void set_value(Value value);    // an equal one is no change, unless alwaysUpdate
    float variation() const { return mVar; }
    void set_variation(float variation);
    Value totalValue() const;    // with the variation, never below 0

    int32_t GetIntValue() const { return mIntValue; }
    float GetFloatValue() const { return mFloatValue; }
    int64_t GetLongValue() const { return mLongValue; }
    const std::string& GetStringValue() const { return mStringValue; }
    bool GetBoolValue() const { return mBoolValue; }
    std::string ToStr() override;

    PropValueType valueType;
    bool isNeedAysn = false;    // changed since the scripts were told
    bool isNeedFix = false;     // kept times 10,000
    bool alwaysUpdate = false;
    bool mBoolValue = false;
    float mVar = 0;
    float mFloatValue = 0;
    int32_t mIntValue = 0;
    int64_t mLongValue = 0;
    std::string mStringValue;
    Value mValue;
    std::string_view maxRelativeKey;         // the property that caps this one
    std::string_view minRelativeKey;         // the property that this one caps
    std::shared_ptr<VxKeyValue> aysnData;    // name and total value for the scripts

private:
    void Read();
    void Changed();
};

// The properties of an entity, each a child. One that is asked for and isn't there is made.
//     data->coreProp->SetProp("hp", int64_t(100));
//     float speed = data->mCurProp->GetFloatProp("speed", true);
class PropData : public VxData {
public:
    static constexpr int32_t UPDATE_TIME = 300;    // seconds that a full set from the server stays good
    static constexpr int32_t REQ_TIME = 5;         // seconds between two requests

    PropData();
    void OnCreate() override;
    void Destroy() override;
    void Loop() override;
    std::string ToStr() override;

    PropBaseData* GetProp(std::string_view name);                 // null only without a name
    PropBaseData* SetProp(std::string_view name, Value value);    // "hp" and its like stay at or below their maximum
    void Parse(const ValueMap& values);               // "hp" and "starsShield" go last: their maxima come with them
    void UpdateFightProps(const ValueMap& values);    // a full set from the server

    float AddVar(std::string_view name, float step);    // the step that was really made
    void ClearVar(std::string_view name);

    // With the variation if asked; none of the others has it, nor has a LONG read as a float.
    float GetFloatProp(std::string_view name, bool withVariation = false);
    int32_t GetIntProp(std::string_view name, bool withVariation = false);
    int64_t GetLongProp(std::string_view name);
    std::string GetStringProp(std::string_view name);
    bool GetBoolProp(std::string_view name);

    // What changed since the last call, with the id at the end, always the same list. ALL: every property; else those that
    // the entity's kind tells the scripts.
    const VxKeyValues& GenAysnList();
    bool GenAysnData(PropBaseData* prop);
    void SetAsyn() { mAsyn.Set(); }
    bool IsNeedAsyn() { return mAsyn.Take(); }
    void SetNotifyType(PropNotifyType type) { mNotifyType = type; }
    void SetUseLocal(bool isLocal) { mIsUseLocal = isLocal; }

    // The server doesn't send every change: what may be stale is asked for again.
    void ReqData();
    bool IsNeedReq() const;
    bool CanReq() const;
    void SetReqTime();
    void SetTimeOut(bool isTimeOut);
    void AddBuffCalc();       // buffs wait for fresh values
    void HandleBuffCalc();    // here they are

    std::shared_ptr<VxKeyValue> idPair;                                        // {"id", the entity's id}
    std::unordered_map<std::string_view, PropBaseData*, TextHash> mPropDic;    // the children by name
    VxKeyValues mAysnList;
    bool mBuffCheck = false;
    PropNotifyType mNotifyType = PropNotifyType::NEVER;
    double mUpdateTime = 0, mReqTime = 0;
    bool mIsTimeOut = true;      // known to be stale
    bool mIsUseLocal = false;    // kept here alone, so never stale
    AsynTimer mAsyn{0.2};

private:
    int64_t MaxOf(const PropBaseData& prop);
};

}
