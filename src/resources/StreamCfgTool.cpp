/*
 * Converts the cells of config rows to the types of the fields. Texts of arrays are cut at their
 * commas and parsed part by part, while single cells go through ToWhole, ToReal, ToBool and
 * ToText, among which Read in the header picks by the field's type. What can't be converted ends
 * in Refuse, which throws with the cell in its message, so no half-read number gets into a record.
 */
#include "resources/StreamCfgTool.h"

#include "base/Numbers.h"
#include "base/Text.h"

namespace Orvane {

namespace {
    [[noreturn]] void Refuse(const Value& cell, const char* wanted) {
        throw std::runtime_error(Format("\"{0}\" is no {1}", Json::Write(cell), wanted));
    }

    template <class T> T Need(std::string_view text) {
        if (auto value = ParseNumber<T>(text)) return *value;
        Refuse(text, "number");
    }

    // What stands between the brackets, cut at each comma.
    std::vector<std::string> Parts(std::string_view list) {
        // "[]" has two characters and "[5]" three, so anything shorter holds no element. "[1,2]"
        // is cut to "1,2" and then to "1" and "2".
        if (list.size() < 3) return {};
        return Split(list.substr(1, list.size() - 2), ",");
    }

    template <class T> std::vector<T> Numbers(std::string_view list) {
        std::vector<T> values;
        for (auto& part : Parts(list)) values.push_back(Need<T>(part));
        return values;
    }

    template <class T> Value AsValue(const std::vector<T>& items) { return ValueList(items.begin(), items.end()); }
}

Value StreamCfgTool::GetArrayValue(std::string_view str, StreamCfgType type) {
    switch (type) {
        case StreamCfgType::IntArray: return AsValue(GetIntArray(str));
        case StreamCfgType::FloatArray: return AsValue(GetFloatArray(str));
        case StreamCfgType::StringArray: return AsValue(GetStringArray(str));
        // Truth values are kept as whole numbers here: "[1,0]" gives a list of 1 and 0.
        case StreamCfgType::BoolArray: return AsValue(GetBoolArray(str));
    }
    return {};
}

std::vector<int32_t> StreamCfgTool::GetIntArray(std::string_view str) { return Numbers<int32_t>(str); }
std::vector<float> StreamCfgTool::GetFloatArray(std::string_view str) { return Numbers<float>(str); }

std::vector<std::string> StreamCfgTool::GetStringArray(std::string_view str) {
    auto texts = Parts(str);
    for (auto& text : texts) {
        if (text.size() < 2) Refuse(str, "list of texts");
        // Takes off the quotes, so that "" in quotes alone becomes an empty text.
        text = text.substr(1, text.size() - 2);
    }
    return texts;
}

std::vector<std::vector<float>> StreamCfgTool::GetFloatArrays(const std::string& str) {
    // Goes through JSON, because cutting "[[1,2],[3]]" at each comma would tear the inner lists
    // apart.
    return ParseStruct<std::vector<float>>(str);
}

int64_t StreamCfgTool::ToWhole(const Value& cell, int64_t min, int64_t max) {
    // Stands for whole cells only; texts and real numbers replace it below.
    int64_t value = cell.ToLong();
    if (cell.IsText()) value = Need<int64_t>(cell.text());
    if (cell.IsList() || cell.IsMap() || cell.object()) Refuse(cell, "number");
    if (cell.type() == Value::FLOAT || cell.type() == Value::DOUBLE) {
        // 2.5 becomes 2 and 3.5 becomes 4.
        double real = RoundEven(cell.ToDouble());
        // Written as a negation so that NaN, for which each comparison is false, is refused as
        // well.
        if (!(std::abs(real) < 9.3e18)) Refuse(cell, "whole number");
        value = Truncate(real);
    }
    // A field of uint8_t asks for 0 to 255, so 300 throws here instead of wrapping to 44.
    if (value < min || value > max) Refuse(cell, "number that fits");
    return value;
}

double StreamCfgTool::ToReal(const Value& cell) {
    if (cell.IsText()) return Need<double>(cell.text());
    if (cell.IsList() || cell.IsMap() || cell.object()) Refuse(cell, "number");
    return cell.ToDouble();
}

bool StreamCfgTool::ToBool(const Value& cell) {
    // Any number but 0 is true. A text has to be one of the two words, in any case and with blanks
    // around it.
    if (!cell.IsText()) return ToReal(cell) != 0;
    std::string_view text = Trim(cell.text());
    if (EqualsIgnoreCase(text, "true")) return true;
    if (!EqualsIgnoreCase(text, "false")) Refuse(cell, "truth value");
    return false;
}

std::string StreamCfgTool::ToText(const Value& cell) {
    // ToBool ignores case, so it reads these words back.
    if (auto flag = cell.If<bool>()) return *flag ? "True" : "False";
    if (cell.IsList() || cell.IsMap() || cell.object()) Refuse(cell, "text");
    return cell.ToText();
}

ValueList StreamCfgTool::ToList(const Value& cell) {
    // "[]" ends here, too, and never reaches the JSON parser.
    if (cell.IsNone() || (cell.IsText() && cell.text().size() < 3)) return {};
    Value list = cell.IsText() ? Json::Parse(cell.text()) : cell;
    if (!list.IsList()) Refuse(cell, "list");
    return list.list();
}

}
