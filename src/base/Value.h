#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <variant>
#include <vector>

#include "base/Life.h"
#include "base/OrderedMap.h"

namespace Orvane {

using Bytes = std::vector<uint8_t>;

class Value;
using ValueList = std::vector<Value>;
using ValueMap = OrderedMap<std::string, Value>;

// An object inside a Value: watched by its life, or kept if it was given as a shared_ptr.
struct ObjectValue {
    void* object = nullptr;
    const std::type_info* type = nullptr;    // the class that it was given as
    void* whole = nullptr;                   // the most derived object and its type, for polymorphic classes
    const std::type_info* wholeType = nullptr;
    Life life;
    std::shared_ptr<void> kept;
    void (*raise)(void*) = nullptr;    // throws the pointer, so that a base is found by catching it
    bool operator==(const ObjectValue& other) const { return whole == other.whole && life == other.life; }
    // The object as one of its base classes, or null. `search` is slow, so its answer is kept for all objects of this
    // class.
    void* FindBase(const std::type_info& base, void* (*search)(const ObjectValue&)) const;
};

// A value of any type. int32 and int64, float and double stay apart; equal means the same type and content.
// Lists and maps are cheap to copy: copies share their content until one is changed.
class Value {
public:
    enum Type { NONE, BOOL, INT, LONG, FLOAT, DOUBLE, TEXT, BYTES, LIST, MAP, OBJECT };

    Value() = default;
    Value(const Value& other);
    Value(Value&& other) noexcept;
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;
    ~Value();
    Value(std::nullptr_t) {}
    Value(bool value) : mData(value) {}
    Value(int32_t value) : mData(value) {}
    Value(int64_t value) : mData(value) {}
    Value(float value) : mData(value) {}
    Value(double value) : mData(value) {}
    Value(const char* value) : mData(std::string(value)) {}
    Value(std::string_view value) : mData(std::string(value)) {}
    Value(std::string value) : mData(std::move(value)) {}
    Value(Bytes value) : mData(std::move(value)) {}
    Value(ValueList value);
    Value(ValueMap value);
    template <class E>
    requires std::is_enum_v<E> Value(E value) : mData(int32_t(value)) {}
    template <class T>
    requires std::is_base_of_v<Living, T> Value(T* object) {
        if (object) SetObject(object, object->life(), nullptr);
    }
    template <class T>
    requires std::is_base_of_v<Living, T> Value(const Ref<T>& object) : Value(object.get()) {}
    template <class T> Value(std::shared_ptr<T> object) {
        if (T* raw = object.get()) SetObject(raw, {}, std::move(object));
    }

    static Value List(std::initializer_list<Value> values = {});
    static Value Map(std::initializer_list<std::pair<std::string, Value>> values = {});

    Type type() const { return Type(mData.index()); }
    bool IsNone() const { return type() == NONE; }
    bool IsNumber() const { return type() >= INT && type() <= DOUBLE; }
    bool IsText() const { return type() == TEXT; }
    bool IsList() const { return type() == LIST; }
    bool IsMap() const { return type() == MAP; }
    template <class T> const T* If() const { return std::get_if<T>(&mData); }    // exactly this type, else null

    // Lenient reads: numbers convert (saturating, towards zero), texts are parsed, anything else gives `otherwise`.
    bool ToBool(bool otherwise = false) const;
    int32_t ToInt(int32_t otherwise = 0) const;
    int64_t ToLong(int64_t otherwise = 0) const;
    float ToFloat(float otherwise = 0) const { return float(ToDouble(otherwise)); }
    double ToDouble(double otherwise = 0) const;
    std::string ToText() const;         // "" for none; "true"/"false"; numbers in their shortest exact form
    const std::string& text() const;    // the text itself; the empty text when it is none

    // Children. Reading a missing one gives none; writing makes the list or map.
    size_t size() const;
    const ValueList& list() const;    // empty when it is no list
    const ValueMap& map() const;      // empty when it is no map
    ValueList& EditList();
    ValueMap& EditMap();
    const Value& operator[](size_t index) const;
    const Value& operator[](int index) const { return (*this)[size_t(index)]; }
    const Value& operator[](std::string_view key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    bool Has(std::string_view key) const { return map().Has(key); }
    void Set(std::string_view key, Value value) { EditMap().Set(key, std::move(value)); }
    void Add(Value value) { EditList().push_back(std::move(value)); }

    // The object, as the class it was given as, any base of that, or the class that it really is; else null, also
    // once its life is over.
    template <class T> T* As() const {
        const ObjectValue* held = object();
        if (!held || held->life.IsOver()) return nullptr;
        if (*held->type == typeid(T)) return static_cast<T*>(held->object);
        if (*held->wholeType == typeid(T)) return static_cast<T*>(held->whole);
        return static_cast<T*>(held->FindBase(typeid(T), [](const ObjectValue& held) -> void* {
            try {
                held.raise(held.object);
            } catch (T* base) { return base; } catch (...) {
            }
            return nullptr;
        }));
    }
    const ObjectValue* object() const {
        auto held = std::get_if<ObjectPtr>(&mData);
        return held ? held->get() : nullptr;
    }

    bool operator==(const Value& other) const;

private:
    using ObjectPtr = std::shared_ptr<const ObjectValue>;
    template <class T> void SetObject(T* object, Life life, std::shared_ptr<void> kept) {
        ObjectValue held;
        held.object = held.whole = const_cast<std::remove_const_t<T>*>(object);
        held.type = held.wholeType = &typeid(T);
        if constexpr (std::is_polymorphic_v<T>) {
            held.whole = const_cast<void*>(dynamic_cast<const void*>(object));
            held.wholeType = &typeid(*object);
        }
        held.life = life;
        held.raise = [](void* raw) { throw static_cast<std::remove_const_t<T>*>(raw); };
        SetObject(held, std::move(kept));
    }
    void SetObject(const ObjectValue& held, std::shared_ptr<void> kept);

    std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, Bytes, std::shared_ptr<ValueList>,
                 std::shared_ptr<ValueMap>, ObjectPtr>
        mData;
};

}
