#include "entities/EntityUtil.h"

#include <map>
#include <set>
#include <unordered_map>

#include "base/OrderedMap.h"
#include "base/Text.h"
#include "components/VxAnimation.h"
#include "engine/physics/NavMesh.h"
#include "entities/ActionBoxes.h"
#include "entities/StateNames.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    auto& states = *new std::unordered_map<std::string, int32_t, TextHash, std::equal_to<>>;    // by motion
    auto& notCrossFaded = *new std::set<int32_t>;
    bool knowsCrossFades = false;
    using ActionKey = std::tuple<int32_t, int32_t, std::string>;    // ride, model, action
    auto& actionKeys = *new std::map<ActionKey, std::vector<KeyData>, std::less<>>;
    auto& bulletKeys = *new std::map<int32_t, std::vector<KeyData>>;    // by bullet
    auto& actionBoxes = *new std::map<ActionKey, std::shared_ptr<const ActionBoxes>, std::less<>>;
    auto& bulletBoxes = *new std::map<int32_t, std::shared_ptr<const ActionBoxes>>;

    // The kept value for a motion; calculated with `make` when it is first asked for.
    template <class T, class Make> T& OfAction(std::map<ActionKey, T, std::less<>>& known, int32_t model,
                                               const FlxMap& motionConfig, int32_t rideId, Make&& make) {
        FlxText name = motionConfig["name"].AsString();
        auto found = known.find(std::tuple<int32_t, int32_t, std::string_view>(rideId, model, name));
        if (found == known.end()) found = known.emplace(ActionKey(rideId, model, name), make()).first;
        return found->second;
    }

    template <size_t N>
    void AddFrames(std::vector<KeyData>& list, const FlxMap& row, const std::array<FrameArray, N>& arrays) {
        for (auto& array : arrays) {
            FlxVector frames = row[array.name].AsVector();
            for (int32_t i = 0; i < frames.length(); ++i)
                EntityUtil::AddKeyFrame(list, array.type, frames[i].AsMap()["time"].AsFloat(), i);
        }
    }
}

void EntityUtil::ClearAll() {
    ClearFights();
    states.clear();
    notCrossFaded.clear();
    knowsCrossFades = false;
    actionKeys.clear();
    bulletKeys.clear();
    actionBoxes.clear();
    bulletBoxes.clear();
}

std::vector<std::string> EntityUtil::GetMotion(int32_t stateID) {
    FlxVector names =
        ConfigHelper::GetFlxConfig("state_motion_map", StateNames::GetStateName(stateID))["motionName"].AsVector();
    std::vector<std::string> motions;
    for (int32_t i = 0; i < names.length(); ++i) motions.push_back(names[i].AsString());
    return motions;
}

int32_t EntityUtil::GetState(std::string_view motionName) {
    if (states.empty()) {
        FlxMap rows = ConfigHelper::GetFlxConfigValue("state_motion_map").AsMap();
        for (int32_t i = 0; i < rows.length(); ++i) {
            FlxMap row = rows.ValueAt(i).AsMap();
            int32_t state = StateNames::GetStateID(row["state"].AsString());
            FlxVector names = row["motionName"].AsVector();
            for (int32_t j = 0; j < names.length() && state > 0; ++j) states.try_emplace(names[j].AsString(), state);
        }
    }
    auto found = states.find(motionName);
    return found == states.end() ? 0 : found->second;
}

bool EntityUtil::IsCrossFade(int32_t state) {
    if (!knowsCrossFades) {
        knowsCrossFades = true;
        for (auto& name : Split(ParamConfigHelper::GetString("notCrossFadeState"), "-"))
            notCrossFaded.insert(StateNames::GetStateID(name));
    }
    return !notCrossFaded.contains(state);
}

void EntityUtil::AddKeyFrame(std::vector<KeyData>& list, KeyFrameType type, float time, int32_t index) {
    list.push_back({type, time, false, index});
}
void EntityUtil::CreateActionFrame(std::vector<KeyData>& list, const FlxMap& motionConfig) {
    AddFrames(list, motionConfig, ACTION_FRAMES);
}
void EntityUtil::CreateBulletFrame(std::vector<KeyData>& list, const FlxMap& motionConfig) {
    AddFrames(list, motionConfig, BULLET_FRAMES);
}

void EntityUtil::AddActionKey(int32_t model, const FlxMap& motionConfig, VxAnimation& animation, int32_t rideId) {
    if (motionConfig.length() == 0) return animation.SetKeyData({});
    animation.SetKeyData(OfAction(actionKeys, model, motionConfig, rideId, [&] {
        std::vector<KeyData> keys;
        CreateActionFrame(keys, motionConfig);
        return keys;
    }));
}

void EntityUtil::AddBulletKey(int32_t bullet, const FlxMap& bulletRow, VxAnimation& animation) {
    if (bulletRow.length() == 0) return animation.SetKeyData({});
    auto [known, isNew] = bulletKeys.try_emplace(bullet);
    if (isNew) CreateBulletFrame(known->second, bulletRow);
    animation.SetKeyData(known->second);
}

ActionBoxes::ActionBoxes(const FlxMap& row) {
    FlxVector checkRows = row["checkBox"].AsVector(), hitRows = row["hitBox"].AsVector();
    for (int32_t i = 0; i < checkRows.length(); ++i) checks.emplace_back(checkRows[i].AsMap());
    for (int32_t i = 0; i < hitRows.length(); ++i)
        hits.push_back(std::make_shared<const HitBoxStruct>(hitRows[i].AsMap()));
}

std::shared_ptr<const ActionBoxes> EntityUtil::GetActionBoxes(int32_t model, const FlxMap& motionConfig,
                                                              int32_t rideId) {
    return OfAction(actionBoxes, model, motionConfig, rideId,
                    [&] { return std::make_shared<const ActionBoxes>(motionConfig); });
}

std::shared_ptr<const ActionBoxes> EntityUtil::GetBulletBoxes(int32_t bullet, const FlxMap& bulletRow) {
    auto& known = bulletBoxes[bullet];
    if (!known) known = std::make_shared<const ActionBoxes>(bulletRow);
    return known;
}

bool EntityUtil::CanReach(const Vector3& sourcePosition, const Vector3& targetPosition, float checkDis,
                          Vector3& lastPosition) {
    static NavPath& path = *new NavPath;
    bool isWay = NavMesh::FindPath(sourcePosition, targetPosition, NavMesh::ALL_AREAS, path);
    if (!path.corners.empty()) {
        lastPosition = path.corners.back();
        Vector3 rest = targetPosition - lastPosition;
        rest.y = 0;
        return isWay && path.status == NavPath::Complete && SqrLength(rest) < 1e-10f;
    }
    Vector3 target = targetPosition, way = sourcePosition - target;
    std::optional<Vector3> edge = NavMesh::ClosestEdge(target);
    if (checkDis > 0 && !edge) {
        float length = Distance(sourcePosition, target);
        Vector3 step = length > 1e-5f ? way * (checkDis / length) : Vector3();
        for (int i = 0; i < 11 && !edge; ++i) edge = NavMesh::ClosestEdge(target += step);
    }
    lastPosition = edge.value_or(sourcePosition);
    return false;
}

}
