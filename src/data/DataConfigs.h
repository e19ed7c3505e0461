#pragma once

namespace Orvane {

void AddDataConfigs();    // makes the record classes of this folder known to ConfigClass

}
