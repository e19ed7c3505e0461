#pragma once
#include <string>

#include "base/Task.h"
#include "hud/HUDRender.h"
#include "hud/HUDTextParse.h"
#include "hud/HUDTitleBase.h"

namespace Orvane {

// One talk bubble, with meshes of its own. Its first nine quads are the background. Its life ends with Erase.
class HUDTalk : public HUDTitleBase {
public:
    // Lays the text out once its sprites are loaded.
    Task<> ShowTalk(std::string szTalk, int32_t nColorIndex, int32_t nFontIndex);
    void CheckPos(const Vector3& uiCameraPos);    // moves the bubble to its entity
    bool UpdateGif(float deltaTime) { return StepGifs(&m_MeshRender, true, deltaTime); }
    void RebuildCharUV(UIFont* font);
    void FillMesh() { m_MeshRender.FillMesh(); }
    void Render(CommandBuffer& buffer) { m_MeshRender.RenderTo(buffer); }
    void Erase();    // removes its quads and ends it

    int64_t EntityId = 0;
    HUDRender m_MeshRender;
    double m_fStartTime = 0, m_fEndTime = 0;    // game time in seconds

private:
    struct Size {
        int32_t width = 0, height = 0;
    };
    // Sets the size and the lower left corner of each record, and returns the size of the whole text.
    static Size Measure(std::vector<HUDCharInfo>& records, const UIFont& font, const HudTitleAttribute& style);
    void Emit(const HUDText& text, const UIFont& font, const HudTitleAttribute& style);
};

}
