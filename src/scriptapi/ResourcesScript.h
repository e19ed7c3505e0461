#pragma once

namespace Orvane {

void RegisterResourcesForScripts();    // what scripts see of this folder; before the first interpreter is made

}
