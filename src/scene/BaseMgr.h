#pragma once
#include <string>

#include "base/Life.h"

namespace Orvane {

inline namespace Game {
    class SceneManager;
}

// A part of the scene manager, which calls it at these moments.
class BaseMgr : public Living {
public:
    BaseMgr(SceneManager& sceneMgr, std::string name) : sceneMgr(sceneMgr), mName(std::move(name)) {}
    virtual ~BaseMgr() = default;
    const std::string& name() const { return mName; }

    virtual void OnInit() {}
    virtual void OnUninit() {}
    virtual void OnLateLoop() {}
    virtual void OnLoop() {}
    virtual void OnBefore() {}    // the scene is about to change
    virtual void OnAfter() {}     // it has changed

    SceneManager& sceneMgr;

protected:
    std::string mName;
};

}
