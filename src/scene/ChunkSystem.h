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

// Keeps the scenery around the camera there. Chunks near the point that the camera looks at are loaded whole; a pass over
// the scene, spread over frames, loads what else is large enough on the screen, and lets go of what isn't.
//     LoadSceneConfig (the next scene is read), PreloadChunk, ChangeScene (it is the current one)
class ChunkSystem : public VxSingleton<ChunkSystem> {
public:
    static constexpr float CHUNK_SIZE = 32;

    void Init() override;
    void Uninit() override;
    void Loop() override;

    void set_Enabled(bool isEnabled) { set_enabled(isEnabled); }
    // `viewDist`: how far before the camera the point is; `loadRange`: chunks around it. Null and 0 change nothing.
    void SetChunkLoadParams(Transform* cameraTransform, float viewDist, int32_t loadRange);
    Camera* GetChunkLoadCamera() const { return mChunkLoadCamera.get(); }

    Task<bool> LoadSceneConfig(std::string sceneName);    // true, also when the scene has no chunk file
    Task<bool> PreloadChunk();                            // makes what must be there when the scene is entered
    void ChangeScene();
    void ClearScene();    // back to the login
    void Clear();         // lets go of all that stands there

private:
    struct ChunkHash {
        size_t operator()(const IntPair& chunk) const { return size_t(uint32_t(chunk.x ^ (chunk.y * 7919))); }
    };
    // A scene with what is there of it. A load that runs holds it.
    struct World {
        std::unique_ptr<ChunkScene> scene;
        std::vector<SceneObjectEx> objects;    // in the order of scene->items
        std::unordered_map<IntPair, std::vector<SceneObjectEx*>, ChunkHash> chunks;
        std::vector<SceneObjectEx*> wide;    // of too many chunks to stand in each
    };
    using WorldPtr = std::shared_ptr<World>;    // the last one frees it in the background
    // Of a camera, to measure things with.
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
    static constexpr int32_t loadingLimit = 10;                // loads in flight ...
    static inline int32_t loadingCount = 0;                    // ... and how many there are
    static constexpr int32_t MAX_LOAD_COUNT_PER_FRAME = 10;    // begun from the load list
    static constexpr size_t WALK_LIMIT = 16000;                // objects that a frame looks at ...
    static constexpr size_t MEASURE_LIMIT = 4000;              // ... and measures, at 0.1 us each

    // ChunkSystem.cpp: chunks and the pass.
    void OnQualityyChange(int64_t qua);
    void UpdateCenterChunkPos();
    void UpdateChunkLoading(const IntPair& lastCenter);
    void GetCurrentChunks(const IntPair& lastCenter, std::vector<IntPair>& load, std::vector<IntPair>& unload);
    template <class F> void ForObjectsOf(const IntPair& chunk, F&& each);    // none: false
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

    // ChunkSystemObjects.cpp: one thing of the scenery.
    bool Refresh(SceneObjectEx& object);    // true: a load has begun
    void Cull(SceneObjectEx& object);       // measures it, once a frame
    bool IsSmall(const SceneObjectEx& object) const;
    void Destroy(SceneObjectEx& object, bool force);
    void ShowObject(SceneObjectEx& object);
    static Task<Ref<SceneObject>> Make(SceneObjectEx& object);    // null: it failed, or isn't wanted any more
    Task<> Load(WorldPtr world, SceneObjectEx* object);
    void ApplyObject(const World& world, SceneObjectEx& object);
    Transform* GetParent(const World& world, const std::string& path);
    void Release(World& world);

    // ChunkSystemPreload.cpp: the next scene.
    static WorldPtr Read(std::string bytes, const std::string& sceneName);
    Task<std::vector<SceneObjectEx*>> Preload(WorldPtr world, Vector3 position);
    static std::vector<SceneObjectEx*> Seen(World& world, std::span<const Plane> planes, const Screen& screen,
                                            int32_t quality);
    Task<> Instantiate(WorldPtr world, SceneObjectEx* object);

    WorldPtr mWorld, mPreload;                  // the current scene and the next; null: it has no chunks
    std::vector<SceneObjectEx*> mPreloadSet;    // of the next scene, to be made before it is entered
    bool persistScene = false;                  // the scene to come has no chunks
    uint32_t mPreparation = 0;                  // counts LoadSceneConfig: an older run installs nothing
    Ref<SceneObject> mPersist;                  // preloaded instances wait below it

    int32_t mQuality = 0;
    int32_t frameCalcLimit = 512;    // steps of a frame
    std::vector<Queued> mSceneGOLoadList;
    size_t mLoadListHead = 0;
    std::vector<IntPair> mLoadedChunks;    // wanted ones that hold something
    IntPair mCenterChunkPos = NOWHERE;
    ChunkRect mChunkRectNeedLoad;
    bool mIsLoadRangeChanged = false;
    Ref<Transform> mCameraTransform;
    float mViewDist = 10;
    int32_t mLoadRange = 2;
    Ref<Camera> mChunkLoadCamera;    // null: nothing streams

    QueryState state = QueryState::None;
    size_t mCursor = 0;    // of the current state
    std::array<Plane, 6> planes;
    Screen mScreen;    // of the camera in this frame
    Vector3 cameraLastPosition, cameraLastForward;
    bool needReset = false;    // the pass begins anew when it has finished
    double frustumUpdateTime = 0;
    float heightPixRatio = 0.1f, widthPixRatio = 0.185f;    // shares of the screen from which on one is loaded
    float unloadPixRatio = 0.05f;                           // ... below which one goes, outside of the wanted chunks
    OrderedMap<std::string, Ref<Transform>> cacheParent;    // by path
};

}
