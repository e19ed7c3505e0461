/*
 * Gives scripts the engine's values, its scene graph and facts about the app, under names that
 * begin with Orvane. Small functions in the unnamed namespace adapt engine calls to arguments that
 * scripts can pass, and chains of registration calls tie them and the engine's own members to
 * script names. RegisterEngineForScripts is the entry point: it registers the values, then the
 * scene, then calls the other registration functions. Scripts can hand over a class of components
 * as an argument; it arrives as a ScriptClass, whose get, is and add do the work for that class.
 */
#include "scriptapi/EngineScript.h"

#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "script/ScriptState.h"
#include "scriptapi/WidgetScript.h"

namespace Orvane {

namespace {
    // The members of vectors are in unions, which template arguments can't name.
    template <class V> Vector3 Cross(V a, V b) { return glm::cross(a, b); }
    // Each of these templates is instantiated once per vector type in RegisterValues, so Vector2
    // and Vector3 share one definition.
    template <class V> float Dot(V a, V b) { return glm::dot(a, b); }
    template <class V> float Length(V v) { return glm::length(v); }
    template <class V> float DistanceOf(V a, V b) { return glm::distance(a, b); }
    // The part t isn't limited to 0 to 1, so it can go past either end: from 2 to 4 with t = 1.5
    // gives 2 + 2 * 1.5 = 5.
    template <class V> V LerpOf(V a, V b, float t) { return a + (b - a) * t; }
    // The rotation should have length 1; glm's product with a vector doesn't normalise it first.
    Vector3 Turn(Quaternion rotation, Vector3 v) { return rotation * v; }
    // Scripts give x, y, z, w, but the braces take w first. Without the change of order, a
    // script's (0, 0, 0, 1), which means no rotation, would become a half turn about z.
    Quaternion NewQuaternion(float x, float y, float z, float w) { return {w, x, y, z}; }
    // Divides by the squared length, so it also holds for rotations whose length isn't 1, but not
    // for one that is all zeros.
    Quaternion Inverse(Quaternion rotation) { return glm::inverse(rotation); }
    // glm::slerp takes the shorter way round: it negates one end if the two quaternions point to
    // opposite sides. It doesn't limit t to 0 to 1.
    Quaternion Slerp(Quaternion a, Quaternion b, float t) { return glm::slerp(a, b, t); }
    Vector3 EulerAngles(Quaternion rotation) { return ToEuler(rotation); }
    Vector3 Normal(Vector3 v) { return Normalized(v); }

    // The text after a method's name in brackets names its parameters, and values after the text
    // are defaults for the last ones. LookRotation, for example, uses UP if a script gives just
    // the direction.
    void RegisterValues() {
        Class<Vector2>("Orvane.Vector2")
            .Constructor<float, float>()
            .Field("x", &Vector2::x)
            .Field("y", &Vector2::y)
            .Operators()
            .Method<&Dot<Vector2>>("Dot(a, b)")
            .Method<&DistanceOf<Vector2>>("Distance(a, b)")
            .Method<&LerpOf<Vector2>>("Lerp(a, b, t)")
            .Method<&Length<Vector2>>("Length");
        Class<Vector3>("Orvane.Vector3")
            .Constructor<float, float, float>()
            .Field("x", &Vector3::x)
            .Field("y", &Vector3::y)
            .Field("z", &Vector3::z)
            .Operators()
            .Method<&Dot<Vector3>>("Dot(a, b)")
            .Method<&Cross<Vector3>>("Cross(a, b)")
            .Method<&DistanceOf<Vector3>>("Distance(a, b)")
            .Method<&LerpOf<Vector3>>("Lerp(a, b, t)")
            .Method<&Length<Vector3>>("Length")
            .Method<&Normal>("Normalized");
        Class<Vector4>("Orvane.Vector4")
            .Constructor<float, float, float, float>()
            .Field("x", &Vector4::x)
            .Field("y", &Vector4::y)
            .Field("z", &Vector4::z)
            .Field("w", &Vector4::w)
            .Operators();
        // Two functions share the name __mul: Turn for a vector on the right, Multiply for a
        // second quaternion. As picks the FromEuler that takes three floats, because there is also
        // one that takes a vector, which Rotate uses. The property eulerAngles has no setter here;
        // a script makes a new quaternion with Euler instead.
        Class<Quaternion>("Orvane.Quaternion")
            .Constructor<&NewQuaternion>()
            .Field("x", &Quaternion::x)
            .Field("y", &Quaternion::y)
            .Field("z", &Quaternion::z)
            .Field("w", &Quaternion::w)
            .Method<&Turn>("__mul")
            .Method<&detail::Operators::Multiply<Quaternion, Quaternion>>("__mul")
            .Method<As<Quaternion(float, float, float)>(&FromEuler)>("Euler")
            .Method<&AngleAxis>("AngleAxis")
            .Method<&LookRotation>("LookRotation", UP)
            .Method<&Slerp>("Slerp(a, b, t)")
            .Method<&Inverse>("Inverse")
            .Property<&EulerAngles>("eulerAngles");
        // RegisterGeometryForScripts later adds Parse, FromHsv and ToHsv to this same script name.
        Class<Color>("Orvane.Color")
            .Constructor<float, float, float>()
            .Constructor<float, float, float, float>()
            .Field<&Color::r>("r")
            .Field<&Color::g>("g")
            .Field<&Color::b>("b")
            .Field<&Color::a>("a");
        Class<Rect>("Orvane.Rect")
            .Constructor<float, float, float, float>()
            .Field<&Rect::x>("x")
            .Field<&Rect::y>("y")
            .Field<&Rect::width>("width")
            .Field<&Rect::height>("height")
            .Method<&Rect::Contains>("Contains");
    }

    // Component classes as arguments: object:GetComponent(Orvane.Text).
    const ScriptClass& Checked(const ScriptClass* type) {
        // A class without a get function isn't a kind of component, so this throws an error that
        // names it rather than calling an empty function. The pointer is read at once and
        // therefore must not be null. The result refers to the caller's class and isn't a copy.
        return type->get ? *type : throw std::runtime_error(type->name + " is no class of components");
    }
    Component* GetComponent(SceneObject* object, const ScriptClass* type) { return Checked(type).get(*object); }
    std::vector<Component*> GetComponentsInChildren(SceneObject* object, const ScriptClass* type,
                                                    bool includeInactive) {
        auto found = object->GetComponentsInChildren<Component>(includeInactive);
        // Checked runs once, when the lambda is made, so a class that isn't a component throws
        // even if the list is empty. Erasing keeps the order of the remaining components, on which
        // GetComponentInChildren relies for its first match.
        std::erase_if(found, [is = Checked(type).is](Component* component) { return !is(*component); });
        return found;
    }
    Component* GetComponentInChildren(SceneObject* object, const ScriptClass* type, bool includeInactive) {
        auto found = GetComponentsInChildren(object, type, includeInactive);
        // The whole filtered list is built even though one element is needed. No match gives null.
        return found.empty() ? nullptr : found[0];
    }
    Component* AddComponent(SceneObject* object, const ScriptClass* type) {
        // Tests add and not get, as Checked does, because add is the function that is called next.
        if (!type->add) throw std::runtime_error("no object can have a " + type->name + " of its own");
        return type->add(*object);
    }
    // Searches the object that the component sits on, so a script can go from one component to its
    // neighbours without asking for the object first.
    Component* ComponentOf(Component* component, const ScriptClass* type) {
        return Checked(type).get(component->object());
    }
    // An empty Ref, which is the default in RegisterScene, stands for no parent.
    SceneObject* CreateObject(std::string name, Ref<Transform> parent) {
        return SceneObject::Create(std::move(name), parent.get());
    }
    // The original is dereferenced, so it has to exist; just the parent may be left out.
    SceneObject* CloneObject(SceneObject* original, Ref<Transform> parent) { return Clone(*original, parent.get()); }
    void DestroyObject(Ref<SceneObject> object, double delay) { Destroy(object.get(), delay); }
    // A reference to a destroyed object arrives as none.
    bool IsAlive(const Value& object) { return !object.IsNone(); }
    void DestroyComponent(Component* component) { Destroy(component); }
    // root() gives a reference, and its address is what scripts get, so the result is never null.
    Transform* RootOf(Transform* transform) { return &transform->root(); }
    void SetParent(Transform* transform, Ref<Transform> parent, bool keepWorld) {
        transform->SetParent(parent.get(), keepWorld);
    }

    enum class Space { World, Self };    // along whose axes something turns or moves
    void Rotate(Transform* transform, const Vector3& degrees, Space space) {
        // Turning in World space puts the new rotation on the left, so it is applied after the
        // present one and turns about the world's axes. With the factors swapped, it would turn
        // about the object's own axes.
        if (space == Space::Self) transform->Rotate(degrees);
        else transform->set_rotation(FromEuler(degrees) * transform->rotation());
    }
    void Translate(Transform* transform, const Vector3& way, Space space) {
        // In World space the object's rotation plays no part: from (1, 0, 0), a way of (0, 0, 2)
        // leads to (1, 0, 2) however the object is turned.
        if (space == Space::Self) transform->Translate(way);
        else transform->set_position(transform->position() + way);
    }

    void RegisterScene() {
        // Registered ahead of Transform, whose Rotate and Translate use Space::Self as their
        // default.
        Enum<Space>("Orvane.Space");
        // A property with one function can't be assigned: scripts read activeSelf and change it
        // through SetActive. The functions above that take a SceneObject pointer first serve as
        // methods of the object.
        Class<SceneObject>("Orvane.SceneObject")
            .Field<&SceneObject::name>("name")
            .Field<&SceneObject::tag>("tag")
            .Property<&SceneObject::layer, &SceneObject::set_layer>("layer")
            .Field<&SceneObject::transform>("transform")
            .Property<&SceneObject::activeSelf>("activeSelf")
            .Property<&SceneObject::activeInHierarchy>("activeInHierarchy")
            .Method<&SceneObject::SetActive>("SetActive")
            .Method<&GetComponent>("GetComponent")
            .Method<&GetComponentInChildren>("GetComponentInChildren(type, includeInactive)", false)
            .Method<&GetComponentsInChildren>("GetComponentsInChildren(type, includeInactive)", false)
            .Method<&AddComponent>("AddComponent")
            .Method<&CreateObject>("Create(name, parent)", Ref<Transform>())
            .Method<&CloneObject>("Clone", Ref<Transform>())
            .Method<&SceneObject::Find>("Find")
            .Method<&SceneObject::FindWithTag>("FindWithTag")
            .Method<&SceneObject::FindAllWithTag>("FindAllWithTag")
            .Method<&DestroyObject>("Destroy(object, delay)", 0.0)
            .Method<&IsAlive>("IsAlive(object)");
        // The parent has no setter, because SetParent also needs to know whether the object keeps
        // its place in the world; keepWorld is true unless a script says otherwise. Of the three
        // directions, forward alone can be assigned.
        Class<Transform>("Orvane.Transform")
            .Property<&Transform::object>("object")
            .Property<&Transform::position, &Transform::set_position>("position")
            .Property<&Transform::rotation, &Transform::set_rotation>("rotation")
            .Property<&Transform::eulerAngles, &Transform::set_eulerAngles>("eulerAngles")
            .Property<&Transform::localPosition, &Transform::set_localPosition>("localPosition")
            .Property<&Transform::localRotation, &Transform::set_localRotation>("localRotation")
            .Property<&Transform::localScale, &Transform::set_localScale>("localScale")
            .Property<&Transform::localEulerAngles, &Transform::set_localEulerAngles>("localEulerAngles")
            .Property<&Transform::forward, &Transform::set_forward>("forward")
            .Property<&Transform::up>("up")
            .Property<&Transform::right>("right")
            .Property<&Transform::parent>("parent")
            .Property<&Transform::childCount>("childCount")
            .Property<&RootOf>("root")
            .Property<&Transform::lossyScale>("lossyScale")
            .Property<&Transform::siblingIndex, &Transform::SetSiblingIndex>("siblingIndex")    // counted from 0
            .Method<&Transform::IsChildOf>("IsChildOf")
            .Method<&Transform::GetChild>("GetChild")
            .Method<&Transform::Find>("Find")
            .Method<&SetParent>("SetParent(parent, keepWorld)", true)
            .Method<&Transform::LookAt>("LookAt")
            .Method<&Rotate>("Rotate(degrees, space)", Space::Self)
            .Method<&Translate>("Translate(way, space)", Space::Self)
            .Method<&Transform::TransformPoint>("TransformPoint")
            .Method<&Transform::InverseTransformPoint>("InverseTransformPoint")
            .Method<&Transform::TransformDirection>("TransformDirection")
            .Method<&Transform::InverseTransformDirection>("InverseTransformDirection");
        Class<Component>("Orvane.Component")
            .Property<&Component::object>("object")
            .Property<&Component::transform>("transform")
            .Property<&Component::enabled, &Component::set_enabled>("enabled")
            .Property<&Component::isActive>("isActive")
            .Method<&ComponentOf>("GetComponent")
            .Method<&DestroyComponent>("Destroy");
        // The second argument names the base class, so Component is registered before it.
        // Behaviour adds no members of its own here.
        Class<Behaviour, Component>("Orvane.Behaviour");
    }

    // These functions wrap static data of App so that it can be registered as properties without
    // setters. Scripts get a copy and can't change the paths or the version, whereas
    // targetFrameRate is registered as a field.
    Platform PlatformOfApp() { return App::platform; }
    std::string Version() { return App::version; }
    std::string DataPath() { return App::dataPath; }
    std::string PackagePath() { return App::packagePath; }
    std::string PersistentPath() { return App::persistentPath; }
}

// The values come first: the later steps take vectors, colours and quaternions as arguments, and
// RegisterGeometryForScripts extends the Orvane.Color that RegisterValues set up.
void RegisterEngineForScripts() {
    RegisterValues();
    RegisterScene();
    RegisterWidgetsForScripts();

    Enum<Reach>("Orvane.Reach");
    Class<App>("Orvane.App")
        .Property<&PlatformOfApp>("platform")
        .Property<&Version>("version")
        .Property<&App::Reachability>("reachability")
        .Field<&App::targetFrameRate>("targetFrameRate")
        .Method<&App::Quit>("Quit", 0)
        .Property<&DataPath>("dataPath")
        .Property<&PackagePath>("packagePath")
        .Property<&PersistentPath>("persistentPath");
    RegisterControlsForScripts();
    RegisterDrawingForScripts();
    RegisterGeometryForScripts();
    RegisterMeshesForScripts();
    RegisterWorldForScripts();
}

}
