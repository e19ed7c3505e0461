#pragma once
#include <exception>
#include <string>
#include <string_view>

#include "base/Value.h"
#include "base/Vector.h"

namespace Orvane {

// The client logs through this class, on any thread. Info and warnings are written only while
// GlobalConstant::IS_SHOW_LOG is set.
class LogHelper {
public:
    static void Info(std::string_view message);
    static void Warning(std::string_view message);
    static void Error(std::string_view message);
    static void Exception(std::exception_ptr exception);    // in a catch block: Exception(std::current_exception())
    static void Exception(const std::exception& exception);
    static void Assert(bool condition, std::string_view message);
    static void InfoObjs(const ValueList& args);

    static void Check(const std::string& tag);    // starts the tag's stopwatch, or ends it and logs the time
    static std::string GetStackTrace();           // "A()->B()->C", the caller last
    static std::string LogV3(const Vector3& vector);
    static std::string LogV2(const Vector3& vector);    // x and z
};

}
