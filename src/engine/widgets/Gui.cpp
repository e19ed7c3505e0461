#include "engine/widgets/Gui.h"

#include <algorithm>
#include <climits>
#include <vector>

#include <imgui/imgui.h>

#include "base/File.h"
#include "base/Text.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/WindowInput.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Font.h"

namespace Orvane {

namespace {
    constexpr float FONT_SIZE = 15;

    struct Box {
        bool isRow;
        float left, width;    // 0: as wide as need be
        int items = 0;
        ImVec2 back{};    // of an area: where the one around it goes on
    };

    // A panel's window as it was drawn last; it takes the pointer.
    struct Catcher {
        Rect area;    // from the lower left
        Ref<SceneObject> owner;
    };

    struct Panels : PointerTarget {
        std::vector<Catcher> catchers;
        Panels() { Join(); }
        void FindHits(const Vector2& position, std::vector<PointerHit>& hits) override {
            for (const Catcher& catcher : catchers)
                if (catcher.owner && catcher.area.Contains(position))
                    return hits.push_back({catcher.owner, {}, 0, INT_MAX, INT_MAX, 0});
        }
    };

    struct State {
        Panels panels;
        std::vector<Box> boxes;
        SceneObject* owner = nullptr;    // whose OnGui is running
        int items = 0;
        std::string fontFile;
        ImVector<ImWchar> ranges;
        std::vector<bool> wanted = std::vector<bool>(0x10000), drawn;    // characters
        std::shared_ptr<Material> material;
        std::vector<std::shared_ptr<Mesh>> meshes;
        std::vector<Vector3> positions;
        std::vector<Color32> colors;
        std::vector<Vector2> uvs;
        std::vector<uint32_t> indices;
    };
    State* state = nullptr;    // made with the first panel

    void Require(std::string_view text) {
        for (char32_t character : ToChars(text))
            if (character < state->wanted.size()) state->wanted[character] = true;
    }

    // Draws the characters that panels use into the texture.
    void PrepareFont() {
        if (state->drawn == state->wanted) return;
        state->drawn = state->wanted;
        state->ranges.clear();
        for (size_t i = 1; i < state->drawn.size(); ++i)
            if (state->drawn[i])
                for (int k = 0; k < 2; ++k) state->ranges.push_back(ImWchar(i));
        state->ranges.push_back(0);

        ImFontAtlas& atlas = *ImGui::GetIO().Fonts;
        atlas.Clear();
        if (Asset<Font> font = Font::Default(); font && state->fontFile.empty())
            state->fontFile = ReadFile(font->name).value_or("");
        ImFontConfig config;
        config.FontDataOwnedByAtlas = false;
        if (!state->fontFile.empty())
            atlas.AddFontFromMemoryTTF(state->fontFile.data(), int(state->fontFile.size()), FONT_SIZE, &config,
                                       state->ranges.Data);
        else atlas.AddFontDefault();
        uint8_t* pixels;
        int width, height;
        atlas.GetTexDataAsAlpha8(&pixels, &width, &height);
        auto texture = Make<Texture2D>(width, height, PixelFormat::Alpha8);
        texture->SetAlphas(0, 0, width, height, {pixels, size_t(width) * size_t(height)});
        texture->Apply();
        state->material->set_mainTexture(texture);
    }

    void ReadInput() {
        ImGuiIO& io = ImGui::GetIO();
        io.DisplaySize = {float(Screen::width()), float(Screen::height())};
        io.DeltaTime = std::max(Time::unscaledDelta(), 1e-4f);
        io.MousePos = {Input::mousePosition().x, io.DisplaySize.y - Input::mousePosition().y};
        for (int button = 0; button < 3; ++button) io.MouseDown[button] = Input::IsMouseHeld(button);
        io.MouseWheel = Input::wheel().y;
        io.AddInputCharactersUTF8(Input::typed().c_str());
        if (io.WantTextInput) ExpectText();
        constexpr std::pair<ImGuiKey, KeyCode> KEYS[] = {
            {ImGuiKey_LeftArrow, KeyCode::Left}, {ImGuiKey_RightArrow, KeyCode::Right},
            {ImGuiKey_Home, KeyCode::Home},      {ImGuiKey_End, KeyCode::End},
            {ImGuiKey_Delete, KeyCode::Delete},  {ImGuiKey_Backspace, KeyCode::Backspace},
            {ImGuiKey_Enter, KeyCode::Return},   {ImGuiKey_Escape, KeyCode::Escape}};
        for (auto [key, code] : KEYS) {
#if IMGUI_VERSION_NUM < 18700
            io.KeyMap[key] = key;
            io.KeysDown[key] = Input::IsKeyHeld(code);
#else
            io.AddKeyEvent(key, Input::IsKeyHeld(code));
#endif
        }
    }

    // Puts what comes next beside or below what came before.
    void MoveOn() {
        Box& box = state->boxes.back();
        if (box.isRow && box.items++ > 0) ImGui::SameLine();
    }

    void Begin() {
        MoveOn();
        ImGui::PushID(state->items++);
    }

    void End(bool catches = true) {
        ImGui::PopID();
        if (!catches) return;
        ImVec2 low = ImGui::GetItemRectMin(), high = ImGui::GetItemRectMax();
        state->panels.catchers.push_back(
            {{low.x, float(Screen::height()) - high.y, high.x - low.x, high.y - low.y}, state->owner});
    }

    void Open(bool isRow, float width) {
        ImGui::BeginGroup();
        state->boxes.push_back({isRow, ImGui::GetCursorScreenPos().x, width});
    }

    void Close() {
        if (state->boxes.size() < 2) return;    // one that was never opened
        state->boxes.pop_back();
        ImGui::EndGroup();
    }

    void Show(const ImDrawList& list, size_t index) {
        if (state->meshes.size() <= index) state->meshes.push_back(Make<Mesh>());
        Mesh& mesh = *state->meshes[index];
        float height = float(Screen::height());
        state->positions.clear();
        state->colors.clear();
        state->uvs.clear();
        for (const ImDrawVert& vertex : list.VtxBuffer) {
            state->positions.push_back({vertex.pos.x, height - vertex.pos.y, 0});
            auto part = [&](int shift) { return uint8_t(vertex.col >> shift); };
            state->colors.push_back(
                {part(IM_COL32_R_SHIFT), part(IM_COL32_G_SHIFT), part(IM_COL32_B_SHIFT), part(IM_COL32_A_SHIFT)});
            state->uvs.push_back({vertex.uv.x, vertex.uv.y});
        }
        mesh.MarkDynamic();
        mesh.set_vertices(state->positions);
        mesh.set_colors32(state->colors);
        mesh.set_uv(state->uvs);
        mesh.set_subMeshCount(size_t(list.CmdBuffer.Size));
        for (int i = 0; i < list.CmdBuffer.Size; ++i) {
            const ImDrawCmd& command = list.CmdBuffer[i];
            const ImDrawIdx* first = list.IdxBuffer.Data + command.IdxOffset;
            state->indices.assign(first, first + command.ElemCount);
            for (uint32_t& vertex : state->indices) vertex += command.VtxOffset;
            mesh.set_indices(state->indices, size_t(i));
        }
        for (int i = 0; i < list.CmdBuffer.Size; ++i) {
            const ImVec4& clip = list.CmdBuffer[i].ClipRect;
            Graphics::device().SetScissor(Rect{clip.x, height - clip.w, clip.z - clip.x, clip.w - clip.y});
            Graphics::DrawMesh(mesh, Matrix4(1), *state->material, i);
        }
        Graphics::device().SetScissor({});
    }
}

void Gui::Attach() {
    if (state) return;
    state = new State;
    for (char32_t character = ' '; character < 127; ++character) state->wanted[character] = true;
    ImGui::CreateContext();
    ImGui::GetIO().IniFilename = nullptr;
    ImGui::GetStyle().FrameRounding = 3;
    state->material = Make<Material>(Shader::Find(Canvas::SHADER));
    Graphics::AddOverlay(Draw, 1);
}

void Gui::Draw() {
    state->panels.catchers.clear();
    auto& behaviours = Frame::GuiBehaviours();
    if (std::none_of(behaviours.begin(), behaviours.end(), [](Behaviour* behaviour) { return behaviour->isActive(); }))
        return;
    PrepareFont();
    ReadInput();
    ImGui::NewFrame();
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize);
    ImGui::Begin("panels", nullptr,
                 ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoMove |
                     ImGuiWindowFlags_NoSavedSettings | ImGuiWindowFlags_NoNav);
    state->items = 0;
    for (size_t i = 0; i < behaviours.size(); ++i) {
        Behaviour* behaviour = behaviours[i];
        if (!behaviour->isActive()) continue;
        state->owner = &behaviour->object();
        state->boxes.assign(1, {false, 0, 0});
        Guard([&] { behaviour->OnGui(); });
        while (state->boxes.size() > 1) Close();
    }
    state->owner = nullptr;
    ImGui::End();
    ImGui::Render();
    const ImDrawData& data = *ImGui::GetDrawData();
    for (int i = 0; i < data.CmdListsCount; ++i) Show(*data.CmdLists[i], size_t(i));
}

void Gui::BeginArea(const Rect& pixels) {
    ImVec2 back = ImGui::GetCursorScreenPos();
    ImGui::SetCursorScreenPos({pixels.x, pixels.y});
    Open(false, pixels.width);
    state->boxes.back().back = back;
}

void Gui::EndArea() {
    ImVec2 back = state->boxes.back().back;
    Close();
    ImGui::SetCursorScreenPos(back);
}

void Gui::BeginRow(float width) {
    MoveOn();
    Open(true, width);
}

void Gui::EndRow() { Close(); }

void Gui::BeginColumn(float width) {
    MoveOn();
    const Box& row = state->boxes.back();
    if (row.width > 0 && width > 0)
        ImGui::SetCursorScreenPos({row.left + row.width - width, ImGui::GetCursorScreenPos().y});
    Open(false, width);
}

void Gui::EndColumn() { Close(); }

void Gui::Label(std::string_view text, float width) {
    Require(text);
    Begin();
    float left = ImGui::GetCursorPosX();
    ImGui::AlignTextToFramePadding();
    ImGui::TextUnformatted(text.data(), text.data() + text.size());
    End(false);
    if (width <= 0) return;
    ImGui::SameLine(left + width, 0);
    ImGui::Dummy({0, 0});
}

bool Gui::Button(std::string_view text, float height) {
    Require(text);
    Begin();
    const Box& box = state->boxes.back();
    bool isLow = height > 0 && height < ImGui::GetFrameHeight();
    if (isLow) ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, {ImGui::GetStyle().FramePadding.x, 0});
    bool isPressed = ImGui::Button(std::string(text).c_str(), {box.isRow ? 0 : box.width, height});
    if (isLow) ImGui::PopStyleVar();
    End();
    return isPressed;
}

bool Gui::Toggle(bool& value, std::string_view text) {
    Require(text);
    Begin();
    bool hasChanged = ImGui::Checkbox(std::string(text).c_str(), &value);
    End();
    return hasChanged;
}

bool Gui::Toolbar(int& active, std::span<const std::string> texts) {
    int before = active;
    BeginRow();
    for (int i = 0; i < int(texts.size()); ++i) {
        ImGui::PushStyleColor(ImGuiCol_Button,
                              ImGui::GetStyleColorVec4(i == before ? ImGuiCol_ButtonActive : ImGuiCol_Button));
        if (Button(texts[size_t(i)])) active = i;
        ImGui::PopStyleColor();
    }
    EndRow();
    return active != before;
}

bool Gui::TextField(std::string& text, float width) {
    Require(text);
    Require(Input::typed());
    Begin();
    ImGui::SetNextItemWidth(width > 0 ? width : 100);
    auto resize = [](ImGuiInputTextCallbackData* data) {
        auto& held = *static_cast<std::string*>(data->UserData);
        held.resize(size_t(data->BufTextLen));
        data->Buf = held.data();
        return 0;
    };
    bool hasChanged =
        ImGui::InputText("", text.data(), text.capacity() + 1, ImGuiInputTextFlags_CallbackResize, resize, &text);
    End();
    return hasChanged;
}

}
