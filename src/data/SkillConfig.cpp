#include "data/SkillConfig.h"

#include "resources/StreamCfgTool.h"

namespace Orvane::inline Config {

void ExpreSkillConfig::OnLoaded(const Value&) {
    if (specialSkillTypeStr.empty()) return;
    Value special = Json::Parse(specialSkillTypeStr);
    StreamCfgTool::Read(special[0], specialSkillClass);
    StreamCfgTool::Read(special[1], isSpecialSkillEffectOnMultiPlay);
}

void JumpPathConfig::OnLoaded(const Value& data) {
    if (data.IsList()) StreamCfgTool::Read(data, paths);
}

}
