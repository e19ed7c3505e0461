#include "resources/HttpDownloadMgr.h"

namespace Orvane {

void HttpDownloadMgr::StopAllDownload() {}

}
