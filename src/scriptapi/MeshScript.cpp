/*
 * Gives scripts meshes, the vertices of widgets, and command buffers. A mesh takes its vertices,
 * normals, colours and indices as whole lists, while a VertexHelper is read and changed one vertex
 * at a time, with indices that are checked before use. The command buffer functions pass their
 * arguments on to the buffer. RegisterMeshesForScripts registers the three groups in turn.
 */
#include "engine/drawing/Camera.h"
#include "engine/widgets/VertexHelper.h"
#include "script/ScriptState.h"
#include "scriptapi/EngineScript.h"

namespace Orvane {

namespace {
    using Id = const std::string&;    // the name of a shader's property

    // The setters here are plain functions with a std::vector as parameter, which gives the
    // registration a definite type to build from a script's list. Each call hands over the
    // complete list, so changing one vertex means assigning all of them again.
    void SetVertices(Mesh* mesh, const std::vector<Vector3>& all) { mesh->set_vertices(all); }
    void SetNormals(Mesh* mesh, const std::vector<Vector3>& all) { mesh->set_normals(all); }
    void SetColors(Mesh* mesh, const std::vector<Color>& all) { mesh->set_colors(all); }
    // Returns a copy, so a script that changes the list has to assign it to uv before the mesh
    // changes.
    std::vector<Vector2> GetUv(Mesh* mesh) { return mesh->uv(); }
    void SetUv(Mesh* mesh, const std::vector<Vector2>& all) { mesh->set_uv(all); }
    std::vector<uint32_t> GetTriangles(Mesh* mesh) {
        // Copies the indices into a vector of their own. What a script changes in its list reaches
        // the mesh when it assigns triangles again.
        auto all = mesh->indices();
        return {all.begin(), all.end()};
    }
    void SetTriangles(Mesh* mesh, const std::vector<uint32_t>& all) { mesh->set_indices(all); }

    void RegisterMeshes() {
        // Properties with a second function can be assigned; vertexCount and bounds have none and
        // are read-only. In triangles, a rectangle of four vertices takes six numbers, such as 0,
        // 1, 2, 0, 2, 3.
        Class<Mesh>("Orvane.Mesh")
            .Constructor<>()
            .Property<&Mesh::vertexCount>("vertexCount")
            .Property<&Mesh::bounds>("bounds")
            .Property<&Mesh::vertices, &SetVertices>("vertices")
            .Property<&Mesh::normals, &SetNormals>("normals")
            .Property<&Mesh::colors, &SetColors>("colors")
            .Property<&GetUv, &SetUv>("uv")
            .Property<&GetTriangles, &SetTriangles>("triangles")    // three indices each, from 0
            .Method<&Mesh::RecalculateNormals>("RecalculateNormals")
            .Method<&Mesh::Clear>("Clear")
            .Method<&Mesh::Cube>("Cube")
            .Method<&Mesh::Quad>("Quad")
            .Method<&Mesh::Sphere>("Sphere")
            .Method<&Mesh::Plane>("Plane");
    }

    void AddVertex(VertexHelper* mesh, Vector3 position, Color color, Vector2 uv) {
        mesh->AddVertex(position, color, uv);
    }
    void AddQuad(VertexHelper* mesh, Rect rect, Rect uv, Color color) { mesh->AddQuad(rect, uv, color); }
    void AddTriangle(VertexHelper* mesh, uint32_t a, uint32_t b, uint32_t c) {
        // Testing the largest index covers all three. Vertices must be added before the triangles
        // that use them: with three vertices, 0, 1, 2 passes, but 1, 2, 3 throws because 3 isn't
        // less than the count. After a throw the mesh is unchanged.
        if (std::max({a, b, c}) >= mesh->vertexCount()) throw std::out_of_range("there is no such vertex yet");
        mesh->AddTriangle(a, b, c);
    }
    UIVertex& VertexAt(VertexHelper* mesh, uint32_t index) {
        // Shared check for GetVertex and SetVertex. The reference leads into the mesh itself, so
        // both use it at once and don't keep it. In an empty mesh every index throws, 0 included.
        return index < mesh->vertexCount() ? mesh->At(index) : throw std::out_of_range("there is no such vertex");
    }
    // Returns a copy: a script changes its fields and then has to give it back through Set, or the
    // widget's vertex stays as it was.
    UIVertex GetVertex(VertexHelper* mesh, uint32_t index) { return VertexAt(mesh, index); }
    void SetVertex(VertexHelper* mesh, uint32_t index, const UIVertex& vertex) { VertexAt(mesh, index) = vertex; }

    void RegisterVertices() {    // vertices of widgets, for components that change them
        // Registered before VertexHelper, whose Get and Set pass such vertices to and from
        // scripts.
        Class<UIVertex>("Orvane.UIVertex")
            .Constructor<>()
            .Field<&UIVertex::position>("position")
            .Field<&UIVertex::color>("color")
            .Field<&UIVertex::uv0>("uv0")
            .Field<&UIVertex::uv1>("uv1")
            .Field<&UIVertex::uv2>("uv2")
            .Field<&UIVertex::uv3>("uv3")
            .Field<&UIVertex::normal>("normal")
            .Field<&UIVertex::tangent>("tangent");
        Class<VertexHelper>("Orvane.VertexHelper")
            .Constructor<>()
            .Property<&VertexHelper::vertexCount>("vertexCount")
            .Property<&VertexHelper::indexCount>("indexCount")
            .Method<&GetVertex>("Get")    // from 0
            .Method<&SetVertex>("Set(index, vertex)")
            .Method<&AddVertex>("AddVertex(position, color, uv)")
            .Method<&AddTriangle>("AddTriangle(a, b, c)")
            .Method<&AddQuad>("AddQuad(rect, uv, color)")
            .Method<&VertexHelper::Clear>("Clear");
    }

    using Buffer = CommandBuffer;
    // Spells out all five arguments so that the registration can give defaults for the last two: a
    // script that leaves them out gets subMesh 0 and pass -1.
    void DrawMesh(Buffer* buffer, std::shared_ptr<Mesh> mesh, Matrix4 placement, std::shared_ptr<Material> material,
                  int subMesh, int pass) {
        buffer->DrawMesh(mesh, placement, material, subMesh, pass);
    }
    // This and the next three functions settle that scripts name a shader's property by its text,
    // through Id. One function per type of value keeps the script names distinct.
    void SetGlobalFloat(Buffer* buffer, Id name, float value) { buffer->SetGlobalFloat(name, value); }
    void SetGlobalVector(Buffer* buffer, Id name, Vector4 value) { buffer->SetGlobalVector(name, value); }
    void SetGlobalColor(Buffer* buffer, Id name, Color value) { buffer->SetGlobalColor(name, value); }
    void SetGlobalTexture(Buffer* buffer, Id name, Asset<Texture> value) { buffer->SetGlobalTexture(name, value); }

    void RegisterBuffers() {
        Enum<CameraEvent>("Orvane.CameraEvent");
        // Defaults fill the last parameters: Blit without a material passes an empty Asset and
        // pass -1, and SetTarget without a depth passes an empty RenderTexture. ClearTarget has no
        // defaults, so a script gives all three arguments.
        Class<Buffer>("Orvane.CommandBuffer")
            .Constructor<>()
            .Field<&Buffer::name>("name")
            .Property<&Buffer::size>("size")
            .Method<&DrawMesh>("DrawMesh(mesh, placement, material, subMesh, pass)", 0, -1)
            .Method<&SetGlobalFloat>("SetGlobalFloat(name, value)")
            .Method<&SetGlobalVector>("SetGlobalVector(name, value)")
            .Method<&SetGlobalColor>("SetGlobalColor(name, value)")
            .Method<&SetGlobalTexture>("SetGlobalTexture(name, value)")
            .Method<&Buffer::EnableKeyword>("EnableKeyword")
            .Method<&Buffer::DisableKeyword>("DisableKeyword")
            .Method<&Buffer::Blit>("Blit(source, target, material, pass)", Asset<Material>(), -1)
            .Method<&Buffer::SetTarget>("SetTarget(target, depth)", Asset<RenderTexture>())
            .Method<&Buffer::ClearTarget>("ClearTarget(depth, color, background)")
            .Method<&Buffer::Clear>("Clear");
    }
}

// Runs after RegisterValues, which registers the vectors, colours and rectangles that these
// classes take and return.
void RegisterMeshesForScripts() {
    RegisterMeshes();
    RegisterVertices();
    RegisterBuffers();
}

}
