#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// The message texts of the language, by code.
class LangManager : public VxSingleton<LangManager> {
public:
};

}
