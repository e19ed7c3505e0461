#include "hud/HudScript.h"

#include "engine/drawing/CommandBuffer.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Font.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDGif.h"
#include "hud/HUDMesh.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTalkRender.h"
#include "hud/HUDTitleBatcher.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudAnimAttibute.h"
#include "hud/HudMgr.h"
#include "hud/HudSetting.h"
#include "hud/HudSettings.h"
#include "hud/UIFont.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    std::vector<HUDVertex*> Quads(HUDTitleBase* title) {    // scripts get a table with indices from 1
        return {title->m_aSprite.buffer.begin(), title->m_aSprite.buffer.begin() + title->m_aSprite.size};
    }
    void ReleaseVertex(Ref<HUDVertex> vertex) { HUDVertex::ReleaseVertex(vertex.get()); }    // scripts may pass nil
    void SetQuads(HUDTitleBase* title, std::vector<HUDVertex*> quads) { title->SetQuads(quads); }
    void PushTitleCore(HUDTitleInfo* title, std::string szText, int32_t titleType, UIFont* font, int32_t fontSize,
                       std::shared_ptr<ScriptTable> luaHud, std::shared_ptr<ScriptTable> titleLine, int32_t yOffset,
                       int32_t xOffset, int32_t enterY) {
        title->PushTitleCore(std::move(szText), titleType, font, fontSize, std::move(luaHud), std::move(titleLine),
                             yOffset, xOffset, enterY);
    }

    template <auto Member> auto Read(const HUDVertex* quad) { return quad->*Member; }
    template <auto Member> void Write(HUDVertex* quad, decltype(Read<Member>(nullptr)) value) {
        quad->*Member = value;
        quad->Changed();
    }

    // Another mesh or batcher takes the quad or title over; with nil nobody draws it.
    void MoveToMesh(HUDVertex* quad, Ref<HUDMesh> mesh) {
        if (quad->hudMesh == mesh.get()) return;
        if (quad->hudMesh) quad->hudMesh->EraseHUDVertex(quad);
        quad->hudMesh = mesh.get();
        if (mesh) mesh->PushHUDVertex(quad);
    }
    HUDTitleBatcher* BatcherOf(HUDTitleInfo* title) { return title->m_pBatcher; }
    void MoveToBatcher(HUDTitleInfo* title, Ref<HUDTitleBatcher> batcher) {
        if (title->m_pBatcher == batcher.get()) return;
        if (title->m_pBatcher) title->m_pBatcher->EraseTitle(title);
        title->m_pBatcher = batcher.get();
        if (batcher) batcher->PushTitle(title);
    }

    void RegisterHudMgr() {
        Enum<HudMeshType>("Orvane.HudMeshType");
        Enum<HudAnchorType>("Orvane.HudAnchorType");
        Enum<VxHudMesh::HudEffectType>("Orvane.VxHudMesh.HudEffectType");
        Enum<VxSpriteMesh::SliceType>("Orvane.VxSpriteMesh.SliceType");
        Class<HudMgr>("Orvane.HudMgr")
            .Method<&HudMgr::CreateHudMesh>(
                "CreateHudMesh(type, anchorType, name, tagId, tagIdIsEntityId, autoDestroyTime)")
            .Method<&HudMgr::CreateTextMesh>("CreateTextMesh(name, tagId, autoDestroyTime)")
            .Method<&HudMgr::CreateSpriteMesh>("CreateSpriteMesh(name, tagId, autoDestroyTime)")
            .Method<As<void(VxHudMesh*)>(&HudMgr::DestroyHudMesh)>("DestroyHudMesh")
            .Method<As<void(int32_t)>(&HudMgr::DestroyHudMesh)>("DestroyHudMesh")
            .Method<&HudMgr::DestroyHudMeshByTagId>("DestroyHudMeshByTagId")
            .Method<&HudMgr::SetActiveHudMeshByTagId>("SetActiveHudMeshByTagId(tagId, active)")
            .Method<&HudMgr::TryGetHudMesh>("TryGetHudMesh")
            .Method<&HudMgr::GetHudMesh>("GetHudMesh")
            .Method<&HudMgr::GetTextMesh>("GetTextMesh")
            .Method<&HudMgr::GetSpriteMesh>("GetSpriteMesh")
            .Method<&HudMgr::GetHudMeshSize>("GetHudMeshSize")
            .Method<&HudMgr::SetHudMeshActive>("SetHudMeshActive(instanceId, active)")
            .Method<&HudMgr::ShowHudMesh>("ShowHudMesh(instanceId, show)")
            .Method<&HudMgr::SetTextMeshProperties>(
                "SetTextMeshProperties(instanceId, text, col, font, fontSize, fontStyle, effectType, outlineCol, "
                "outlineSize)")
            .Method<&HudMgr::SetSpriteMeshProperties>("SetSpriteMeshProperties(instanceId, sprite)")
            .Method<&HudMgr::AddSpriteMeshSprite>(
                "AddSpriteMeshSprite(instanceId, sprite, sliceType, spriteSize, spriteOffset, fillAmount)")
            .Method<&HudMgr::SetSpriteImage>("SetSpriteImage(instanceId, spriteIndex, sprite)")
            .Method<&HudMgr::SetSpriteFillAmount>("SetSpriteFillAmount(instanceId, spriteIndex, fillAmount)")
            .Method<&HudMgr::SetSpritePixelOffset>("SetSpritePixelOffset(instanceId, spriteIndex, offset)")
            .Method<&HudMgr::SetHudMeshAnchorPos>("SetHudMeshAnchorPos(instanceId, anchorPos)")
            .Method<&HudMgr::SetHudMeshAnchorOffset>("SetHudMeshAnchorOffset(instanceId, offsetX, offsetY)")
            .Method<&HudMgr::SetHudMeshPixelOffset>("SetHudMeshPixelOffset(instanceId, offsetX, offsetY)")
            .Method<&HudMgr::CalcHudPosition>("CalcHudPosition")
            .Method<&HudMgr::CalcUnitPerPixel>("CalcUnitPerPixel")
            .Method<&HudMgr::GetOrCreateFontMaterial>("GetOrCreateFontMaterial(font, effectType)")
            .Method<&HudMgr::GetOrCreatSpriteMaterial>("GetOrCreatSpriteMaterial(sprite, effectType)")
            .Method<&HudMgr::GetTagContainer>("GetTagContainer")
            .Method<&HudMgr::GetPoolContainer>("GetPoolContainer")
            .Method<&HudMgr::GenerateInstanceId>("GenerateInstanceId")
            .Method<&HudMgr::CreateHudCamera>("CreateHudCamera")
            .Method<&HudMgr::Clear>("Clear")
            .Property<&HudMgr::unitPerPixel>("unitPerPixel");

        Class<VxHudMesh>("Orvane.VxHudMesh")
            .Property<&VxHudMesh::tagId>("tagId")
            .Property<&VxHudMesh::instanceId>("instanceId")
            .Property<&VxHudMesh::hudSize>("hudSize")
            .Method<&VxHudMesh::SetTagId>("SetTagId")
            .Method<&VxHudMesh::SetAnchorPos>("SetAnchorPos")
            .Method<&VxHudMesh::SetAnchorOffset>("SetAnchorOffset")
            .Method<&VxHudMesh::SetPixelOffset>("SetPixelOffset")
            .Method<&VxHudMesh::SetAnchorType>("SetAnchorType")
            .Method<&VxHudMesh::SetEffectType>("SetEffectType")
            .Method<&VxHudMesh::SetColor>("SetColor")
            .Method<&VxHudMesh::SetOutline>("SetOutline(color, size)")
            .Method<&VxHudMesh::SetActive>("SetActive")
            .Method<&VxHudMesh::Show>("Show")
            .Method<&VxHudMesh::SetParent>("SetParent", nullptr)
            .Method<&VxHudMesh::MarkMeshDirty>("MarkMeshDirty")
            .Method<&VxHudMesh::MarkMaterialDirty>("MarkMaterialDirty")
            .Method<&VxHudMesh::ApplyModification>("ApplyModification")
            .Method<&VxHudMesh::ForceUpdate>("ForceUpdate");
        Class<VxTextMesh, VxHudMesh>("Orvane.VxTextMesh")
            .Method<&VxTextMesh::SetText>("SetText")
            .Method<&VxTextMesh::SetFont>("SetFont(font, fontSize, fontStyle)");
        Class<VxSpriteMesh, VxHudMesh>("Orvane.VxSpriteMesh")
            .Method<&VxSpriteMesh::SetSprite>("SetSprite")
            .Method<&VxSpriteMesh::AddSprite>("AddSprite(sprite, sliceType, spriteSize, spriteOffset, fillAmount)")
            .Method<&VxSpriteMesh::SetSpriteImage>("SetSpriteImage(spriteIndex, sprite)")
            .Method<&VxSpriteMesh::SetSpriteFillAmount>("SetSpriteFillAmount(spriteIndex, fillAmount)")
            .Method<&VxSpriteMesh::SetSpritePixelOffset>("SetSpritePixelOffset(spriteIndex, offset)")
            .Method<&VxSpriteMesh::IsFillAmountSprite>("IsFillAmountSprite");
    }

    void RegisterQuads() {
        Class<HUDVertex>("Orvane.HUDVertex")
            .Method<&HUDVertex::QueryVertex>("QueryVertex")
            .Method<&ReleaseVertex>("ReleaseVertex")
            .Method<&HUDVertex::GetCharWidth>("GetCharWidth")
            .Method<&HUDVertex::ConvertToTexCoords>("ConvertToTexCoords(rectangle, width, height)")
            .Method<&HUDVertex::InitChar>("InitChar")
            .Method<&HUDVertex::RebuildCharUV>("RebuildCharUV")
            .Method<&HUDVertex::InitSprite>("InitSprite(nWidth, nHeight)")
            .Method<&HUDVertex::SlicedFill>("SlicedFill(nWidth, nHeight, fOffsetX, fOffsetY, uvL, uvT, uvR, uvB)")
            .Property<&HUDVertex::ID>("ID")
            .Property<&HUDVertex::Scale, &HUDVertex::set_Scale>("Scale")
            .Property<&Read<&HUDVertex::vecRU>, &Write<&HUDVertex::vecRU>>("vecRU")
            .Property<&Read<&HUDVertex::vecRD>, &Write<&HUDVertex::vecRD>>("vecRD")
            .Property<&Read<&HUDVertex::vecLD>, &Write<&HUDVertex::vecLD>>("vecLD")
            .Property<&Read<&HUDVertex::vecLU>, &Write<&HUDVertex::vecLU>>("vecLU")
            .Property<&Read<&HUDVertex::uvRD>, &Write<&HUDVertex::uvRD>>("uvRD")
            .Property<&Read<&HUDVertex::uvRU>, &Write<&HUDVertex::uvRU>>("uvRU")
            .Property<&Read<&HUDVertex::uvLU>, &Write<&HUDVertex::uvLU>>("uvLU")
            .Property<&Read<&HUDVertex::uvLD>, &Write<&HUDVertex::uvLD>>("uvLD")
            .Property<&Read<&HUDVertex::clrRD>, &Write<&HUDVertex::clrRD>>("clrRD")
            .Property<&Read<&HUDVertex::clrRU>, &Write<&HUDVertex::clrRU>>("clrRU")
            .Property<&Read<&HUDVertex::clrLU>, &Write<&HUDVertex::clrLU>>("clrLU")
            .Property<&Read<&HUDVertex::clrLD>, &Write<&HUDVertex::clrLD>>("clrLD")
            .Property<&Read<&HUDVertex::WorldPos>, &Write<&HUDVertex::WorldPos>>("WorldPos")
            .Property<&Read<&HUDVertex::Offset>, &Write<&HUDVertex::Offset>>("Offset")
            .Property<&Read<&HUDVertex::Move>, &Write<&HUDVertex::Move>>("Move")
            .Property<&Read<&HUDVertex::SpriteID>, &Write<&HUDVertex::SpriteID>>("SpriteID")
            .Property<&Read<&HUDVertex::AtlasID>, &Write<&HUDVertex::AtlasID>>("AtlasID")
            .Property<&Read<&HUDVertex::ch>, &Write<&HUDVertex::ch>>("ch")
            .Property<&Read<&HUDVertex::width>, &Write<&HUDVertex::width>>("width")
            .Property<&Read<&HUDVertex::height>, &Write<&HUDVertex::height>>("height")
            .Property<&Read<&HUDVertex::hudMesh>, &MoveToMesh>("hudMesh")
            .Field<&HUDVertex::m_hudVertexIndex>("m_hudVertexIndex")
            .Property<&Read<&HUDVertex::hudGif>, &Write<&HUDVertex::hudGif>>("hudGif");
    }

    void RegisterMeshes() {
        Class<HUDMesh>("Orvane.HUDMesh")
            .Property<&HUDMesh::AtlasID>("AtlasID")
            .Property<&HUDMesh::SpriteNumb>("SpriteNumb")
            .Property<&HUDMesh::IsVisible>("IsVisible")
            .Property<&HUDMesh::mesh>("mesh")
            .Method<&HUDMesh::VertexDirty>("VertexDirty");
        Class<HUDGif>("Orvane.HUDGif").Method<&HUDGif::Update>("Update");
        Class<HUDTitleBatcher>("Orvane.HUDTitleBatcher").Field<&HUDTitleBatcher::m_bTitleMove>("m_bTitleMove");
    }

    void RegisterTitles() {
        Class<HUDTitleRender>("Orvane.HUDTitleRender")
            .Method<&HUDTitleRender::GetCmdBuffer>("GetCmdBuffer")
            .Method<&HUDTitleRender::OnAtlasSizeChange>("OnAtlasSizeChange", nullptr)
            .Method<&HUDTitleRender::GetTitleOffsetY>("GetTitleOffsetY")
            .Method<&HUDTitleRender::Clear>("Clear")
            .Method<&HUDTitleRender::OnOpenUI>("OnOpenUI")
            .Method<&HUDTitleRender::OnCloseUI>("OnCloseUI")
            .Method<&HUDTitleRender::OnAllTitleShow>("OnAllTitleShow")
            .Method<&HUDTitleRender::RegisterTitle>("RegisterTitle(eid, fOffsetY, bIsMain, trans)", nullptr)
            .Method<&HUDTitleRender::ReleaseTitle>("ReleaseTitle")
            .Method<&HUDTitleRender::GetTitle>("GetTitle")
            .Method<&HUDTitleRender::SetTitleActive>("SetTitleActive(eid, isShow)")
            .Method<&HUDTitleRender::Render>("Render")
            .Method<&HUDTitleRender::UpdateLogic>("UpdateLogic")
            .Field<&HUDTitleRender::ScreenScale>("ScreenScale");

        Class<HUDTitleBase>("Orvane.HUDTitleBase")
            .Method<&HUDTitleBase::ClearSprite>("ClearSprite")
            .Method<&HUDTitleBase::PrepareRebuildMesh>("PrepareRebuildMesh")
            .Method<&HUDTitleBase::SlicedFill>("SlicedFill(nSpriteID, nWidth, nHeight, nStart, fBloodPos)")
            .Field<&HUDTitleBase::Transform>("Transform")
            .Field<&HUDTitleBase::m_fDistToCamera>("m_fDistToCamera")
            .Field<&HUDTitleBase::m_vPos>("m_vPos")
            .Field<&HUDTitleBase::m_fScale>("m_fScale")
            .Field<&HUDTitleBase::m_fOffsetY>("m_fOffsetY")
            .Property<&Quads, &SetQuads>("m_aSprite");

        Class<HUDTitleInfo, HUDTitleBase>("Orvane.HUDTitleInfo")
            .Method<&HUDTitleInfo::BindSelf>("BindSelf")
            .Method<&HUDTitleInfo::Rebuild>("Rebuild")
            .Method<&HUDTitleInfo::SetAtlasDirty>("SetAtlasDirty")
            .Method<&HUDTitleInfo::GetLine>("GetLine")
            .Method<&HUDTitleInfo::RebuildCharUV>("RebuildCharUV")
            .Method<&HUDTitleInfo::RebuildFontUI>("RebuildFontUI")
            .Method<&HUDTitleInfo::UpdateGif>("UpdateGif")
            .Method<&HUDTitleInfo::ApplyMove>("ApplyMove(bCameraDirty, cameraPos, cameraForward)")
            .Method<&HUDTitleInfo::EraseSpriteFromMesh>("EraseSpriteFromMesh")
            .Method<&HUDTitleInfo::ShowTitle>("ShowTitle")
            .Method<&HUDTitleInfo::OnScale>("OnScale")
            .Method<&HUDTitleInfo::OnRelease>("OnRelease")
            .Method<&HUDTitleInfo::SetOffsetY>("SetOffsetY")
            .Method<&HUDTitleInfo::ClearAll>("ClearAll")
            .Method<&HUDTitleInfo::Clear>("Clear")
            .Method<&HUDTitleInfo::PushGifSpriteByNode>("PushGifSpriteByNode(gifId, node, width, height)")
            .Method<&PushTitleCore>(
                "PushTitleCore(szText, titleType, font, fontSize, luaHud, titleLine, yOffset, xOffset, enterY)")
            .Method<&HUDTitleInfo::PushSliceSprite>("PushSliceSprite(nSpriteID, nWidth, nHeight, fx, fy, fBloodPos)")
            .Field<&HUDTitleInfo::EntityId>("EntityId")
            .Field<&HUDTitleInfo::m_bInitHUDMesh>("m_bInitHUDMesh")
            .Field<&HUDTitleInfo::m_bNeedHide>("m_bNeedHide")
            .Field<&HUDTitleInfo::m_bDirty>("m_bDirty")
            .Field<&HUDTitleInfo::m_bIsMain>("m_bIsMain")
            .Field<&HUDTitleInfo::m_bHaveHyperlink>("m_bHaveHyperlink")
            .Field<&HUDTitleInfo::m_TitleLine>("m_TitleLine")
            .Field<&HUDTitleInfo::m_nTitleNum>("m_nTitleNum")
            .Field<&HUDTitleInfo::m_fLineOffsetY>("m_fLineOffsetY")
            .Field<&HUDTitleInfo::m_fCurLineHeight>("m_fCurLineHeight")
            .Field<&HUDTitleInfo::m_fCurLineWidth>("m_fCurLineWidth")
            .Field<&HUDTitleInfo::m_nStartLineIndex>("m_nStartLineIndex")
            .Field<&HUDTitleInfo::m_nBloodIndex>("m_nBloodIndex")
            .Field<&HUDTitleInfo::m_nBloodVertexIndex>("m_nBloodVertexIndex")
            .Field<&HUDTitleInfo::m_nBloodSpriteID>("m_nBloodSpriteID")
            .Field<&HUDTitleInfo::m_nLines>("m_nLines")
            .Property<&BatcherOf, &MoveToBatcher>("m_pBatcher")
            .Field<&HUDTitleInfo::m_nBatcherIndex>("m_nBatcherIndex")
            .Field<&HUDTitleInfo::m_fLastMoveTime>("m_fLastMoveTime")
            .Field<&HUDTitleInfo::m_nTitleID>("m_nTitleID");

        Class<HUDTilteLine>("Orvane.HUDTilteLine").Fields();
    }

    void RegisterOthers() {
        Class<HUDTalkRender>("Orvane.HUDTalkRender")
            .Method<&HUDTalkRender::ShowTalk>(
                "ShowTalk(entityId, szTalk, fOffsetY, fShowTime, nColorIndex, bind, nFontIndex)", nullptr, 0)
            .Method<&HUDTalkRender::EraseTalk>("EraseTalk")
            .Method<&HUDTalkRender::HideAllTalk>("HideAllTalk")
            .Method<&HUDTalkRender::ShowAllTalk>("ShowAllTalk")
            .Method<&HUDTalkRender::IsHideAllTalk>("IsHideAllTalk")
            .Method<&HUDTalkRender::IsMeshDirty>("IsMeshDirty");

        Class<HUDNumberRender>("Orvane.HUDNumberRender")
            .Method<&HUDNumberRender::InitNumberSetting>("InitNumberSetting(maxTypes, list)")
            .Method<&HUDNumberRender::RegSpriteSetting>(
                "RegSpriteSetting(type, head, prefix, symbol, backImg, backOffsetX)")
            .Method<&HUDNumberRender::AddHudNumber>(
                "AddHudNumber(position, type, value, bShowHead, bShowAdd, bShowSub)")
            .Method<&HUDNumberRender::UpdateLogic>("UpdateLogic")
            .Method<&HUDNumberRender::Render>("Render")
            .Method<&HUDNumberRender::GetCmdBuffer>("GetCmdBuffer")
            .Method<&HUDNumberRender::Clear>("Clear")
            .Method<&HUDNumberRender::Release>("Release")
            .Method<&HUDNumberRender::OnOpenUI>("OnOpenUI")
            .Method<&HUDNumberRender::OnCloseUI>("OnCloseUI")
            .Method<&HUDNumberRender::OnStartScreenDark>("OnStartScreenDark")
            .Method<&HUDNumberRender::OnEndScreenDark>("OnEndScreenDark")
            .Method<&HUDNumberRender::OnBeginMovie>("OnBeginMovie")
            .Method<&HUDNumberRender::OnEndMovie>("OnEndMovie");

        Enum<HUDAlignType>("Orvane.HUDAlignType");
        Class<HudTitleAttribute>("Orvane.HudTitleAttribute").Constructor<>().Fields();
        Class<HudAnimAttibute>("Orvane.HudAnimAttibute").Constructor<>().Fields();
        Class<HudSettings>("Orvane.HudSettings").Fields();
        Class<HudSetting>("Orvane.HudSetting")
            .Method<&HudSetting::Init>("Init")
            .Method<&HudSetting::InitSettings>("InitSettings")
            .Method<&HudSetting::RegShader>("RegShader")
            .Method<&HudSetting::GetHudShader>("GetHudShader")
            .Field<&HudSetting::DurationTime>("DurationTime")
            .Field<&HudSetting::TalkBk>("TalkBk")
            .Field<&HudSetting::TalkWidth>("TalkWidth")
            .Field<&HudSetting::TalkBorderWidth>("TalkBorderWidth")
            .Field<&HudSetting::TalkBorderHeight>("TalkBorderHeight")
            .Field<&HudSetting::TalkBkOffsetY>("TalkBkOffsetY")
            .Field<&HudSetting::TalkShowTime>("TalkShowTime")
            .Field<&HudSetting::TalkOffsetY>("TalkOffsetY")
            .Field<&HudSetting::MaxLine>("MaxLine")
            .Field<&HudSetting::NumberAttibute>("NumberAttibute")
            .Field<&HudSetting::TitleSets>("TitleSets")
            .Field<&HudSetting::TalkTitle>("TalkTitle")
            .Field<&HudSetting::HudFonts>("HudFonts");

        Class<UIFont>("Orvane.UIFont")
            .Property<&UIFont::material, &UIFont::set_material>("material")
            .Property<&UIFont::dynamicFont, &UIFont::set_dynamicFont>("dynamicFont")
            .Property<&UIFont::dynamicFontSize, &UIFont::set_dynamicFontSize>("dynamicFontSize")
            .Property<&UIFont::dynamicFontStyle, &UIFont::set_dynamicFontStyle>("dynamicFontStyle")
            .Property<&UIFont::horizontalSpacing, &UIFont::set_horizontalSpacing>("horizontalSpacing")
            .Property<&UIFont::verticalSpacing, &UIFont::set_verticalSpacing>("verticalSpacing")
            .Property<&UIFont::size>("size")
            .Method<&UIFont::PrepareQueryText>("PrepareQueryText(text, fontSize)", 0)
            .Method<&UIFont::GetFontHeight>("GetFontHeight", 0);
    }
}

void RegisterHudForScripts() {
    RegisterHudMgr();
    RegisterQuads();
    RegisterMeshes();
    RegisterTitles();
    RegisterOthers();
}

}
