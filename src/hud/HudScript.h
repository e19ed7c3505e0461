#pragma once

namespace Orvane {

void RegisterHudForScripts();    // titles and all that is written with them; before the first interpreter is made

}
