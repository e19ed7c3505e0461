#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Life.h"
#include "base/Vector.h"
#include "core/Singleton.h"

namespace Orvane {

class CommandBuffer;
class HUDTalk;
class Transform;
class UIFont;

// The talk bubbles, at most one for each entity. HUDTitleRender updates and draws them.
class HUDTalkRender : public Living, public Singleton<HUDTalkRender> {
public:
    // `fShowTime` in seconds; below 1: HudSetting::TalkShowTime.
    void ShowTalk(int64_t entityId, const std::string& szTalk, float fOffsetY, float fShowTime, int32_t nColorIndex,
                  Transform* bind, int32_t nFontIndex);
    void EraseTalk(int64_t entityId);
    void HideAllTalk();    // removes all bubbles; new ones aren't shown until ShowAllTalk
    void ShowAllTalk();
    bool IsHideAllTalk() const { return m_bHideAllTalk; }
    bool IsMeshDirty() const { return m_bMeshDirty; }
    void SetMeshDirty() { m_bMeshDirty = true; }
    bool IsEmpty() const { return m_TalkList.empty(); }

    void UpdateLogic(const Vector3& uiCameraPos);
    bool TryRenderTalk(CommandBuffer& buffer);    // true if there was anything to draw
    void OnAllFontChanged(UIFont* font);

private:
    std::vector<std::shared_ptr<HUDTalk>> m_TalkPool;
    std::vector<std::shared_ptr<HUDTalk>> m_TalkList;    // bubbles that are shown, the newest last
    bool m_bMeshDirty = false;                           // the command buffer has to be recorded again
    bool m_bHideAllTalk = false;
};

}
