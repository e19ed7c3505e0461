#pragma once
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Task.h"
#include "core/FrameSingleton.h"
#include "core/VxKeyValue.h"
#include "engine/Asset.h"

namespace Orvane {

class ScriptState;
class ScriptTable;
class TextAsset;
inline namespace Core { class ByteBuf; }

// What a data push is about.
enum class VxDataType : int32_t { None, Scene, Hero, Param, Entity, HeroBuff, Pos, Forward, Stream, AllStream };

// Hosts the game scripts: loads them, runs their module "Main", and calls the hooks that they set meanwhile. A script error
// in a hook reaches whoever called it as a ScriptError; only those of the last farewells are logged here.
class LuaManager : public FrameSingleton<LuaManager> {
public:
    using Hook = Delegate<void()>;

    Hook onStart;                                                // the scripts have been loaded
    Hook onGame;                                                 // the game's services are there
    Hook onInit;                                                 // after onStart
    Hook onUninit;                                               // the last call
    Hook onLogin, onLogout;                                      // the game is entered again, the link to the server is lost
    Hook onChangeBefore, onChangeAfter;                          // around the change of a scene
    Hook onDaily;                                                // a new day
    Delegate<void(float, float)> onLoop;                         // each frame: its time, scaled and unscaled
    Hook onLateLoop;
    Delegate<void(bool)> onPause;                                // a scene change begins (true) or ends
    Hook onClear;                                                // back to the login, or the end
    Hook onQuit;
    Hook onLowMemory;
    Delegate<void(std::string)> luaHotUpdate;                    // the file of a script has changed
    Delegate<void(int32_t, std::shared_ptr<ByteBuf>)> onProto;   // the session and reply of a request of theirs; good during the call
    Delegate<void(int32_t, Bytes)> onPush;                       // a server message that only they know
    Delegate<void(int32_t, std::span<const Value>)> onEvent;     // a global event: its id, then each of its values
    Delegate<void(int32_t)> onData;                              // what kind of data was just pushed

    void Init() override;
    void Uninit() override;
    void Loop() override;
    void LateLoop() override;
    void DoClean() override;
    void DoLogin() override;
    void DoLogout() override;
    void DoDaily() override;
    void DoChangeBefore() override;
    void DoChangeAfter() override;
    void DoPauseLoop(bool bFlag) override;
    void DoGame();
    void DoQuit();
    void DoLowMemory();
    void LuaHotUpdate(const std::string& path);
    void DoProto(int32_t sid, const std::shared_ptr<ByteBuf>& sData);      // then gives the buffer back to its pool
    void DoPush(int32_t sid, const Bytes& data);
    void DoEvent(int32_t eventId, std::initializer_list<Value> args);      // a list among them is one value
    void DoData(int32_t dataId, const VxKeyValues& keyValues);             // writes them into the scripts' data table first
    void SendData(int32_t dataId, const std::shared_ptr<VxKeyValue>& keyValue);

    bool IsComplete() const { return mInitComplete; }            // the scripts run
    std::shared_ptr<ScriptTable> CreateTable();                  // null before there are scripts
    void RemoveLuaCache(const std::string& name);                // the module's text

private:
    bool mInitComplete = false;
};

}
