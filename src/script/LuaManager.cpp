#include "script/LuaManager.h"

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/Log.h"
#include "engine/system/Time.h"
#include "net/ByteBuf.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "script/ScriptLibraries.h"
#include "script/ScriptModules.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    constexpr const char* MAIN_ENTRY = "require 'Main'";
    constexpr double TELL_AGAIN = 60;    // seconds between two logs of an error that comes in each frame

    // Loader for `require`; asked after the built-in modules.
    int Search(lua_State* lua) {
        std::string name = luaL_checkstring(lua, 1);
        std::string file = name.substr(name.rfind('.') + 1) + ".lua.txt";
        // Also during onUninit.
        auto text = LuaManager::Exists() ? LuaManager::Instance()->CustomLoader(name) : std::nullopt;
        if (!text) {    // `require` adds this to its error
            std::string reason = "no " + file + " in Assets/Lua or Assets/LuaConfig that wasn't loaded before";
            return lua_pushstring(lua, reason.c_str()), 1;
        }
        auto code = ScriptLibraries::WithoutMark(*text);
        if (luaL_loadbufferx(lua, code.data(), code.size(), ("@" + name).c_str(), "t") != LUA_OK) lua_error(lua);
        lua_pushstring(lua, name.c_str());
        return 2;
    }

    // Scripts get the operators of patterns without the one that frees them: called by hand, it would leave a pattern
    // that is in use without its memory.
    int OpenLpeg(lua_State* lua) {
        luaopen_lpeg(lua);
        luaL_getmetatable(lua, "lpeg-pattern");
        lua_newtable(lua);
        for (lua_pushnil(lua); lua_next(lua, -3);) {
            lua_pushvalue(lua, -2);
            lua_insert(lua, -2);
            lua_rawset(lua, -4);
        }
        lua_pushnil(lua);
        lua_setfield(lua, -2, "__gc");
        lua_setfield(lua, -2, "__metatable");
        lua_pop(lua, 1);
        return 1;
    }
}

void LuaManager::Init() {
    FrameSingleton::Init();
    mInitComplete = mHasLua = mHasConfigLua = false;
    GlobalContext::resMgr->luaCaches.clear();
    GlobalContext::resMgr->luaConfigCaches.clear();
    LoadLua();
}

void LuaManager::LoadLua() {
    if (mLoading) mLoading->Stop();
    mLoading = LoadAllLua().routine();
}

Task<> LuaManager::LoadAllLua() {
    if (!ResourceHelper::resLoader) throw std::runtime_error("there is nothing to load the scripts with");
    auto scripts = ResourceHelper::resLoader->LoadTextAssetsAsync("lua");
    auto configs = ResourceHelper::resLoader->LoadTextAssetsAsync("config_lua");
    CacheLua(co_await scripts, GlobalContext::resMgr->luaCaches, mHasLua);
    CacheLua(co_await configs, GlobalContext::resMgr->luaConfigCaches, mHasConfigLua);
    InitEnv();
}

void LuaManager::CacheLua(const TextAssets& textAssets, Caches& caches, bool& isFilled) {
    caches.clear();    // a reload brings all of them anew
    for (auto& asset : textAssets) {
        std::string key = asset->name.substr(0, asset->name.size() - std::min<size_t>(asset->name.size(), 4));
        if (!caches.emplace(key, asset).second) LogHelper::Error("=========================>name repeate:" + key);
    }
    if (!textAssets.empty()) isFilled = true;
}

void LuaManager::InitEnv() {
    CloseEnv();
    try {
        mLuaEnv = Make<ScriptState>();
    } catch (const std::exception& error) {
        return LogHelper::Error(std::string("InitLuaEnv null!!! ") + error.what());
    }
    mLuaEnv->Call([](lua_State* lua) {
        ScriptLibraries::AddModule(lua, "rapidjson", OpenJsonModule);
        ScriptLibraries::AddModule(lua, "sproto.core", OpenProtoModule);
        ScriptLibraries::AddModule(lua, "lpeg", OpenLpeg);
        ScriptLibraries::AddLoader(lua, Guarded<Search>);    // scripts come from the bundles alone
    });
    CompleteCallback();
}

void LuaManager::CompleteCallback() {
    mLuaEnv->Run(MAIN_ENTRY, "chunk");
    onStart();
    onInit();
    mInitComplete = true;
    GlobalContext::eventDispatcher->Execute(VxEventType::OnLuaInitComplete, int64_t(0));
}

std::optional<std::string> LuaManager::CustomLoader(std::string& filepath) {
    size_t dot = filepath.rfind('.');
    std::string key = filepath.substr(dot + 1);
    if (dot != filepath.npos && Contains(key, "/")) key.clear();
    filepath = Replace(filepath, ".", "_");
    if (!mHasLua || !mHasConfigLua) {
        LogHelper::Error("Load lua script failed : " + filepath + ", You should preload lua assetbundle first!!!");
        return {};
    }
    auto& configs = GlobalContext::resMgr->luaConfigCaches;
    auto& scripts = GlobalContext::resMgr->luaCaches;
    std::string text;
    if (auto config = configs.find(key); config != configs.end()) text = config->second->text();
    else if (auto script = scripts.find(key); script != scripts.end()) {
        text = script->second->text();
        Orvane::Destroy(script->second);    // `require` loads each module once
        scripts.erase(script);
    } else return {};
    filepath = Replace(filepath, "_", "/") + ".lua.txt";
    return text;
}

void LuaManager::Uninit() {
    CallGuarded(onUninit);
    CloseEnv();
}

void LuaManager::CloseEnv() {
    for (Hook* hook : {&onStart, &onGame, &onInit, &onUninit, &onLogin, &onLogout, &onChangeBefore, &onChangeAfter,
                       &onDaily, &onLateLoop, &onClear, &onQuit, &onLowMemory})
        *hook = {};
    onLoop = {};
    onPause = {};
    luaHotUpdate = {};
    onProto = {};
    onPush = {};
    onEvent = {};
    onData = {};
    mGetDataRef = 0;
    mFrameErrors.clear();
    if (mLuaEnv) mLuaEnv->Dispose();
    mLuaEnv = nullptr;
}

void LuaManager::CallGuarded(const Hook& hook) {
    try {
        hook();
    } catch (...) { LogHelper::Exception(std::current_exception()); }
}

void LuaManager::Loop() {
    if (++mCountFrame >= 31 && mLuaEnv) {
        mLuaEnv->Tick();
        TellRepeats();
        mCountFrame = 0;
    }
    try {
        onLoop(Time::delta(), Time::unscaledDelta());
    } catch (...) { OnFrameError(std::current_exception()); }
}

void LuaManager::OnFrameError(std::exception_ptr error) {
    auto [known, isNew] = mFrameErrors.try_emplace(TextOf(error), Repeats{0, Time::realtime() + TELL_AGAIN});
    if (isNew) LogHelper::Exception(error);
    else ++known->second.count;
}

void LuaManager::TellRepeats() {
    std::vector<std::string> texts;    // logged at last, since a listener may close the scripts
    const double now = Time::realtime();
    for (auto& [text, repeats] : mFrameErrors) {
        if (now < repeats.tellAt || repeats.count == 0) continue;
        texts.push_back(Format("{0} times again within a minute: {1}", repeats.count, text));
        repeats = {0, now + TELL_AGAIN};
    }
    std::erase_if(mFrameErrors, [&](auto& known) { return now >= known.second.tellAt; });    // they have ended
    for (auto& text : texts) LogHelper::Error(text);
}

void LuaManager::DoPauseLoop(bool bFlag) {
    FrameSingleton::DoPauseLoop(bFlag);
    onPause(bFlag);
}

void LuaManager::LateLoop() {
    try {
        onLateLoop();
    } catch (...) { OnFrameError(std::current_exception()); }
}
void LuaManager::DoClean() { CallGuarded(onClear); }
void LuaManager::DoLogin() { onLogin(); }
void LuaManager::DoLogout() { CallGuarded(onLogout); }
void LuaManager::DoDaily() { onDaily(); }
void LuaManager::DoChangeBefore() { onChangeBefore(); }
void LuaManager::DoChangeAfter() { onChangeAfter(); }
void LuaManager::DoGame() { onGame(); }
void LuaManager::TellGame() { CallGuarded(onGame); }
void LuaManager::DoQuit() { CallGuarded(onQuit); }
void LuaManager::DoLowMemory() { onLowMemory(); }
void LuaManager::LuaHotUpdate(const std::string& path) { luaHotUpdate(path); }

void LuaManager::DoProto(int32_t sid, const std::shared_ptr<ByteBuf>& sData) {
    struct Return {
        const std::shared_ptr<ByteBuf>& buffer;
        ~Return() { ByteBuf::Release(buffer); }
    } after{sData};
    onProto(sid, sData);
}

void LuaManager::DoPush(int32_t sid, std::string_view data) {
    if (!onPush) return;
    if (GlobalConstant::IS_SHOW_LOG) LogHelper::Info(Format("recv push id:{0}", sid));
    onPush(sid, data);
}

void LuaManager::DoEvent(int32_t eventId, std::initializer_list<Value> args) {
    onEvent(eventId, {args.begin(), args.size()});
}

void LuaManager::DoData(int32_t dataId, const VxKeyValues& keyValues) {
    if (!mLuaEnv) return;
    try {
        mLuaEnv->Call([&](lua_State* lua) {
            if (!mGetDataRef) {
                lua_getglobal(lua, "GetOnDataTable");
                mGetDataRef = luaL_ref(lua, LUA_REGISTRYINDEX);
            }
            if (lua_rawgeti(lua, LUA_REGISTRYINDEX, mGetDataRef) == LUA_TNIL) {
                if (!onData) return;    // these scripts don't listen to data
                luaL_error(lua, "onData needs a global function GetOnDataTable, from the first change of data on");
            }
            lua_call(lua, 0, 1);
            if (!lua_istable(lua, 1)) luaL_error(lua, "GetOnDataTable gives no table");
            for (size_t i = 0; i < keyValues.size(); ++i) {
                auto pair = keyValues[i];
                ScriptValue<Value>::Push(lua, pair->value);
                lua_setfield(lua, 1, pair->key.c_str());
            }
        });
    } catch (const ScriptError& error) { return Log::Error(error.what()); }
    onData(dataId);
}

void LuaManager::TellData(int32_t dataId, const VxKeyValues& keyValues) {
    try {
        DoData(dataId, keyValues);
    } catch (...) { OnFrameError(std::current_exception()); }
}

void LuaManager::SendData(int32_t, const std::shared_ptr<VxKeyValue>&) {
    GlobalContext::sceneManager.operator->();    // throws without a scene
}

std::shared_ptr<ScriptTable> LuaManager::CreateTable() { return mLuaEnv ? ScriptTable::Create(*mLuaEnv) : nullptr; }

void LuaManager::RemoveLuaCache(const std::string& name) {
    std::string key = Replace(Replace(name, ".", "_"), "/", "_");
    GlobalContext::resMgr->luaCaches.erase(key);
    GlobalContext::resMgr->luaConfigCaches.erase(key);
}

std::string LuaManager::GenLuaKey(const std::string& name) {
    std::string key = Replace(Replace(name, ".lua", ""), "/", "_");
    if (!key.empty()) key.erase(0, 1);
    return key.starts_with("lib_") ? Replace(key, "lib_", "") : key;
}

void LuaManager::TestCheckCacheLua(const TextAssets& textAssets) {
    CacheLua(textAssets, GlobalContext::resMgr->luaCaches, mHasLua);
    ResourceHelper::Release("lua");
    ResourceHelper::Release("config_lua");
    LogHelper::Info("lua重加载完毕！！！！");
}

void LuaManager::TestChangeCacheByte(const std::string& key, Asset<TextAsset> value) {
    GlobalContext::resMgr->luaCaches[key] = value;
}

void LuaManager::TestDoString(const std::string& text) {
    if (mLuaEnv) mLuaEnv->Run(text, "chunk");
}

}
