#pragma once
#include <map>
#include <unordered_map>

#include "components/SkinComponentEx.h"
#include "core/ObjectPool.h"
#include "core/TweenUtil.h"
#include "engine/drawing/CommandBuffer.h"

namespace Orvane {

class SceneObject;

// All batches of one layer, and which instance belongs to which entity. Used by SkinManager only.
class SkinGroup {
public:
    SkinGroup(std::string name, int32_t layer) : mName(std::move(name)), mLayer(layer) {}
    int32_t layer() const { return mLayer; }

    // Null: the model has no SkinComponent, or its batch is full.
    SkinObject* Register(int64_t entity, int32_t model, SceneObject* target);
    bool RemoveEntity(int64_t entity);    // false: the entity has no instance here
    // Null: the entity has no instance here, or it flashes or fades now (logged as an error).
    SkinObject* GetSkinObject(int64_t entity) const;

    const SkinComponentEx* Find(int32_t model) const;    // null: no batch for that model

    bool SetAlphaEffect(int64_t eid, float target, float duration);
    bool SetRimEffect(int64_t eid, const Color& color, float power, float intensity, float duration);
    bool UpdateMaterial(int64_t entityId, int32_t propertyIndex, float value);
    bool ResetMaterial(int64_t entityId);

    void Update();
    void DrawMonster(Camera& camera);
    void UpdateCamera();    // called when the main camera has changed
    void DoClean();

    void AddModelsTo(std::vector<int32_t>& models) const;
    bool CheckRelease(int32_t model);    // true once the model's batch has had no instances for KEEP_TIME
    void ReleaseModelRes(int32_t model);

private:
    SkinComponentEx* GetBatch(int32_t model, SceneObject& target);
    SkinObject* FindObject(int64_t entity) const;
    void Play(SkinObject& object, int32_t property, float from, float to, float duration, EaseType easeType);
    void ClearViews();

    struct View {
        Ref<Camera> camera;
        std::shared_ptr<CommandBuffer> buffer;
    };
    std::string mName;    // name of the command buffers
    int32_t mLayer;
    std::map<int32_t, std::shared_ptr<SkinComponentEx>> mSkinInfos;           // default batches, by model id
    std::unordered_map<int64_t, std::shared_ptr<SkinObject>> mEntitySkins;    // by entity id
    ObjectPool<SkinObject> mObjectPool;
    std::vector<View> mViews;
};

}
