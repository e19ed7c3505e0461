#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "base/Value.h"

namespace Orvane {

// An object on the Java side of an Android application. A call that fails throws a runtime_error, as does every call
// where there is no Java side.
class JavaObject {
public:
    JavaObject() = default;
    explicit JavaObject(Value handle) : mHandle(std::move(handle)) {}
    static JavaObject CurrentActivity();               // null without a Java side
    static JavaObject Class(std::string_view name);    // for its static methods: "android.os.Process"

    void Call(std::string_view method, const ValueList& args = {}) const { Invoke(method, args); }
    template <class T> T Call(std::string_view method, const ValueList& args = {}) const {
        Value result = Invoke(method, args);
        if constexpr (std::is_same_v<T, JavaObject>) return JavaObject(std::move(result));
        else if constexpr (std::is_same_v<T, bool>) return result.ToBool();
        else if constexpr (std::is_same_v<T, int32_t>) return result.ToInt();
        else return result.ToText();
    }
    explicit operator bool() const { return !mHandle.IsNone(); }
    const Value& handle() const { return mHandle; }

private:
    Value Invoke(std::string_view method, const ValueList& args) const;
    Value mHandle;
};

// The way to the Java side. Without one, the activity is null.
class JavaBridge {
public:
    virtual ~JavaBridge() = default;
    virtual Value Activity() = 0;
    virtual Value Class(std::string_view name) = 0;
    virtual Value Call(const Value& object, std::string_view method, const ValueList& args) = 0;    // throws on failure

    static inline JavaBridge* current = nullptr;

    // The Java side answers by naming an object and one of its methods; heard in the next frame. Any thread.
    static void SendMessage(std::string object, std::string method, std::string text = {});
};

// The second base class of components that take the messages of JavaBridge::SendMessage.
class JavaListener {
public:
    virtual void OnJavaMessage(const std::string& method, const std::string& text) = 0;

protected:
    ~JavaListener() = default;
};

// Keeps a list of the calls and gives the answers that were set: for tests, and for a desktop that runs as a phone.
class JavaRecorder : public JavaBridge {
public:
    JavaRecorder() { current = this; }
    ~JavaRecorder() override {
        if (current == this) current = nullptr;
    }

    struct Record {
        std::string object, method;
        ValueList args;
    };
    std::vector<Record> calls;
    OrderedMap<std::string, std::function<Value(const ValueList& args)>> answers;    // by method; it may throw
    void Answer(std::string_view method, Value value) {
        answers.Set(method, [value](const ValueList&) { return value; });
    }

    Value Activity() override { return "activity"; }
    Value Class(std::string_view name) override { return name; }
    // Without an answer: an object that is named after the way to it, as "activity.getIntent".
    Value Call(const Value& object, std::string_view method, const ValueList& args) override;
};

}
