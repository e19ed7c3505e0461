#pragma once

namespace Orvane {

void RegisterClassesForScripts();    // what scripts see of the whole client; before the first interpreter is made

}
