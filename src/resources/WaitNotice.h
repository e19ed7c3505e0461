#pragma once
#include <string>
#include <string_view>

#include "base/Life.h"

namespace Orvane {

class SceneObject;

// A dialog that tells the player what he waits for, once that has taken 10 seconds, and offers to go back to the login.
// The wait itself goes on. A node or task that waits has one as a member, and calls Await in each frame.
class WaitNotice : public Living {
public:
    static constexpr double PATIENCE = 10;    // seconds, by Clock::Stopwatch

    ~WaitNotice() { End(); }
    void Await(std::string_view what);      // the name of a notice; another one counts anew
    void TellNow(std::string_view what);    // shows the dialog at once: it is known that nothing will come
    void End();                             // called when the wait is over: closes the dialog
    static bool IsAsked();                  // a message waits for the player's answer, whoever has shown it

private:
    void Tell();

    std::string mWhat;
    double mSince = 0;
    Ref<SceneObject> mPanel;
};

}
