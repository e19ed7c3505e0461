#pragma once
#include "flow/VxNode.h"

namespace Orvane::inline Node {

class GetServerMD5Node : public PNode {
public:
    GetServerMD5Node() : PNode("GetServerMD5") {}
};

}
