#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/SceneObject.h"
#include "flow/TestGraphicCase.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane::inline Test {

namespace {
    using Kind = CommonHelper::ShaderPropertyType;

    // Copies the properties of a material by name, for each layer of the ground if there are several.
    struct Copier {
        Material& to;
        const Material& from;
        void Copy(std::initializer_list<const char*> names, Kind kind) const {
            for (const char* name : names) CommonHelper::CopyMaterialProperty(to, from, name, kind);
        }
        void CopyBumps(const std::string& texture, const std::string& layer) const {
            CommonHelper::CopyMaterialProperty(to, from, texture + layer, Kind::Texture);
            CommonHelper::CopyMaterialProperty(to, from, "_BumpScale" + layer, Kind::Float);
            CommonHelper::CopyMaterialProperty(to, from, "_SpecCol" + layer, Kind::Color);
            CommonHelper::CopyMaterialProperty(to, from, "_SpecPower" + layer, Kind::Float);
        }
        void SetRain(bool isOn) const {
            to.SetFloat("_EnableRain", isOn ? 1 : 0);
            to.SetKeyword("RAIN", isOn);
            if (!isOn) return;
            Copy({"_RainTex"}, Kind::Texture);
            Copy({"_RainIntensity", "_RainSpecMultiplier", "_RainTiling"}, Kind::Float);
        }
    };

    // Gives each renderer a new material with this shader and the values of its original one.
    template <class F> void ChangeShader(const std::string& path, const std::vector<Ref<Renderer>>& renderers,
                                         const std::vector<Asset<Material>>& initial, F&& fill) {
        auto shader = GlobalContext::resMgr ? GlobalContext::resMgr->GetShaderByPath(path) : Asset<Shader>();
        if (!shader) return;
        for (size_t i = 0; i < renderers.size() && i < initial.size(); ++i) {
            if (!renderers[i] || !initial[i]) continue;
            auto material = Make<Material>(shader);
            fill(Copier{*material, *initial[i]});
            renderers[i]->set_sharedMaterial(material);
        }
    }
}

void TestGraphicCase::UpdateSceneRenderers(bool saveInitialMaterials) {
    SceneObject* map = SceneObject::Find("map");
    if (!map) return;
    mSceneRenderers.clear();
    mT4MRenderers.clear();
    mLightmapRenderers.clear();
    if (saveInitialMaterials) {
        mInitialT4MMaterials.clear();
        mInitialLightmapMaterials.clear();
    }
    for (Renderer* renderer : map->GetComponentsInChildren<Renderer>()) {
        auto material = renderer->sharedMaterial();
        if (!material || !material->shader()) continue;
        const std::string& name = material->shader()->name;
        std::string lower = ToLower(name);
        bool isT4M = Contains(name, "T4M");
        if (!isT4M && (!Contains(name, "Lightmap") || Contains(lower, "cutoff") || Contains(lower, "transparent"))) {
            mSceneRenderers.push_back(renderer);
            continue;
        }
        (isT4M ? mT4MRenderers : mLightmapRenderers).push_back(renderer);
        if (saveInitialMaterials) (isT4M ? mInitialT4MMaterials : mInitialLightmapMaterials).push_back(material);
    }
}

void TestGraphicCase::ChangeSceneT4MShader(const std::string& shaderPath) {
    ChangeShader(shaderPath, mT4MRenderers, mInitialT4MMaterials, [&](const Copier& copier) {
        copier.Copy({"_Splat0", "_Splat1", "_Splat2", "_Splat3", "_Control"}, Kind::Texture);
        if (Contains(shaderPath, "Scene/LightmapT4M.shader")) copier.to.SetVector("_SplatTiling", Vector4(50));
        bool isRain = Contains(shaderPath, "Scene/LightmapT4MRain.shader");
        if (!isRain && !Contains(shaderPath, "Scene/LightmapT4MBump.shader")) return;
        for (const char* layer : {"0", "1", "2", "3"}) copier.CopyBumps("_SplatNormal", layer);
        copier.SetRain(isRain);
    });
}

void TestGraphicCase::ChangeSceneLightmapShader(const std::string& shaderPath) {
    ChangeShader(shaderPath, mLightmapRenderers, mInitialLightmapMaterials, [&](const Copier& copier) {
        bool isRain = Contains(shaderPath, "Scene/LightmapRain.shader");
        bool isBump = isRain || Contains(shaderPath, "Scene/LightmapBump.shader");
        if (!isBump && !Contains(shaderPath, "Scene/Lightmap.shader")) return;
        copier.Copy({"_MainTex"}, Kind::Texture);
        if (!isBump) return;
        copier.CopyBumps("_NormalTex", "");
        copier.SetRain(isRain);
    });
}

}
