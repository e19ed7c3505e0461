#pragma once

namespace Orvane {

void AddResourceConfigs();    // makes the record classes of this folder known to ConfigClass

}
