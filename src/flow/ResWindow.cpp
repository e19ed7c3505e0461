#include "flow/ResWindow.h"

#include <algorithm>

#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "core/RandomHelper.h"
#include "core/ResourceDefine.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "engine/system/Time.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "resources/LangManager.h"
#include "resources/ParamConfigHelper.h"
#include "resources/VersionMgr.h"

namespace Orvane {

void ResWindow::Init() { CreateWindow(ResourceDefine::reswindowNewPath, Bind<&ResWindow::OnCreated>(this)); }

void ResWindow::OnCreated(SceneObject* window) {
    auto text = [&](const char* path) {
        Transform* found = window->transform.Find(path);
        return found ? found->object().GetComponent<Text>() : nullptr;
    };
    FindParts(*window, "sl_progress", "bg/img_bg");
    txtTop = text("t_top");
    txtProVer = text("ver/txt_ver");
    txtProName = text("ver/t_ver");
    txtResVer = text("resver/txt_sver");
    txtResName = text("resver/t_sver");
    UpdateVersionText();

    progressPartsCount = 0;
    for (int32_t part : progressParts) progressPartsCount += part;
    progressTimePerPart = PROGRESS_TIME / float(progressParts.size());
    RandomProgressParts();

    slider->set_value(0);
    txtProgress->object().SetActive(false);
    ShowParts(false);
    GetLoadingSpritesPath();
    FitBackground();
    FitParts();
    InitImgBg();
}

Task<> ResWindow::InitImgBg() {
    if (auto sprite = co_await GetBgSprite()) SetBackground(sprite);
}

Task<Asset<Sprite>> ResWindow::GetBgSprite() {
    std::string path = CommonHelper::PathCombine({App::packagePath, "loadingBg.jpg"});
    auto texture = co_await CommonHelper::ReadTextureFileAsync(CommonHelper::GetLocalFileWWWURL(path));
    co_return texture ? Asset<Sprite>(Make<Sprite>(texture)) : Asset<Sprite>();
}

void ResWindow::UpdateVersionText() {
    txtProVer->set_text(std::to_string(GlobalContext::verMgr->GetCodeVersion()));
    txtResVer->set_text(std::to_string(GlobalContext::verMgr->GetResVersion()));
}

void ResWindow::ReadTipsDuration() {
    if (tipsDurationLoaded) return;
    std::optional<float> duration;
    try {
        duration = ParseNumber<float>(ParamConfigHelper::GetString("LoadingTipsDuration"));
    } catch (const std::exception&) {}    // it is no text
    if (!duration) return;
    loadTipsDuration = *duration;
    tipsDurationLoaded = true;
}

void ResWindow::Loop() {
    if (!isLoaded) return;
    ReadTipsDuration();
    bool isTipOver = CountTipTime();
    ShowParts(true);
    txtProgress->object().SetActive(true);
    bool isDownload = GlobalContext::progressInfo().type == ProgressType::DownloadRes;
    if (isTipOver) ShowNextTip();
    if (isDownload) UpdateDownloadProgress();
    txtTips->set_text(GetProgressTips(isDownload));
    ShowProgress();
    FitToNewScreen();
}

void ResWindow::SetProgress(const std::string&, ProgressType, float progress) {
    if (!isLoaded) return;
    if (progress >= 1) {
        curProgress = 0;
        GlobalContext::progressInfo().type = ProgressType::None;
        ShowProgress(1);
    } else {
        curProgress = std::clamp(curProgress + (progress - curProgress) * Time::delta() * 2, 0.0f, 1.0f);
        ShowProgress(curProgress);
    }
    ShowStageTip();
}

void ResWindow::ShowStageTip() {
    constexpr int32_t STAGES[] = {MessageCode::COMMON_INIT_SDK, MessageCode::AUDIT_INIT,
                                  MessageCode::COMMON_FETCH_SVRLIST, MessageCode::COMMON_LOAD_RESOURCES};
    tipsArraySwitchTime += Time::delta();
    if (tipsArraySwitch + 1 < int32_t(std::size(STAGES)) &&
        tipsArraySwitchTime >= tipsSwitchStep[size_t(tipsArraySwitch)]) {
        tipsArraySwitchTime = 0;
        ++tipsArraySwitch;
    }
    tipsSwitchTime += Time::delta();
    if (tipsSwitchTime < 1) return;
    tipsSwitchTime = 0;
    size_t dots = size_t(tipsSwitchCount++ % 4);    // as many blanks keep a centred text where it is
    std::string text =
        GlobalContext::langManager->GetText(GlobalContext::isMD5AuditMode ? STAGES[3] : STAGES[tipsArraySwitch]);
    txtTips->set_text(std::string(dots, ' ') + text + std::string(dots, '.'));
}

void ResWindow::GetLoadingSpritesPath() {
    loadingSpritePath =
        ListFiles(CommonHelper::PathCombine({App::packagePath, "Res/Texture/UI/BigImage/Loading"}), false);
    std::erase_if(loadingSpritePath, [](auto& path) { return !path.ends_with(".png") && !path.ends_with(".jpg"); });
}

void ResWindow::UpdateBg() {
    if (!isLoaded || loadingSpritePath.empty()) return;
    auto texture = CommonHelper::ReadTextureFile(loadingSpritePath[loadingSpriteIndex++ % loadingSpritePath.size()]);
    if (texture) imgBg->set_sprite(Make<Sprite>(texture));
}

float ResWindow::GetProgressSpeed(float progress) const {
    float sum = 0;
    for (int32_t part : progressParts) {
        float share = float(part) / float(progressPartsCount);
        sum += share;
        if (sum >= std::min(progress, 1.0f)) return share / progressTimePerPart;
    }
    return 0;
}

void ResWindow::RandomProgressParts() {
    int32_t count = int32_t(progressParts.size());
    for (auto& part : progressParts) std::swap(part, progressParts[size_t(RandomHelper::RandomInt(count - 1, 0))]);
}

}
