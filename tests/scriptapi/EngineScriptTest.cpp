#include "scriptapi/EngineScript.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/MgrEvent.h"
#include "engine/objects/Frame.h"
#include "net/ConnectHelper.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"

using namespace Orvane;

namespace {
struct EngineScript : testing::Test {
    EngineScript() {
        RegisterClassesForScripts();
        state = Make<ScriptState>();
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
    }
    ~EngineScript() { state->Dispose(); }
    void Check(const char* code) {
        try {
            state->Run(code, "test");
        } catch (const ScriptError& error) { ADD_FAILURE() << error.what(); }
    }
    std::shared_ptr<ScriptState> state;
};
}

TEST_F(EngineScript, CalculatesWithVectors) {
    for (auto code :
         {"assert(V(1, 2, 3) + V(1, 0, 0) == V(2, 2, 3) and V(1, 2, 3) ~= V(1, 2, 4) and V(1, 2, 3) ~= C(1, 2, 3))",
          "assert(V(1, 2, 3) - V(1, 1, 1) == V(0, 1, 2) and -V(1, 2, 3) == V(-1, -2, -3))",
          "assert(V(1, 2, 3) * 2 == V(2, 4, 6) and 0.5 * V(2, 4, 6) == V(1, 2, 3) and V(2, 4, 6) / 2 == V(1, 2, 3))",
          "local turned = Q.Euler(0, 90, 0) * V(0, 0, 1) assert((turned - V(1, 0, 0)):Length() < 1e-5)",
          "local half = math.sqrt(0.5) assert((Q(0, half, 0, half) * V(0, 0, 1) - V(1, 0, 0)):Length() < 1e-5)",
          "local at = Orvane.SceneObject.Create('at').transform at:Rotate(V(0, 90, 0)) at:Translate(V(0, 0, 1)) "
          "at:Translate(V(0, 0, 1), Orvane.Space.World) assert((at.position - V(1, 0, 1)):Length() < 1e-5)"
          "at:Rotate(V(90, 0, 0), Orvane.Space.World) assert((at.up - V(0, 0, 1)):Length() < 1e-5)",
          "local v = V(1, 2, 3) v.y = 5 assert(v.y == 5 and not pcall(function() return v + 'x' end))",
          "local m = Orvane.Matrix4.Trs(V(1, 2, 3), Q.Euler(0, 90, 0), V(2, 2, 2)) "
          "assert((m:TransformPoint(V(0, 0, 1)) - V(3, 2, 3)):Length() < 1e-5 and m:Get(1, 3) == 2)"
          "assert(((m * m:Inverse()):TransformPoint(V(1, 2, 3)) - V(1, 2, 3)):Length() < 1e-5)",
          "local ground = Orvane.Plane.Through(V(0, 1, 0), V(0, 2, 0)) "
          "assert(ground:DistanceTo(V(5, 3, 5)) == 2 and ground:Meet(Orvane.Ray(V(0, 4, 0), V(0, -1, 0))) == 3)"
          "assert(ground:Meet(Orvane.Ray(V(0, 4, 0), V(1, 0, 0))) == nil)",
          "local Key = Orvane.AnimationCurve.Key local curve = Orvane.AnimationCurve({Key(0, 1), Key(2, 3)}) "
          "assert(curve:Evaluate(1) == 2 and #curve.keys == 2 and Orvane.AnimationCurve(7):Evaluate(3) == 7)",
          "assert(C.Parse('#FF0000') == C(1, 0, 0) and C.Parse('?') == nil and C.FromHsv(1 / 3, 1, 1) == C(0, 1, 0))"
          "local h, s, v = C(0, 0, 0.5):ToHsv() assert(math.abs(h - 2 / 3) < 1e-6 and s == 1 and v == 0.5)",
          "local M = Orvane.Math assert(M.DeltaAngle(350, 10) == 20 and M.PingPong(5, 4) == 3 and M.Clamp(7, 0, 5) == "
          "5)",
          "assert(Orvane.KeyCode.Escape == 27 and Orvane.KeyCode.LeftControl == 480)"})
        Check(("local V, C, Q = Orvane.Vector3, Orvane.Color, Orvane.Quaternion " + std::string(code)).c_str());
}

TEST_F(EngineScript, FindsAndAddsComponentsByTheirClass) {
    Check(R"(
        local object = Orvane.SceneObject.Create('label')
        local label = Orvane.SceneObject.Create('text', object.transform):AddComponent(Orvane.Text)
        label.text = 'hello'
        assert(object:GetComponent(Orvane.Text) == nil and object:GetComponentInChildren(Orvane.Text) == label)
        assert(label.object:GetComponent(Orvane.Graphic).text == 'hello' and label:GetComponent(Orvane.RectTransform))
        assert(#object:GetComponentsInChildren(Orvane.Graphic) == 1)
        local wall = object:AddComponent(Orvane.BoxCollider)
        assert(object:GetComponent(Orvane.Collider) == wall and not wall.isTrigger and wall.size == Orvane.Vector3(1, 1, 1))
        for _, class in ipairs({Orvane.Vector3, Orvane.Graphic, 'Text'}) do assert(not pcall(object.AddComponent, object, class)) end
        assert(not pcall(object.GetComponent, object, Orvane.Vector3))
        local parent, second = object.transform, Orvane.SceneObject.Create('second', object.transform).transform
        assert(second.siblingIndex == 1 and second:IsChildOf(parent) and second.root == parent)
        second.siblingIndex = 0
        assert(parent:GetChild(0) == second)
        second.siblingIndex = -1    -- the last
        assert(parent:GetChild(1) == second and not Orvane.EventSystem.IsPointerOverObject())
        local video, ended = second.object:AddComponent(Orvane.VideoPlayer), function() end
        video.loopPointReached:Add(ended)
        video.loopPointReached:Remove(ended)
        object:Destroy()
    )");
}

TEST_F(EngineScript, TellsWhatHasGone) {
    Check("object = Orvane.SceneObject.Create('a') assert(Orvane.SceneObject.IsAlive(object)) object:Destroy()");
    Frame::Run(0.1);
    Check("assert(not Orvane.SceneObject.IsAlive(object) and not Orvane.SceneObject.IsAlive(nil))");
}

TEST_F(EngineScript, BuildsMeshesAndDrawings) {
    Check(R"(
        local V, C = Orvane.Vector3, Orvane.Color
        local mesh = Orvane.Mesh()
        mesh.vertices, mesh.triangles = {V(0, 0, 0), V(0, 2, 0), V(2, 0, 0)}, {0, 1, 2}
        mesh.colors = {C(1, 0, 0)}
        assert(mesh.vertexCount == 3 and mesh.bounds.max == V(2, 2, 0) and mesh.triangles[3] == 2)

        local buffer, camera = Orvane.CommandBuffer(), Orvane.SceneObject.Create('eye'):AddComponent(Orvane.Camera)
        buffer:ClearTarget(true, true, C(0, 0, 0))
        camera:AddCommandBuffer(Orvane.CameraEvent.AfterOpaque, buffer)
        assert(buffer.size == 1 and not pcall(buffer.DrawMesh, buffer, nil, Orvane.Matrix4.identity, nil))

        local widget = Orvane.VertexHelper()
        widget:AddQuad(Orvane.Rect(0, 0, 10, 10), Orvane.Rect(0, 0, 1, 1), C(1, 1, 1))
        local outline = Orvane.SceneObject.Create('text'):AddComponent(Orvane.ShaderOutline)
        outline.effectColor = C(1, 0, 0)
        outline:ModifyMesh(widget)
        assert(widget.vertexCount >= 4 and widget:Get(0).normal == V(1, 0, 0))
        assert(not pcall(widget.Get, widget, 99) and not pcall(widget.AddTriangle, widget, 0, 1, 99))
    )");
}

TEST_F(EngineScript, SendsEventsAsTheirListenersWantThem) {
    struct Ear : Living {
        Vector3 place;
        ValueList list;
        void OnPlace(float x, float y, float z) { place = {x, y, z}; }
        void OnList(ValueList args) { list = args; }
    } ear;
    GlobalContext::eventDispatcher->Register(VxEventType::OnHeroTransmited, Bind<&Ear::OnPlace>(&ear));
    GlobalContext::eventDispatcher->Register(int32_t(MgrEvent::OnTouchStop), Bind<&Ear::OnList>(&ear));
    Check(R"(
        local events, OnHeroTransmited, OnTouchStop = Orvane.GlobalContext.eventDispatcher, 62, 511
        events:Execute(OnHeroTransmited, 1, 2.5, 3)
        events:Execute(OnTouchStop, {7, Orvane.Vector3(1, 2, 3)})
        local params = Orvane.ConnectParams('a', 1, 'b', 2, 'user', '3', 'name', 'role', 4, 5, '6')
        assert(params.loginServer == 'a' and params.masterId == '6' and params.sceneId == 5)
    )");
    EXPECT_EQ(ear.place, Vector3(1, 2.5f, 3));
    ASSERT_EQ(ear.list.size(), 2u);
    EXPECT_EQ(*ear.list[1].As<Vector3>(), Vector3(1, 2, 3));
}
