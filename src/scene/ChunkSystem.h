#pragma once
#include <array>
#include <climits>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Task.h"
#include "core/VxSingleton.h"
#include "scene/SceneObjectEx.h"

namespace Orvane {

class Camera;

// Loads and releases the scenery of a scene while the camera moves. Chunks (squares of CHUNK_SIZE) near the point that
// the camera looks at are loaded whole. A pass over all objects, spread over many frames, also loads what is large
// enough on the screen and releases the rest. Order of calls when the scene changes: LoadSceneConfig (reads the next
// scene), PreloadChunk, ChangeScene (the next scene is now the current one).
class ChunkSystem : public VxSingleton<ChunkSystem> {
public:
    static constexpr float CHUNK_SIZE = 32;
    static IntPair ChunkOf(const Vector3& point);

    void Init() override;
    void Uninit() override;
    void Loop() override;

    void set_Enabled(bool isEnabled) { set_enabled(isEnabled); }
    // `viewDist`: distance of the point in front of the camera; `loadRange`: number of chunks around it in each
    // direction, up to 50. Null and 0 change nothing.
    void SetChunkLoadParams(Transform* cameraTransform, float viewDist, int32_t loadRange);
    Camera* GetChunkLoadCamera() const { return mChunkLoadCamera.get(); }

    Task<bool> LoadSceneConfig(std::string sceneName);    // true also if the scene has no chunk file
    Task<bool> PreloadChunk();    // creates the objects that must exist when the scene is entered
    void ChangeScene();
    void ClearScene();    // called when the player goes back to the login
    void Clear();         // releases all objects

private:
    struct ChunkHash {
        size_t operator()(const IntPair& chunk) const { return size_t(uint32_t(chunk.x ^ (chunk.y * 7919))); }
    };
    // A scene and its loaded objects. Running loads keep it alive.
    struct World {
        std::unique_ptr<ChunkScene> scene;
        std::vector<SceneObjectEx> objects;    // in the order of scene->items
        std::unordered_map<IntPair, std::vector<SceneObjectEx*>, ChunkHash> chunks;
        std::vector<SceneObjectEx*> wide;    // objects that cover too many chunks to be listed in each
    };
    using WorldPtr = std::shared_ptr<World>;    // the last owner frees it in the background
    // What is needed of a camera to measure how large objects are on the screen.
    struct Screen {
        Matrix4 worldToClip;
        float width = 1, height = 1;

        Screen() = default;
        explicit Screen(const Camera& camera);
        void Measure(SceneObjectEx& object) const;
    };
    enum class QueryState { None, Octree, Object, ObjectSync, Finished };
    struct Queued {
        SceneObjectEx* object;
        uint32_t ticket;
    };

    static constexpr IntPair NOWHERE{INT_MAX, INT_MAX};
    static constexpr int32_t loadingLimit = 10;                // most loads at a time ...
    static inline int32_t loadingCount = 0;                    // ... and how many are running
    static constexpr int32_t MAX_LOAD_COUNT_PER_FRAME = 10;    // loads that a frame begins from mSceneGOLoadList
    static constexpr size_t WALK_LIMIT = 16000;                // objects that a frame visits in a pass ...
    static constexpr size_t MEASURE_LIMIT = 4000;              // ... and measures, at 0.1 us each

    // ChunkSystem.cpp: chunks and the pass.
    void OnQualityyChange(int64_t qua);
    void UpdateCenterChunkPos();
    void UpdateChunkLoading(const IntPair& lastCenter);
    void GetCurrentChunks(const IntPair& lastCenter, std::vector<IntPair>& load, std::vector<IntPair>& unload);
    template <class F> void ForObjectsOf(const IntPair& chunk, F&& each);
    void LoadChunk(const IntPair& chunk);
    void UnloadChunk(const IntPair& chunk);
    void UpdateGOLoading();
    bool IsDataDirty() const;
    void ApplyFrustum();
    void ResetState();
    void StepPass();
    void StepOctree();
    void StepObjects();
    void StepSync();
    void UnloadObjects();
    static void TraceNode(World& world, OctreeNode& node, std::span<const Plane> planes);

    // ChunkSystemObjects.cpp: loading and releasing one object.
    // Brings it up to date with this pass: loads, shows or hides it; true if a load has begun.
    bool Refresh(SceneObjectEx& object);
    void Cull(SceneObjectEx& object);    // measures its size on the screen, at most once a frame
    bool IsSmall(const SceneObjectEx& object) const;
    void Destroy(SceneObjectEx& object, bool force);
    void ShowObject(SceneObjectEx& object);
    // Null: the load failed, or the object isn't wanted any more. The pointer also keeps the object's world: whoever asked
    // for it may end first.
    static Task<Ref<SceneObject>> Make(std::shared_ptr<SceneObjectEx> object);
    Task<> Load(WorldPtr world, SceneObjectEx* object);
    void ApplyObject(const World& world, SceneObjectEx& object);
    Transform* GetParent(const World& world, const std::string& path);
    void Release(World& world);

    // ChunkSystemPreload.cpp: the next scene.
    Task<WorldPtr> LoadWorld(std::string sceneName);    // null: no chunk file, or an unknown version
    static WorldPtr Read(std::string bytes, const std::string& sceneName);
    Task<std::vector<SceneObjectEx*>> Preload(WorldPtr world, Vector3 position);
    static std::vector<SceneObjectEx*> Seen(World& world, std::span<const Plane> planes, const Screen& screen,
                                            int32_t quality);
    Task<> Instantiate(WorldPtr world, SceneObjectEx* object);

    WorldPtr mWorld, mPreload;                  // the current scene and the next one; null: the scene has no chunk file
    std::vector<SceneObjectEx*> mPreloadSet;    // objects of the next scene that are created before it is entered
    bool persistScene = false;                  // the next scene has no chunk file
    uint32_t mPreparation = 0;                  // counts the calls of LoadSceneConfig; only the newest sets mPreload
    Ref<SceneObject> mPersist;                  // preloaded objects are its children until the scene is entered

    int32_t mQuality = 0;
    int32_t frameCalcLimit = 512;    // objects that a frame handles in a pass
    std::vector<Queued> mSceneGOLoadList;
    size_t mLoadListHead = 0;
    std::vector<IntPair> mLoadedChunks;    // loaded chunks that have objects
    IntPair mCenterChunkPos = NOWHERE;
    ChunkRect mChunkRectNeedLoad;
    bool mIsLoadRangeChanged = false;
    Ref<Transform> mCameraTransform;
    float mViewDist = 10;
    int32_t mLoadRange = 2;
    Ref<Camera> mChunkLoadCamera;    // null: nothing is loaded or released

    QueryState state = QueryState::None;
    size_t mCursor = 0;    // index of the next object in the current state
    std::array<Plane, 6> planes;
    Screen mScreen;    // the camera in this frame
    Vector3 cameraLastPosition, cameraLastForward;
    bool needReset = false;    // start another pass when this one has ended
    double frustumUpdateTime = 0;
    // Share of the screen's height and width from which an object is loaded.
    float heightPixRatio = 0.1f, widthPixRatio = 0.185f;
    float unloadPixRatio = 0.05f;    // share below which it is released, unless it is in a loaded chunk
    OrderedMap<std::string, Ref<Transform>> cacheParent;    // parents of the objects, by path
};

}
