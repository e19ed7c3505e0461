#pragma once
#include <cstdint>
#include <utility>

#include "base/Delegate.h"

namespace Orvane {

// The state of the session: the scene that the server has granted and the one that the player sees, the connection to
// the game server, and the change of the scene that is under way. AppMgr, FlowManager and the controllers of the login
// and the change write it; their own properties, which scripts know, read it.
class Whereabouts {
public:
    enum class Link {
        Fine,         // connected, as far as is known
        Lost,         // the scripts know it, and entities stand still until a reconnect or relogin
        Returning,    // the chain "ReConnect" is running
        Leaving       // on the way back to the login; a loss isn't reported before a role has logged in
    };
    enum class Change {
        None,
        Asked,     // the server has still to grant the scene
        Loading    // it has granted it, and the chain "StartChangeSceneFlow" has been started
    };

    static Whereabouts& player();

    // The connection to the game server.
    Link link() const { return mLink; }
    bool Lose();      // the connection was lost, and so the player is in no scene; false: it was known already
    void Decide();    // a reconnect or a relogin begins: ends the state Lost
    void Return() { mLink = Link::Returning, mIsAway = true; }
    void EndReturn() { mLink = Link::Fine; }
    void LogIn();                                                             // the role is in the game
    void Assume(bool isThere) { mLink = Link::Fine, isInScene = isThere, mIsAway = false; }    // called by scripts
    void Leave();    // called when the scene is given up for the login

    // The change.
    Change change() const { return mChange; }
    void Ask() { mChange = Change::Asked, isChangingScene = true; }
    bool Load();     // false: it has been started
    bool Enter();    // the scene is complete; false: a lost link has to come back first
    void EndChange() { mChange = Change::None, isChangingScene = false; }

    // After a lost connection: returns the scene that the server had granted, to ask for it again. Until it is granted
    // anew, `granted` is the scene that the player sees.
    int32_t AskAgain();
    // The connection was lost, or is made anew, and he hasn't entered his scene again.
    bool isAway() const { return mIsAway && shown != 0; }

    int32_t granted = 0;           // the scene in which the server has put him last
    int32_t shown = 0;             // the one that he has entered last; 0: none since the login
    bool isInScene = false;        // the player has entered a scene and can play
    int32_t failedEntries = 0;     // times that he was sent back to the login since then
    bool isFirstChange = false;    // the server still has to tell of the player
    bool isStill = false;          // the flow objects are paused for the change
    // The scene is changing, and no other change may begin; also when a reconnect has led to another scene.
    bool isChangingScene = false;

    // The hero's model.
    void ShowHero(bool isShown);    // called whenever it appears or goes
    bool isHeroShown() const { return mIsHeroShown; }
    Delegate<void()> onHeroShown;    // called once, when it appears

private:
    Link mLink = Link::Fine;
    Change mChange = Change::None;
    bool mIsHeroShown = false;
    bool mIsAway = false;    // since the last loss or reconnect he has entered no scene
};

}
