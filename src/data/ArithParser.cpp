#include "data/ArithParser.h"

#include <charconv>
#include <cmath>

#include "base/Numbers.h"
#include "core/LogHelper.h"

namespace Orvane {

namespace {
    bool IsDigit(char c) { return c >= '0' && c <= '9'; }
    bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; }

    size_t BlankLength(std::string_view text) {
        for (std::string_view blank : {" ", "\t", "\r", "\n", "\f", "\v", "\u00A0", "\u3000"})
            if (text.starts_with(blank)) return blank.size();
        return 0;
    }

    size_t NumberLength(std::string_view text) {
        size_t size = text[0] == '-';
        if (size == text.size() || !IsDigit(text[size])) return 0;
        while (size < text.size() && IsDigit(text[size])) ++size;
        if (size < text.size() && text[size] == '.') ++size;
        while (size < text.size() && IsDigit(text[size])) ++size;
        return size;
    }

    std::vector<ArithPart> Cut(std::string_view text) {
        std::vector<ArithPart> parts;
        auto add = [&](ArithPartType type, size_t size) {
            parts.push_back({type, std::string(text.substr(0, size))});
            text.remove_prefix(size);
        };
        while (!text.empty()) {
            // A minus belongs to the number behind it, unless it stands behind a value.
            bool isBehindValue = !parts.empty() && parts.back().type != ArithPartType::Equal &&
                                 (parts.back().type != ArithPartType::Operation || parts.back().text == ")");
            size_t letters = 0;
            while (letters < text.size() && IsLetter(text[letters])) ++letters;
            if (size_t blank = BlankLength(text)) text.remove_prefix(blank);
            else if (letters) add(ArithPartType::Word, letters);
            else if (text[0] == '=') add(ArithPartType::Equal, 1);
            else if (size_t size = text[0] == '-' && isBehindValue ? 0 : NumberLength(text)) {
                add(ArithPartType::Number, size);
                std::from_chars(parts.back().text.data(), parts.back().text.data() + size, parts.back().number);
            } else add(ArithPartType::Operation, 1);    // GetOperationPriority refuses what is no operator
        }
        return parts;
    }
}

const std::vector<ArithPart>& ArithCache::GetArithParts(std::string_view expression) {
    auto known = sParts.find(expression);
    if (known == sParts.end()) known = sParts.emplace(expression, Cut(expression)).first;
    return known->second;
}

float ArithParser::Parse(std::string_view expression) {
    if (expression.empty()) return 0;
    GenPostfixExpression(expression);
    float result = CalculatePostfixExpression();
    SetAddValue(result);
    return result;
}

int32_t ArithParser::ParseToInt(std::string_view expression) { return Floor<int32_t>(Parse(expression)); }

void ArithParser::GenPostfixExpression(std::string_view expression) {
    auto& parts = ArithCache::GetArithParts(expression);
    resultKey = parts.empty() ? "" : parts[0].text;
    postfixExpression.clear();
    postfixStack.clear();
    auto pop = [&] {
        postfixExpression.push_back({postfixStack.back()});
        postfixStack.pop_back();
    };
    size_t first = 0;
    while (first < parts.size() && parts[first].type != ArithPartType::Equal) ++first;
    for (size_t i = first < parts.size() ? first : 0; i < parts.size(); ++i) {
        auto& part = parts[i];
        char operation = part.text[0];
        if (part.type == ArithPartType::Equal) continue;
        if (part.type == ArithPartType::Number) postfixExpression.push_back({0, part.number});
        else if (part.type == ArithPartType::Word) postfixExpression.push_back({0, GetValue(part.text)});
        else if (operation == '(') postfixStack.push_back('(');
        else {
            int priority = GetOperationPriority(operation);
            while (!postfixStack.empty() && postfixStack.back() != '(' &&
                   GetOperationPriority(postfixStack.back()) >= priority)
                pop();
            bool isClosed = !postfixStack.empty() && postfixStack.back() == '(';
            // Malformed: the operator alone stays, and the calculation reports it.
            if (priority < 0 || (operation == ')' && !isClosed)) return postfixExpression.assign(1, {operation});
            if (operation == ')') postfixStack.pop_back();
            else postfixStack.push_back(operation);
        }
    }
    while (!postfixStack.empty()) pop();
}

float ArithParser::CalculatePostfixExpression() {
    mCalStatck.clear();
    for (auto [operation, number] : postfixExpression) {
        if (operation) {
            if (mCalStatck.size() < 2) return LogHelper::Error("Lexical:表达式格式错误"), 0;
            float b = mCalStatck.back();
            mCalStatck.pop_back();
            float a = mCalStatck.back();
            mCalStatck.pop_back();
            switch (operation) {
                case '+': number = a + b; break;
                case '-': number = a - b; break;
                case '*': number = a * b; break;
                case '/': number = a / b; break;
                case '%': number = std::fmod(a, b); break;
                case '^': number = float(std::pow(double(a), double(b))); break;
                default: LogHelper::Error(std::string("未知操作符 ") + operation); number = 0;
            }
        }
        mCalStatck.push_back(number);
    }
    LogHelper::Assert(mCalStatck.size() == 1, "表达式格式错误");
    return mCalStatck.empty() ? 0 : mCalStatck.back();
}

int ArithParser::GetOperationPriority(char operation) {
    switch (operation) {
        case '(':
        case ')': return 0;
        case '+':
        case '-': return 1;
        case '*':
        case '/':
        case '%': return 2;
        case '^': return 3;
        default: return -1;
    }
}

float DefalutParser::GetValue(const std::string& word) {
    auto found = mProp.find(word);
    if (found != mProp.end()) return found->second;
    LogHelper::Error("Can't find the keyword " + word);
    return 0;
}

}
