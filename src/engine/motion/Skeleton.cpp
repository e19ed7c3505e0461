#include "engine/motion/Skeleton.h"

#include "engine/drawing/Renderer.h"
#include "engine/motion/MotionMixer.h"
#include "engine/objects/Fetch.h"

namespace Orvane {

namespace {
    uint32_t lastVersion = 0;    // no two skeletons share one
    // The objects below the figure, used by Link alone.
    std::vector<Transform*>& below = *new std::vector<Transform*>;

    // The pose between Begin and Show, the sum so far. All skeletons use the same memory for it.
    struct Turn {
        Quaternion sum{0, 0, 0, 0};
        float weight = 0;
        void Add(Quaternion more, float share) {
            sum += more * (glm::dot(sum, more) < 0 ? -share : share);
            weight += share;
        }
    };
    std::vector<Turn>& turns = *new std::vector<Turn>;    // of each bone
    Vector3 place;                                        // of the root, from where it rests
}

bool Skeleton::UpdateBones() {
    if (mVersion != 0 && mTreeVersion == transform().treeVersion()) return false;
    mTreeVersion = transform().treeVersion();
    mVersion = ++lastVersion;
    size_t kept = 0;
    for (size_t i = 0; i < mBones.size(); ++i) {
        if (!mBones[i] || !mBones[i]->IsChildOf(transform())) continue;
        mBones[kept] = mBones[i];
        mStances[kept++] = mStances[i];
    }
    mBones.resize(kept);
    mStances.resize(kept);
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
    for (auto& bone : mBones) Fetch(bone.get());
    turns.assign(mBones.size(), {});
    place = {};
}

void Skeleton::Add(const ClipTracks& tracks, Links& links, float time, float weight) {
    if (links.version != mVersion) Link(tracks, links);
    auto at = tracks.At(time);
    for (size_t i = 0; i < links.bones.size(); ++i)
        if (links.bones[i] >= 0) turns[size_t(links.bones[i])].Add(tracks.Turn(i, at), weight);
    if (tracks.movesRoot()) place += tracks.Place(at) * weight;
}

void Skeleton::AddHeld(float weight) {
    for (size_t i = 0; i < turns.size(); ++i) turns[i].Add(mStances[i].heldTurn, weight);
    place += mHeldPlace * weight;
}

void Skeleton::Show() {
    mIsMoved = true;
    if (mRoot >= 0) mBones[size_t(mRoot)]->set_localPosition(mStances[size_t(mRoot)].rest.place + place);
    for (size_t i = 0; i < mBones.size(); ++i) {
        if (turns[i].weight < 0.9999f) turns[i].Add(mStances[i].rest.turn, 1 - turns[i].weight);
        mBones[i]->set_localRotation(glm::normalize(turns[i].sum));
    }
}

bool Skeleton::Hold() {
    for (size_t i = 0; i < mBones.size(); ++i)
        if (mBones[i]) mStances[i].heldTurn = mBones[i]->localRotation();
    if (mRoot >= 0 && mBones[size_t(mRoot)])
        mHeldPlace = mBones[size_t(mRoot)]->localPosition() - mStances[size_t(mRoot)].rest.place;
    return mIsMoved;
}

Skeleton::Rest Skeleton::RestOf(const Transform& transform) {
    if (auto* skeleton = transform.object().GetComponentInParent<Skeleton>())
        for (size_t i = 0; i < skeleton->mBones.size(); ++i)
            if (skeleton->mBones[i].get() == &transform) return skeleton->mStances[i].rest;
    return {transform.localPosition(), transform.localRotation()};
}

int Skeleton::Find(std::string_view name, size_t hash) const {
    for (size_t i = 0; i < mBones.size(); ++i)
        if (mStances[i].hash == hash && mBones[i]->object().name == name) return int(i);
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
        Quaternion turn = (*found)->localRotation();
        mBones.push_back(*found);
        mStances.push_back({hash, {(*found)->localPosition(), turn}, turn});
        turns.emplace_back();
        return int(mBones.size() - 1);
    };
    links.version = mVersion;
    links.bones.clear();
    for (auto& track : tracks.tracks()) links.bones.push_back(find(track.bone, track.hash));
    if (tracks.movesRoot() && mRoot < 0)
        mRoot = find(ClipTracks::ROOT, std::hash<std::string_view>()(ClipTracks::ROOT));
}

}
