#pragma once
#include <string_view>
#include <vector>

#include "base/Life.h"
#include "base/Vector.h"
#include "engine/objects/TransformList.h"

namespace Orvane {

class SceneObject;
class TransformWatch;

// Where an object stands, and its place in the tree of objects.
class Transform : public Living {
public:
    SceneObject& object() const { return mObject; }

    Vector3 position() const { return Vector3(localToWorld()[3]); }
    Quaternion rotation() const;
    Vector3 eulerAngles() const { return ToEuler(rotation()); }
    Vector3 lossyScale() const;
    void set_position(const Vector3& position);
    void set_rotation(const Quaternion& rotation);
    void set_eulerAngles(const Vector3& degrees) { set_rotation(FromEuler(degrees)); }

    const Vector3& localPosition() const { return mPosition; }
    const Quaternion& localRotation() const { return mRotation; }
    const Vector3& localScale() const { return mScale; }
    Vector3 localEulerAngles() const { return ToEuler(mRotation); }
    void set_localPosition(const Vector3& position) {
        mPosition = position;
        ++mPlacings;
        Moved();
    }
    void set_localRotation(const Quaternion& rotation) {
        mRotation = rotation;
        Moved();
    }
    void set_localScale(const Vector3& scale) {
        mScale = scale;
        Moved();
    }
    void set_localEulerAngles(const Vector3& degrees) { set_localRotation(FromEuler(degrees)); }

    Vector3 forward() const { return rotation() * FORWARD; }
    Vector3 up() const { return rotation() * UP; }
    Vector3 right() const { return rotation() * RIGHT; }
    void set_forward(const Vector3& forward) { set_rotation(LookRotation(forward)); }
    void LookAt(const Vector3& point) { set_rotation(LookRotation(point - position())); }
    void Rotate(const Vector3& degrees) { set_localRotation(mRotation * FromEuler(degrees)); }    // about its own axes
    void Translate(const Vector3& way) { set_position(position() + rotation() * way); }           // along its own axes

    const Matrix4& localToWorld() const {
        if (mCheckedAt != sMoves) Refresh();
        return mWorld;
    }
    Matrix4 worldToLocal() const { return glm::inverse(localToWorld()); }
    Vector3 TransformPoint(const Vector3& p) const { return Orvane::TransformPoint(localToWorld(), p); }
    Vector3 TransformVector(const Vector3& v) const { return Orvane::TransformVector(localToWorld(), v); }
    Vector3 TransformDirection(const Vector3& d) const { return rotation() * d; }    // without scale
    Vector3 InverseTransformPoint(const Vector3& p) const { return Orvane::TransformPoint(worldToLocal(), p); }
    Vector3 InverseTransformVector(const Vector3& v) const { return Orvane::TransformVector(worldToLocal(), v); }
    Vector3 InverseTransformDirection(const Vector3& d) const { return glm::inverse(rotation()) * d; }

    Transform* parent() const { return mParent; }
    Transform& root();
    void SetParent(Transform* parent, bool keepWorld = true);
    bool IsChildOf(const Transform& other) const;    // at any depth; itself counts

    // Children in order; those that are to be destroyed are not among them.
    size_t childCount() const { return children().size(); }
    Transform* GetChild(size_t index) const { return index < childCount() ? children()[index] : nullptr; }
    const std::vector<Transform*>& children() const { return mChildren.Read(); }
    size_t siblingIndex() const;
    void SetSiblingIndex(size_t index);
    Transform* Find(std::string_view path) const;    // a child by name, or "a/b"; inactive ones too

    uint32_t version() const {    // another number after each move of it or of a parent
        localToWorld();
        return uint32_t(mMovedAt);
    }
    uint32_t placings() const { return mPlacings; }          // how often its own local position was set
    uint32_t treeVersion() const { return mTreeVersion; }    // another number after each change of who is below it

private:
    friend class SceneObject;
    friend class Scenes;
    friend class TransformWatch;
    explicit Transform(SceneObject& object) : mObject(object) {}
    void Moved();
    void Refresh() const;    // its matrix, after any transform has moved
    void TellWatches();      // puts the watches on it and on all below it on their lists
    void MarkWatched();
    TransformList& Siblings() const;
    void JoinSiblings();    // as the last
    void LeaveSiblings();
    void TreeChanged();    // another treeVersion() for all above it

    // All moves are numbered. One only takes its number, however much is below; whoever asks where a transform is in
    // the world looks then whether a parent has moved since. What motions write comes first, to lie in one cache line.
    static inline uint64_t sMoves = 0;
    Transform* mParent = nullptr;
    mutable uint64_t mMovedAt = ++sMoves;    // its last move, or that of a parent, as far as somebody has looked
    mutable uint64_t mCheckedAt = 0;         // the last of all moves when its matrix was found to be right
    Quaternion mRotation;
    bool mIsWatched = false;    // there may be a watch on it or below
    Vector3 mPosition;
    Vector3 mScale{1, 1, 1};
    mutable Matrix4 mWorld{1};
    uint32_t mPlacings = 0;
    uint32_t mTreeVersion = 0;
    TransformWatch* mWatches = nullptr;    // the first of those that are told when it moves
    SceneObject& mObject;
    TransformList mChildren;
};

}
