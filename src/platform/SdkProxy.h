#pragma once
#include "core/ScriptBehaviour.h"
#include "engine/objects/JavaBridge.h"

namespace Orvane {

// Receives the calls of the Java side, which finds it by the name of its object: "VxSdkProxy".
class SdkProxy : public ScriptBehaviour, public JavaListener {
public:
    void OnJavaMessage(const std::string& method, const std::string& text) override;
};

}
