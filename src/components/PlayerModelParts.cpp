/*
 * Draws body, head and weapons through one skinned renderer. TakeOwnParts reads the model's own
 * parts, and OnPartLoaded replaces one with a part from another object, whose bones are matched by
 * name with the model's skeleton. Changes only set mIsDirty; UpdateRender then joins the parts in
 * mPartDic once, however many have changed. Requests stay in mLoadPart, against which a finished
 * load is checked.
 */
#include "base/Text.h"
#include "components/Part.h"
#include "components/PlayerModel.h"
#include "components/VxListener.h"
#include "core/LogHelper.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    bool IsPartName(std::string_view name) {
        return name == Part::BODY || name == Part::HEAD || name == Part::L_WEAPON || name == Part::R_WEAPON;
    }

    // `from` or an object below it with this name; inactive ones are skipped.
    Transform* FindActive(Transform& from, std::string_view name) {
        // Skips the whole branch. Objects of exchanged parts are parked inactive below the model,
        // and their bones have the same names as the skeleton's; without this check a parked bone
        // could be found instead.
        if (!from.object().activeSelf()) return nullptr;
        if (from.object().name == name) return &from;
        for (Transform* child : from.children())
            if (Transform* found = FindActive(*child, name)) return found;
        return nullptr;
    }
}

// Looks in the figure first: a mount may have bones with the same names.
Transform* PlayerModel::FindBone(const std::string& name) const {
    Transform* found = mRoot ? FindActive(*mRoot, name) : nullptr;
    return found ? found : FindActive(*mTransform, name);
}

// Makes one part of all these renderers and switches them off. Null if there is nothing to draw.
std::shared_ptr<const Part> PlayerModel::GenerateMesh(const std::vector<SkinnedMeshRenderer*>& renderers) const {
    auto part = std::make_shared<Part>();
    for (SkinnedMeshRenderer* renderer : renderers) {
        const Asset<Mesh>& mesh = renderer->sharedMesh;
        if (!mesh || !mesh->isReadable()) {
            LogHelper::Error(Format("PlayerModel: {0} has no mesh that can be read", renderer->object().name));
            continue;
        }
        const auto& materials = renderer->sharedMaterials();
        for (size_t i = 0; i < mesh->subMeshCount(); ++i) {
            part->combines.push_back({mesh, i});
            // Sub-meshes beyond the last material use that one: 3 sub-meshes with 2 materials take
            // materials 0, 1 and 1.
            part->materials.push_back(materials.empty() ? Asset<Material>()
                                                        : materials[std::min(i, materials.size() - 1)]);
        }
        // Vertices address bones by index, so a missing bone is entered as null; leaving it out
        // would shift the ones after it.
        for (size_t i = 0; i < mesh->bindPoses().size(); ++i) {
            Transform* bone = i < renderer->bones.size() ? renderer->bones[i].get() : nullptr;
            part->bones.push_back(bone ? FindBone(bone->object().name) : nullptr);
        }
        renderer->object().SetActive(false);
    }
    return part->combines.empty() ? nullptr : part;
}

void PlayerModel::TakeOwnParts() {
    mIsDirty = true;
    for (auto* renderer : mOriginGameObject->GetComponentsInChildren<SkinnedMeshRenderer>()) {
        const std::string& name = renderer->object().name;
        if (!IsPartName(name)) continue;
        // Both maps share one unchanging Part; the entry in mCachePartDic remains for RevertPart
        // when the other is replaced.
        if (auto part = GenerateMesh({renderer})) mPartDic[name] = mCachePartDic[name] = std::move(part);
    }
    // A model without named parts keeps its own renderers. mPlayerRender stays null, and
    // UpdateRender only sends its event.
    if (mPartDic.empty()) return;
    Transform* figure = mTransform->GetChild(0);
    if (figure && figure->object().tag == "Player") mRoot = figure;
    // Created below the figure, so that it moves along when the figure sits on a mount.
    SceneObject* role = SceneObject::Create("role", mRoot ? mRoot.get() : mTransform.get());
    role->set_layer(mOriginGameObject->layer());
    role->tag = "RenderObjectMesh";
    mPlayerRender = role->AddComponent<SkinnedMeshRenderer>();
    mPlayerRender->set_enabled(mIsVisible);
    mPlayerRender->updateWhenOffscreen = true;
    mPlayerRender->sharedMesh = Make<Mesh>();
    mPlayerRender->sharedMesh->name = mOriginGameObject->name;
}

void PlayerModel::UpdateRender() {
    if (!mIsDirty || !mOriginGameObject) return;
    // Cleared before the event, so a part that a listener changes is marked for the next Loop.
    mIsDirty = false;
    if (mPlayerRender) {
        std::vector<Mesh::Part> combines;
        std::vector<Asset<Material>> materials;
        mPlayerRender->bones.clear();
        // The three lists must grow in the same order, as materials belong to sub-meshes by
        // position. A body with 2 sub-meshes and a head with 1 give 3 materials, the first two
        // being the body's.
        for (auto& [name, part] : mPartDic) {
            combines.insert(combines.end(), part->combines.begin(), part->combines.end());
            materials.insert(materials.end(), part->materials.begin(), part->materials.end());
            mPlayerRender->bones.insert(mPlayerRender->bones.end(), part->bones.begin(), part->bones.end());
        }
        mPlayerRender->sharedMesh->Combine(combines, false, false);
        mPlayerRender->set_sharedMaterials(std::move(materials));
    }
    SendEvent(ComEvent::MODEL_RENDER_EVENT, int64_t(0));
}

std::string PlayerModel::PathOf(const std::string& part) const {
    const std::string* path = mLoadPart.Find(part);
    return path ? *path : "";
}

void PlayerModel::ChangePart(std::string part, std::string path) {
    if (path.empty()) return;
    // Noted even without a model object; AfterCreateGameObject then starts the load.
    mLoadPart[part] = path;
    if (!mOriginGameObject) return;
    LoadGoInstance(path, Delegate<void(SceneObject*)>(
                             [this, part, path](SceneObject* go) { OnPartLoaded(go, part, path); }, life()));
}

void PlayerModel::OnPartLoaded(SceneObject* go, const std::string& part, const std::string& path) {
    if (!go) return;
    const std::string* wanted = mLoadPart.Find(part);
    bool isWanted = mOriginGameObject && wanted && *wanted == path;
    auto piece = isWanted ? GenerateMesh(go->GetComponentsInChildren<SkinnedMeshRenderer>()) : nullptr;
    // Reached by a late load, such as head A after head B was asked for, and by an object without
    // a usable mesh. The part drawn so far stays, since it is replaced only below.
    if (!piece) {
        ResourceHelper::ReleaseGameObject(go);
        return;
    }
    mPartDic[part] = std::move(piece);
    mIsDirty = true;
    ReleasePartObj(part);
    mHeroPartObj[part] = go;
    go->SetActive(false);
    go->transform.SetParent(mTransform.get(), false);
}

void PlayerModel::RevertPart(std::string part) {
    // Removed first, so that a load still under way is refused when it arrives.
    mLoadPart.Remove(part);
    auto own = mCachePartDic.find(part);
    if (own != mCachePartDic.end()) mPartDic[part] = own->second;
    else mPartDic.erase(part);
    ReleasePartObj(part);
    mIsDirty = true;
}

void PlayerModel::ReleasePartObj(const std::string& part) {
    auto parked = mHeroPartObj.find(part);
    if (parked == mHeroPartObj.end()) return;
    if (parked->second) ResourceHelper::ReleaseGameObject(parked->second.get());
    mHeroPartObj.erase(parked);
}

void PlayerModel::ClearParts() {
    while (!mHeroPartObj.empty()) ReleasePartObj(std::string(mHeroPartObj.begin()->first));
    // This object was added by TakeOwnParts and isn't part of the loaded model. If it stayed, the
    // next user of the cached object would get a second one.
    if (mPlayerRender) DestroyNow(&mPlayerRender->object());
    mRoot = {};
    mPartDic.clear();
    mCachePartDic.clear();
    // Exchanged parts have to be asked for again after this, unlike the mount, whose path is kept
    // until UnInit.
    mLoadPart.clear();
    mIsDirty = false;
}

}
