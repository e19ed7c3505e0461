#pragma once

namespace Orvane {

void RegisterEngineForScripts();    // what scripts see of the engine; before the first interpreter is made

}
