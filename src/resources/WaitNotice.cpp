#include "resources/WaitNotice.h"

#include <utility>

#include "base/Clock.h"
#include "base/File.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/ResourceDefine.h"
#include "engine/objects/SceneObject.h"
#include "resources/Notices.h"

namespace Orvane {

bool WaitNotice::IsAsked() { return SceneObject::Find(FileNameOf(ResourceDefine::msgPanelPath)); }

void WaitNotice::Await(std::string_view what) {
    if (mWhat != what) {
        End();
        mWhat = what;
        mSince = Clock::Stopwatch();
    }
    if (mPanel && !mPanel->activeInHierarchy()) Destroy(std::exchange(mPanel, {}));    // nobody sees it
    if (!mPanel && Clock::Stopwatch() - mSince >= PATIENCE) Tell();
}

void WaitNotice::TellNow(std::string_view what) {
    if (mWhat == what) return Await(what);
    End();
    mWhat = what;
    Tell();
}

void WaitNotice::End() {
    mWhat.clear();
    Destroy(mPanel);
    mPanel = {};
}

void WaitNotice::Tell() {
    mSince = Clock::Stopwatch();    // the next notice comes after PATIENCE seconds
    if (IsAsked()) return;          // another wait for the same server, or an offer to try again
    auto goBack = [] { GlobalContext::appMgr->Relogin(true); };
    mPanel = CommonHelper::ShowMsgPanel(Notices::Get(mWhat), Delegate<void()>(goBack), Delegate<void()>([] {}), false,
                                        Notices::Get("toLogin"), Notices::Get("waitOn"));
}

}
