/*
 * Turns the parsed table of a story into typed objects. The target is read before the blocks,
 * because blocks get their own classes only if there is a target. A node is first read in its
 * plain form to learn its type, then again as the class which that type selects.
 */
#include "scene/StoryConfig.h"

#include <algorithm>

namespace Orvane::inline Config {

namespace {
    // T is the class that is made and filled; Base is just the pointer type that callers share.
    template <class Base, class T> std::shared_ptr<Base> Read(const Value& node) {
        auto record = std::make_shared<T>();
        ReadFields(*record, node);
        return record;
    }

    template <class T> constexpr auto BLOCK = &Read<BaseBlockData, T>;
    // Index: StoryBlockType.
    constexpr std::shared_ptr<BaseBlockData> (*BLOCKS[])(const Value&) = {
        BLOCK<BaseBlockData>,      BLOCK<BindingCameraData>,    BLOCK<ShakeCameraData>,   BLOCK<MoveToPointData>,
        BLOCK<TransformData>,      BLOCK<BaseBlockData>,        BLOCK<AIBlockData>,       BLOCK<RoleMotionData>,
        BLOCK<EntitySkillData>,    BLOCK<EntityEffectData>,     BLOCK<DialogueData>,      BLOCK<BubbleData>,
        BLOCK<BarrageData>,        BLOCK<TransformVisibleData>, BLOCK<EntityVisibleData>, BLOCK<ColorMaskData>,
        BLOCK<PlayStoryAudioData>, BLOCK<PlayStoryBgmData>,     BLOCK<CameraPathData>,    BLOCK<PlayStoryVoiceData>,
        BLOCK<StopStoryAudioData>, BLOCK<AddUIEffectData>,      BLOCK<TurnDirectionData>, BLOCK<SceneMaskData>};
}

void StoryConfig::ProcessOnLoad(const Value& node) {
    VxConfig::ProcessOnLoad(node);
    const Value& target = node["typeTarget"];
    if (target.IsMap()) {
        typeTarget = Read<TargetData, TargetData>(target);
        // The second read replaces the first object, so the base fields are read again too.
        if (typeTarget->type == int32_t(StoryTargetType::RoleTarget))
            typeTarget = Read<TargetData, RoleTargetData>(target);
    }
    const Value& blocks = node["typeBlocks"];
    if (!blocks.IsList()) return;
    for (auto& block : blocks.list()) {
        std::shared_ptr<BaseBlockData> plain = block.IsMap() ? BLOCK<BaseBlockData>(block) : nullptr;
        // The table has 24 readers: type 23 is known, while -1 and 24 keep the plain block. An
        // element that is no map is stored as null, which keeps the indexes equal to those of the
        // list.
        bool isKnown = plain && typeTarget && plain->type >= 0 && size_t(plain->type) < std::size(BLOCKS);
        typeBlocks.push_back(isKnown ? BLOCKS[plain->type](block) : plain);
    }
}

std::shared_ptr<CameraPathData> CameraPathData::New(int32_t pointCount) {
    auto path = std::make_shared<CameraPathData>();
    path->type = int32_t(StoryBlockType::CameraPath);
    path->duration = 1;
    path->targetPos = path->offsetPos = {0, 0, 0};
    for (int32_t i = 0; i < std::max(pointCount, 2); ++i) {
        // Points lie 3 apart with handles 1 to either side: i = 1 gives x = 3 and handles at 2 and
        // 4.
        float x = 3 * float(i);
        path->pos.push_back({x, 0, 0});
        path->rot.push_back({0, 0, 0});
        path->controlPoint1.push_back({x - 1, 0, 0});
        path->controlPoint2.push_back({x + 1, 0, 0});
        path->controlPointType.push_back(int32_t(CameraPathControlPointType::Aligned));
    }
    return path;
}

}
