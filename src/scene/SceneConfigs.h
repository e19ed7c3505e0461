#pragma once

namespace Orvane {

void AddSceneConfigs();    // makes the record classes of this folder known to ConfigClass

}
