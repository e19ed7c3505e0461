#include <cmath>

#include "base/Numbers.h"
#include "base/Text.h"
#include "core/ClassRegistry.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Sprite.h"
#include "engine/motion/Animation.h"
#include "engine/motion/Animator.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/Physics.h"

namespace Orvane {

namespace {
    template <class F> void ForActive(SceneObject& object, const F& use) {
        if (!object.activeInHierarchy()) return;
        use(object);
        for (Transform* child : object.transform.children()) ForActive(child->object(), use);
    }
}

void CommonHelper::ForEachChildren(SceneObject* obj, const Delegate<void(SceneObject*)>& action, bool includeRoot) {
    if (!obj) return;
    if (includeRoot) action(obj);
    for (size_t i = 0; i < obj->transform.childCount(); ++i)
        ForEachChildren(&obj->transform.GetChild(i)->object(), action, true);
}

void CommonHelper::ForEachChildren(SceneObject* obj, const std::string& url,
                                   const Delegate<void(SceneObject*, std::string)>& action, bool includeRoot) {
    ForEachChildren(
        obj, [&](SceneObject* each) { action(each, url); }, includeRoot);
}

SceneObject* CommonHelper::TransformFind(SceneObject* go, std::string_view childPath) {
    if (!go || !childPath.starts_with(go->name)) return nullptr;
    if (childPath == go->name) return go;
    Transform* found = go->transform.Find(childPath.substr(go->name.size() + 1));
    return found ? &found->object() : nullptr;
}

void CommonHelper::FindObjectsWithTag(SceneObject* go, std::vector<SceneObject*>& resultGOs, std::string_view tag) {
    resultGOs.clear();
    if (go)
        ForActive(*go, [&](SceneObject& each) {
            if (each.tag == tag) resultGOs.push_back(&each);
        });
}

Transform* CommonHelper::FindChild(Transform* t, std::string_view childName) {
    if (!t) return nullptr;
    Transform* found = t->Find(childName);
    for (size_t i = 0; !found && i < t->childCount(); ++i) found = FindChild(t->GetChild(i), childName);
    return found;
}

std::vector<Transform*> CommonHelper::FindChildList(Transform* t, std::string_view childName) {
    std::vector<Transform*> found;
    if (t)
        ForActive(t->object(), [&](SceneObject& each) {
            if (each.name == childName) found.push_back(&each.transform);
        });
    return found;
}

void CommonHelper::SetParent(Transform* t, Transform* parent, SetParentStyle style) {
    if (!t || !parent) return;
    t->SetParent(parent, style == SetParentStyle::KeepWorldTransform);
    if (style == SetParentStyle::ResetLocal) ResetTransform(t, true);
}

void CommonHelper::ResetTransform(Transform* t, bool changeScale) {
    if (!t) return;
    t->set_localPosition({});
    t->set_localRotation({});
    if (changeScale) t->set_localScale({1, 1, 1});
}

void CommonHelper::SetGOLayer(Transform* t, int32_t layer) {
    if (!t || t->object().layer() == layer) return;
    for (Transform* child : t->children()) SetGOLayer(child, layer);
    t->object().set_layer(layer);
}

void CommonHelper::DestroyChildren(Transform* t, bool immediate) {
    while (t && t->childCount() > 0)
        immediate ? DestroyNow(&t->GetChild(0)->object()) : Destroy(&t->GetChild(0)->object());
}

Value CommonHelper::CreateInstance(const std::string& className, const ValueList* parameters,
                                   const std::string& nameSpace) {
    try {
        return ClassRegistry::Make(nameSpace + "." + className, parameters);
    } catch (const std::exception& error) {
        LogHelper::Error(Format("can't make a {0}.{1}: {2}", nameSpace, className, error.what()));
        return {};
    }
}

std::vector<Asset<AnimationClip>> CommonHelper::GetAnimationClips(const SceneObject& go) {
    std::vector<Asset<AnimationClip>> clips;
    if (auto* animation = go.GetComponent<Animation>())
        for (auto& state : animation->states) clips.push_back(state.clip);
    if (auto* animator = go.GetComponent<Animator>())
        for (auto& clip : animator->CurrentClips(0)) clips.push_back(clip);
    return clips;
}

Vector3 CommonHelper::GetGroundPosition(const Vector3& sourcePos, float maxDistance) {
    return NavMesh::Sample(sourcePos, maxDistance).value_or(sourcePos);
}

bool CommonHelper::IsRaycastOtherCollider(const Collider& centerCollider, const Vector3& direction, float distance,
                                          Vector3& fixPos, bool isSlide) {
    auto* capsule = dynamic_cast<const CapsuleCollider*>(&centerCollider);
    float radius = capsule ? capsule->radius() : 1;
    Bounds bounds = centerCollider.bounds();
    Vector3 center = bounds.center, way = Normalized(direction), up = UP * bounds.size().y;
    for (auto& hit : Physics::CapsuleCastAll(center - up, center + up, radius, way, distance)) {
        auto* other = dynamic_cast<CapsuleCollider*>(hit.collider.get());
        if (!other || other == capsule) continue;
        Vector3 end = center;
        if (isSlide) {    // goes the whole way, then aside until both only touch
            end += way * distance;
            Vector3 apart = end - other->bounds().center;
            float overlap = radius + other->radius() - std::sqrt(SqrLength(apart));
            if (overlap > 0) end += Normalized(apart) * overlap;
        } else if (SqrLength(hit.point) >= 1e-10f) {    // at zero they overlap already, and it stays
            Vector3 back = center - Vector3(hit.point.x, center.y, hit.point.z);
            float gap = std::sqrt(SqrLength(back));
            if (gap < radius + distance) end += Normalized(back) * (radius - gap);
        }
        fixPos = centerCollider.transform().position() + end - center;
        return true;
    }
    return false;
}

Vector4 CommonHelper::GetSpriteUVRect(const Sprite& sprite) {
    Rect uv = sprite.uv();
    return {uv.x, uv.y, uv.width, uv.height};
}

void CommonHelper::CopyMaterialProperty(Material& material, const Material& initialMaterial,
                                        const std::string& propertyName, ShaderPropertyType propertyType) {
    PropertyId id = propertyName;
    if (!material.Has(id) || !initialMaterial.Has(id)) return;
    switch (propertyType) {
        case ShaderPropertyType::Texture: return material.SetTexture(id, initialMaterial.GetTexture(id));
        case ShaderPropertyType::Color: return material.SetColor(id, initialMaterial.GetColor(id));
        case ShaderPropertyType::Vector: return material.SetVector(id, initialMaterial.GetVector(id));
        case ShaderPropertyType::Float: return material.SetFloat(id, initialMaterial.GetFloat(id));
    }
}

Asset<RenderTexture> CommonHelper::GetTemporaryRenderTexture(int32_t width, int32_t height, int32_t depthBuffer,
                                                             PixelFormat format) {
    constexpr int32_t WIDEST = 2560;
    if (width > WIDEST) {
        height = Ceil<int32_t>(float(WIDEST) / float(width) * float(height));
        width = WIDEST;
    }
    return RenderTexture::GetTemporary(width, height, depthBuffer, format);
}

}
