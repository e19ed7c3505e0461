#pragma once
#include <string>
#include <string_view>

#include "base/Life.h"

namespace Orvane {

class SceneObject;

// Tells the player what he waits for once that has taken 10 seconds, and offers the way back to the login. The wait itself
// goes on. Whoever waits keeps one of these and calls it in each of his steps.
class WaitNotice : public Living {
public:
    static constexpr double PATIENCE = 10;    // seconds on a clock that nobody sets back

    ~WaitNotice() { End(); }
    void Await(std::string_view what);      // the name of a notice; another one counts anew
    void TellNow(std::string_view what);    // it is known already that nothing will come
    void End();                             // it is here, or nobody waits any more

private:
    void Tell();

    std::string mWhat;
    double mSince = 0;
    Ref<SceneObject> mPanel;
};

}
