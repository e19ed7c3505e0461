#pragma once
#include <string>
#include <vector>

#include "base/Life.h"

namespace Orvane::inline Test {

// Something that is tried out inside the running game, see CaseManager. Its class stands in the ClassRegistry.
class BaseCase : public Living {
public:
    virtual ~BaseCase() = default;
    bool destoryChangeScene = false;    // it ends when a scene change begins

    virtual void AfterChangeScene() {}
    virtual void Enter(std::vector<std::string> parm) = 0;
    virtual void Exit() = 0;
    virtual void Update() = 0;           // each frame
    virtual bool CanQuit() const = 0;    // it has come to its end
};

}
