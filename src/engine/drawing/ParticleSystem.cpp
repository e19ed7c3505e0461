#include "engine/drawing/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr float SHORTEST = 0.01f;    // seconds of a round, and of its first step
    constexpr float SIMULATION_STEP = 1 / 30.0f;
}

std::vector<ParticleSystem*>& ParticleSystem::sActive = *new std::vector<ParticleSystem*>;

bool ParticleSystem::Range::ReadFrom(const Value& source) {
    bool isPair = source.size() == 2 && source[0].IsNumber() && source[1].IsNumber();
    if (isPair) *this = {source[0].ToFloat(), source[1].ToFloat()};
    else if (source.IsNumber()) *this = source.ToFloat();
    return isPair || source.IsNumber();
}

void ParticleSystem::OnActiveChanged() {
    static const bool hasJoined = (Frame::Add(Frame::EFFECTS, StepAll), true);
    (void)hasJoined;
    Renderer::OnActiveChanged();
    if (isActive()) {
        mRun.index = sActive.size();
        sActive.push_back(this);
    } else {
        sActive[mRun.index] = sActive.back();
        sActive[mRun.index]->mRun.index = mRun.index;
        sActive.pop_back();
    }
}

void ParticleSystem::OnEnable() {
    if (playOnAwake) time = 0;
    if (playOnAwake || mRun.resumes) Play(false);
}

void ParticleSystem::OnDisable() {
    bool resumes = isEmitting() && object().activeInHierarchy();
    Stop(false);
    Clear(false);
    mRun.resumes = resumes;
}

template <class F> void ParticleSystem::ForAll(bool withChildren, F&& call) {
    call(*this);
    if (!withChildren) return;
    for (Transform* child : transform().children())
        for (ParticleSystem* system : child->object().GetComponentsInChildren<ParticleSystem>()) call(*system);
}

void ParticleSystem::Play(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& system) {
        Run& run = system.mRun;
        if (!system.isActive()) return (void)(run.resumes = system.object().activeInHierarchy());
        if (!run.isEmitting && system.time >= std::max(system.duration, SHORTEST)) system.time = 0;
        run.isFresh |= !run.isEmitting || system.time == 0;
        run.isEmitting = true;
        run.isPaused = false;
    });
}

void ParticleSystem::Stop(bool withChildren, bool clears) {
    ForAll(withChildren, [clears](ParticleSystem& system) {
        system.mRun.isEmitting = system.mRun.isPaused = system.mRun.resumes = false;
        if (!clears) return;
        system.Clear(false);
        system.time = 0;
    });
}

void ParticleSystem::Pause(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& system) { system.mRun.isPaused = true; });
}

void ParticleSystem::Clear(bool withChildren) {
    ForAll(withChildren, [](ParticleSystem& system) {
        system.mRun.particles.clear();
        system.mRun.dead = 0;
        system.Changed();
        system.mRun.due = 0;
    });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart) {
    ForAll(withChildren, [=](ParticleSystem& system) {
        Run& run = system.mRun;
        if (restart) {
            system.Clear(false);
            system.time = 0;
            run.chance = run.seed;    // the same moment always looks the same
            run.isEmitting = true;
            run.lastPlace = system.transform().position();
        }
        run.isPaused = run.isFresh = false;
        for (float left = seconds; left > 0 && system.isPlaying(); left -= SIMULATION_STEP)
            system.Step(std::min(left, SIMULATION_STEP));
        run.isPaused = true;
    });
}

void ParticleSystem::StepAll() {
    for (ParticleSystem* system : sActive)
        if (system->isPlaying()) system->Step(Time::delta());
}

void ParticleSystem::Step(float seconds) {
    if (std::exchange(mRun.isFresh, false)) {    // time and way before it don't count
        seconds = std::min(seconds, SHORTEST);
        mRun.lastPlace = transform().position();
    }
    seconds *= std::max(simulationSpeed, 0.0f);
    FillTable();
    Move(seconds);
    if (mRun.isEmitting) Emit(seconds);
    Changed();    // its bounds
}

void ParticleSystem::Move(float seconds) {
    if (gravity != 0 || drag != 0) {
        Vector3 fall(0, -gravity * seconds, 0);
        if (!isWorld && gravity != 0) {
            glm::mat3 toWorld(transform().localToWorld());
            fall = glm::determinant(toWorld) == 0 ? Vector3() : glm::inverse(toWorld) * fall;
        }
        const float kept = std::exp(-drag * seconds);
        for (Particle& particle : mRun.particles) particle.velocity = (particle.velocity + fall) * kept;
    }
    const Vector3 middle = isWorld ? transform().position() : Vector3();
    Vector3 low = middle, high = middle;
    float largest = 0;
    mRun.dead = 0;
    for (Particle& particle : mRun.particles) {
        particle.age += particle.aging * seconds;
        if (particle.IsDead()) {
            ++mRun.dead;
            continue;
        }
        particle.position += particle.velocity * seconds;
        particle.rotation += particle.spin * seconds;
        low = glm::min(low, particle.position);
        high = glm::max(high, particle.position);
        largest = std::max(largest, particle.size);
    }
    mRun.reach = glm::max(high - middle, middle - low);
    mRun.largest = largest;
    if (mRun.dead <= mRun.particles.size() / 4) return;
    std::erase_if(mRun.particles, [](const Particle& particle) { return particle.IsDead(); });
    mRun.dead = 0;
}

void ParticleSystem::Emit(float seconds) {
    float length = std::max(duration, SHORTEST);
    if (!(seconds > 0) || !std::isfinite(seconds)) return;
    Vector3 way = transform().position() - std::exchange(mRun.lastPlace, transform().position());
    Vector3 speed = way / seconds;
    float metres = glm::length(speed);    // a second
    do {
        float part = std::clamp(length - time, 0.0f, seconds), share = time / length;
        mRun.due += part * (rateOverTime.Evaluate(share) * rateOverTimeMultiplier +
                            rateOverDistance.Evaluate(share) * rateOverDistanceMultiplier * metres);
        if (!(mRun.due > 0)) mRun.due = 0;    // also if a script has set a place or a rate that is no number
        auto due = size_t(std::min(mRun.due, float(std::max(maxParticles, 0))));
        Emit(due, seconds, seconds - part, speed);
        mRun.due = std::clamp(mRun.due - float(due), 0.0f, 1.0f);
        for (const Burst& burst : bursts)
            for (int i = 0; i < burst.cycles; ++i) {
                float at = burst.time + burst.interval * float(i);
                if (at < time || at >= time + part) continue;
                float age = seconds - (at - time);
                Emit(size_t(std::max(Lerp(float(burst.min), float(burst.max) + 1, Chance()), 0.0f)), age, age, speed);
            }
        time += part;
        seconds -= part;
        if (time < length) return;
        if (isLooping) time = 0;
        else mRun.isEmitting = false;
    } while (seconds > 0 && mRun.isEmitting);
}

// Adds particles that have begun in the course of this frame, each where the object was then, with its age of now.
void ParticleSystem::Emit(size_t count, float oldest, float youngest, const Vector3& speed) {
    size_t room = size_t(std::max(maxParticles, 0));
    room -= std::min(room, particleCount());
    const Matrix4& toWorld = transform().localToWorld();
    for (size_t i = 0; i < std::min(count, room); ++i) {
        float turn = Chance() * 2 * std::numbers::pi_v<float>, inner = 1 - shape.thickness;
        Vector3 around(std::cos(turn), 0, std::sin(turn)), place, direction = UP;
        if (shape.kind == Origin::Cone) {
            float out = std::sqrt(Lerp(inner * inner, 1, Chance())), tilt = shape.angle / DEGREES * out;
            place = around * (shape.radius * out);
            direction = around * std::sin(tilt) + UP * std::cos(tilt);
        } else if (shape.kind == Origin::Sphere) {
            float height = Chance() * 2 - 1;
            direction = around * std::sqrt(1 - height * height) + UP * height;
            place = direction * (shape.radius * std::cbrt(Lerp(inner * inner * inner, 1, Chance())));
        } else if (shape.kind == Origin::Box) place = (Vector3(Chance(), Chance(), Chance()) - 0.5f) * shape.size;

        const float seconds = Lerp(oldest, youngest, (float(i) + 0.5f) / float(count));
        Particle& particle = mRun.particles.emplace_back();
        particle.position = place;
        particle.velocity = direction * Chance(startSpeed);
        const float lifetime = Chance(startLifetime);
        particle.aging = 1 / lifetime;
        particle.age = particle.aging * seconds;
        particle.size = Chance(startSize);
        particle.rotation = Chance(startRotation) / DEGREES;
        particle.spin = Chance(spin) / DEGREES;
        particle.sprite = uint32_t(Chance() * float(sprites.size()));
        if (isWorld) {
            particle.position = TransformPoint(toWorld, place) - speed * seconds;
            particle.velocity = TransformVector(toWorld, particle.velocity);
            particle.size *= glm::length(Vector3(toWorld[0]));
        }
        particle.position += particle.velocity * seconds;
        if (!(lifetime > 0 && particle.age < 1)) {
            mRun.particles.pop_back();
            continue;
        }
        const Vector3 middle = isWorld ? transform().position() : Vector3();
        mRun.reach = glm::max(mRun.reach, glm::abs(particle.position - middle));
        mRun.largest = std::max(mRun.largest, particle.size);
    }
}

void ParticleSystem::FillTable() {
    Table& table = mRun.table;
    if (table.keys != sizeOverLifetime.keys || table.largest == 0) {
        table.keys = sizeOverLifetime.keys;
        float size = sizeOverLifetime.Evaluate(0);
        table.largest = std::max(size, 1e-6f);
        for (size_t i = 0; i < STEPS; ++i) {
            const float next = sizeOverLifetime.Evaluate(float(i + 1) / STEPS), growth = (next - size) * STEPS;
            table.steps[i].size = size - growth * float(i) / STEPS;
            table.steps[i].growth = growth;
            table.largest = std::max(table.largest, next);
            size = next;
        }
    }
    if (table.colors == colorOverLifetime && table.color == startColor) return;
    table.colors = colorOverLifetime;
    table.color = startColor;
    for (size_t i = 0; i < STEPS; ++i) {
        Vector4 color = startColor.ToVector();
        if (!table.colors.empty()) {
            float at = float(i) / STEPS * float(table.colors.size() - 1);
            auto before = size_t(at), after = std::min(before + 1, table.colors.size() - 1);
            color *= glm::mix(table.colors[before].ToVector(), table.colors[after].ToVector(), at - float(before));
        }
        table.steps[i].tint = Color{color.x, color.y, color.z, color.w};
    }
}

}
