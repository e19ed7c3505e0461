#include "base/Value.h"

#include <algorithm>

#include "base/Numbers.h"
#include "base/Text.h"

namespace Orvane {

void* ObjectValue::FindBase(const std::type_info& base, void* (*search)(const ObjectValue&)) const {
    struct Way {
        const std::type_info *from, *whole, *to;
        ptrdiff_t offset;
        bool isBase;
    };
    thread_local std::vector<Way> known;
    for (auto& way : known)
        if (way.to == &base && way.from == type && way.whole == wholeType)
            return way.isBase ? static_cast<char*>(object) + way.offset : nullptr;
    void* found = search(*this);
    ptrdiff_t offset = found ? static_cast<char*>(found) - static_cast<char*>(object) : 0;
    known.push_back({type, wholeType, &base, offset, found != nullptr});
    return found;
}

Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;
Value::Value(ValueList value) : mData(std::make_shared<ValueList>(std::move(value))) {}
Value::Value(ValueMap value) : mData(std::make_shared<ValueMap>(std::move(value))) {}

Value Value::List(std::initializer_list<Value> values) { return ValueList(values); }
Value Value::Map(std::initializer_list<std::pair<std::string, Value>> values) { return ValueMap(values); }

void Value::SetObject(const ObjectValue& held, std::shared_ptr<void> kept) {
    auto made = std::make_shared<ObjectValue>(held);
    made->kept = std::move(kept);
    mData = ObjectPtr(std::move(made));
}

bool Value::ToBool(bool otherwise) const {
    if (auto value = If<bool>()) return *value;
    if (IsNumber()) return ToDouble() != 0;
    if (IsText()) return text() == "true" || text() == "True" || (text() != "false" && text() != "False" && otherwise);
    return otherwise;
}

int32_t Value::ToInt(int32_t otherwise) const {
    int64_t value = ToLong(otherwise);
    return int32_t(std::clamp<int64_t>(value, INT32_MIN, INT32_MAX));
}

int64_t Value::ToLong(int64_t otherwise) const {
    switch (type()) {
        case BOOL: return std::get<bool>(mData);
        case INT: return std::get<int32_t>(mData);
        case LONG: return std::get<int64_t>(mData);
        case FLOAT: return Truncate(std::get<float>(mData));
        case DOUBLE: return Truncate(std::get<double>(mData));
        case TEXT: {
            if (auto whole = ParseNumber<int64_t>(text())) return *whole;
            if (auto real = ParseNumber<double>(text())) return Truncate(*real);
            return otherwise;
        }
        default: return otherwise;
    }
}

double Value::ToDouble(double otherwise) const {
    switch (type()) {
        case BOOL: return std::get<bool>(mData);
        case INT: return std::get<int32_t>(mData);
        case LONG: return double(std::get<int64_t>(mData));
        case FLOAT: return std::get<float>(mData);
        case DOUBLE: return std::get<double>(mData);
        case TEXT: return ParseNumber<double>(text()).value_or(otherwise);
        default: return otherwise;
    }
}

std::string Value::ToText() const {
    switch (type()) {
        case BOOL: return std::get<bool>(mData) ? "true" : "false";
        case INT: return std::to_string(std::get<int32_t>(mData));
        case LONG: return std::to_string(std::get<int64_t>(mData));
        case FLOAT: return NumberText(std::get<float>(mData));
        case DOUBLE: return NumberText(std::get<double>(mData));
        case TEXT: return text();
        case BYTES: return {std::get<Bytes>(mData).begin(), std::get<Bytes>(mData).end()};
        default: return {};
    }
}

const std::string& Value::text() const {
    static const std::string none;
    auto held = If<std::string>();
    return held ? *held : none;
}

size_t Value::size() const { return IsList() ? list().size() : map().size(); }

const ValueList& Value::list() const {
    static const ValueList none;
    auto held = std::get_if<std::shared_ptr<ValueList>>(&mData);
    return held ? **held : none;
}

const ValueMap& Value::map() const {
    static const ValueMap none;
    auto held = std::get_if<std::shared_ptr<ValueMap>>(&mData);
    return held ? **held : none;
}

ValueList& Value::EditList() {
    if (!IsList()) mData = std::make_shared<ValueList>();
    auto& held = std::get<std::shared_ptr<ValueList>>(mData);
    if (held.use_count() > 1) held = std::make_shared<ValueList>(*held);
    return *held;
}

ValueMap& Value::EditMap() {
    if (!IsMap()) mData = std::make_shared<ValueMap>();
    auto& held = std::get<std::shared_ptr<ValueMap>>(mData);
    if (held.use_count() > 1) held = std::make_shared<ValueMap>(*held);
    return *held;
}

const Value& Value::operator[](size_t index) const {
    static const Value none;
    return index < list().size() ? list()[index] : none;
}

const Value& Value::operator[](std::string_view key) const {
    static const Value none;
    auto found = map().Find(key);
    return found ? *found : none;
}

bool Value::operator==(const Value& other) const {
    if (type() != other.type()) return false;
    if (IsList()) return list() == other.list();
    if (IsMap()) return map() == other.map();
    if (type() == OBJECT) return *object() == *other.object();
    return mData == other.mData;
}

}
