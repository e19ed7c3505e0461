#pragma once

namespace Orvane {

void AddSceneConfigs();    // registers the record classes of this folder with ConfigClass; called once at the start

}
