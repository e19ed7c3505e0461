#pragma once
#include <string>
#include <vector>

#include "base/Fields.h"
#include "base/Task.h"
#include "core/ProgressInfo.h"
#include "engine/objects/Asset.h"
#include "net/PlayerProto.h"
#include "resources/FlxValue.h"

namespace Orvane {

class Image;
class RectTransform;
class SceneObject;
class Slider;
class Sprite;
class Text;

// What the loading windows have in common. They show GlobalContext::progressInfo(), and write back what they show.
class BaseLodingWindow : public Living {
public:
    struct AuditTimeFile {
        int32_t year = 0, month = 0, day = 0;
        FIELDS(AuditTimeFile, year, month, day)
    };

    virtual ~BaseLodingWindow();
    virtual void Init() {}
    virtual void Uninit() {}
    virtual void Loop() {}
    virtual void ReleasePicture();
    // The current tip, the state of the download if `showLoadingInfo`, and the error.
    std::string GetProgressTips(bool showLoadingInfo) const;
    void ShowNextTip();                           // of the extra tips; after the last one the main tip
    static void UpdateDownloadProgress();         // sets the progress from the byte counts
    virtual Task<Asset<Sprite>> GetBgSprite();    // null: the window keeps its own picture

    // Makes the window below `parentGo`, or below the camera of the loading scene.
    Task<> CreateWindow(std::string path, Delegate<void(SceneObject*)> callback, Ref<SceneObject> parentGo = {});
    std::string GetTips();                // for the role's level
    PlayerBrief GetPlayerInfo() const;    // the chosen role; all zero when there is none
    static void SetToScreenSize(RectTransform* tran, bool forceFull);

    // The pictures for a level, those of them for this kind of scene, and one by its weight.
    using Rows = std::vector<FlxMap>;
    Rows GetLoadingTexList(int32_t playerLevel) const;
    Rows GetLoadingBgConfigsByScene(const Rows& list) const;
    Task<Asset<Sprite>> LoadBgSprite(Rows list);

    void LoadAuditFile();
    bool CheckAuditTime() const { return false; }    // the file's date changes nothing
    int32_t mYear = 0, mMonth = 0, mDay = 0;         // of that file; -1: it has none

    bool isLoaded = false;
    int32_t progressTipsIndex = -1;    // which of the extra tips is shown; -1: the main one

protected:
    void FindParts(const SceneObject& window, const char* slider, const char* background);
    void ShowParts(bool isShown);    // the bar with what belongs to it
    void FitParts();
    void FitBackground();     // covers the screen, without distortion
    void FitToNewScreen();    // when it has another size now
    bool CountTipTime();      // once a frame; true when loadTipsDuration has passed, which then begins anew
    void ShowProgress();
    void ShowProgress(float progress);
    void SetBackground(const Asset<Sprite>& sprite);

    float curProgress = 0;
    float loadTipsDuration = 3, curLoadTipsTime = 0;    // seconds
    std::string picPath;                                // the picture that has to be released

    Ref<RectTransform> tran;
    Ref<Text> txtTips, txtProgress;
    Ref<Slider> slider;
    Ref<Image> imgBg;
    Ref<SceneObject> bar_mask, bar_bg, bar_line;

private:
    void StartAgain();

    Rows list, loadingMsgList;                          // all tips, and those for the role's level
    ProgressType mProgressType = ProgressType::None;    // when it last showed the progress
    Vector2 mFitted;                                    // the screen to whose size it was fitted
};

}
