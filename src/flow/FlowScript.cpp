#include "flow/FlowScript.h"

#include "flow/LoadingCanvas.h"
#include "script/ScriptState.h"

namespace Orvane {

void RegisterFlowForScripts() {
    Class<LoadingCanvas>("Orvane.LoadingCanvas")
        .Property<&LoadingCanvas::Instance>("Instance")
        .Method<&LoadingCanvas::ShowOrHideLoadingWindow>("ShowOrHideLoadingWindow");
}

}
