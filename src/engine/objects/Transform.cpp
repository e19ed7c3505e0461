#include "engine/objects/Transform.h"

#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TransformWatch.h"

namespace Orvane {

namespace {
    // Turns a position in the world into one below the parent. Along an axis that the parent scales to 0 it is 0.
    Vector3 PlaceBelow(const Transform& parent, const Vector3& position) {
        bool canInvert = std::isnormal(glm::determinant(glm::mat3(parent.localToWorld())));
        if (canInvert) return parent.InverseTransformPoint(position);
        Vector3 place = parent.InverseTransformDirection(position - parent.position()), scale = parent.lossyScale();
        for (int i = 0; i < 3; ++i) place[i] = scale[i] == 0 ? 0 : place[i] / scale[i];
        return place;
    }
}

void Transform::Moved() {
    bool hasTold = mMovedAt > mCheckedAt;    // it has told its watches, and nobody has asked for its matrix since
    mMovedAt = ++sMoves;
    if (mIsWatched && !hasTold) TellWatches();
}

void Transform::TellWatches() {
    for (TransformWatch* watch = mWatches; watch; watch = watch->mNext) watch->Changed();
    mIsWatched = mWatches;
    for (Transform* child : children()) {
        if (child->mIsWatched) child->TellWatches();
        mIsWatched |= child->mIsWatched;
    }
}

void Transform::MarkWatched() {
    for (Transform* at = this; at && !at->mIsWatched; at = at->mParent) at->mIsWatched = true;
}

void Transform::Refresh() const {
    if (mParent) {
        mParent->localToWorld();
        mMovedAt = std::max(mMovedAt, mParent->mMovedAt);
    }
    if (mMovedAt > mCheckedAt) {
        Matrix4 local = Trs(mPosition, mRotation, mScale);
        mWorld = mParent ? mParent->mWorld * local : local;
    }
    mCheckedAt = sMoves;
}

Quaternion Transform::rotation() const { return mParent ? mParent->rotation() * mRotation : mRotation; }

Vector3 Transform::lossyScale() const {
    Matrix4 scale = glm::mat4_cast(glm::inverse(rotation())) * localToWorld();
    return {scale[0][0], scale[1][1], scale[2][2]};
}

void Transform::set_position(const Vector3& position) {
    set_localPosition(mParent ? PlaceBelow(*mParent, position) : position);
}

void Transform::set_rotation(const Quaternion& rotation) {
    set_localRotation(mParent ? glm::inverse(mParent->rotation()) * rotation : rotation);
}

Transform& Transform::root() { return mParent ? mParent->root() : *this; }

bool Transform::IsChildOf(const Transform& other) const {
    for (const Transform* at = this; at; at = at->mParent)
        if (at == &other) return true;
    return false;
}

TransformList& Transform::Siblings() const { return mParent ? mParent->mChildren : mObject.mScene->mRoots; }

void Transform::JoinSiblings() {
    Siblings().Add(this);
    TreeChanged();
}

void Transform::LeaveSiblings() {
    Siblings().Remove(this);
    TreeChanged();
}

void Transform::TreeChanged() {
    for (Transform* at = mParent; at; at = at->mParent) ++at->mTreeVersion;
}

void Transform::SetParent(Transform* parent, bool keepWorld) {
    if (parent == mParent || (parent && parent->IsChildOf(*this))) return;
    Vector3 position = this->position(), scale = lossyScale();
    Quaternion rotation = this->rotation();
    mObject.mIsDoomed ? void(Siblings().Read()) : LeaveSiblings();
    mParent = parent;
    if (parent) mObject.SetScene(*parent->mObject.mScene);
    if (!mObject.mIsDoomed) JoinSiblings();
    if (keepWorld) {
        mPosition = parent ? PlaceBelow(*parent, position) : position;
        ++mPlacings;
        mRotation = parent ? glm::inverse(parent->rotation()) * rotation : rotation;
        Vector3 around = parent ? parent->lossyScale() : Vector3(1);
        for (int i = 0; i < 3; ++i)    // below a parent of size 0 it keeps its scale in the world
            if (scale[i] != 0) mScale[i] = around[i] == 0 ? scale[i] : scale[i] / around[i];
    }
    if (mIsWatched && parent) parent->MarkWatched();
    Moved();
    mObject.RefreshActive();
}

size_t Transform::siblingIndex() const {
    auto& siblings = Siblings().Read();
    return size_t(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Transform::SetSiblingIndex(size_t index) {
    if (!mObject.mIsDoomed) Siblings().Move(this, index);
}

Transform* Transform::Find(std::string_view path) const {
    size_t slash = path.find('/');
    for (Transform* child : children()) {
        if (child->mObject.name != path.substr(0, slash)) continue;
        if (slash == path.npos) return child;
        if (Transform* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

}
