#include "data/BuffConfig.h"

#include "resources/StreamCfgTool.h"

namespace Orvane::inline Config {

const std::vector<BuffLayerEffectConfig>* BuffEffectConfig::GetLayerConfig(int32_t layer) const {
    auto found = mEffectDic.find(layer);
    return found == mEffectDic.end() ? nullptr : &found->second;
}

void BuffEffectConfig::OnLoaded(const Value& data) {
    for (auto& row : data.list()) {
        auto effect = StreamCfgTool::ParseStream<BuffLayerEffectConfig>(row);
        mEffectDic[effect.layer].push_back(std::move(effect));
    }
}

}
