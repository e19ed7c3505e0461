#pragma once
#include <cstdint>
#include <utility>

namespace Orvane {

// Where the player is and what keeps him from playing: the scene that the server has granted and the one that he sees,
// the link to the game server, the change of the scene that is under way. AppMgr, FlowManager and the controllers of
// the login and the change report here what happens; their own properties, which scripts know, read it.
class Whereabouts {
public:
    enum class Link {
        Fine,         // as far as is known; a loss will be told
        Lost,         // that has been told, and the world stands still until somebody decides
        Returning,    // the chain "ReConnect" leads back into the world
        Leaving       // back to the login: no loss is told before a role has logged in
    };
    enum class Change {
        None,
        Asked,     // for a scene that the server has to grant
        Loading    // it has, and the chain "StartChangeSceneFlow" has been started
    };

    static Whereabouts& player();

    // The connection to the game server.
    Link link() const { return mLink; }
    bool Lose();      // the connection was lost, and so the player is in no scene; false: it was known already
    void Decide();    // a reconnect or a relogin begins: ends the state Lost
    void Return() { mLink = Link::Returning; }
    void EndReturn() { mLink = Link::Fine; }
    void LogIn();                                                             // the role is in the game
    void Assume(bool isThere) { mLink = Link::Fine, isInScene = isThere; }    // a script says so
    void Leave();                                                             // the world is taken away

    // The change.
    Change change() const { return mChange; }
    void Ask() { mChange = Change::Asked, isRunning = true; }
    bool Load();     // false: it has been started
    bool Enter();    // the scene is complete; false: a lost link has to come back first
    void EndChange() { mChange = Change::None, isRunning = false; }

    // After a loss the server has to grant again what it has granted; until then the player is where he sees himself.
    int32_t AskAgain();    // the scene to ask for

    int32_t granted = 0;       // the scene in which the server has put him last
    int32_t shown = 0;         // the one that he has entered last; 0: none since the login
    bool isInScene = false;    // the player has entered a scene and can play
    bool isRunning = false;    // a change keeps others from beginning; a scene that was granted on the way back, too
    bool isFirstChange = false;    // the server still has to tell of the player
    bool isStill = false;          // the flow objects are paused for the change

private:
    Link mLink = Link::Fine;
    Change mChange = Change::None;
};

}
