#pragma once

namespace Orvane {

void RegisterDataForScripts();    // what scripts see of this folder; before the first interpreter is made

}
