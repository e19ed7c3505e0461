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

// Talk bubbles, at most one for each entity. The titles' renderer steps and records them.
class HUDTalkRender : public Living, public Singleton<HUDTalkRender> {
public:
    // A time below 1 second is HudSetting's own.
    void ShowTalk(int64_t entityId, const std::string& szTalk, float fOffsetY, float fShowTime, int32_t nColorIndex,
                  Transform* bind, int32_t nFontIndex);
    void EraseTalk(int64_t entityId);
    void HideAllTalk();    // what is on show goes for good
    void ShowAllTalk();
    bool IsHideAllTalk() const { return m_bHideAllTalk; }
    bool IsMeshDirty() const { return m_bMeshDirty; }
    void SetMeshDirty() { m_bMeshDirty = true; }
    bool IsEmpty() const { return m_TalkList.empty(); }

    void UpdateLogic(bool bCameraDirty, const Vector3& cameraPos, const Vector3& cameraForward);
    bool TryRenderTalk(CommandBuffer& buffer);    // true when it drew anything
    void OnAllFontChanged(UIFont* font);

private:
    std::vector<std::shared_ptr<HUDTalk>> m_TalkPool;
    std::vector<std::shared_ptr<HUDTalk>> m_TalkList;    // the latest last
    bool m_bMeshDirty = false;                           // they have to be recorded again
    bool m_bHideAllTalk = false;
};

}
