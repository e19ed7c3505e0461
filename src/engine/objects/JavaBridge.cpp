#include "engine/objects/JavaBridge.h"

#include <stdexcept>

#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/MainThread.h"

namespace Orvane {

JavaObject JavaObject::CurrentActivity() {
    return JavaObject(JavaBridge::current ? JavaBridge::current->Activity() : Value());
}
JavaObject JavaObject::Class(std::string_view name) {
    return JavaObject(JavaBridge::current ? JavaBridge::current->Class(name) : Value());
}

Value JavaObject::Invoke(std::string_view method, const ValueList& args) const {
    if (!JavaBridge::current || mHandle.IsNone())
        throw std::runtime_error("no Java object to call " + std::string(method));
    return JavaBridge::current->Call(mHandle, method, args);
}

void JavaBridge::SendMessage(std::string object, std::string method, std::string text) {
    MainThread::Post([=] {
        SceneObject* receiver = SceneObject::Find(object);
        JavaListener* listener = receiver ? receiver->GetComponent<JavaListener>() : nullptr;
        if (listener) listener->OnJavaMessage(method, text);
        else Log::Warning("A message of the Java side has no receiver: " + object + "." + method);
    });
}

Value JavaRecorder::Call(const Value& object, std::string_view method, const ValueList& args) {
    calls.push_back({object.ToText(), std::string(method), args});
    if (auto* answer = answers.Find(method)) return (*answer)(args);
    return object.ToText() + "." + std::string(method);
}

}
