#pragma once
#include <array>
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
    static float RealValue(float value) { return value * 0.0001f; }    // for properties that are stored as 10,000ths
};

// One property. Its row in "prop_type" says to which type values are converted; `value` is the last one as it was
// given. Buffs and recovery don't change the value but add a variation to it.
class PropBaseData : public VxData {
public:
    explicit PropBaseData(std::string name);

    const Value& value() const { return mValue; }
    void set_value(Value value);    // an equal value isn't told to listeners, unless alwaysUpdate is set
    float variation() const { return mVar; }
    void set_variation(float variation);
    Value totalValue() const;    // value plus variation, at least 0

    int32_t GetIntValue() const { return mIntValue; }
    int32_t IntWithVariation() const;
    float GetFloatValue() const { return mFloatValue; }
    int64_t GetLongValue() const { return mLongValue; }
    const std::string& GetStringValue() const { return mStringValue; }
    bool GetBoolValue() const { return mBoolValue; }
    std::string ToStr() override;

    PropValueType valueType;
    bool isNeedAysn = false;    // changed since the scripts were told last
    bool isNeedFix = false;     // stored as 10,000ths
    bool alwaysUpdate = false;
    bool mBoolValue = false;
    float mVar = 0;
    float mFloatValue = 0;
    int32_t mIntValue = 0;
    int64_t mLongValue = 0;
    std::string mStringValue;
    Value mValue;
    std::string_view maxRelativeKey;         // name of the property that is the maximum of this one
    std::string_view minRelativeKey;         // name of the property whose maximum this one is
    std::shared_ptr<VxKeyValue> aysnData;    // name and total value for the scripts

private:
    void Read();
    void Changed();
};

// The properties of an entity, each a child node. GetProp and the other getters create a property that doesn't exist
// yet.
class PropData : public VxData {
public:
    static constexpr int32_t UPDATE_TIME = 300;    // seconds after which a full set from the server is out of date
    static constexpr int32_t REQ_TIME = 5;         // seconds between two requests

    PropData();
    void OnCreate() override;
    void Destroy() override;
    void Loop() override;
    std::string ToStr() override;

    PropBaseData* GetProp(std::string_view name);    // null only without a name
    // The same for who asks in each frame: `known` keeps it, also when the next question goes to other properties.
    PropBaseData& GetKnownProp(std::string_view name, Ref<PropBaseData>& known);
    // Properties with a maximum ("hp" and others) are limited to it.
    PropBaseData* SetProp(std::string_view name, Value value);
    // "hp" and "starsShield" are set last, since their maxima may be among the values.
    void Parse(const ValueMap& values);
    void UpdateFightProps(const ValueMap& values);    // called with a full set from the server

    // Changes the variation, or the value if the property has a maximum. Returns the change that was possible.
    float AddVar(std::string_view name, float step);
    void ClearVar(std::string_view name);

    // `withVariation` adds the variation. The getters without this parameter return the value alone, and GetFloatProp
    // does so for LONG properties.
    float GetFloatProp(std::string_view name, bool withVariation = false);
    int32_t GetIntProp(std::string_view name, bool withVariation = false);
    int64_t GetLongProp(std::string_view name);
    std::string GetStringProp(std::string_view name);
    bool GetBoolProp(std::string_view name);

    // For the scripts: what changed since the last call, then the entity's id; always the same list. ALL: every
    // property; else those that are listed for the entity's kind.
    const VxKeyValues& GenAysnList();
    bool GenAysnData(PropBaseData* prop);
    void SetAsyn() { mAsyn.Set(); }
    bool IsNeedAsyn() { return mAsyn.Take(); }
    void SetNotifyType(PropNotifyType type) { mNotifyType = type; }
    void SetUseLocal(bool isLocal) { mIsUseLocal = isLocal; }

    // The server doesn't send every change, so properties that are out of date are asked for again.
    void ReqData();
    bool IsNeedReq() const;
    bool CanReq() const;
    void SetReqTime();
    void SetTimeOut(bool isTimeOut);
    void AddBuffCalc();       // called by buff effects that wait for up-to-date properties: asks the server for them
    void HandleBuffCalc();    // they have arrived: the waiting buff effects act

    std::shared_ptr<VxKeyValue> idPair;                                        // {"id", the entity's id}
    std::unordered_map<std::string_view, PropBaseData*, TextHash> mPropDic;    // the children by name
    VxKeyValues mAysnList;
    bool mBuffCheck = false;
    PropNotifyType mNotifyType = PropNotifyType::NEVER;
    double mUpdateTime = 0, mReqTime = 0;
    bool mIsTimeOut = true;      // known to be out of date
    bool mIsUseLocal = false;    // the client decides about them, so they are never out of date
    AsynTimer mAsyn{0.2};

private:
    int64_t MaxOf(const PropBaseData& prop);

    // The last property asked for by each text, placed by the text's address: who asks in each frame passes a literal.
    std::array<PropBaseData*, 16> mRecent{};
};

}
