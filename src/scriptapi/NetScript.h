#pragma once

namespace Orvane {

void RegisterNetForScripts();    // what scripts see of this folder

}
