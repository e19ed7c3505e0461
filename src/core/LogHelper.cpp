#include "core/LogHelper.h"

#include "core/GlobalConstant.h"
#include "engine/Log.h"

namespace Orvane {

void LogHelper::Info(std::string_view message) { if (GlobalConstant::IS_SHOW_LOG) Log::Info(message); }
void LogHelper::Warning(std::string_view message) { if (GlobalConstant::IS_SHOW_LOG) Log::Warning(message); }
void LogHelper::Error(std::string_view message) { Log::Error(message); }
void LogHelper::Exception(std::exception_ptr exception) { Log::Exception(exception); }
void LogHelper::Exception(const std::exception& exception) { Log::Write(LogKind::Exception, exception.what()); }

}
