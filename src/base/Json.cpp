#include "base/Json.h"

#include <stdexcept>

#include <nlohmann/json.hpp>

#include "base/Text.h"

namespace Orvane {

namespace {
    constexpr size_t MAX_DEPTH = 256;

    struct Reader : nlohmann::json_sax<nlohmann::json> {
        Value root;
        std::vector<std::pair<Value, std::string>> open;    // the lists and maps around the next value, and its name
        std::string error;
        std::vector<std::pair<std::string, Value>>* members = nullptr;    // of the root, if they are wanted

        bool Put(Value value) {
            if (open.empty()) root = std::move(value);
            else if (auto& [parent, name] = open.back(); parent.IsMap()) {
                if (members && open.size() == 1) members->emplace_back(name, value);
                parent.Set(name, std::move(value));
            } else parent.Add(std::move(value));
            return true;
        }
        bool Open(Value value) {
            if (open.size() >= MAX_DEPTH) return error = "nested too deeply", false;
            open.emplace_back(std::move(value), std::string());
            return true;
        }
        bool Close() {
            Value value = std::move(open.back().first);
            open.pop_back();
            return Put(std::move(value));
        }

        bool null() override { return Put({}); }
        bool boolean(bool value) override { return Put(value); }
        bool number_integer(int64_t value) override { return Put(value); }
        bool number_unsigned(uint64_t value) override {
            return value <= INT64_MAX ? Put(int64_t(value)) : Put(std::to_string(value));
        }
        bool number_float(double value, const std::string& text) override {
            return text.find_first_of(".eE") == text.npos ? Put(text) : Put(value);
        }
        bool string(std::string& value) override { return Put(std::move(value)); }
        bool binary(nlohmann::json::binary_t&) override { return false; }
        bool start_object(size_t) override { return Open(Value::Map()); }
        bool end_object() override { return Close(); }
        bool start_array(size_t) override { return Open(Value::List()); }
        bool end_array() override { return Close(); }
        bool key(std::string& name) override {
            open.back().second = std::move(name);
            return true;
        }
        bool parse_error(size_t, const std::string&, const nlohmann::detail::exception& what) override {
            error = what.what();
            return false;
        }
    };

    Value Read(std::string_view text, std::vector<std::pair<std::string, Value>>* members) {
        if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
        Reader reader;
        reader.members = members;
        if (nlohmann::json::sax_parse(text, &reader)) return std::move(reader.root);
        // Damaged characters count as U+FFFD.
        if (std::string whole = FromChars(ToChars(text)); whole != text) {
            if (members) members->clear();
            return Read(whole, members);
        }
        throw std::runtime_error(reader.error.empty() ? "no JSON" : reader.error);
    }

    void WriteText(std::string& out, std::string_view text) {
        out += '"';
        for (char c : text) {
            switch (c) {
                case '"': out += "\\\""; break;
                case '\\': out += "\\\\"; break;
                case '\n': out += "\\n"; break;
                case '\r': out += "\\r"; break;
                case '\t': out += "\\t"; break;
                case '\b': out += "\\b"; break;
                case '\f': out += "\\f"; break;
                default: uint8_t(c) < 0x20 ? out += "\\u00" + ToHex(&c, 1) : out += c;
            }
        }
        out += '"';
    }

    void Write(std::string& out, const Value& value, int indent, int depth) {
        auto line = [&](int at) {
            if (indent >= 0) (out += '\n').append(size_t(at * indent), ' ');
        };
        switch (value.type()) {
            case Value::LIST:
            case Value::MAP: {
                bool isMap = value.IsMap();
                out += isMap ? '{' : '[';
                for (size_t i = 0; i < value.size(); ++i) {
                    if (i) out += ',';
                    line(depth + 1);
                    if (isMap) {
                        WriteText(out, value.map().At(i).first);
                        out += indent >= 0 ? ": " : ":";
                    }
                    Write(out, isMap ? value.map().At(i).second : value.list()[i], indent, depth + 1);
                }
                if (value.size()) line(depth);
                out += isMap ? '}' : ']';
                break;
            }
            case Value::TEXT: WriteText(out, value.text()); break;
            case Value::BYTES: WriteText(out, ToBase64(value.ToText())); break;
            case Value::NONE:
            case Value::OBJECT: out += "null"; break;
            case Value::FLOAT:
            case Value::DOUBLE: {
                std::string text = value.ToText();
                bool isFinite = text.back() != 'y' && text.back() != 'N';
                if (isFinite && text.find_first_of(".e") == text.npos) text += ".0";
                out += isFinite ? text : "null";
                break;
            }
            default: out += value.ToText();
        }
    }
}

Value Json::Parse(std::string_view text) { return Read(text, nullptr); }

std::vector<std::pair<std::string, Value>> Json::Members(std::string_view text) {
    std::vector<std::pair<std::string, Value>> members;
    if (!Read(text, &members).IsMap()) throw std::runtime_error("it is no JSON object");
    return members;
}

bool Json::TryParse(std::string_view text, Value& value) {
    try {
        value = Parse(text);
    } catch (const std::exception&) { return false; }
    return true;
}

std::string Json::Write(const Value& value, int indent) {
    std::string text;
    Orvane::Write(text, value, indent, 0);
    return text;
}

}
