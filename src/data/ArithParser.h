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

// Keeps the parts of every formula that has been parsed, so that each text is split only once. Shared by all parsers.
class ArithCache {
public:
    static const std::vector<ArithPart>& GetArithParts(std::string_view expression);
    static void Clear() { sParts.clear(); }

private:
    static inline auto& sParts =
        *new std::unordered_map<std::string, std::vector<ArithPart>, TextHash, std::equal_to<>>;
};

// Calculates formulas of the config tables, like "atk = atk * 1.5 + 10", and stores the result under the name before
// the "=". Operators of the same rank are calculated from left to right, "^" too. A malformed formula is logged and
// gives 0.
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
        char operation;    // 0: this step pushes `number`
        float number = 0;
    };
    void GenPostfixExpression(std::string_view expression);
    float CalculatePostfixExpression();
    static int GetOperationPriority(char operation);

    std::vector<Step> postfixExpression;    // the formula in postfix order: "2 + 3" is 2, 3, +
    std::vector<char> postfixStack;
    std::vector<float> mCalStatck;
};

// A parser whose names are values that were set before with SetProp; it needs no entity.
class DefalutParser : public ArithParser {
public:
    float GetValue(const std::string& word) override;
    void SetValue(const std::string& word, float value) override { mProp[word] = value; }
    void SetProp(const std::string& word, float value) { SetValue(word, value); }

private:
    std::unordered_map<std::string, float> mProp;
};

}
