#include "engine/drawing/Mesh.h"
#include "engine/motion/Animation.h"
#include "engine/motion/Animator.h"
#include "engine/motion/MotionPlayer.h"
#include "engine/objects/Scenes.h"
#include "engine/physics/NavAgent.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavObstacle.h"
#include "engine/physics/Physics.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/VideoPlayer.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/system/Settings.h"
#include "engine/system/Time.h"
#include "script/ScriptLibraries.h"
#include "scriptapi/EngineScript.h"
#include "scriptapi/ShownEvent.h"

namespace Orvane {

namespace {
    AnimationState* StateOf(MotionMixer* animation, const std::string& name) { return animation->Find(name); }
    void PlayState(Animator* animator, const std::string& state, int layer, float normalizedTime) {
        animator->Play(state, layer, normalizedTime);
    }

    void RegisterMotions() {
        Enum<WrapMode>("Orvane.WrapMode");
        Class<AnimationClip>("Orvane.AnimationClip")
            .Field<&AnimationClip::length>("length")
            .Field<&AnimationClip::wrapMode>("wrapMode");
        Class<AnimationState>("Orvane.AnimationState")
            .Field<&AnimationState::name>("name")
            .Field<&AnimationState::clip>("clip")
            .Field<&AnimationState::wrapMode>("wrapMode")
            .Field<&AnimationState::speed>("speed")
            .Field<&AnimationState::time>("time")
            .Property<&AnimationState::length>("length")
            .Property<&AnimationState::normalizedTime>("normalizedTime");
        Class<MotionMixer, Component>("Orvane.MotionMixer")
            .Method<&StateOf>("Find")
            .Method<As<bool(std::string_view) const>(&MotionMixer::IsPlaying)>("IsPlaying");
        Class<Animation, MotionMixer>("Orvane.Animation")
            .Field<&Animation::clip>("clip")
            .Field<&Animation::playAutomatically>("playAutomatically")
            .Method<&Animation::AddClip>("AddClip(clip, name)")
            .Method<&Animation::RemoveClip>("RemoveClip")
            .Method<As<bool(std::string_view)>(&Animation::Play)>("Play")
            .Method<&Animation::CrossFade>("CrossFade(name, seconds)", 0.3f)
            .Method<&Animation::PlayQueued>("PlayQueued")
            .Method<&Animation::Rewind>("Rewind")
            .Method<As<void()>(&Animation::Stop)>("Stop");
        Class<Animator, MotionMixer>("Orvane.Animator")
            .Field<&Animator::speed>("speed")
            .Method<&PlayState>("Play(state, layer, normalizedTime)", 0, -1.0f)
            .Method<&Animator::Rebind>("Rebind");
        Class<MotionPlayer, MotionMixer>("Orvane.MotionPlayer").Fields();
    }

    // What the ray hits, or nil.
    std::optional<RaycastHit> Raycast(const Ray& ray, float distance, int64_t layers) {
        return Physics::Raycast(ray, distance, uint32_t(layers));
    }
    std::vector<RaycastHit> RaycastAll(const Ray& ray, float distance, int64_t layers) {
        return Physics::RaycastAll(ray, distance, uint32_t(layers));
    }
    uint32_t MaskOf(const std::string& layer) { return LayerMask({layer}); }
    std::optional<Vector3> Sample(const Vector3& position, float maxDistance) {
        return NavMesh::Sample(position, maxDistance);
    }
    std::optional<Vector3> ClosestEdge(const Vector3& point) { return NavMesh::ClosestEdge(point); }
    NavPath FindPath(const Vector3& from, const Vector3& to) {
        NavPath path;
        return NavMesh::FindPath(from, to, NavMesh::ALL_AREAS, path), path;
    }

    enum class NavAvoidance { None, Low, Medium, Good, High };    // for scripts that name them: agents avoid nobody

    void RegisterWays() {
        Class<Bounds>("Orvane.Bounds")
            .Constructor<Vector3, Vector3>()
            .Field<&Bounds::center>("center")
            .Field<&Bounds::extents>("extents")
            .Property<&Bounds::min>("min")
            .Property<&Bounds::max>("max")
            .Property<&Bounds::size>("size")
            .Method<&Bounds::Contains>("Contains")
            .Method<&Bounds::Intersects>("Intersects");
        Class<Collider, Component>("Orvane.Collider")
            .Field<&Collider::isTrigger>("isTrigger")
            .Property<&Collider::bounds>("bounds");
        Class<BoxCollider, Collider>("Orvane.BoxCollider").Fields();
        Class<CapsuleCollider, Collider>("Orvane.CapsuleCollider").Fields();
        Class<MeshCollider, Collider>("Orvane.MeshCollider").Fields();
        Class<RaycastHit>("Orvane.RaycastHit")
            .Constructor<>()
            .Field<&RaycastHit::collider>("collider")
            .Field<&RaycastHit::point>("point")
            .Field<&RaycastHit::normal>("normal")
            .Field<&RaycastHit::distance>("distance");
        Class<Physics>("Orvane.Physics")
            .Method<&Raycast>("Raycast(ray, distance, layers)", INFINITY, int64_t(Physics::DEFAULT_LAYERS))
            .Method<&RaycastAll>("RaycastAll(ray, distance, layers)", INFINITY, int64_t(Physics::DEFAULT_LAYERS))
            .Method<&MaskOf>("LayerMask")
            .Method<&Layer>("Layer");
        Enum<NavPath::Status>("Orvane.NavPathStatus");
        Class<NavPath>("Orvane.NavPath").Field<&NavPath::status>("status").Field<&NavPath::corners>("corners");
        Class<NavMesh>("Orvane.NavMesh")
            .Method<&Sample>("Sample(position, maxDistance)")
            .Method<&FindPath>("FindPath(from, to)")
            .Method<&ClosestEdge>("ClosestEdge");
        Class<NavAgent, Component>("Orvane.NavAgent")
            .Fields()
            .Property<&NavAgent::destination, &NavAgent::set_destination>("destination")
            .Property<&NavAgent::nextPosition, &NavAgent::set_nextPosition>("nextPosition")
            .Property<&NavAgent::pathPending>("pathPending")
            .Property<&NavAgent::isOnMesh>("isOnMesh")
            .Method<&NavAgent::SetDestination>("SetDestination")
            .Method<&NavAgent::Stop>("Stop");
        Enum<NavObstacle::Shape>("Orvane.NavObstacleShape");
        Class<NavObstacle, Component>("Orvane.NavObstacle").Fields();
        Enum<NavAvoidance>("Orvane.NavAvoidance");
    }

    void SetUrl(VideoPlayer* player, const std::string& url) {
        player->set_url(url.empty() ? url : ScriptLibraries::CheckSource(url));
    }
    void SetClip(VideoPlayer* player, Asset<VideoClip> clip) { player->set_clip(std::move(clip)); }

    void RegisterPlayers() {
        Class<AudioClip>("Orvane.AudioClip").Property<&AudioClip::length>("length");
        Class<AudioSource, Component>("Orvane.AudioSource")
            .Fields()
            .Property<&AudioSource::isPlaying>("isPlaying")
            .Property<&AudioSource::time, &AudioSource::set_time>("time")
            .Method<&AudioSource::Play>("Play")
            .Method<&AudioSource::PlayDelayed>("PlayDelayed")
            .Method<&AudioSource::Pause>("Pause")
            .Method<&AudioSource::UnPause>("UnPause")
            .Method<&AudioSource::Stop>("Stop");
        Class<VideoClip>("Orvane.VideoClip").Property<&VideoClip::length>("length");
        ShowEvent<VideoPlayer*>("Orvane.VideoEvent");
        Class<VideoPlayer, Behaviour>("Orvane.VideoPlayer")
            .Field<&VideoPlayer::playOnAwake>("playOnAwake")
            .Field<&VideoPlayer::isLooping>("isLooping")
            .Field<&VideoPlayer::playbackSpeed>("playbackSpeed")
            .Property<&VideoPlayer::url, &SetUrl>("url")
            .Property<&VideoPlayer::clip, &SetClip>("clip")
            .Property<&Events<&VideoPlayer::prepareCompleted>::Get>("prepareCompleted")
            .Property<&Events<&VideoPlayer::loopPointReached>::Get>("loopPointReached")
            .Method<&VideoPlayer::SetDirectAudioVolume>("SetDirectAudioVolume(track, volume)")
            .Property<&VideoPlayer::isPlaying>("isPlaying")
            .Property<&VideoPlayer::isPrepared>("isPrepared")
            .Property<&VideoPlayer::texture>("texture")
            .Property<&VideoPlayer::time>("time")
            .Property<&VideoPlayer::length>("length")
            .Method<&VideoPlayer::Prepare>("Prepare")
            .Method<&VideoPlayer::Play>("Play")
            .Method<&VideoPlayer::Pause>("Pause")
            .Method<&VideoPlayer::Stop>("Stop");
    }

    void LoadScene(std::string pathOrName) { Scenes::Load(std::move(pathOrName)); }
    std::string SceneName() { return Scenes::active() ? Scenes::active()->name : ""; }

    void RegisterMachine() {
        Class<Time>("Orvane.Time")
            .Property<&Time::now>("now")
            .Property<&Time::delta>("delta")
            .Property<&Time::realtime>("realtime")
            .Property<&Time::unscaledDelta>("unscaledDelta")
            .Property<&Time::frame>("frame")
            .Field<&Time::scale>("scale");
        Class<Settings>("Orvane.Settings")
            .Method<&Settings::GetInt>("GetInt(key, otherwise)", 0)
            .Method<&Settings::GetFloat>("GetFloat(key, otherwise)", 0.0f)
            .Method<&Settings::GetText>("GetText(key, otherwise)", "")
            .Method<&Settings::SetInt>("SetInt(key, value)")
            .Method<&Settings::SetFloat>("SetFloat(key, value)")
            .Method<&Settings::SetText>("SetText(key, value)")
            .Method<&Settings::Has>("Has")
            .Method<&Settings::Delete>("Delete")
            .Method<&Settings::Save>("Save");
        Enum<Platform>("Orvane.Platform");
        Class<Scenes>("Orvane.Scenes").Method<&LoadScene>("Load").Property<&SceneName>("activeName");
        Class<Device>("Orvane.Device")
            .Property<&Device::uniqueId>("uniqueId")
            .Property<&Device::memory>("memory")
            .Field<&Device::model>("model")
            .Field<&Device::screenDensity>("screenDensity");
    }
}

void RegisterWorldForScripts() {
    RegisterMotions();
    RegisterWays();
    RegisterPlayers();
    RegisterMachine();
}

}
