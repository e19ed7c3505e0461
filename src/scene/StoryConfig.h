/*
 * Defines the data of a story: one target and a list of blocks, where the number in type decides
 * the class of each. StoryConfig::ProcessOnLoad creates the objects and hands them out through
 * base pointers, so users look at type or cast to reach the members of a class. Each record names
 * its members in FIELDS or FIELDS_AFTER, the latter with the base first; a new member belongs in
 * that list as well.
 */
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "resources/VxConfig.h"

namespace Orvane::inline Config {

// Stories (tables "story/ID"): blocks on a timeline that act on a target. Scripts play them.

enum class StoryTargetType : int32_t { Unknown = 0, CameraTarget = 1, RoleTarget = 2, ScreenTarget = 3 };

// Serves as it is for targets other than RoleTarget, including numbers that the enum doesn't know.
struct TargetData {
    std::string name;
    int32_t type = 0;    // StoryTargetType
    // Objects are handled through pointers to this base; the virtual destructor also makes
    // dynamic_cast to RoleTargetData possible.
    virtual ~TargetData() = default;
    FIELDS(TargetData, name, type)
};
// Made when type is 2. It takes the place of the TargetData read before it, so name and type have
// to be filled here again.
struct RoleTargetData : TargetData {
    int32_t configId = 1;
    std::vector<float> initPos;
    bool initHade = false;    // hidden at the beginning
    std::vector<float> towards;
    int32_t createType = 0;
    FIELDS_AFTER(TargetData, RoleTargetData, configId, initPos, initHade, towards, createType)
};

// The values are indexes into BLOCKS in StoryConfig.cpp, so a new type needs a reader at the same
// position; moving one side alone would read blocks as the wrong class. Unknown and RemoveEntity
// have no members of their own and use BaseBlockData. Class names can differ: EntityMotion (7) is
// read as RoleMotionData.
enum class StoryBlockType : int32_t {
    Unknown = 0,
    BindingCamera = 1,
    ShakeCamera = 2,
    MoveToPoint = 3,
    TransformBlock = 4,
    RemoveEntity = 5,
    AIBlock = 6,
    EntityMotion = 7,
    EntitySkill = 8,
    EntityEffect = 9,
    ScreenDialogue = 10,
    EntityBubble = 11,
    ScreenBarrage = 12,
    TransformVisible = 13,
    EntityVisible = 14,
    ColorMask = 15,
    PlayStoryAudio = 16,
    PlayStoryBgm = 17,
    CameraPath = 18,
    PlayStoryVoice = 19,
    StopStoryAudio = 20,
    AddUIEffect = 21,
    TurnDirection = 22,
    SceneMask = 23
};

// Each block that is a map is read as this first, to find its type. It remains the final form when
// the type or the target is unknown.
struct BaseBlockData {
    float beginTime = 0, duration = 0;
    int32_t type = 0;    // StoryBlockType
    virtual ~BaseBlockData() = default;
    FIELDS(BaseBlockData, beginTime, duration, type)
};

using Floats = std::vector<float>;

// The lists start empty and their type fixes no length, so code that indexes them relies on the
// table for the number of elements.
struct BindingCameraData : BaseBlockData {
    float transTime = 0;
    bool isModelSpace = false;
    Floats posOffset, rotOffset;
    FIELDS_AFTER(BaseBlockData, BindingCameraData, transTime, isModelSpace, posOffset, rotOffset)
};
struct ShakeCameraData : BaseBlockData {
    int32_t shakeId = 0;
    FIELDS_AFTER(BaseBlockData, ShakeCameraData, shakeId)
};
struct MoveToPointData : BaseBlockData {
    Floats targetPoint;
    float speed = 0;
    bool isTelesport = false;
    int32_t motionId = 0;
    std::string profMotionIds, moveMotion;
    bool isIngrone = false;
    FIELDS_AFTER(BaseBlockData, MoveToPointData, targetPoint, speed, isTelesport, motionId, profMotionIds, moveMotion,
                 isIngrone)
};
struct TransformData : BaseBlockData {
    Floats beginRotation, beginPosition, endRotation, endPositioin;
    FIELDS_AFTER(BaseBlockData, TransformData, beginRotation, beginPosition, endRotation, endPositioin)
};
struct AIBlockData : BaseBlockData {
    int32_t aiType = 0;
    std::string aiName;
    FIELDS_AFTER(BaseBlockData, AIBlockData, aiType, aiName)
};
struct RoleMotionData : BaseBlockData {
    std::string motionName;
    int32_t motionId = 0;
    std::string profMotionIds;
    FIELDS_AFTER(BaseBlockData, RoleMotionData, motionName, motionId, profMotionIds)
};
// The level starts at 1, unlike the other numbers of the blocks, which start at 0.
struct EntitySkillData : BaseBlockData {
    int32_t skillId = 0, skillLvl = 1;
    FIELDS_AFTER(BaseBlockData, EntitySkillData, skillId, skillLvl)
};
struct EntityEffectData : BaseBlockData {
    int32_t effectId = 0;
    FIELDS_AFTER(BaseBlockData, EntityEffectData, effectId)
};
// Nothing ties the lengths of the four lists together, so an index that is valid in one may be out
// of range in another.
struct DialogueData : BaseBlockData {
    std::vector<int32_t> modelIds;
    std::vector<std::string> names, contents;
    std::vector<int32_t> downTimes;
    FIELDS_AFTER(BaseBlockData, DialogueData, modelIds, names, contents, downTimes)
};
struct BubbleData : BaseBlockData {
    std::string content;
    FIELDS_AFTER(BaseBlockData, BubbleData, content)
};
struct BarrageData : BaseBlockData {
    Floats pos;
    float speedIn = 0, speedOut = 0;
    int32_t frontSize = 0;
    Floats frontColor;
    bool isOutline = false;
    Floats outlineColor;
    int32_t msgId = 0;
    float frontSpacing = 0;
    FIELDS_AFTER(BaseBlockData, BarrageData, pos, speedIn, speedOut, frontSize, frontColor, isOutline, outlineColor,
                 msgId, frontSpacing)
};
struct TransformVisibleData : BaseBlockData {
    int32_t visibleType = 0;
    bool visible = false;
    FIELDS_AFTER(BaseBlockData, TransformVisibleData, visibleType, visible)
};
// Has a visible member like TransformVisibleData, but the two are unrelated classes: a cast to one
// doesn't reach the other.
struct EntityVisibleData : BaseBlockData {
    bool visible = false;
    FIELDS_AFTER(BaseBlockData, EntityVisibleData, visible)
};
struct ColorMaskData : BaseBlockData {
    float sAlpha = 0, eAlpha = 0;
    std::string color;
    FIELDS_AFTER(BaseBlockData, ColorMaskData, sAlpha, eAlpha, color)
};
struct PlayStoryAudioData : BaseBlockData {
    int32_t soundId = 0;
    FIELDS_AFTER(BaseBlockData, PlayStoryAudioData, soundId)
};
struct PlayStoryBgmData : BaseBlockData {
    int32_t soundId = 0;
    FIELDS_AFTER(BaseBlockData, PlayStoryBgmData, soundId)
};
// Same content as the audio and music blocks; the type (16, 17 or 19) and the class tell them
// apart.
struct PlayStoryVoiceData : BaseBlockData {
    int32_t soundId = 0;
    FIELDS_AFTER(BaseBlockData, PlayStoryVoiceData, soundId)
};
// The two flags are independent, and both start out false.
struct StopStoryAudioData : BaseBlockData {
    bool isStopAudio = false, isStopVoice = false;
    FIELDS_AFTER(BaseBlockData, StopStoryAudioData, isStopAudio, isStopVoice)
};
struct AddUIEffectData : BaseBlockData {
    int32_t effectId = 0;
    Floats offset;
    FIELDS_AFTER(BaseBlockData, AddUIEffectData, effectId, offset)
};
struct TurnDirectionData : BaseBlockData {
    float angle = 0;
    FIELDS_AFTER(BaseBlockData, TurnDirectionData, angle)
};
struct SceneMaskData : BaseBlockData {
    float fadeInTime = 0, fadeOutTime = 0;
    FIELDS_AFTER(BaseBlockData, SceneMaskData, fadeInTime, fadeOutTime)
};

enum class CameraTargetType : int32_t { None = 0, Pos = 1, Object = 2 };
enum class CameraPathControlPointType : int32_t { Aligned = 0, Free = 1 };

// The lists for the points run in parallel, so adding or removing a point means changing all five.
// New(3) puts three elements in each.
struct CameraPathData : BaseBlockData {
    // Kept as a plain number, so a value that the enum lacks survives reading and must be expected
    // by users.
    int32_t targetType = 0;    // CameraTargetType
    int32_t roleTargetIndex = 0;
    Floats targetPos, offsetPos;
    std::vector<Floats> pos, rot, controlPoint1, controlPoint2;    // one element for each point
    std::vector<int32_t> controlPointType;                         // CameraPathControlPointType
    FIELDS_AFTER(BaseBlockData, CameraPathData, targetType, roleTargetIndex, targetPos, offsetPos, pos, rot,
                 controlPoint1, controlPoint2, controlPointType)
    static std::shared_ptr<CameraPathData> New(int32_t pointCount);    // makes a straight path of at least two points
};

struct StoryConfig : VxConfig {
    std::shared_ptr<TargetData> typeTarget;                    // null: unknown type; all blocks are then BaseBlockData
    std::vector<std::shared_ptr<BaseBlockData>> typeBlocks;    // each an object of its type's class
    // Lists no members, because the class of the target and of the blocks depends on the data;
    // ProcessOnLoad fills both by hand.
    FIELDS(StoryConfig)
    void ProcessOnLoad(const Value& node) override;
};

}
