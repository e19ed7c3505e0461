#include "engine/bundles/Template.h"

#include <algorithm>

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
            bool isCopy = source.Has("template");
            SceneObject* object = nullptr;
            if (isOfTemplate && source.Has("name")) object = FindNext(source["name"].ToText(), parent);
            if (!object && isCopy) {
                auto original = Bundle::Find<Template>(source["template"].text());
                if (!original) throw std::runtime_error("there is no template " + source["template"].ToText());
                object = original->Instantiate(&parent);
            }
            if (!object) object = SceneObject::Create("", &parent);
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
                        mParts.push_back({key, type, type->add(*object), &value});
                    else links.Complain(object->name + " has an unknown component " + key);
                }
            }
            for (auto& part : mParts) {
                part.type->read(*part.component, *part.source, links);
                bool isEnabled = part.component->enabled();
                if (part.source->Has("enabled"))
                    links.ReadField((*part.source)["enabled"], isEnabled, part.name + ".enabled");
                part.component->set_enabled(isEnabled);
            }
        }

    private:
        // The first child of a template with that name which no other source has taken.
        SceneObject* FindNext(const std::string& name, Transform& parent) const {
            for (Transform* child : parent.children())
                if (child->object().name == name && !std::ranges::count(mNodes, &child->object(), &Node::object))
                    return &child->object();
            return nullptr;
        }

        static void ReadOwn(SceneObject& object, const std::string& key, const Value& value, const SourceLinks& links) {
            const std::string name = object.name + "." + key;
            auto set = [&](void (Transform::*set)(const Vector3&)) {
                Vector3 vector;
                if (links.ReadField(value, vector, name)) (object.transform.*set)(vector);
            };
            if (key == "name") links.ReadField(value, object.name, name);
            else if (key == "tag") links.ReadField(value, object.tag, name);
            else if (key == "position") set(&Transform::set_localPosition);
            else if (key == "rotation") set(&Transform::set_localEulerAngles);
            else if (key == "scale") set(&Transform::set_localScale);
            else if (key == "active") {
                bool isActive = true;
                if (links.ReadField(value, isActive, name)) object.SetActive(isActive);
            } else if (key == "layer") {
                int layer = value.IsText() ? Layer(value.text()) : value.ToInt(-1);
                if (layer >= 0 && layer < LAYER_COUNT) object.set_layer(layer);
                else links.Refuse(name, value);
            } else if (key == "children") {
                if (!value.IsList()) links.Refuse(name, value);
            } else if (key != "template") links.Complain(object.name + " has no field " + key);
        }

        struct Node {
            SceneObject* object;
            const Value* source;
        };
        struct Part {
            const std::string& name;    // of its type
            const SourceTypes::Type* type;
            Component* component;
            const Value* source;
        };
        std::string mFile;
        std::vector<Node> mNodes;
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

std::vector<Lightmap> SceneSource::ReadLightmaps() const {
    std::vector<Lightmap> all;
    for (auto& source : mSource["lightmaps"].list()) SourceLinks(mFile).Read(all.emplace_back(), source, "lightmaps");
    return all;
}

void SceneSource::AddLightmaps(const SceneObject& objects) const {
    auto first = int(Graphics::lightmaps.size());
    for (auto& lightmap : ReadLightmaps()) Graphics::lightmaps.push_back(lightmap);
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
