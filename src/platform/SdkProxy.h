#pragma once
#include "core/ScriptBehaviour.h"
#include "engine/JavaBridge.h"

namespace Orvane {

// Hears what the Java side answers, under the name of its object: "VxSdkProxy".
class SdkProxy : public ScriptBehaviour, public JavaListener {
public:
    void OnJavaMessage(const std::string& method, const std::string& text) override;
};

}
