#pragma once

namespace Orvane {

void RegisterSkinForScripts();    // what scripts see of the crowds; before the first interpreter is made

}
