#pragma once
#include "engine/motion/ClipTracks.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// The bones below an object that motions move, and how they rest, that is, stand when no motion moves them. Whoever
// moves them first adds this component; a copy of the object has the same rest, whatever pose the original was in. Bones
// below another player of motions belong to that one.
class Skeleton : public Component {
public:
    static Skeleton& Of(SceneObject& figure) { return *figure.GetOrAddComponent<Skeleton>(); }

    // Which bone each track of a clip moves. Kept by whoever plays the clip, and found anew when the tree has changed.
    struct Links {
        std::vector<int> bones;    // index in mBones for each track; -1: there is no such bone
        uint32_t version = 0;
    };

    // Blends poses: Begin, Add for each (the weights sum to 1), Show. One skeleton at a time. Bones that a clip doesn't
    // name rest in its pose.
    void Begin();
    void Add(const ClipTracks& tracks, Links& links, float time, float weight);
    void AddHeld(float weight);    // adds the pose of the last Hold
    void Show();

    bool Hold();            // remembers how the bones stand; false when no motion has moved them since Rebind
    bool UpdateBones();     // true when the tree has changed since it was called last
    float reach() const;    // how far the figure may reach from its object, in metres; 0: nothing of it is drawn
    void Rebind() { mVersion = 0, mIsMoved = false; }    // finds all bones anew and forgets how they stood

    struct Rest {
        Vector3 place;
        Quaternion turn;
    };
    static Rest RestOf(const Transform& bone);    // for a bone that no motion has moved: as it stands

    template <class F> static void Fields(F& field) { field("bones", &Skeleton::mBones); }
    Skeleton() = default;
    Skeleton(const Skeleton& other)
        : Component(other),
          mBones(other.mBones),
          mStances(other.mStances),
          mRoot(other.mRoot),
          mIsMoved(other.mIsMoved) {}

private:
    struct Stance {
        size_t hash;    // of the bone's name
        Rest rest;
        Quaternion heldTurn;
    };
    void Link(const ClipTracks& tracks, Links& links);
    int Find(std::string_view name, size_t hash) const;
    void Gather(const Transform& from);

    std::vector<Ref<Transform>> mBones;
    // Of each bone; not with mBones, since a motion that moves all bones reads no stance.
    std::vector<Stance> mStances;
    int mRoot = -1;               // the bone that also changes its place
    mutable float mReach = -1;    // reach() without the object's scale; 0 or below: not measured yet
    Vector3 mHeldPlace;
    bool mIsMoved = false;    // by a motion, since Rebind
    uint32_t mTreeVersion = 0;
    uint32_t mVersion = 0;    // Links with another version have to be found anew; 0: all have
};

}
