#include "data/FeatureConfig.h"

#include "resources/StreamCfgTool.h"

namespace Orvane::inline Config {

void FeatureListConfig::OnLoaded(const Value& data) {
    if (data.IsList()) StreamCfgTool::Read(data, effects);
}
void FeatureJudgeConfig::OnLoaded(const Value& data) {
    if (data.IsList()) StreamCfgTool::Read(data, judges);
}

}
