#include "resources/ResourceHelper.h"

namespace Orvane {

std::string ResourceHelper::LoadTxt(const std::string&) { return {}; }       // there are no bundles yet

}
