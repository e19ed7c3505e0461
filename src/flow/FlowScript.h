#pragma once

namespace Orvane {

void RegisterFlowForScripts();    // what scripts see of this folder; before the first interpreter is made

}
