#pragma once
#include "engine/motion/ClipTracks.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// The bones below an object that motions move, and how they rest. Whoever moves them first adds it; a copy of the
// object knows the same rest, however the original stood. What is below another player of motions belongs to that one.
class Skeleton : public Component {
public:
    static Skeleton& Of(SceneObject& figure) { return *figure.GetOrAddComponent<Skeleton>(); }

    // Where the tracks of a clip lead, kept by whoever plays it and found anew when the tree has changed.
    struct Links {
        std::vector<int> bones;    // -1: there is none
        uint32_t version = 0;
    };

    // One pose out of several, whose weights make 1: Begin, an Add for each, Show, and only then another skeleton's.
    // Bones that a clip doesn't name rest in it.
    void Begin();
    void Add(const ClipTracks& tracks, Links& links, float time, float weight);
    void AddHeld(float weight);    // the pose of the last Hold
    void Show();

    bool Hold();            // remembers how the bones stand; false when no motion ever moved them
    bool UpdateBones();     // true when the tree has changed since it was called last
    float reach() const;    // how far from the object what is drawn of it may be, in metres; 0: nothing is drawn
    void Rebind() { mVersion = 0; }

    struct Rest {
        Vector3 place;
        Quaternion turn;
    };
    static Rest RestOf(const Transform& bone);    // as it stands when no motion ever moved it

    template <class F> static void Fields(F& field) { field("bones", &Skeleton::mBones); }
    Skeleton() = default;
    Skeleton(const Skeleton& other)
        : Component(other), mBones(other.mBones), mStances(other.mStances), mRoot(other.mRoot) {}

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
    std::vector<Stance> mStances;    // of each bone; apart, since a motion that moves all bones reads none of them
    int mRoot = -1;                  // the bone that also changes its place
    mutable float mReach = -1;       // without the object's scale; up to 0: to be measured
    Vector3 mHeldPlace;
    uint32_t mTreeVersion = 0;
    uint32_t mVersion = 0;    // of the links that still hold; 0: none
};

}
