#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"

namespace Orvane {

enum class ArithPartType : int32_t { Number, Word, Operation, Equal };

struct ArithPart {
    ArithPartType type;
    std::string text;
    float number = 0;
};

// The parts of each formula that was ever asked for, cut once for all parsers.
class ArithCache {
public:
    static const std::vector<ArithPart>& GetArithParts(std::string_view expression);
    static void Clear() { sParts.clear(); }

private:
    static inline auto& sParts =
        *new std::unordered_map<std::string, std::vector<ArithPart>, TextHash, std::equal_to<>>;
};

// Works out formulas of the config tables, like "atk = atk * 1.5 + 10": the result goes to the name before the "=".
// Operators group from the left, "^" too. A malformed formula is logged and gives 0.
class ArithParser {
public:
    virtual ~ArithParser() = default;
    virtual float GetValue(const std::string& word) = 0;
    virtual void SetValue(const std::string& word, float value) = 0;
    virtual float Parse(std::string_view expression);

    int32_t ParseToInt(std::string_view expression);    // rounded down
    void SetAddValue(float val) {
        if (!resultKey.empty()) SetValue(resultKey, val);
    }

    std::string resultKey;    // the first part of the last formula

private:
    struct Step {
        char operation;    // 0: a number
        float number = 0;
    };
    void GenPostfixExpression(std::string_view expression);
    float CalculatePostfixExpression();
    static int GetOperationPriority(char operation);

    std::vector<Step> postfixExpression;    // the formula with each operator behind its numbers
    std::vector<char> postfixStack;
    std::vector<float> mCalStatck;
};

// Keeps the named values itself.
class DefalutParser : public ArithParser {
public:
    float GetValue(const std::string& word) override;
    void SetValue(const std::string& word, float value) override { mProp[word] = value; }
    void SetProp(const std::string& word, float value) { SetValue(word, value); }

private:
    std::unordered_map<std::string, float> mProp;
};

}
