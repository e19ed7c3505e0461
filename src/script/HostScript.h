#pragma once

namespace Orvane {

void RegisterScriptHostForScripts();

}
