#pragma once
#include "core/ScriptBehaviour.h"
#include "engine/JavaBridge.h"

namespace Orvane {

// Hears from the Java side, under the name of its object "VxAppProxy", that the player wants to leave. The scripts ask him.
class AppProxy : public ScriptBehaviour, public JavaListener {
public:
    void OnExit(const std::string& paramValues);
    void OnJavaMessage(const std::string& method, const std::string& text) override {
        if (method == "OnExit") OnExit(text);
    }
};

}
