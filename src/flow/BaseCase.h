#pragma once
#include <string>
#include <vector>

#include "base/Life.h"

namespace Orvane::inline Test {

// Base of tests inside the running game, see CaseManager. The subclass must be registered in ClassRegistry.
class BaseCase : public Living {
public:
    virtual ~BaseCase() = default;
    bool destoryChangeScene = false;    // true: it ends when the scene changes

    virtual void AfterChangeScene() {}
    virtual void Enter(std::vector<std::string> parm) = 0;
    virtual void Exit() = 0;
    virtual void Update() = 0;           // called in each frame
    virtual bool CanQuit() const = 0;    // true: it has finished
};

}
