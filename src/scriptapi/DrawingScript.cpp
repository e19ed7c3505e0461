#include "base/Text.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/objects/TextAsset.h"
#include "engine/widgets/Font.h"
#include "script/ScriptState.h"
#include "scriptapi/EngineScript.h"

namespace Orvane {

namespace {
    // Values of materials are set by the names of the shader's properties.
    using Name = const std::string&;
    void SetFloat(Material* material, Name property, float value) { material->SetFloat(property, value); }
    void SetVector(Material* material, Name property, Vector4 value) { material->SetVector(property, value); }
    void SetColor(Material* material, Name property, Color value) { material->SetColor(property, value); }
    void SetTexture(Material* material, Name property, Asset<Texture> value) { material->SetTexture(property, value); }
    float GetFloat(Material* material, Name property) { return material->GetFloat(property); }
    Vector4 GetVector(Material* material, Name property) { return material->GetVector(property); }
    Color GetColor(Material* material, Name property) { return material->GetColor(property); }
    Asset<Texture> GetTexture(Material* material, Name property) { return material->GetTexture(property); }
    bool Has(Material* material, Name property) { return material->Has(property); }
    std::shared_ptr<Material> CopyOf(Material* material) { return Make<Material>(*material); }

    SceneObject* Instantiate(Template* original, Ref<Transform> parent) { return original->Instantiate(parent.get()); }
    std::shared_ptr<RenderTexture> MakeTexture(int width, int height, int depthBits, PixelFormat format) {
        return Make<RenderTexture>(width, height, depthBits, format);
    }
    std::optional<CharacterInfo> GetCharacterInfo(Font* font, const std::string& character, int size, FontStyle style) {
        CharacterInfo info;
        font->RequestCharacters(character, size, style);
        std::u32string letters = ToChars(character);
        bool isThere = !letters.empty() && font->GetCharacterInfo(letters[0], info, size, style);
        return isThere ? std::optional(info) : std::nullopt;
    }
    std::string TextOf(TextAsset* asset) { return asset->text(); }

    void RegisterCameras() {
        Enum<ClearFlags>("Orvane.ClearFlags");
        Class<Ray>("Orvane.Ray")
            .Constructor<Vector3, Vector3>()
            .Field<&Ray::origin>("origin")
            .Field<&Ray::direction>("direction")
            .Method<&Ray::At>("At");
        Class<Camera, Component>("Orvane.Camera")
            .Fields()
            .Field<&Camera::targetTexture>("targetTexture")
            .Property<&Camera::main>("main")
            .Property<&Camera::aspect, &Camera::set_aspect>("aspect")
            .Property<&Camera::pixelWidth>("pixelWidth")
            .Property<&Camera::pixelHeight>("pixelHeight")
            .Method<&Camera::WorldToScreenPoint>("WorldToScreenPoint")
            .Method<&Camera::WorldToViewportPoint>("WorldToViewportPoint")
            .Method<&Camera::ScreenToWorldPoint>("ScreenToWorldPoint")
            .Method<&Camera::ViewportToWorldPoint>("ViewportToWorldPoint")
            .Method<&Camera::ScreenPointToRay>("ScreenPointToRay")
            .Method<&Camera::ViewportPointToRay>("ViewportPointToRay")
            .Property<&Camera::worldToCamera, &Camera::set_worldToCamera>("worldToCamera")
            .Property<&Camera::projection, &Camera::set_projection>("projection")
            .Method<&Camera::ResetWorldToCamera>("ResetWorldToCamera")
            .Method<&Camera::ResetProjection>("ResetProjection")
            .Method<&Camera::AddCommandBuffer>("AddCommandBuffer(when, buffer)")
            .Method<&Camera::RemoveCommandBuffer>("RemoveCommandBuffer(when, buffer)")
            .Method<&Camera::RemoveAllCommandBuffers>("RemoveAllCommandBuffers")
            .Method<&Camera::CopyFrom>("CopyFrom")
            .Method<&Camera::Render>("Render");
        Enum<Light::Type>("Orvane.LightType");
        Class<Light, Component>("Orvane.Light").Fields();
    }

    void RegisterAssets() {
        Enum<PixelFormat>("Orvane.PixelFormat");
        Class<Texture>("Orvane.Texture").Property<&Texture::width>("width").Property<&Texture::height>("height");
        Class<Texture2D, Texture>("Orvane.Texture2D");
        Class<RenderTexture, Texture>("Orvane.RenderTexture")
            .Method<&MakeTexture>("Create(width, height, depthBits, format)", 24, PixelFormat::Rgba8)
            .Method<&RenderTexture::Release>("Release");
        Class<Material>("Orvane.Material")
            .Property<&Material::shader, &Material::set_shader>("shader")
            .Property<&Material::color, &Material::set_color>("color")
            .Property<&Material::mainTexture, &Material::set_mainTexture>("mainTexture")
            .Property<&Material::mainTextureOffset, &Material::set_mainTextureOffset>("mainTextureOffset")
            .Property<&Material::mainTextureScale, &Material::set_mainTextureScale>("mainTextureScale")
            .Property<&Material::renderQueue, &Material::set_renderQueue>("renderQueue")
            .Method<&Has>("Has")
            .Method<&SetFloat>("SetFloat(property, value)")
            .Method<&SetVector>("SetVector(property, value)")
            .Method<&SetColor>("SetColor(property, value)")
            .Method<&SetTexture>("SetTexture(property, value)")
            .Method<&GetFloat>("GetFloat")
            .Method<&GetVector>("GetVector")
            .Method<&GetColor>("GetColor")
            .Method<&GetTexture>("GetTexture")
            .Method<&Material::EnableKeyword>("EnableKeyword")
            .Method<&Material::DisableKeyword>("DisableKeyword")
            .Method<&Material::IsKeywordEnabled>("IsKeywordEnabled")
            .Method<&CopyOf>("Clone");
        Class<Shader>("Orvane.Shader").Method<&Shader::Find>("Find");
        Enum<FontStyle>("Orvane.FontStyle");
        Class<CharacterInfo>("Orvane.CharacterInfo")    // sizes of a character, in pixels from the writing position
            .Field<&CharacterInfo::advance>("advance")
            .Field<&CharacterInfo::width>("width")
            .Field<&CharacterInfo::height>("height")
            .Field<&CharacterInfo::minX>("minX")
            .Field<&CharacterInfo::maxX>("maxX")
            .Field<&CharacterInfo::minY>("minY")
            .Field<&CharacterInfo::maxY>("maxY");
        Class<Font>("Orvane.Font")
            .Method<&GetCharacterInfo>("GetCharacterInfo(character, size, style)", FontStyle::Normal);
        Class<TextAsset>("Orvane.TextAsset").Property<&TextOf>("text");
        Class<Template>("Orvane.Template").Method<&Instantiate>("Instantiate", Ref<Transform>());
    }

    void RegisterRenderers() {
        Class<Renderer, Component>("Orvane.Renderer")
            .Property<&Renderer::bounds>("bounds")
            .Property<&Renderer::sharedMaterial, &Renderer::set_sharedMaterial>("sharedMaterial")
            .Property<&Renderer::sharedMaterials, &Renderer::set_sharedMaterials>("sharedMaterials")
            .Property<&Renderer::material, &Renderer::set_material>("material")
            .Property<&Renderer::materials, &Renderer::set_materials>("materials")
            .Field<&Renderer::sortingLayer>("sortingLayer")
            .Field<&Renderer::sortingOrder>("sortingOrder")
            .Field<&Renderer::castsShadows>("castsShadows")
            .Field<&Renderer::receivesShadows>("receivesShadows");
        Class<MeshRenderer, Renderer>("Orvane.MeshRenderer")
            .Property<&MeshRenderer::mesh, &MeshRenderer::set_mesh>("mesh");
        Class<SkinnedMeshRenderer, Renderer>("Orvane.SkinnedMeshRenderer")
            .Field<&SkinnedMeshRenderer::sharedMesh>("sharedMesh")
            .Field<&SkinnedMeshRenderer::bones>("bones")
            .Field<&SkinnedMeshRenderer::rootBone>("rootBone");
        Class<TrailRenderer, Renderer>("Orvane.TrailRenderer")
            .Field<&TrailRenderer::time>("time")
            .Field<&TrailRenderer::startWidth>("startWidth")
            .Field<&TrailRenderer::endWidth>("endWidth")
            .Field<&TrailRenderer::startColor>("startColor")
            .Field<&TrailRenderer::endColor>("endColor")
            .Property<&TrailRenderer::emitting, &TrailRenderer::set_emitting>("emitting")
            .Method<&TrailRenderer::Clear>("Clear");
        Class<ParticleSystem, Renderer>("Orvane.ParticleSystem")
            .Field<&ParticleSystem::duration>("duration")
            .Field<&ParticleSystem::isLooping>("isLooping")
            .Field<&ParticleSystem::playOnAwake>("playOnAwake")
            .Field<&ParticleSystem::simulationSpeed>("simulationSpeed")
            .Field<&ParticleSystem::time>("time")
            .Field<&ParticleSystem::maxParticles>("maxParticles")
            .Field<&ParticleSystem::startColor>("startColor")
            .Field<&ParticleSystem::gravity>("gravity")
            .Field<&ParticleSystem::rateOverTimeMultiplier>("rateOverTimeMultiplier")
            .Property<&ParticleSystem::isPlaying>("isPlaying")
            .Property<&ParticleSystem::particleCount>("particleCount")
            .Method<&ParticleSystem::Play>("Play", true)
            .Method<&ParticleSystem::Stop>("Stop(withChildren, clears)", true, false)
            .Method<&ParticleSystem::Pause>("Pause", true)
            .Method<&ParticleSystem::Clear>("Clear", true)
            .Method<&ParticleSystem::Simulate>("Simulate(seconds, withChildren, restart)", true, true);
        Class<SortingGroup, Component>("Orvane.SortingGroup").Fields();
    }
}

void RegisterDrawingForScripts() {
    RegisterCameras();
    RegisterAssets();
    RegisterRenderers();
}

}
