#include "flow/BaseLodingWindow.h"

#include "base/File.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "core/CommonHelper.h"
#include "core/JsonHelper.h"
#include "core/LogHelper.h"
#include "core/ProgressInfo.h"
#include "core/RandomHelper.h"
#include "core/ResourceDefine.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/system/App.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "flow/ChainNodeManager.h"
#include "net/LoginManager.h"
#include "resources/AssetBundleManager.h"
#include "resources/ConfigHelper.h"
#include "resources/Notices.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    BaseLodingWindow::Rows RowsOf(const char* table, const auto& isWanted) {
        BaseLodingWindow::Rows rows;
        FlxMap all = ConfigHelper::GetFlxConfigValue(table).AsMap();
        for (int32_t i = 0; i < all.length(); ++i)
            if (FlxMap row = all.ValueAt(i).AsMap(); isWanted(row)) rows.push_back(std::move(row));
        return rows;
    }

    bool IsForLevel(const FlxMap& row, int32_t level) {
        FlxVector range = row["level"].AsVector();
        return range.length() >= 2 && level >= range[0].AsInt() && level <= range[1].AsInt();
    }

    bool IsChain(ChainScheme scheme) {
        return GlobalContext::chainNodeMgr && GlobalContext::chainNodeMgr->curChainScheme == scheme;
    }
}

BaseLodingWindow::~BaseLodingWindow() = default;

Task<> BaseLodingWindow::CreateWindow(std::string path, Delegate<void(SceneObject*)> callback,
                                      Ref<SceneObject> parentGo) {
    auto source = co_await ResourceHelper::LoadResourceAsync<Template>(path, {}, 0);
    if (!source) {
        LogHelper::Error("The loading window is missing: " + path);
        if (GlobalContext::chainNodeMgr->currentNodeName() == "ShowLoadingWindow")    // the start waits for it
            co_await CommonHelper::WaitForConfirm(Notices::Get("awaitFiles"),
                                                  Bind<&BaseLodingWindow::StartAgain>(this));
        co_return;
    }
    GlobalContext::eventDispatcher->Execute(VxEventType::OnShowLoadingWindowFinish, int64_t(0));
    SceneObject* parent = parentGo ? parentGo.get() : CommonHelper::GetLoadingUICameraGO();
    auto* camera = parent ? parent->GetComponent<Camera>() : nullptr;
    if (!camera) {
        LogHelper::Error("There is no loading camera for " + path);
        co_return;
    }
    SceneObject* window = source->Instantiate(&parent->transform);
    window->transform.set_localPosition({0, 0, (camera->near + camera->far) / 2});
    window->transform.set_localScale({1, 1, 1});
    window->transform.set_localRotation({});
    if (Transform* bar = window->transform.Find("bar")) {
        bar->object().SetActive(true);
        CommonHelper::SetSizeFitScreen(RectTransform::Of(bar), true);
    }
    isLoaded = true;
    callback(window);
}

void BaseLodingWindow::StartAgain() {
    GlobalContext::assetBundleManager->DistrustManifest();    // perhaps it names the wrong files
    GlobalContext::appMgr->Relogin(false);
}

void BaseLodingWindow::FindParts(const SceneObject& window, const char* sliderName, const char* background) {
    auto find = [&]<class T>(Ref<T>& part, const char* path) {
        Transform* found = window.transform.Find(path);
        if constexpr (std::is_same_v<T, SceneObject>) part = found ? &found->object() : nullptr;
        else part = found ? found->object().GetComponent<T>() : nullptr;
    };
    tran = window.GetComponent<RectTransform>();
    find(txtTips, "txt_tips");
    find(txtProgress, "txt_progress");
    find(slider, sliderName);
    find(imgBg, background);
    find(bar_mask, "bar_mask");
    find(bar_bg, "bar_bg");
    find(bar_line, "bar_line");
}

void BaseLodingWindow::ShowParts(bool isShown) {
    for (auto& part : {bar_mask, bar_bg, bar_line, Ref<SceneObject>(&slider->object())}) part->SetActive(isShown);
}

void BaseLodingWindow::FitParts() {
    for (Transform* part : {&bar_mask->transform, &slider->transform(), &bar_bg->transform})
        CommonHelper::SetSizeFitScreen(RectTransform::Of(part), false);
    CommonHelper::SetSizeFitScreen(tran.get(), true);
}

void BaseLodingWindow::FitToNewScreen() {
    WindowHelper::ResetScreen();    // the scene may have called it before
    const Vector2 screen(Screen::width(), Screen::height());
    if (std::exchange(mFitted, screen) == screen) return;
    FitBackground();
    FitParts();
}

void BaseLodingWindow::FitBackground() {
    RectTransform& rect = imgBg->rectTransform();
    CommonHelper::SetSizeFitScreen(&rect, true);
    Vector2 area = rect.size();
    imgBg->SetNativeSize();
    Vector2 rate = area / rect.size();
    rect.set_size(rect.size() * std::max(rate.x, rate.y));
}

void BaseLodingWindow::SetToScreenSize(RectTransform* tran, bool forceFull) {
    if (!tran) return;
    if (forceFull || Screen::width() / Screen::height() <= 1) return CommonHelper::SetSizeFitScreen(tran, true);
    Vector2 full;
    WindowHelper::GetFullScreenSize(full.x, full.y);
    tran->set_size({full.x, full.x / 1.775f * 0.9f});
}

bool BaseLodingWindow::CountTipTime() {
    curLoadTipsTime += Time::delta();
    if (curLoadTipsTime < loadTipsDuration) return false;
    curLoadTipsTime = 0;
    return true;
}

void BaseLodingWindow::ShowProgress() {
    ProgressInfo& info = GlobalContext::progressInfo();
    if (info.progress >= 1 && info.type != mProgressType) curProgress = 0;    // another step begins
    else if (info.type == ProgressType::DownloadRes) curProgress = info.progress;
    else curProgress = info.progress + (info.nextProgress - info.progress) * 0.1f * App::frameWeight();
    ShowProgress(curProgress);
    info.progress = curProgress;
    mProgressType = info.type;
}

void BaseLodingWindow::ShowProgress(float progress) {
    txtProgress->set_text(std::to_string(Floor<int32_t>(progress * 100)) + "%");
    slider->set_value(progress);
}

void BaseLodingWindow::ShowNextTip() {
    ProgressInfo& info = GlobalContext::progressInfo();
    int32_t count = int32_t(info.extraTips.size());
    if (!info.error && count > 0 && ++progressTipsIndex >= count) progressTipsIndex = -1;
}

void BaseLodingWindow::UpdateDownloadProgress() {
    ProgressInfo& info = GlobalContext::progressInfo();
    if (info.autoIncrement) info.progress = info.totalSize > 0 ? float(info.downloadedSize) / float(info.totalSize) : 0;
}

std::string BaseLodingWindow::GetProgressTips(bool showLoadingInfo) const {
    const ProgressInfo& info = GlobalContext::progressInfo();
    bool isExtra = progressTipsIndex >= 0 && progressTipsIndex < int32_t(info.extraTips.size());
    std::string text = isExtra ? info.extraTips[size_t(progressTipsIndex)] : info.tips.value_or("");
    if (showLoadingInfo && info.autoIncrement && info.totalSize > 0)
        text += Format("\n({0:F}M/{1:F}M) {2:F}K/s", CommonHelper::GetMB(info.downloadedSize),
                       CommonHelper::GetMB(info.totalSize), CommonHelper::GetKB(info.downloadedSpeed));
    if (info.error) text.append("\nError: ").append(*info.error);
    return text;
}

PlayerBrief BaseLodingWindow::GetPlayerInfo() const {
    if (GlobalContext::loginManager)
        for (auto& player : GlobalContext::loginManager->playerList())
            if (player.prof == ConnectParams::current().prof) return player;
    return {};
}

std::string BaseLodingWindow::GetTips() {
    if (!GlobalContext::streamManager) return {};
    PlayerBrief player = GetPlayerInfo();
    if (player.prof == 0) return {};    // there is no role yet: called again later
    if (list.empty()) list = RowsOf(ResourceDefine::LoadingMsg, [](auto&) { return true; });
    loadingMsgList.clear();
    for (auto& row : list)
        if (IsForLevel(row, player.level)) loadingMsgList.push_back(row);
    if (loadingMsgList.empty()) return {};
    return std::string(
        loadingMsgList[size_t(RandomHelper::RandomInt(int32_t(loadingMsgList.size()), 0))]["msg"].AsString());
}

Task<Asset<Sprite>> BaseLodingWindow::GetBgSprite() {
    int32_t level = GetPlayerInfo().level;
    if (level <= 0 && IsChain(ChainScheme::EnterGame)) level = 1;
    if (level <= 0) co_return Asset<Sprite>();
    co_return co_await LoadBgSprite(GetLoadingBgConfigsByScene(GetLoadingTexList(level)));
}

BaseLodingWindow::Rows BaseLodingWindow::GetLoadingTexList(int32_t playerLevel) const {
    return RowsOf(ResourceDefine::LoadingPicture,
                  [&](auto& row) { return row["weight"].AsInt() > 0 && IsForLevel(row, playerLevel); });
}

BaseLodingWindow::Rows BaseLodingWindow::GetLoadingBgConfigsByScene(const Rows& all) const {
    int32_t type = IsChain(ChainScheme::Dologin) ? 1 : 2;
    Rows rows;
    for (auto& row : all)
        if (row["type"].AsInt() == type) rows.push_back(row);
    return rows;
}

Task<Asset<Sprite>> BaseLodingWindow::LoadBgSprite(Rows rows) {
    int32_t sum = 0;
    for (auto& row : rows) sum += row["weight"].AsInt();
    if (sum <= 0) co_return Asset<Sprite>();
    int32_t rest = RandomHelper::RandomInt(sum, 0);
    size_t chosen = 0;
    while (rest >= rows[chosen]["weight"].AsInt()) rest -= rows[chosen++]["weight"].AsInt();
    std::string path(rows[chosen]["texture"].AsString());
    auto sprite = co_await ResourceHelper::LoadResourceAsync<Sprite>(path, {}, 0);
    BaseLodingWindow::ReleasePicture();    // that of before
    if (sprite) picPath = path;
    co_return sprite;
}

void BaseLodingWindow::ReleasePicture() {
    if (!picPath.empty()) ResourceHelper::Release(std::exchange(picPath, {}));
}

void BaseLodingWindow::SetBackground(const Asset<Sprite>& sprite) {
    imgBg->set_sprite(sprite);
    imgBg->SetNativeSize();
    CommonHelper::SetSameRateScreenBg(&imgBg->rectTransform());
}

void BaseLodingWindow::LoadAuditFile() {
    std::string folder = CommonHelper::GetAppABPath(true),
                path = CommonHelper::PathCombine({folder, "loadingTime.txt"});
    if (!FileExists(path)) path = CommonHelper::PathCombine({folder, GlobalContext::mpigfile});
    AuditTimeFile date;
    Value file = JsonHelper::ReadScrambledFile(path);
    if (file.IsMap()) ReadFields(date, file);
    else date = {-1, -1, -1};
    mYear = date.year;
    mMonth = date.month;
    mDay = date.day;
}

}
