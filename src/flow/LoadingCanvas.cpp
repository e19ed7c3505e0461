#include "flow/LoadingCanvas.h"

#include "core/GlobalContext.h"

namespace Orvane {

LoadingCanvas* LoadingCanvas::Instance() { return GlobalContext::loadingCanvas.get(); }

}
