#include <cmath>
#include <optional>

#include "base/Numbers.h"
#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/PropData.h"
#include "data/SkillConfig.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    int64_t WithVariation(int64_t value, float variation) {
        int64_t sum;
        if (__builtin_add_overflow(value, Truncate(variation), &sum)) sum = variation > 0 ? INT64_MAX : INT64_MIN;
        return std::max<int64_t>(sum, 0);
    }

    // Rounds to the nearest integer, halves to the even one. Throws if the value is no number or too large.
    int64_t ConvertToLong(const Value& value) {
        constexpr double LIMIT = 9223372036854775808.0;
        double number = value.ToDouble();
        switch (value.type()) {
            case Value::BOOL: return value.ToBool();
            case Value::INT:
            case Value::LONG: return value.ToLong();
            case Value::FLOAT:
            case Value::DOUBLE:
                if (number >= -LIMIT && number < LIMIT) return Round(number);
                throw std::runtime_error("the number is too large");
            case Value::TEXT:
                if (auto parsed = ParseNumber<int64_t>(value.text())) return *parsed;
                [[fallthrough]];
            default: throw std::runtime_error("it is no integer");
        }
    }
}

PropBaseData::PropBaseData(std::string name) : VxData(std::move(name)), valueType(PropValueType::FLOAT) {
    FlxMap row = ConfigHelper::GetFlxConfig("prop_type", mName);
    if (row.length() == 0) {
        LogHelper::Error("prop must define in  prop_type.txt !!  prop = " + mName);
        return;
    }
    int32_t second = row["secType"].AsInt();
    valueType = PropValueType(second != 0 ? second : row["type"].AsInt());
    isNeedFix = row["isFix"].AsBool();
}

void PropBaseData::set_value(Value value) {
    if (!mValue.IsNone() && mValue == value && !alwaysUpdate) return;
    mValue = std::move(value);
    try {
        Read();
    } catch (const std::exception& error) {
        LogHelper::Error(Format("PropData:{0} 's valueType is error,valueType = {1},mValue = {2} error = {3}", mName,
                                NameOf(valueType), mValue, error.what()));
    }
    Changed();
}

void PropBaseData::Read() {
    auto setNumber = [&](auto number) {
        mFloatValue = float(number);
        if constexpr (std::is_same_v<decltype(number), float>) mIntValue = Truncate<int32_t>(number);
        else mIntValue = number;
    };
    switch (valueType) {
        case PropValueType::STRING: mStringValue = mValue.ToText(); break;
        case PropValueType::LONG: mLongValue = ConvertToLong(mValue); break;
        case PropValueType::BOOL:
            if (!mValue.If<bool>()) throw std::runtime_error("it is no bool");
            mBoolValue = mValue.ToBool();
            break;
        case PropValueType::FLOAT:
        case PropValueType::INT:
            if (auto* number = mValue.If<float>()) setNumber(*number);
            else if (auto* number = mValue.If<int32_t>()) setNumber(*number);
            else if (auto* number = mValue.If<int64_t>()) mLongValue = *number;
            else if (mValue.IsText()) {
                mStringValue = mValue.text();
                if (auto number = ParseNumber<int32_t>(mStringValue)) setNumber(*number);
                else if (auto number = ParseNumber<float>(mStringValue)) setNumber(*number);
                else
                    LogHelper::Error(Format("PropData:{0} 's valueType is error,valueType = {1},mValue = {2}", mName,
                                            NameOf(valueType), mValue));
            }
            break;
        default: break;
    }
}

void PropBaseData::set_variation(float variation) {
    if (mVar == variation && !alwaysUpdate) return;
    mVar = variation;
    Changed();
}

int32_t PropBaseData::IntWithVariation() const {
    if (mVar == 0) return mIntValue;
    return Truncate<int32_t>(double(mIntValue) + std::trunc(double(mVar)));
}

void PropBaseData::Changed() {
    isNeedAysn = true;
    DirtyData();
}

Value PropBaseData::totalValue() const {
    switch (valueType) {
        case PropValueType::FLOAT: {
            float total = std::max(mFloatValue + mVar, 0.0f);
            return isNeedFix ? PropDefine::RealValue(total) : total;
        }
        case PropValueType::INT: return int32_t(std::min<int64_t>(WithVariation(mIntValue, mVar), INT32_MAX));
        case PropValueType::LONG: return WithVariation(mLongValue, mVar);
        case PropValueType::BOOL: return mBoolValue;
        default: return mStringValue;
    }
}

std::string PropBaseData::ToStr() {
    return Format("\t\t{0} : {1} = {2}", mID, mName, mValue.IsNone() ? "null" : mValue.ToText());
}

}
