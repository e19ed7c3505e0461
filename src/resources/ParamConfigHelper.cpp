#include "resources/ParamConfigHelper.h"

#include "resources/ConfigHelper.h"

namespace Orvane {

void ParamConfigHelper::InitParamConfig() { mParamConfigFlxMap = ConfigHelper::GetFlxConfigValue("config").AsMap(); }

int32_t ParamConfigHelper::GetInt(std::string_view key, int32_t defaultValue) {
    int32_t index = mParamConfigFlxMap.KeyIndex(key);
    return index < 0 ? defaultValue : mParamConfigFlxMap.ValueAt(index).AsInt();
}

}
