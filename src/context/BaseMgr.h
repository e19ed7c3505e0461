#pragma once
#include <string>

#include "base/Life.h"

namespace Orvane {

inline namespace Game {
    class SceneManager;
}

// Base of the managers that SceneManager consists of and whose functions it calls.
class BaseMgr : public Living {
public:
    BaseMgr(SceneManager& sceneMgr, std::string name) : sceneMgr(sceneMgr), mName(std::move(name)) {}
    virtual ~BaseMgr() = default;
    const std::string& name() const { return mName; }

    virtual void OnInit() {}
    virtual void OnUninit() {}
    virtual void OnLateLoop() {}
    virtual void OnLoop() {}
    virtual void OnBefore() {}    // called before the scene changes
    virtual void OnAfter() {}     // called after the scene has changed

    SceneManager& sceneMgr;

protected:
    std::string mName;
};

}
