#include "engine/motion/Skeleton.h"

#include "engine/drawing/Renderer.h"
#include "engine/motion/MotionMixer.h"

namespace Orvane {

namespace {
    uint32_t lastVersion = 0;    // no two skeletons share one
    // The objects below the figure, used by Link alone.
    std::vector<Transform*>& below = *new std::vector<Transform*>;
}

void Skeleton::Bone::Add(Quaternion more, float share) {
    turn += more * (glm::dot(turn, more) < 0 ? -share : share);
    weight += share;
}

bool Skeleton::UpdateBones() {
    if (mVersion != 0 && mTreeVersion == transform().treeVersion()) return false;
    mTreeVersion = transform().treeVersion();
    mVersion = ++lastVersion;
    std::erase_if(mBones, [&](auto& bone) { return !bone.transform || !bone.transform->IsChildOf(transform()); });
    mRoot = Find(ClipTracks::ROOT, std::hash<std::string_view>()(ClipTracks::ROOT));
    mReach = -1;
    return true;
}

float Skeleton::reach() const {
    constexpr float STRETCH = 1.5f;    // motions reach further than the body at rest
    float scale = glm::length(Vector3(transform().localToWorld()[1]));
    if (mReach <= 0 && scale > 0) {    // it may still have been without a mesh
        mReach = 0;
        for (Renderer* renderer : object().GetComponentsInChildren<Renderer>(true)) {
            Bounds bounds = renderer->bounds();
            float far = Distance(bounds.center, transform().position()) + glm::length(bounds.extents);
            mReach = std::max(mReach, far * STRETCH / scale);
        }
    }
    return mReach * scale;
}

void Skeleton::Begin() {
    UpdateBones();
    for (auto& bone : mBones) {
        bone.turn = Quaternion(0, 0, 0, 0);
        bone.weight = 0;
    }
    mPlace = {};
}

void Skeleton::Add(const ClipTracks& tracks, Links& links, float time, float weight) {
    if (links.version != mVersion) Link(tracks, links);
    auto at = tracks.At(time);
    for (size_t i = 0; i < links.bones.size(); ++i)
        if (links.bones[i] >= 0) mBones[size_t(links.bones[i])].Add(tracks.Turn(i, at), weight);
    if (tracks.movesRoot()) mPlace += tracks.Place(at) * weight;
}

void Skeleton::AddHeld(float weight) {
    for (auto& bone : mBones) bone.Add(bone.heldTurn, weight);
    mPlace += mHeldPlace * weight;
}

void Skeleton::Show() {
    if (mRoot >= 0) mBones[size_t(mRoot)].transform->set_localPosition(mBones[size_t(mRoot)].rest.place + mPlace);
    for (auto& bone : mBones) {
        if (bone.weight < 0.9999f) bone.Add(bone.rest.turn, 1 - bone.weight);
        bone.transform->set_localRotation(glm::normalize(bone.turn));
    }
}

bool Skeleton::Hold() {
    for (auto& bone : mBones)
        if (bone.transform) bone.heldTurn = bone.transform->localRotation();
    if (mRoot >= 0)
        if (Bone& root = mBones[size_t(mRoot)]; root.transform)
            mHeldPlace = root.transform->localPosition() - root.rest.place;
    return !mBones.empty();
}

Skeleton::Rest Skeleton::RestOf(const Transform& transform) {
    if (auto* skeleton = transform.object().GetComponentInParent<Skeleton>())
        for (auto& bone : skeleton->mBones)
            if (bone.transform.get() == &transform) return bone.rest;
    return {transform.localPosition(), transform.localRotation()};
}

int Skeleton::Find(std::string_view name, size_t hash) const {
    for (size_t i = 0; i < mBones.size(); ++i)
        if (mBones[i].hash == hash && mBones[i].transform->object().name == name) return int(i);
    return -1;
}

void Skeleton::Gather(const Transform& from) {
    for (Transform* child : from.children()) {
        if (child->object().GetComponent<MotionMixer>()) continue;
        below.push_back(child);
        Gather(*child);
    }
}

void Skeleton::Link(const ClipTracks& tracks, Links& links) {
    below.clear();
    auto find = [&](std::string_view name, size_t hash) {
        if (int known = Find(name, hash); known >= 0) return known;
        if (below.empty()) Gather(transform());
        auto found = std::find_if(below.begin(), below.end(), [&](Transform* t) { return t->object().name == name; });
        if (found == below.end()) return -1;
        Bone& bone = mBones.emplace_back();
        bone.transform = *found;
        bone.hash = hash;
        bone.rest = {(*found)->localPosition(), (*found)->localRotation()};
        bone.heldTurn = bone.rest.turn;
        return int(mBones.size() - 1);
    };
    links.version = mVersion;
    links.bones.clear();
    for (auto& track : tracks.tracks()) links.bones.push_back(find(track.bone, track.hash));
    if (tracks.movesRoot() && mRoot < 0)
        mRoot = find(ClipTracks::ROOT, std::hash<std::string_view>()(ClipTracks::ROOT));
}

}
