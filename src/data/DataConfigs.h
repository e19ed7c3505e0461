#pragma once

namespace Orvane {

void AddDataConfigs();    // registers the record classes of this folder with ConfigClass; called once at the start

}
