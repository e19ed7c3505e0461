#include "data/ActionConfig.h"

#include "resources/FlxFields.h"
#include "resources/StreamCfgTool.h"

namespace Orvane::inline Config {

CheckBoxStruct::CheckBoxStruct(const FlxMap& row) { ReadRow(row, *this); }
HitBoxStruct::HitBoxStruct(const FlxMap& row) { ReadRow(row, *this); }
EffectStruct::EffectStruct(const FlxMap& row) { ReadRow(row, *this); }
ShakeStruct::ShakeStruct(const FlxMap& row) { ReadRow(row, *this); }
FlickWhiteStruct::FlickWhiteStruct(const FlxMap& row) { ReadRow(row, *this); }
BlurStruct::BlurStruct(const FlxMap& row) { ReadRow(row, *this); }
WeaponHideStruct::WeaponHideStruct(const FlxMap& row) { ReadRow(row, *this); }
BulletStruct::BulletStruct(const FlxMap& row) { ReadRow(row, *this); }
AudioStruct::AudioStruct(const FlxMap& row) { ReadRow(row, *this); }
OffsetStruct::OffsetStruct(const FlxMap& row) { ReadRow(row, *this); }

void ActionListConfig::OnLoaded(const Value& data) {
    for (auto& action : data.list()) {
        std::string name = action[CHECK_KEY].ToText();
        if (action.Has(CHECK_KEY) && !actionDic.Has(name))
            actionDic.Set(name, StreamCfgTool::ParseStream<ActionConfig>(action));
    }
}

}
