/*
 * Gives the renderers of an entity's model copies of their materials and changes these copies to
 * show looks such as a hit flash, an x-ray view or a death fade. UpdateRendererMats lists the
 * renderers, each with its originals, a set of defaults and the set now shown. SetMaterialEffect
 * turns a preset and its arguments into ShaderParams, which SetShaderParams applies to the shown
 * copies with the help of the defaults. Flash and fade then run tweens on the copies. When the
 * model is released, the originals go back.
 */
#include "components/VxMaterial.h"

#include <algorithm>

#include "components/MaterialPreset.h"
#include "components/SkinManager.h"
#include "components/VxListener.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/EffectHelper.h"
#include "core/TweenManager.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "resources/ParamConfigHelper.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane {

namespace {
    // Materials of figures, not of effects on them: hit flashes and the light of previews in widgets change only these.
    const std::vector<ShaderType> ROLES = {ShaderType::Xray,
                                           ShaderType::TransparentXray,
                                           ShaderType::VxCharacterCubemapXray,
                                           ShaderType::VxCharacter,
                                           ShaderType::VxCharacterTransparent,
                                           ShaderType::VxCharacterCubemap,
                                           ShaderType::VxPlayerUltimate};

    // Properties that a figure's material keeps when its shader changes.
    constexpr const char* ROLE_PROPERTIES[] = {
        "_Cull",         "_SrcBlend",        "_DstBlend",       "_Cutoff",       "_SpecPower",     "_RimPower",
        "_RimIntensity", "_RimDir",          "_BloomIntensity", "_ZWrite",       "_CubeMode",      "_CubeSrc",
        "_CubeDest",     "_LuminAlphaScale", "_MatcapEnvMode",  "_MatcapEnvSrc", "_MatcapEnvDest", "_MaskTex",
        "_FlowRampTex",  "_NormalTex",       "_CubeTex",        "_MatcapEnvTex", "_CubeCol",       "_SpecCol",
        "_EmissiveCol",  "_RimColor",        "_RampDarkCol",    "_RampLightCol", "_MatcapEnvCol"};
    constexpr const char* ROLE_KEYWORDS[] = {"NORMALTEX", "CUBEMAP", "MATCAP_ENV"};

    void CopyRoleShaderProperties(Material& copy, const Material& from) {
        copy.set_mainTexture(from.mainTexture());
        for (PropertyId id : ROLE_PROPERTIES) {
            if (!copy.Has(id) || !from.Has(id)) continue;
            if (from.HasTexture(id)) copy.SetTexture(id, from.GetTexture(id));
            else if (from.HasFloat(id)) copy.SetFloat(id, from.GetFloat(id));
            else copy.SetVector(id, from.GetVector(id));
        }
        for (auto* keyword : ROLE_KEYWORDS) copy.SetKeyword(keyword, from.IsKeywordEnabled(keyword));
        // The queue is only raised: 2000 in the copy becomes 3000 if `from` has 3000, but 3000
        // stays if `from` has 2000.
        if (copy.renderQueue() < from.renderQueue()) copy.set_renderQueue(from.renderQueue());
    }

    // These readers accept a list that is too short: what is missing becomes a default Color, 0, a
    // null texture or false.
    Color ColorAt(const ValueList& args, size_t i) {
        const Color* color = i < args.size() ? args[i].As<Color>() : nullptr;
        return color ? *color : Color();
    }
    float FloatAt(const ValueList& args, size_t i) { return i < args.size() ? args[i].ToFloat() : 0; }
    Asset<Texture> TextureAt(const ValueList& args, size_t i) {
        auto* texture = i < args.size() ? args[i].As<Texture>() : nullptr;
        // The aliasing constructor: the pointer leads to the texture, while the count belongs to a
        // copy of the Value, which lives as long as the asset does. Without a texture both are
        // null.
        return std::shared_ptr<Texture>(texture ? std::make_shared<Value>(args[i]) : nullptr, texture);
    }
    bool BoolAt(const ValueList& args, size_t i) { return i < args.size() && args[i].ToBool(); }
}

// The whole name must match. A material without a shader, or with one that isn't listed, counts as
// Others, which ROLES doesn't contain.
ShaderType VxMaterial::GetMaterialShaderType(const Material& material) {
    static constexpr std::pair<std::string_view, ShaderType> NAMES[] = {
        {"Orvane/Role/VxCharacter", ShaderType::VxCharacter},
        {"Orvane/Role/VxCharacter(Transparent)", ShaderType::VxCharacterTransparent},
        {"Orvane/Role/VxPlayer", ShaderType::VxPlayer},
        {"Orvane/Role/VxCharacter(Cubemap)", ShaderType::VxCharacterCubemap},
        {"Orvane/Role/VxCharacter(CubemapXray)", ShaderType::VxCharacterCubemapXray},
        {"Orvane/Role/VxPlayer(Xray)", ShaderType::Xray},
        {"Orvane/Role/VxCharacter(TransparentXray)", ShaderType::TransparentXray}};
    if (material.shader())
        for (auto& [name, type] : NAMES)
            if (name == material.shader()->name) return type;
    return ShaderType::Others;
}

void VxMaterial::Init() {
    AddEvent(ComEvent::MODEL_CREATED_EVENT, Bind<&VxMaterial::OnModelCreated>(this));
    AddEvent(ComEvent::ATTACHED_RELEASE_EVENT, Bind<&VxMaterial::OnAttachedRelease>(this));
    for (int32_t event : {ComEvent::MODEL_RENDER_EVENT, ComEvent::LOAD_RIDE_COMPLETE, ComEvent::UNLOAD_RIDE})
        AddEvent(event, Bind<&VxMaterial::OnRenderChanged>(this));
}

void VxMaterial::UnInit() {
    RemoveEvent(ComEvent::MODEL_CREATED_EVENT, Bind<&VxMaterial::OnModelCreated>(this));
    RemoveEvent(ComEvent::ATTACHED_RELEASE_EVENT, Bind<&VxMaterial::OnAttachedRelease>(this));
    for (int32_t event : {ComEvent::MODEL_RENDER_EVENT, ComEvent::LOAD_RIDE_COMPLETE, ComEvent::UNLOAD_RIDE})
        RemoveEvent(event, Bind<&VxMaterial::OnRenderChanged>(this));
    // Called directly, because Destroy drops the object without ReleaseObject. If that has run
    // before, the list is empty and nothing more happens.
    OnReleaseObject();
    ClearShaderTypeFilters();
}

void VxMaterial::OnModelCreated(ValueList args) {
    if (!args.empty()) UpdateComponent(args[0].As<SceneObject>());
}

// The tween stops before the materials go back, and they go back before the clearing of the list,
// which alone remembers the originals. With mLastGameObject empty, the next effect reads the
// materials anew, even if the cache hands out the same object.
void VxMaterial::OnReleaseObject() {
    StopAnim();
    RestoreToInitial();
    mManaged.clear();
    mLastGameObject = {};
    mIsFaded = false;
}

// If something else has set other materials on the renderer since, those are left alone.
void VxMaterial::Restore(Managed& managed) {
    if (managed.renderer && managed.renderer->sharedMaterials() == managed.current)
        managed.renderer->set_sharedMaterials(managed.initial);
}

void VxMaterial::RestoreToInitial() {
    for (auto& managed : mManaged) Restore(managed);
}

void VxMaterial::OnAttachedRelease(ValueList args) {
    auto* object = args.empty() ? nullptr : args[0].As<SceneObject>();
    if (!object) return;
    // Gives back only the renderers below the released object; the rest of the model keeps its
    // look.
    std::erase_if(mManaged, [&](Managed& managed) {
        if (!managed.renderer || !managed.renderer->transform().IsChildOf(object->transform)) return false;
        Restore(managed);
        return true;
    });
}

void VxMaterial::UpdateRendererMats() {
    StopAnim();
    // Without this the copies of the last reading, perhaps in the middle of a flash, would be
    // taken for the model's originals.
    RestoreToInitial();
    mManaged.clear();
    mLastGameObject = mOriginGameObject;
    if (!mOriginGameObject) return;
    std::vector<SceneObject*> others;    // objects with a VxMaterial of their own
    CommonHelper::FindObjectsWithTag(mOriginGameObject.get(), others, tagName);
    // If the entity's own object stayed in the list, isBelow would hold for the renderers below it
    // and none of them would be managed.
    std::erase(others, mOriginGameObject.get());
    for (auto* renderer : mOriginGameObject->GetComponentsInChildren<Renderer>(true)) {    // hidden parts may be shown
        auto isBelow = [&](SceneObject* other) { return renderer->transform().IsChildOf(other->transform); };
        if (renderer->object().tag != "RenderObjectMesh" || std::ranges::any_of(others, isBelow)) continue;
        Managed managed{renderer, renderer->sharedMaterials(), {}, {}};
        // `current` is shown and changed, `defaults` is what a look starts from and returns to. An
        // empty slot is null in both, so that the indices agree with those of the renderer.
        for (auto& material : managed.initial) {
            managed.defaults.push_back(material ? Make<Material>(*material) : nullptr);
            managed.current.push_back(material ? Make<Material>(*material) : nullptr);
        }
        renderer->set_sharedMaterials(managed.current);
        mManaged.push_back(std::move(managed));
    }
    // A listener may call SetMaterialEffect from here. The list is complete and mLastGameObject is
    // set, so that call doesn't read the materials again.
    SendEvent(ComEvent::MATERIALS_READ_EVENT, int64_t(0));
}

// An empty list means no filter: IsMeant then accepts all materials.
void VxMaterial::SetShaderTypeFilters(const ValueList& args) {
    mShaderTypeFilters.clear();
    for (auto& type : args) mShaderTypeFilters.push_back(ShaderType(type.ToInt()));
}

void VxMaterial::SetMaterialEffect(int32_t effectType, const ValueList& args) {
    if (!mLastGameObject || mLastGameObject != mOriginGameObject) {
        // Put aside because UpdateRendererMats posts MATERIALS_READ_EVENT: a listener that sets an
        // effect would use these filters and clear them at its end.
        std::vector<ShaderType> filters = std::exchange(mShaderTypeFilters, {});    // they are for this effect only
        UpdateRendererMats();
        mShaderTypeFilters = std::move(filters);
    }
    // Relies on the numeric order of MaterialPreset: a preset added between these two counts as a
    // look and ends a flash or fade.
    bool isLook = effectType >= MaterialPreset::Transparent && effectType <= MaterialPreset::CharacterCubemapXray &&
                  effectType != 5;    // there is no 5
    // mIsFaded outlasts the tween of the fade, so a figure that has already faded is reset as
    // well.
    if (isLook && (mAnim.tween || mIsFaded)) {
        StopAnim();
        mIsFaded = false;
        SetAppearanceDefault();    // also for materials that the filters exclude
    }
    auto color = [&](size_t i) { return ColorAt(args, i); };
    auto number = [&](size_t i) { return FloatAt(args, i); };
    // Both x-ray presets take colour, power and intensity as arguments 0 to 2. With replaceDefault
    // the result also becomes the default, to which a later flash returns.
    auto xray = [&](ShaderType type, bool replaceDefault) {
        SetShaderParams(
            {type, {{"_XrayPower", number(1)}, {"_XrayIntensity", number(2)}}, {{"_XrayCol", color(0)}}, {}},
            replaceDefault);
    };
    switch (effectType) {
        case MaterialPreset::DeathFade: ShowDeathFadeAnim(number(0)); break;
        case MaterialPreset::HitFlash: ShowBehitColorAnim(color(0), number(1)); break;
        // False gives a _Transparency of 1 but still sets the transparent shader, so it isn't the
        // same as Default.
        case MaterialPreset::Transparent:
            SetShaderParams(
                {ShaderType::TextureForceTransparent, {{"_Transparency", BoolAt(args, 0) ? 0.5f : 1}}, {}, {}});
            break;
        case MaterialPreset::Default: SetAppearanceDefault(); break;
        case MaterialPreset::Xray:
            // Argument 3 chooses the transparent variant here, which moves replaceDefault to 4.
            // CharacterCubemapXray has no variants and takes it from 3.
            xray(BoolAt(args, 3) ? ShaderType::TransparentXray : ShaderType::Xray, BoolAt(args, 4));
            break;
        case MaterialPreset::UILight:
            // Replaces filters that the caller has set; ShowBehitColorAnim does so too.
            mShaderTypeFilters = ROLES;
            SetShaderParams({ShaderType::UIPlayer,
                             {{"_StraightSpec", 1},
                              {"_StraightSpecDir", number(0)},
                              {"_StraightSpecPower", number(1)},
                              {"_StraightSpecIntensity", number(2)},
                              {"_RimPower", 4},
                              {"_RimIntensity", 1.6f},
                              {"_RimDir", 0.5f}},
                             {},
                             {}});
            break;
        case MaterialPreset::Texture: SetShaderParams({ShaderType::Texture, {}, {}, {}}); break;
        case MaterialPreset::Player: SetShaderParams({ShaderType::VxPlayer, {}, {}, {}}); break;
        case MaterialPreset::PlayerUltimate:
            // Argument 0 is the texture of the cube flow, 1 its colour, 2 its speed. Then come
            // colour, power and speed of the two specular flows, 3 to 5 and 6 to 8.
            SetShaderParams({ShaderType::VxPlayerUltimate,
                             {{"_FlowCubeSpeed", number(2)},
                              {"_FlowSpecPower1", number(4)},
                              {"_FlowSpecSpeed1", number(5)},
                              {"_FlowSpecPower2", number(7)},
                              {"_FlowSpecSpeed2", number(8)}},
                             {{"_FlowCubeCol", color(1)}, {"_FlowSpecCol1", color(3)}, {"_FlowSpecCol2", color(6)}},
                             {{"_FlowCubeTex", TextureAt(args, 0)}}});
            break;
        case MaterialPreset::Character: SetShaderParams({ShaderType::VxCharacter, {}, {}, {}}); break;
        case MaterialPreset::CharacterTransparent:
            SetShaderParams({ShaderType::VxCharacterTransparent, {}, {}, {}});
            break;
        case MaterialPreset::CharacterCubemap: SetShaderParams({ShaderType::VxCharacterCubemap, {}, {}, {}}); break;
        case MaterialPreset::CharacterCubemapXray: xray(ShaderType::VxCharacterCubemapXray, BoolAt(args, 3)); break;
        default: break;
    }
    // Reached for unknown presets too, so filters don't carry over to the next effect.
    ClearShaderTypeFilters();
}

void VxMaterial::SetShaderParams(const ShaderParams& params, bool replaceDefault) {
    for (auto& managed : mManaged) {
        if (!managed.renderer) continue;
        for (size_t i = 0; i < managed.current.size(); ++i) {
            if (!managed.current[i] || !managed.defaults[i]) continue;
            Material &copy = *managed.current[i], &from = *managed.defaults[i];
            // Where the filters exclude a material, its copy hasn't been given this look and may
            // show an earlier one, which must not become the default.
            const bool isKept = !replaceDefault || !IsMeant(from);
            SetMaterialParams(copy, from, params);
            if (isKept) continue;
            from.set_shader(copy.shader());
            from.CopyPropertiesFrom(copy);
        }
        // Shows the copies again even if something else has set other materials on the renderer
        // meanwhile.
        managed.renderer->set_sharedMaterials(managed.current);
    }
}

// Judged by the default, not by the copy shown: during a flash the copy has the Rim shader, which
// isn't in ROLES, yet the material still counts as a figure's.
bool VxMaterial::IsMeant(const Material& from) const {
    return mShaderTypeFilters.empty() || std::ranges::count(mShaderTypeFilters, GetMaterialShaderType(from));
}

void VxMaterial::SetMaterialParams(Material& copy, const Material& from, const ShaderParams& params) const {
    // Checked before the filters, so a return to the defaults reaches excluded materials too.
    if (params.shaderType == ShaderType::Default) {
        copy.set_shader(from.shader());
        copy.CopyPropertiesFrom(from);
        return;
    }
    if (!IsMeant(from)) return;
    std::string path = ResLoaderMgr::GetShader(params.shaderType);
    Asset<Shader> shader = path.empty() ? Asset<Shader>() : GlobalContext::resMgr->GetShaderByPath(path);
    if (!shader) return;    // GetShaderByPath has logged the error
    copy.set_shader(shader);
    // Drops the queue of the look before. CopyRoleShaderProperties only raises the queue and
    // couldn't bring it down again.
    copy.set_renderQueue(-1);
    switch (params.shaderType) {
        case ShaderType::Color: break;
        case ShaderType::Texture:
        case ShaderType::TextureForceTransparent: copy.set_mainTexture(from.mainTexture()); break;
        // Nothing is copied for these, nor for Color: the copy keeps the property values it has,
        // except for those in `params`.
        case ShaderType::VxCharacterTransparent:
        case ShaderType::VxCharacterCubemap: break;
        default: CopyRoleShaderProperties(copy, from);
    }
    // After the copying, so that the values of the look win: for UILight the figure's own
    // _RimPower is copied first and then becomes 4. Properties that the shader lacks are skipped.
    for (auto& [id, value] : params.floats)
        if (copy.Has(id)) copy.SetFloat(id, value);
    for (auto& [id, value] : params.colors)
        if (copy.Has(id)) copy.SetColor(id, value);
    for (auto& [id, value] : params.textures)
        if (copy.Has(id)) copy.SetTexture(id, value);
}

// Flash and fade.

void VxMaterial::StopAnim() {
    // A tween whose life is over has already ended, so only a live one is handed back to the
    // manager.
    if (mAnim.tween && !mAnim.life.IsOver()) GlobalContext::tweenManager->CollectTween(mAnim.tween);
    mAnim = {};
}

// Keeps the life beside the pointer, because the pointer stays set when the tween ends and Loop
// can tell the end only by the life. Wake is needed for Loop to look at all.
void VxMaterial::Run(const std::shared_ptr<ComposeTween>& tween) {
    StopAnim();
    mAnim = {tween, tween->life()};
    Wake();
    EffectHelper::ExecuteTween(tween);
}

// Called by the last step of the flash, or by Loop if the tween ended without it. With mAnim
// cleared, Loop doesn't end the same flash twice.
void VxMaterial::OnFlashEnd() {
    mAnim = {};
    SetAppearanceDefault();
}

// A change of the scene ends all tweens without their callbacks. A flash has to end all the same.
void VxMaterial::Loop() {
    if (!mAnim.tween) return Rest();
    // A fade is left out: the figure must stay faded after its tween, until a look or the release
    // of the model clears mIsFaded.
    if (mAnim.life.IsOver() && !mIsFaded) OnFlashEnd();
}

void VxMaterial::ShowBehitColorAnim(const Color& rimColor, float persistTime) {
    // A flash would replace the transparent shader and end with the defaults, which would bring a
    // faded figure back.
    if (mIsFaded) return;
    StopAnim();
    float intensity = ParamConfigHelper::GetFloat("behitRimIntensity");
    // The last part of persistTime, in which the rim dims. With a factor of 0.25 and a persistTime
    // of 2, `fade` is 0.5: the rim holds for 1.5 and dims for 0.5. The clamp keeps the interval
    // below from becoming negative.
    float fade = std::clamp(ParamConfigHelper::GetFloat("behitFadeTimeFactor"), 0.0f, 1.0f) * persistTime;
    mShaderTypeFilters = ROLES;
    SetShaderParams({ShaderType::Rim,
                     {{"_RimPower", ParamConfigHelper::GetFloat("behitRimPower")}, {"_RimIntensity", intensity}},
                     {{"_RimColor", rimColor}},
                     {}});
    auto all = EffectHelper::CreateTween<ParallelTween>();
    for (auto& managed : mManaged)
        for (size_t i = 0; i < managed.current.size(); ++i) {
            auto& material = managed.current[i];
            // A material outside ROLES hasn't received the Rim shader but may have a _RimIntensity
            // of its own, which must not be dimmed. defaults[i] is null just where current[i] is,
            // so the first test covers both.
            if (!material || !material->Has("_RimIntensity") || !IsMeant(*managed.defaults[i])) continue;
            auto dim = EffectHelper::CreateTween<MaterialTween>();
            dim->SetParam(material, "_RimIntensity", material->GetFloat("_RimIntensity"), 0, fade, EaseType::Linear);
            auto one = EffectHelper::CreateTween<SequenceTween>();
            one->AppendInterval(persistTime - fade);
            one->Append(dim);
            all->Append(one);
        }
    // Follows `all` in the sequence, so the defaults return only after the dimming.
    auto end = EffectHelper::CreateTween<CallbackTween>();
    end->SetParam(Bind<&VxMaterial::OnFlashEnd>(this));
    auto flash = EffectHelper::CreateTween<SequenceTween>();
    flash->Append(all);
    flash->Append(end);
    Run(flash);
}

void VxMaterial::ShowDeathFadeAnim(float fadeTime) {
    StopAnim();
    // Set before the tween runs: from here on flashes are refused, and Loop doesn't take the end
    // of the fade for the end of a flash.
    mIsFaded = true;
    SetShaderParams({ShaderType::TextureForceTransparent, {{"_Transparency", 1}}, {}, {}});
    auto all = EffectHelper::CreateTween<ParallelTween>();
    for (auto& managed : mManaged)
        for (auto& material : managed.current) {
            if (!material || !material->Has("_Transparency")) continue;
            auto fade = EffectHelper::CreateTween<MaterialTween>();
            // OutCubic is fastest at the start: from 1, _Transparency is down to 0.125 after half
            // of fadeTime.
            fade->SetParam(material, "_Transparency", material->GetFloat("_Transparency"), 0, fadeTime,
                           EaseType::OutCubic);
            all->Append(fade);
        }
    Run(all);
    if (GlobalContext::skinManager) GlobalContext::skinManager->SetAlphaEffect(id(), 0, fadeTime);
    // FADED_EVENT comes after `fadeTime` even if another look has ended the fade.
    auto told = EffectHelper::CreateTween<SequenceTween>();
    // Not kept in mAnim, where StopAnim would collect it together with the fade.
    told->AppendInterval(fadeTime);
    auto tell = EffectHelper::CreateTween<CallbackTween>();
    tell->SetParam(Bind<&VxMaterial::SendFadeEvent>(this));
    told->Append(tell);
    EffectHelper::ExecuteTween(told);
}

void VxMaterial::SendFadeEvent() { SendEvent(ComEvent::FADED_EVENT, int64_t(0)); }

}
