/*
 * Starts downloads through a trigger and sends completion events by hand, to see which of them it
 * takes as its own. No real download takes place: the delegate just notes the id.
 */
#include "resources/ResourceDownloadTrigger.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "support/Cdn.h"

using namespace Orvane;

TEST(ResourceDownloadTrigger, HearsOfItsLatestDownloadAlone) {
    StartUpdateServices("http://cdn");
    auto* object = SceneObject::Create("trigger");
    auto* trigger = object->AddComponent<ResourceDownloadTrigger>();
    int64_t id = 0;
    int finished = 0;
    trigger->onDownloadFinished = [&] { ++finished; };
    trigger->StartDownload();    // nobody would download
    trigger->downloadDelegate = [&](int64_t given) { id = given; };
    trigger->ContinueDonwload();
    // The StartDownload without a delegate used up no id.
    EXPECT_EQ(id, 1);
    trigger->ContinueDonwload();
    EXPECT_EQ(id, 2);
    auto& events = GlobalContext::eventDispatcher;
    // Id 1 was replaced by the second call, so its completion no longer counts.
    for (int64_t other : {0, 1}) events->Execute(VxEventType::OnDownloadFileComplete, other);
    EXPECT_EQ(finished, 0);
    events->Execute(VxEventType::OnDownloadFileComplete, id);
    EXPECT_EQ(finished, 1);
    DestroyNow(object);
    events->Execute(VxEventType::OnDownloadFileComplete, id);
    EXPECT_EQ(finished, 1);
}
