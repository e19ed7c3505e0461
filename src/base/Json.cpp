#include "base/Json.h"

#include <algorithm>
#include <stdexcept>

#include <nlohmann/json.hpp>

#include "base/Text.h"

namespace Orvane {

namespace {
    constexpr size_t MAX_DEPTH = 256;

    // Says in which line of `text` the reading stopped, and why. `end` is the number of bytes read, `what` the library's
    // message, as in "[...] parse error at ...: syntax error while ... - unexpected string literal; expected '}'".
    std::string Explain(std::string_view text, size_t end, std::string_view what) {
        constexpr std::string_view SEPARATORS = " \t\r\n,:[]{}";
        constexpr std::pair<std::string_view, std::string_view> REASONS[] = {
            {"unexpected end of input", "the text is empty, or ends before its last bracket"},
            {"missing closing quote", "a quote isn't closed"},
            {"control character U+000A", "a quote isn't closed in this line"},
            {"invalid literal", "{0} is no number, no text in straight quotes, and not true, false or null"},
            {"; expected '}'", "a comma or a closing bracket is missing before {0}"},
            {"; expected ']'", "a comma or a closing bracket is missing before {0}"},
            {"; expected ':'", "a colon is missing before {0}"},
            {"; expected string literal", "there is {0} instead of a name in quotes"},
            {"; expected '['", "there is {0} instead of a value"},
            {"; expected end of input", "there is {0} behind the last bracket"},
        };
        const size_t dash = what.find(" - "), begin = dash == what.npos ? what.find("] ") + 2 : dash + 3;
        std::string_view reason = what.substr(begin, what.find("; last read") - begin);
        for (auto& [sign, words] : REASONS) {
            if (what.find(sign) == what.npos) continue;
            reason = words;
            break;
        }

        // The word that was read last. An unknown one has been read up to what follows it.
        size_t at = std::min(end, text.size()) - (text.empty() ? 0 : 1), first = at, past = at + 1;
        if (reason.starts_with("{0}")) at = std::min(text.find_last_not_of(SEPARATORS, at), at);
        if (text.substr(at, 1) == "\"") first = at > 0 ? std::min(text.rfind('"', at - 1), at) : at;
        else if (SEPARATORS.find(text.substr(at, 1)) == SEPARATORS.npos) {
            first = text.find_last_of(SEPARATORS, at) + 1;
            past = text.find_first_of(SEPARATORS, at);
        }
        std::string_view word = text.substr(first, past - first);
        const auto line = 1 + std::ranges::count(text.substr(0, at), '\n');
        return "at line " + std::to_string(line) + ": " + Format(reason, word.size() < 60 ? word : "a long word");
    }

    struct Reader : nlohmann::json_sax<nlohmann::json> {
        std::string_view text;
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
        bool parse_error(size_t end, const std::string&, const nlohmann::detail::exception& what) override {
            error = Explain(text, end, what.what());
            return false;
        }
    };

    Value Read(std::string_view text, std::vector<std::pair<std::string, Value>>* members) {
        if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
        Reader reader;
        reader.text = text;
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
