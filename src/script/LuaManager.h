#pragma once
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/Delegate.h"
#include "base/Task.h"
#include "core/FrameSingleton.h"
#include "core/VxKeyValue.h"
#include "engine/objects/Asset.h"

namespace Orvane {

class ScriptState;
class ScriptTable;
class TextAsset;
inline namespace Core {
    class ByteBuf;
}

// Kinds of data that are pushed to the scripts.
enum class VxDataType : int32_t { None, Scene, Hero, Param, Entity, HeroBuff, Pos, Forward, Stream, AllStream };

// Hosts the game scripts: loads them, runs their module "Main", and calls the hooks that they set meanwhile. A script
// error in a hook reaches whoever called it as a ScriptError; those of onClear, onLogout, onQuit and onUninit are
// logged. An error of onLoop, of onLateLoop or in TellData is logged once, and then once a minute with how often it came
// again.
class LuaManager : public FrameSingleton<LuaManager> {
public:
    using Hook = Delegate<void()>;
    using TextAssets = std::vector<Asset<TextAsset>>;

    Hook onStart;                           // the scripts have been loaded
    Hook onGame;                            // the game's services are there
    Hook onInit;                            // after onStart
    Hook onUninit;                          // called last, before the interpreter closes
    Hook onLogin, onLogout;                 // onLogin after a reconnect, onLogout when the connection is lost
    Hook onChangeBefore, onChangeAfter;     // around the change of a scene
    Hook onDaily;                           // a new day
    Delegate<void(float, float)> onLoop;    // each frame: its time, scaled and unscaled
    Hook onLateLoop;
    Delegate<void(bool)> onPause;    // a scene change begins (true) or ends
    Hook onClear;                    // on the way back to the login, and when the application quits
    Hook onQuit;
    Hook onLowMemory;
    Delegate<void(std::string)> luaHotUpdate;    // the file of a script has changed
    // Session and reply of a request that scripts have sent. The buffer is used again after the call.
    Delegate<void(int32_t, std::shared_ptr<ByteBuf>)> onProto;
    Delegate<void(int32_t, std::string_view)> onPush;    // a server message that the client passes on undecoded
    // A global event: its id, then its arguments as VxEventType says.
    Delegate<void(int32_t, std::span<const Value>)> onEvent;
    Delegate<void(int32_t)> onData;    // what kind of data was just pushed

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
    void DoProto(int32_t sid, const std::shared_ptr<ByteBuf>& sData);    // then gives the buffer back to its pool
    void DoPush(int32_t sid, std::string_view data);
    void DoEvent(int32_t eventId, std::initializer_list<Value> args);    // a list among them is one value
    void DoData(int32_t dataId, const VxKeyValues& keyValues);    // writes them into the scripts' data table first
    // The same for callers that must go on: an error is logged instead of thrown.
    void TellGame();
    void TellData(int32_t dataId, const VxKeyValues& keyValues);
    void SendData(int32_t dataId, const std::shared_ptr<VxKeyValue>& keyValue);    // has no effect; needs a scene

    bool IsComplete() const { return mInitComplete; }    // the scripts run
    std::shared_ptr<ScriptTable> CreateTable();          // null before there are scripts
    void RemoveLuaCache(const std::string& name);        // the module's text

    // The text of a module for `require`, and in `filepath` the name for its messages: "game.ui.Login" becomes
    // "game/ui/Login.lua.txt". Only the last part of the dotted name counts.
    std::optional<std::string> CustomLoader(std::string& filepath);

    // For development: scripts are replaced while the game runs.
    static std::string GenLuaKey(const std::string& name);
    void TestCheckCacheLua(const TextAssets& textAssets);
    void TestChangeCacheByte(const std::string& key, Asset<TextAsset> value);
    void TestReloadLuaCache() { LoadLua(); }
    std::shared_ptr<ScriptTable> LoadOneLua(const std::string&) { return nullptr; }    // loads nothing
    void TestDoString(const std::string& text);

private:
    using Caches = std::unordered_map<std::string, Asset<TextAsset>>;

    void LoadLua();
    Task<> LoadAllLua();
    void CacheLua(const TextAssets& textAssets, Caches& caches, bool& isFilled);
    void InitEnv();
    void CompleteCallback();
    void CloseEnv();
    void CallGuarded(const Hook& hook);             // logs an error of the hook, so that the caller's clean-up goes on
    void OnFrameError(std::exception_ptr error);    // called with errors that may come in each frame
    void TellRepeats();

    std::shared_ptr<ScriptState> mLuaEnv;
    Ref<Routine> mLoading;
    bool mInitComplete = false;
    bool mHasLua = false, mHasConfigLua = false;    // the caches have been filled
    int mGetDataRef = 0;                            // the function GetOnDataTable as it was at the first push
    int mCountFrame = 0;                            // since the last tick of the interpreter

    struct Repeats {
        int64_t count;    // since the error was last logged
        double tellAt;    // real time
    };
    std::unordered_map<std::string, Repeats> mFrameErrors;    // by their text
};

}
