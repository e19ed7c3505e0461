#pragma once
#include "flow/VxNode.h"

namespace Orvane::inline Node {

std::shared_ptr<VxNode> MakeNode(std::string_view name);    // null when no node has this name

}
