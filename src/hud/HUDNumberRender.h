#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Task.h"
#include "core/Singleton.h"
#include "hud/HUDRender.h"

namespace Orvane {

class Camera;
class ScriptTable;
class HUDNumberEntry;
enum class DamageType : int32_t;

// The sprites of one damage type; 0: none.
struct HUDSprtieSetting : Living {
    // Finds them by their names: prefix + "0" to "9", with a symbol also "+" and "-".
    Task<> InitNumber(std::string head, std::string prefix, int32_t symbol, std::string backImg, int32_t backOffsetX);

    int32_t m_nHeadID = 0;                 // in front of the number
    int32_t m_nAddID = 0, m_nSubID = 0;    // its signs
    int32_t m_backImg = 0;                 // behind it
    int32_t m_backOffsetX = 0;             // pixels
    int32_t m_NumberID[10] = {};
};

// Numbers that jump from whoever is hit or healed. They live for 2 seconds.
class HUDNumberRender : public Living, public Singleton<HUDNumberRender> {
public:
    // Rows of the list: "type", "head", "prefix", "symbol", "backImg", "backOffsetX".
    void InitNumberSetting(int32_t maxTypes, const std::shared_ptr<ScriptTable>& list);
    void RegSpriteSetting(int32_t type, const std::string& head, const std::string& prefix, int32_t symbol,
                          const std::string& backImg, int32_t backOffsetX);
    void AddHudNumber(const Vector3& position, DamageType type, double value, bool bShowHead, bool bShowAdd,
                      bool bShowSub);

    void UpdateLogic();    // once a frame, after the titles
    const HUDNumberEntry* latest() const { return m_ValidList; }    // null when there is none
    void Clear();          // all numbers
    void Release();        // and the meshes
    void Render();         // for whoever draws without a UI camera
    const std::shared_ptr<CommandBuffer>& GetCmdBuffer() const { return m_cmdBuffer; }

    // While one of these lasts no number is shown, and new ones are dropped.
    void OnOpenUI() { Hide(m_bOpenUI); }
    void OnCloseUI() { m_bOpenUI = false; }
    void OnStartScreenDark(float fTime);    // seconds
    void OnEndScreenDark() { m_bStartDark = false; }
    void OnBeginMovie();
    void OnEndMovie() { m_bStartMovie = false; }

private:
    static constexpr double m_fDurationTime = 2;    // seconds that a number lives

    bool IsHidden() const { return m_bOpenUI || m_bStartDark || m_bStartMovie; }
    void PlayAnimation(HUDNumberEntry& entry, bool isFirst);
    void Hide(bool& reason);
    void Submit();
    void Detach();

    std::vector<std::shared_ptr<HUDSprtieSetting>> m_Settings;    // by damage type
    HUDNumberEntry* m_ValidList = nullptr;                        // the latest first
    HUDNumberEntry* m_aInvalid = nullptr;                         // for reuse
    BetterList<int64_t> m_tempNumb;
    HUDRender m_MeshRender;
    bool m_bMeshDirty = false;                                              // the buffer has to be recorded again
    bool m_bOpenUI = false, m_bStartDark = false, m_bStartMovie = false;    // why they are hidden
    bool m_bOldHidden = false;                                              // in the last frame
    double m_fDarkEnd = 0;
    std::shared_ptr<CommandBuffer> m_cmdBuffer;
    Ref<Camera> m_oldCamera, m_renderCamera;    // seen last; that draws the buffer
};

}
