#pragma once
#include "core/ScriptBehaviour.h"
#include "engine/objects/JavaBridge.h"

namespace Orvane {

// Called by the Java side, by the name of its object "VxAppProxy", when the player wants to quit. The scripts ask him
// then.
class AppProxy : public ScriptBehaviour, public JavaListener {
public:
    void OnExit(const std::string& paramValues);
    void OnJavaMessage(const std::string& method, const std::string& text) override {
        if (method == "OnExit") OnExit(text);
    }
};

}
