#include <algorithm>
#include "engine/bundles/Template.h"

#include "engine/bundles/SourceTypes.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Renderer.h"

namespace Orvane {

namespace {
    // Builds a tree below SceneObject::Shelf(). Fields are read once all of it stands, since they may refer to any
    // object in it.
    class Builder {
    public:
        explicit Builder(std::string file) : mFile(std::move(file)) {}

        SceneObject* Build(const Value& source, Transform& parent, bool isOfTemplate = false) {
            if (!source.IsMap()) throw std::runtime_error("an object is no map");
            SceneObject* object = nullptr;
            bool isCopy = source.Has("template");
            if (isOfTemplate && source.Has("name"))
                if (Transform* known = parent.Find(source["name"].text());
                    known && !std::ranges::count(mMade, &known->object()))
                    object = &known->object();
            bool isNew = !object;
            if (!object && isCopy) {
                auto original = Bundle::Find<Template>(source["template"].text());
                if (!original) throw std::runtime_error("there is no template " + source["template"].ToText());
                object = original->Instantiate(&parent);
            }
            if (!object) object = SceneObject::Create("", &parent);
            if (isNew) mMade.push_back(object);
            mNodes.push_back({object, &source});
            for (auto& child : source["children"].list()) Build(child, object->transform, isOfTemplate || isCopy);
            return object;
        }

        void Read(const std::vector<SceneObject*>& roots, bool isScene) {
            SourceLinks links(mFile, roots, isScene);
            for (auto& [object, source] : mNodes) {
                for (auto& [key, value] : source->map()) {
                    if (!isupper(uint8_t(key[0]))) ReadOwn(*object, key, value, links);
                    else if (auto* type = SourceTypes::Find(key); type && type->add)
                        mParts.push_back({type, type->add(*object), &value});
                    else links.Complain(object->name + " has an unknown component " + key);
                }
            }
            for (auto& part : mParts) {
                part.type->read(*part.component, *part.source, links);
                part.component->set_enabled((*part.source)["enabled"].ToBool(part.component->enabled()));
            }
        }

    private:
        static void ReadOwn(SceneObject& object, const std::string& key, const Value& value, const SourceLinks& links) {
            Vector3 vector;
            auto set = [&](void (Transform::*set)(const Vector3&)) {
                bool isGood = ReadValue(value, vector, links);
                if (isGood) (object.transform.*set)(vector);
                return isGood;
            };
            bool isGood = true;
            if (key == "name") isGood = value.IsText(), object.name = value.text();
            else if (key == "tag") isGood = value.IsText(), object.tag = value.text();
            else if (key == "active") isGood = value.type() == Value::BOOL, object.SetActive(value.ToBool(true));
            else if (key == "layer") {
                int layer = value.IsText() ? Layer(value.text()) : value.ToInt(-1);
                isGood = layer >= 0 && layer < LAYER_COUNT;
                if (isGood) object.set_layer(layer);
            } else if (key == "position") isGood = set(&Transform::set_localPosition);
            else if (key == "rotation") isGood = set(&Transform::set_localEulerAngles);
            else if (key == "scale") isGood = set(&Transform::set_localScale);
            else isGood = key == "children" ? value.IsList() : key == "template";
            if (!isGood) links.Complain(object.name + "." + key + " can't be " + Json::Write(value));
        }

        struct Node {
            SceneObject* object;
            const Value* source;
        };
        struct Part {
            const SourceTypes::Type* type;
            Component* component;
            const Value* source;
        };
        std::string mFile;
        std::vector<Node> mNodes;
        std::vector<const SceneObject*> mMade;    // not parts of a template
        std::vector<Part> mParts;
    };

    struct Holder {    // of what is being built; the rest of it goes when that fails
        SceneObject* object = SceneObject::Create("", &SceneObject::Shelf().transform);
        ~Holder() { DestroyNow(object); }
    };
}

std::shared_ptr<Template> Template::FromSource(const Value& source, const std::string& file) {
    Builder builder(file);
    Holder holder;
    SceneObject* root = builder.Build(source, holder.object->transform);
    builder.Read({root}, false);
    root->transform.SetParent(&SceneObject::Shelf().transform, false);
    return Make<Template>(*root);
}

std::vector<SceneObject*> SceneSource::Build(Transform& parent) const {
    Builder builder(mFile);
    std::vector<SceneObject*> roots;
    for (auto& source : mSource["objects"].list()) roots.push_back(builder.Build(source, parent));
    builder.Read(roots, true);
    return roots;
}

void SceneSource::Fill(Scene& scene) const {
    Holder holder;
    auto roots = Build(holder.object->transform);
    if (mSource["lightmaps"].size() > 0) AddLightmaps(*holder.object);
    MoveToScene(roots, scene);
}

void SceneSource::AddLightmaps(const SceneObject& objects) const {
    SourceLinks links(mFile);
    auto first = int(Graphics::lightmaps.size());
    for (auto& source : mSource["lightmaps"].list())
        links.Read(Graphics::lightmaps.emplace_back(), source, "lightmaps");
    for (auto* renderer : objects.GetComponentsInChildren<Renderer>(true))
        if (renderer->lightmapIndex >= 0) renderer->lightmapIndex += first;
}

Task<bool> FillScene(Ref<Scene> scene) {
    std::string path = Bundle::FindScene(scene->path);
    if (path.empty()) co_return false;
    auto source = co_await Bundle::FindAsync<SceneSource>(path);
    if (!source || !scene) co_return false;
    scene->path = path;
    source->Fill(*scene);
    co_return true;
}

}
