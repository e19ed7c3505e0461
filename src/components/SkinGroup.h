#pragma once
#include <map>
#include <unordered_map>

#include "components/SkinComponentEx.h"
#include "core/ObjectPool.h"
#include "core/TweenUtil.h"
#include "engine/CommandBuffer.h"

namespace Orvane {

class SceneObject;

// The crowds of one layer: a batch for each model, and in which of them an entity is.
class SkinGroup {
public:
    SkinGroup(std::string name, int32_t layer) : mName(std::move(name)), mLayer(layer) {}
    int32_t layer() const { return mLayer; }

    SkinObject* Register(int64_t entity, int32_t model, SceneObject* target);    // null: refused
    bool RemoveEntity(int64_t entity);                                           // false: it isn't here
    SkinObject* GetSkinObject(int64_t entity) const;    // null: it isn't here, or shows an effect now (an error)

    const SkinComponentEx* Find(int32_t model) const;    // null: no crowd of that model

    bool SetAlphaEffect(int64_t eid, float target, float duration);
    bool SetRimEffect(int64_t eid, const Color& color, float power, float intensity, float duration);
    bool UpdateMaterial(int64_t entityId, int32_t propertyIndex, float value);
    bool ResetMaterial(int64_t entityId);

    void Update();
    void DrawMonster(Camera& camera);
    void UpdateCamera();    // the main camera is another one
    void DoClean();

    void AddModelsTo(std::vector<int32_t>& models) const;
    bool CheckRelease(int32_t model);    // nobody has needed it for long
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
    std::string mName;    // of the command buffers
    int32_t mLayer;
    std::map<int32_t, std::shared_ptr<SkinComponentEx>> mSkinInfos;           // by model
    std::unordered_map<int64_t, std::shared_ptr<SkinObject>> mEntitySkins;    // by entity
    ObjectPool<SkinObject> mObjectPool;
    std::vector<View> mViews;
};

}
