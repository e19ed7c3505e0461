#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Downloads bundles and patches.
class HttpDownloadMgr : public VxSingleton<HttpDownloadMgr> {
public:
    void StopAllDownload();
};

}
