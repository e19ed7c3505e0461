#pragma once

namespace Orvane {

void RegisterPlatformForScripts();    // what scripts see of this folder; before the first interpreter is made

}
