#pragma once
#include "flow/VxNode.h"

namespace Orvane::inline Node {

class DownloadUpdateFiles : public PNode {
public:
    DownloadUpdateFiles() : PNode("DownLoadUpdateFiles") {}
};

}
