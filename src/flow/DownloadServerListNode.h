#pragma once
#include "flow/VxNode.h"

namespace Orvane::inline Node {

class DownloadServerListNode : public PNode {
public:
    DownloadServerListNode() : PNode("DownloadServerList") {}
};

}
