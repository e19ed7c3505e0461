/*
 * Checks that a refused login is reported and leaves EnterGame free to be started again in the
 * same session.
 */
#include <gtest/gtest.h>

#include "flow/Session.h"

using namespace Orvane;

TEST(EnterGame, MayBeTriedAgainAfterARefusal) {
    Session session;
    session.logicServer.On("loginPlayer", [](const Value&) { return Value::Map({{"retcode", 5}}); });
    EventEar ear({VxEventType::OnEnterGameError});
    session.LogIn();
    session.Connect();
    Session::Excute("EnterGame");
    ASSERT_TRUE(Online::Wait([&] { return ear.TakeHeard() == "OnEnterGameError(5) "; })) << session.log.text;
    // Takes back the refusal, so that the second try can succeed.
    session.logicServer.On("loginPlayer", {});
    Session::Excute("EnterGame");
    EXPECT_TRUE(Online::Wait(Session::IsThere)) << session.log.text;
}
