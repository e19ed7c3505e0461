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

// The sprites of one damage type, by id; 0: none.
struct HUDSprtieSetting : Living {
    // Loads the sprites by name: prefix + "0" to "9", and prefix + "+" and "-" if `symbol` isn't 0.
    Task<> InitNumber(std::string head, std::string prefix, int32_t symbol, std::string backImg, int32_t backOffsetX);

    int32_t m_nHeadID = 0;                 // in front of the number
    int32_t m_nAddID = 0, m_nSubID = 0;    // plus and minus sign
    int32_t m_backImg = 0;                 // behind the number
    int32_t m_backOffsetX = 0;             // in pixels
    int32_t m_NumberID[10] = {};
};

// The numbers that rise from entities that are hit or healed. They are shown for 2 seconds.
class HUDNumberRender : public Living, public Singleton<HUDNumberRender> {
public:
    // Fields of each row of the list: "type", "head", "prefix", "symbol", "backImg", "backOffsetX".
    void InitNumberSetting(int32_t maxTypes, const std::shared_ptr<ScriptTable>& list);
    void RegSpriteSetting(int32_t type, const std::string& head, const std::string& prefix, int32_t symbol,
                          const std::string& backImg, int32_t backOffsetX);
    void AddHudNumber(const Vector3& position, DamageType type, double value, bool bShowHead, bool bShowAdd,
                      bool bShowSub);

    void UpdateLogic();                                             // called once a frame, after the titles
    const HUDNumberEntry* latest() const { return m_ValidList; }    // the newest number; null: none is shown
    void Clear();                                                   // removes all numbers
    void Release();                                                 // removes the numbers and the meshes
    void Render();    // draws the numbers now; only for use without a UI camera
    const std::shared_ptr<CommandBuffer>& GetCmdBuffer() const { return m_cmdBuffer; }

    // While a window is open, the screen is dark or a film plays, no numbers are shown, and new ones are dropped.
    void OnOpenUI() { Hide(m_bOpenUI); }
    void OnCloseUI() { m_bOpenUI = false; }
    void OnStartScreenDark(float fTime);    // ends after fTime seconds, or with OnEndScreenDark
    void OnEndScreenDark() { m_bStartDark = false; }
    void OnBeginMovie();
    void OnEndMovie() { m_bStartMovie = false; }

private:
    static constexpr double m_fDurationTime = 2;    // seconds for which a number is shown

    bool IsHidden() const { return m_bOpenUI || m_bStartDark || m_bStartMovie; }
    void PlayAnimation(HUDNumberEntry& entry, bool isFirst);
    void Hide(bool& reason);
    void Submit();
    void Detach();

    std::vector<std::shared_ptr<HUDSprtieSetting>> m_Settings;    // by DamageType
    HUDNumberEntry* m_ValidList = nullptr;                        // numbers that are shown, the newest first
    HUDNumberEntry* m_aInvalid = nullptr;                         // unused entries
    BetterList<int64_t> m_tempNumb;
    HUDRender m_MeshRender;
    bool m_bMeshDirty = false;                                              // m_cmdBuffer has to be recorded again
    bool m_bOpenUI = false, m_bStartDark = false, m_bStartMovie = false;    // why the numbers are hidden
    bool m_bOldHidden = false;    // whether they were hidden in the last frame
    double m_fDarkEnd = 0;        // game time in seconds at which the screen stops being dark
    std::shared_ptr<CommandBuffer> m_cmdBuffer;
    Ref<Camera> m_oldCamera, m_renderCamera;    // the UI camera of the last frame; the camera that has m_cmdBuffer
};

}
