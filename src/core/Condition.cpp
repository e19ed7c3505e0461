/*
 * Decides whether a state machine's parameter meets a condition. Check looks the parameter up,
 * picks the slot of its type and compares it with the constant through CheckValueAndTarget or
 * CheckBool. A Func parameter is called instead, and the constant and comparison type play no
 * part.
 */
#include "core/Condition.h"

#include <stdexcept>

#include "base/Enum.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "core/StateMachine.h"

namespace Orvane {

Condition::Condition(int32_t paramName, Value args, ConditionType conditionType)
    : mParamName(paramName), mArgs(std::move(args)), mConditionType(conditionType) {}

bool Condition::Check(const StateMachine& fsm) const {
    const Param* param = mParamName < 1 ? nullptr : fsm.GetParam(mParamName);
    if (!param) return false;
    switch (param->type) {
        // Whole-number parameters are compared with the rounded constant, doubles with the
        // constant as it is.
        case ParamType::Int: return CheckValueAndTarget(param->intValue, RoundEven(mArgs.ToDouble()), mConditionType);
        case ParamType::Long:
            return CheckValueAndTarget(double(param->longValue), RoundEven(mArgs.ToDouble()), mConditionType);
        case ParamType::Double: return CheckValueAndTarget(param->doubleValue, mArgs.ToDouble(), mConditionType);
        case ParamType::Boolean: return CheckBool(param->boolValue, mArgs.ToBool(), mConditionType);
        case ParamType::Func: return param->funcValue();
        // Float lands here too, as it has no case.
        default:
            throw std::runtime_error(
                Format("PipelineCondition.Check(StateMachine fsm) paramName : {0}, paramType : {1} unhandler!",
                       mParamName, NameOf(param->type)));
    }
}

bool Condition::CheckValueAndTarget(double value, double target, ConditionType type) {
    // Equals with Greater is 12, and 12 & -12 is 4, so Equals decides; None gives 0 and fails.
    switch (int(type) & -int(type)) {    // the lowest flag
        case int(ConditionType::Less): return value < target;
        case int(ConditionType::LessEquals): return value <= target;
        case int(ConditionType::Equals): return value == target;
        case int(ConditionType::Greater): return value > target;
        case int(ConditionType::GreaterEquals): return value >= target;
        case int(ConditionType::NotEquals): return value != target;
        default: return false;
    }
}

bool Condition::CheckBool(bool a, bool b, ConditionType type) {
    // The type has to match exactly, so Less or a combination of flags gives false.
    return type == ConditionType::Equals ? a == b : type == ConditionType::NotEquals && a != b;
}

}
