#pragma once
#include <array>

#include "base/Fields.h"
#include "engine/drawing/AnimationCurve.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Sprite.h"

namespace Orvane {

// Sparks, smoke, dust and rings: many small pictures, each with a short life of its own. It steps once a frame, in game
// time; two runs of one scene are the same to the last particle. Its material gives shader and texture.
class ParticleSystem : public Renderer {
public:
    float duration = 5;    // seconds that it emits; if it loops, of one round
    bool isLooping = true;
    bool playOnAwake = true;    // each time it becomes active
    float simulationSpeed = 1;
    float time = 0;    // seconds since its round began; set to 0, it begins anew
    int maxParticles = 1000;
    bool isWorld = false;    // particles stay behind when the object moves

    AnimationCurve rateOverTime = 10;       // particles a second; the duration is from 0 to 1 on the curve
    AnimationCurve rateOverDistance = 0;    // particles for each metre that the object moves; the same
    float rateOverTimeMultiplier = 1, rateOverDistanceMultiplier = 1;

    struct Burst {
        float time = 0;
        int min = 0, max = 0;    // how many particles, by chance between the two
        int cycles = 1;
        float interval = 0;    // seconds between the cycles
        FIELDS(Burst, time, min, max, cycles, interval)
    };
    std::vector<Burst> bursts;

    // Where particles begin and which way they fly, in the object's own space.
    struct Origin {
        enum Kind { Point, Cone, Sphere, Box };    // a cone opens upwards; from a point and a box they fly straight up
        Kind kind = Cone;
        float radius = 1;         // of a sphere, or of a cone's base
        float thickness = 1;      // 1: from all of the sphere or base, 0: only from its surface or rim
        float angle = 25;         // degrees between a cone's side and straight up; at 90 it is a flat ring
        Vector3 size{1, 1, 1};    // of a box
        FIELDS(Origin, kind, radius, thickness, angle, size)
    };
    Origin shape;

    // By chance between the two. In sources a number, or [min, max].
    struct Range {
        float min = 0, max = 0;
        Range() = default;
        Range(float always) : min(always), max(always) {}
        Range(float min, float max) : min(min), max(max) {}
        bool ReadFrom(const Value& source);
    };
    Range startLifetime = 5;    // seconds
    Range startSpeed = 5;       // metres a second
    Range startSize = 1;        // metres
    Range startRotation;        // degrees, clockwise
    Range spin;                 // degrees a second
    Color startColor;

    float gravity = 0;                       // metres a second by which they fall faster each second; below 0 they rise
    float drag = 0;                          // air: the share of its speed that a particle loses, a second
    AnimationCurve sizeOverLifetime = 1;     // factor of startSize; the lifetime is from 0 to 1 on the curve
    std::vector<Color> colorOverLifetime;    // factors of startColor, evenly spaced over the lifetime

    enum Look {
        Billboard,    // turned to the camera
        Upright,      // turned to the camera, but standing
        Streak,       // lies along its way, its texture flying to the right
        Solid         // a mesh, turned with the object
    };
    Look look = Billboard;
    float stretch = 1;                     // how many times as high as wide; of a streak, as long
    Asset<Mesh> mesh;                      // for Solid; a small one, since it is written anew for each particle
    std::vector<Asset<Sprite>> sprites;    // parts of the texture, one by chance; none: all of it

    void Play(bool withChildren = true);    // emits on from its time; if that had come to the end, anew
    // Emits no more. The particles live on; if it clears, they are gone, too, and the next Play begins anew.
    void Stop(bool withChildren = true, bool clears = false);
    void Pause(bool withChildren = true);    // nothing moves until Play
    void Clear(bool withChildren = true);
    // Calculates that many seconds at once, and pauses.
    void Simulate(float seconds, bool withChildren = true, bool restart = true);
    bool isPlaying() const { return !mRun.isPaused && (mRun.isEmitting || particleCount() > 0); }
    bool isEmitting() const { return mRun.isEmitting && !mRun.isPaused; }
    size_t particleCount() const { return mRun.particles.size() - mRun.dead; }

    const Mesh* Shape() const override { return nullptr; }
    Bounds bounds() const override;
    size_t QuadCount() const override;
    void WriteQuads(std::span<StreamVertex> corners, const Camera& camera) const override;

    void OnAwake() override { time = 0; }    // a copy begins anew
    void OnEnable() override;
    void OnDisable() override;

    template <class F> static void Fields(F& field) {
        Renderer::Fields(field);
        FIELDS_OF(ParticleSystem, duration, isLooping, playOnAwake, simulationSpeed, maxParticles, isWorld,
                  rateOverTime, rateOverDistance, rateOverTimeMultiplier, rateOverDistanceMultiplier, bursts, shape,
                  startLifetime, startSpeed, startSize, startRotation, spin, startColor, gravity, drag,
                  sizeOverLifetime, colorOverLifetime, look, stretch, mesh, sprites)
    }

protected:
    void OnActiveChanged() override;

private:
    struct Particle {
        Vector3 position, velocity;    // in the world, or in the object's own space
        float age, aging;              // age: from 0 to 1 of its lifetime; aging: how much that grows in a second
        float size, rotation, spin;    // in radians
        uint32_t sprite;
        bool IsDead() const { return !(age < 1); }
    };

    // Size and colour over a lifetime as a table, since curves are slow to read. Made again when they change.
    static constexpr size_t STEPS = 128;
    struct Table {
        std::vector<AnimationCurve::Key> keys;
        std::vector<Color> colors;
        Color color;
        struct Step {
            float size, growth;    // at an age in this step the size is size + growth * age
            Color32 tint;
        };
        std::array<Step, STEPS> steps{};
        float largest = 0;
    };
    using Part = std::array<Vector2, 4>;    // of the texture: its corners, as those of a quad

    struct Run {
        std::vector<Particle> particles;    // in the order of their beginning, or what overlaps would flicker
        size_t dead = 0;                    // how many particles are dead; they are removed when they are many
        Table table;
        Vector3 reach;        // from the object to the middles of the farthest particles, in the same space as they
        float largest = 0;    // the largest size of a particle at its start
        bool isEmitting = false, isPaused = false;
        bool resumes = false;    // while it is disabled on an active object: emits when it is enabled again
        bool isFresh = false;    // has begun since the last step
        Vector3 lastPlace;       // of the object at the last step
        float due = 0;           // the part of the next particle that is due already, below 1
        uint32_t seed = ++sSeeds * 2654435761u, chance = seed;
        size_t index = 0;    // among all that are active
    };

    template <class F> void ForAll(bool withChildren, F&& call);
    static void StepAll();
    void Step(float seconds);
    void Move(float seconds);
    void Emit(float seconds);
    void Emit(size_t count, float oldest, float youngest, const Vector3& speed);
    void FillTable();
    void WriteMesh(StreamVertex* corner, const Particle& particle, const Vector3& place, float size, Color32 color,
                   const Part& part) const;
    float Chance() { return float((mRun.chance = mRun.chance * 1664525 + 1013904223) >> 8) / 16777216; }
    float Chance(const Range& range) { return Lerp(range.min, range.max, Chance()); }

    Uncopied<Run> mRun;
    static inline uint32_t sSeeds = 0;    // in the order of creation
    static std::vector<ParticleSystem*>& sActive;
};

}
