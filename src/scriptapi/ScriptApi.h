#pragma once

namespace Orvane {

void RegisterApiForScripts();    // what scripts see of this folder; before the first interpreter is made

}
