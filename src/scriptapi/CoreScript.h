#pragma once

namespace Orvane {

void RegisterCoreForScripts();    // what scripts see of this folder; before the first interpreter is made
void RegisterTweensForScripts();

}
