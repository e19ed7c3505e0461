#pragma once
#include <concepts>
#include <cstdint>

#include "base/Delegate.h"
#include "base/Value.h"

namespace Orvane {

class StateMachine;

using FuncParamHandler = Delegate<bool()>;

enum class ParamType { Int = 0, Long = 1, Float = 2, Double = 3, Boolean = 4, Func = 5 };

// A named value of a state machine. It has a slot for each type; the one of its own type is compared.
struct Param {
    int32_t name = 0;
    ParamType type = ParamType::Int;
    int32_t intValue = 0;
    int64_t longValue = 0;
    double doubleValue = 0;
    bool boolValue = false;
    FuncParamHandler funcValue = {};

    void Clear() { *this = {name, type}; }
};

enum class ConditionType {
    None = 0,
    Less = 1,
    LessEquals = 2,
    Equals = 4,
    Greater = 8,
    GreaterEquals = 16,
    NotEquals = 32,
    Func = 64
};

// Compares a parameter with a constant. One of type Func holds when the parameter's function returns true.
class Condition {
public:
    Condition(int32_t paramName, Value args, ConditionType conditionType);

    int32_t paramName() const { return mParamName; }
    const Value& args() const { return mArgs; }
    ConditionType conditionType() const { return mConditionType; }
    bool operator==(const Condition&) const = default;

    bool Check(const StateMachine& fsm) const;    // false without such a parameter

    // Of several flags the lowest one decides.
    static bool CheckValueAndTarget(double value, double target, ConditionType type);
    static bool CheckInt(int32_t a, int32_t b, ConditionType type) { return CheckValueAndTarget(a, b, type); }
    static bool CheckLong(int64_t a, int64_t b, ConditionType type) {
        return CheckValueAndTarget(double(a), double(b), type);
    }
    static bool CheckFloat(float a, float b, ConditionType type) { return CheckValueAndTarget(a, b, type); }
    static bool CheckDouble(double a, double b, ConditionType type) { return CheckValueAndTarget(a, b, type); }
    static bool CheckBool(bool a, bool b, ConditionType type);
    static bool ContainType(ConditionType type, ConditionType beContainedType) {
        return (int(type) & int(beContainedType)) == int(beContainedType);
    }

private:
    int32_t mParamName;    // parameters are numbered from 1
    Value mArgs;
    ConditionType mConditionType;
};

}
