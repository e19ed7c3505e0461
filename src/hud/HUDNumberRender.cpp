/*
 * Shows values as animated rows of sprites and keeps the command buffer that draws them on the UI
 * camera. AddHudNumber takes an entry from the unused list or creates one, fills it and puts it at
 * the head of m_ValidList; UpdateLogic animates the shown entries and moves those whose time is
 * over back to the unused list. The quads of all entries share one HUDRender, and Submit records
 * its meshes again when m_bMeshDirty is set or the camera has changed. InitNumberSetting has to
 * run first, since types without a slot are dropped.
 */
#include "hud/HUDNumberRender.h"

#include "base/Numbers.h"
#include "context/GlobalContext.h"
#include "data/DamageData.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDNumberEntry.h"
#include "hud/HUDPlacing.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudAnimAttibute.h"
#include "hud/HudSetting.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    constexpr int32_t MAX_TYPES = 1000;    // of numbers, each with its own sprites; scripts set how many
}

// An empty name leaves its id at 0. With `symbol` 0 both sign ids stay 0 as well, and AddHudNumber
// then shows no sign.
Task<> HUDSprtieSetting::InitNumber(std::string head, std::string prefix, int32_t symbol, std::string backImg,
                                    int32_t backOffsetX) {
    auto find = [](std::string name) { return CAtlasMng::SpriteNameToID(std::move(name), ""); };
    if (!head.empty()) m_nHeadID = co_await find(head);
    if (!backImg.empty()) m_backImg = co_await find(backImg);
    if (!prefix.empty()) {
        if (symbol != 0) {
            m_nAddID = co_await find(prefix + "+");
            m_nSubID = co_await find(prefix + "-");
        }
        for (int32_t digit = 0; digit < 10; ++digit) m_NumberID[digit] = co_await find(prefix + char('0' + digit));
    }
    m_backOffsetX = backOffsetX;
}

void HUDNumberRender::InitNumberSetting(int32_t maxTypes, const std::shared_ptr<ScriptTable>& list) {
    // One slot more than maxTypes, because type 0 isn't used: 50 gives the slots 1 to 50, while
    // slot 0 stays null.
    m_Settings.assign(size_t(std::clamp(maxTypes, 0, MAX_TYPES)) + 1, nullptr);
    for (size_t type = 1; type < m_Settings.size(); ++type) m_Settings[type] = Make<HUDSprtieSetting>();
    // Rows of the script's list count from 1. Without a list the types keep settings that have no
    // sprites.
    for (int64_t i = 1; list && i <= list->size(); ++i) {
        Value row = list->Get(i);
        RegSpriteSetting(row["type"].ToInt(), row["head"].text(), row["prefix"].text(), row["symbol"].ToInt(),
                         row["backImg"].text(), row["backOffsetX"].ToInt());
    }
}

void HUDNumberRender::RegSpriteSetting(int32_t type, const std::string& head, const std::string& prefix, int32_t symbol,
                                       const std::string& backImg, int32_t backOffsetX) {
    if (type > 0 && size_t(type) < m_Settings.size())
        m_Settings[size_t(type)]->InitNumber(head, prefix, symbol, backImg, backOffsetX);
}

void HUDNumberRender::AddHudNumber(const Vector3& position, DamageType type, double value, bool bShowHead,
                                   bool bShowAdd, bool bShowSub) {
    auto slot = size_t(type);
    auto& styles = HudSetting::Instance()->NumberAttibute;
    // An infinite value has to be dropped here: divided by 10 it stays infinite, so the digit loop
    // below would never end.
    if (IsHidden() || !GlobalContext::mUiCamera || !std::isfinite(value)) return;
    // Slot 0 holds null, and the type is the index into both tables, so it has to be inside both.
    if (int32_t(type) <= 0 || slot >= m_Settings.size() || slot >= styles.size()) return;
    const HUDSprtieSetting& sprites = *m_Settings[slot];
    const HudAnimAttibute& style = styles[slot];

    HUDNumberEntry* entry = m_aInvalid ? m_aInvalid : new HUDNumberEntry;
    // The unused list moves on before the next line overwrites the entry's m_pNext, which still
    // links to the rest of that list.
    m_aInvalid = m_aInvalid ? m_aInvalid->m_pNext : nullptr;
    entry->m_pNext = std::exchange(m_ValidList, entry);
    entry->reset();
    entry->m_nType = type;
    entry->m_nSpriteGap = style.SpriteGap;
    entry->m_fStartTime = Time::now();
    entry->m_vPos = position;

    if (bShowHead && sprites.m_nHeadID) entry->PushSprite(0, sprites.m_nHeadID, 0, 0);
    if (bShowHead && sprites.m_backImg) entry->PushBackSprite(0, sprites.m_backImg, float(sprites.m_backOffsetX));
    // A dodge has no digits and no sign, just the head and the back sprite.
    if (type != DamageType::DODGE) {
        bool isNegative = value < 0;
        // A negative value gets the minus sign even without bShowSub. With bShowSub a positive
        // value gets it too, unless the plus sign was pushed. Zero counts as positive.
        if (bShowAdd && !isNegative && sprites.m_nAddID) entry->PushSprite(0, sprites.m_nAddID, 0, 0);
        else if ((bShowSub || isNegative) && sprites.m_nSubID) entry->PushSprite(0, sprites.m_nSubID, 0, 0);
        m_tempNumb.Clear();
        double rest = std::abs(value);
        // The last digit comes out first: 305.7 gives 5, then 30.57 gives 0, then 3.057 gives 3,
        // and 0.3057 ends the loop. Reversed, this reads 305. Since the test comes last, zero
        // still gets one digit.
        do m_tempNumb.Add(Truncate(std::fmod(rest, 10)));
        while ((rest /= 10) >= 1);
        m_tempNumb.Reverse();
        for (int64_t digit : m_tempNumb) entry->PushSprite(0, sprites.m_NumberID[digit], style.OffsetX, style.OffsetY);
    }
    // Removes the gap behind the last sprite, which would shift a centred or right-aligned row:
    // three sprites of 10 with a gap of 2 add up to 36, but the row is 34 wide.
    entry->m_nWidth -= entry->m_nSpriteGap;
    if (style.AlignType == HUDAlignType::align_center) entry->MakeCenter();
    else if (style.AlignType == HUDAlignType::align_right) entry->MakeRight();
    else entry->MakeLeft();
    // The quads get their meshes before the first animation step, because PlayAnimation marks
    // those meshes as changed.
    entry->OnPush(m_MeshRender);
    PlayAnimation(*entry, true);
}

// Evaluates the curves at the entry's age and writes the result to its quads. isFirst forces the
// write, as new quads have no place on the screen yet even if the curves give the values set by
// reset.
void HUDNumberRender::PlayAnimation(HUDNumberEntry& entry, bool isFirst) {
    double passed = Time::now() - entry.m_fStartTime;
    entry.m_bStop = passed > m_fDurationTime;
    auto& styles = HudSetting::Instance()->NumberAttibute;
    if (size_t(entry.m_nType) >= styles.size()) return;
    const HudAnimAttibute& style = styles[size_t(entry.m_nType)];
    auto time = float(passed);
    bool isChanged = isFirst;
    auto follow = [&](const AnimationCurve& curve, float& value) {
        float before = std::exchange(value, curve.Evaluate(time));
        // Smaller steps don't rebuild the mesh. The negated comparison also takes NaN as a change.
        if (!(std::abs(value - before) <= 1e-4f)) isChanged = true;
    };
    follow(style.AlphaCurve, entry.m_fAlpha);
    follow(style.ScaleCurve, entry.m_fAniScale);
    follow(style.MoveCurve, entry.m_vMove.y);
    follow(style.MoveXCurve, entry.m_vMove.x);

    Camera *main = GlobalContext::mainCamera(), *ui = GlobalContext::mUiCamera.get();
    if (!isChanged || !main || !ui) return;
    Vector3 place = PlaceBeforeUiCamera(main->WorldToViewportPoint(entry.m_vPos), *ui, ui->transform().position());
    uint8_t alpha = Color32::ToByte(entry.m_fAlpha);
    float scale = entry.m_fAniScale * entry.m_fScale * HUDTitleRender::Instance()->ScreenScale;
    for (HUDVertex* vertex : entry.m_aSprite) {
        vertex->WorldPos = place;
        vertex->Move = entry.m_vMove;
        vertex->clrLU.a = vertex->clrLD.a = vertex->clrRU.a = vertex->clrRD.a = alpha;
        vertex->scale = scale;
        if (vertex->hudMesh) vertex->hudMesh->VertexDirty();
    }
}

void HUDNumberRender::UpdateLogic() {
    if (!GlobalContext::mUiCamera) return;
    // `at` points to the link that leads to the entry, so the head of the list is removed in the
    // same way as an entry further down. After a removal it stays where it is, since that link
    // already leads to the next entry.
    for (HUDNumberEntry** at = &m_ValidList; HUDNumberEntry* entry = *at;) {
        PlayAnimation(*entry, false);
        if (!entry->m_bStop) {
            at = &entry->m_pNext;
            continue;
        }
        *at = entry->m_pNext;
        entry->ReleaseVertex();
        entry->m_pNext = std::exchange(m_aInvalid, entry);
    }
    if (m_bStartDark && Time::now() > m_fDarkEnd) m_bStartDark = false;
    bool isHidden = IsHidden();
    // The events that end a reason for hiding just reset its flag, so the return of the numbers is
    // noticed here.
    if (std::exchange(m_bOldHidden, isHidden) != isHidden) m_bMeshDirty = true;
    Submit();
}

// Records the command buffer again if other meshes have to be drawn, or another camera draws them.
void HUDNumberRender::Submit() {
    // Comes first, because it sets the render's own m_bMeshDirty when a mesh appears or
    // disappears, which is tested below.
    m_MeshRender.FillMesh();
    Camera* ui = GlobalContext::mUiCamera.get();
    if (std::exchange(m_oldCamera, ui).get() != ui || m_MeshRender.m_bMeshDirty) m_bMeshDirty = true;
    if (!std::exchange(m_bMeshDirty, false)) return;
    // Done before the test for hiding, so that a hidden HUD leaves no buffer on the camera. It
    // also empties the buffer, which would otherwise keep the commands of the previous recording.
    Detach();
    if (IsHidden()) return;
    if (!m_cmdBuffer) {
        m_cmdBuffer = std::make_shared<CommandBuffer>();
        m_cmdBuffer->name = "HudNumberRender";
    }
    m_MeshRender.RenderTo(*m_cmdBuffer);
    // Without a UI camera the buffer stays recorded but unattached, and Render executes it.
    if (m_cmdBuffer->empty() || !ui) return;
    m_renderCamera = ui;
    ui->AddCommandBuffer(CameraEvent::BeforeTransparent, m_cmdBuffer);
}

void HUDNumberRender::Detach() {
    // The camera that was given the buffer can be another one than the present UI camera.
    if (m_renderCamera) m_renderCamera->RemoveCommandBuffer(CameraEvent::BeforeTransparent, m_cmdBuffer);
    m_renderCamera = nullptr;
    if (m_cmdBuffer) m_cmdBuffer->Clear();
}

void HUDNumberRender::Render() {
    Submit();
    if (m_cmdBuffer && !m_cmdBuffer->empty()) Graphics::Execute(*m_cmdBuffer);
}

void HUDNumberRender::Clear() {
    // The quads are released, but the entries are kept for the next numbers.
    while (HUDNumberEntry* entry = m_ValidList) {
        m_ValidList = entry->m_pNext;
        entry->ReleaseVertex();
        entry->m_pNext = std::exchange(m_aInvalid, entry);
    }
    m_bMeshDirty = true;
}

void HUDNumberRender::Release() {
    Clear();
    Detach();
    m_MeshRender.Release();
}

void HUDNumberRender::Hide(bool& reason) {
    reason = true;
    Detach();
    m_bMeshDirty = true;    // set now, since the reason may end before the next frame
}

void HUDNumberRender::OnStartScreenDark(float fTime) {
    m_fDarkEnd = Time::now() + fTime;
    Hide(m_bStartDark);
}

void HUDNumberRender::OnBeginMovie() {
    // The other reasons for hiding leave the numbers in the list, where they go on ageing unseen;
    // a film drops them.
    Clear();
    Hide(m_bStartMovie);
}

}
