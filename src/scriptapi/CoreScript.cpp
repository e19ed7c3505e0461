#include "scriptapi/CoreScript.h"

#include "base/File.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ProgressInfo.h"
#include "core/VxData.h"
#include "core/VxKeyValue.h"
#include "core/VxObject.h"
#include "engine/drawing/Camera.h"
#include "flow/Services.h"
#include "script/ScriptLibraries.h"
#include "script/ScriptState.h"

namespace Orvane {

template <class T> struct ScriptValue<Service<T>> : ScriptValue<T*> {
    // Nil is refused, since the client needs its services. Only these two may be missing while scripts run.
    static bool Fits(lua_State* lua, int i) {
        constexpr bool canBeNil = std::is_same_v<T, LoadingCanvas> || std::is_same_v<T, CaseManager>;
        return ScriptValue<T*>::Fits(lua, i) && (canBeNil || ScriptValue<T*>::Get(lua, i));
    }
    static void Push(lua_State* lua, const Service<T>& service) { ScriptValue<T*>::Push(lua, service.get()); }
};
template <class T> struct ScriptType<Service<T>> : ScriptType<T> {};

// A script function as a listener of a VxData. Its errors are logged, since the entity that has called it goes on.
struct ScriptDataListener {
    OnDataNotify listener;
};
template <> struct ScriptValue<ScriptDataListener> : ScriptValue<OnDataNotify> {
    static ScriptDataListener Get(lua_State* lua, int i) {
        if (!lua_isfunction(lua, i)) return {};
        auto function = ScriptRef::Of(lua, i);
        return {{Call, function.get(), ScriptState::Of(lua).life(), function}};
    }
    static void Call(void* function, VxData* data) {
        try {
            ScriptValue<OnDataNotify>::Call(function, data);
        } catch (const ScriptError& error) { LogHelper::Exception(error); }
    }
};
template <> struct ScriptType<ScriptDataListener> : ScriptType<OnDataNotify> {};

namespace {
    template <class... Args> void Execute(EventDispatcher* events, int32_t eventId, Args... args) {
        events->Execute(eventId, args...);
    }
    void SetProgressInfo(const ProgressInfo& info) { GlobalContext::progressInfo() = info; }
    // The client's listeners hear the elements of the table, scripts the table itself.
    void ExecuteTable(EventDispatcher* events, int32_t eventId, std::optional<std::shared_ptr<ScriptTable>> args) {
        if (args) events->Execute(eventId, (*args)->As<ValueList>(), Value((*args)->ref()));
        else events->Execute(eventId, ValueList());
    }
    void AssignModelRoot(Ref<Transform> transform) { GlobalContext::AssignModelRoot(transform.get()); }
    void AssignPoolRoot(Ref<Transform> transform) { GlobalContext::AssignPoolRoot(transform.get()); }
    std::optional<std::string> LocalResPath() {
        auto& path = GlobalConstant::LOCAL_RES_PATH;
        return path.empty() ? std::nullopt : std::optional(path);
    }
    void SetLocalResPath(const std::string& path) {
        GlobalConstant::LOCAL_RES_PATH = path.empty() ? path : ScriptLibraries::CheckSource(path);
    }
    const std::string& ConfigurationFile() { return GlobalContext::mpigfile; }
    void SetConfigurationFile(const std::string& name) {    // it is read from the package's folder
        if (!IsSafeName(name)) throw std::runtime_error("no name of a file in the package: " + name);
        GlobalContext::mpigfile = name;
    }
    void BindData(VxData* data, ScriptDataListener function) {
        if (!function.listener) throw std::invalid_argument("the listener is no function");
        data->Bind(function.listener);
    }
    void UnBindData(VxData* data, ScriptDataListener function) { data->UnBind(function.listener); }
    uint32_t AddTimer(TimerManager* timers, uint32_t start, int32_t interval, Required<void()> handler) {
        return timers->AddTimer(start, interval, std::move(handler.function));
    }
}

void RegisterCoreForScripts() {
    Class<GlobalContext>("Orvane.GlobalContext")
        .Method<&GlobalContext::Init>("Init")
        .Method<&GlobalContext::Relogin>("Relogin")
        .Method<&GlobalContext::Reconnect>("Reconnect")
        .Method<&GlobalContext::Clean>("Clean")
        .Method<&GlobalContext::DoLoad>("DoLoad")
        .Method<&AssignModelRoot>("AssignModelRoot")
        .Method<&AssignPoolRoot>("AssignPoolRoot")
        .Method<&GlobalContext::GetGamePoolCount>("GetGamePoolCount")
        .Method<&GlobalContext::GetModelRTCount>("GetModelRTCount")
        .Method<&GlobalContext::VxCompreStr>("VxCompreStr")
        .Property<&GlobalContext::streamcfgManager>("streamcfgManager")
        .Property<&GlobalContext::mainCamera>("mainCamera")
        .Property<&GlobalContext::viewCamera>("viewCamera")
        .Field<&GlobalContext::poolParent>("poolParent")
        .Field<&GlobalContext::modelParent>("modelParent")
        .Field<&GlobalContext::effectParent>("effectParent")
        .Field<&GlobalContext::nameParent>("nameParent")
        .Field<&GlobalContext::audioBgm>("audioBgm")
        .Field<&GlobalContext::videoCamera>("videoCamera")
        .Field<&GlobalContext::gameParent>("gameParent")
        .Field<&GlobalContext::currContextType>("currContextType")
        .Property<&GlobalContext::progressInfo, &SetProgressInfo>("progressInfo")
        .Field<&GlobalContext::logManager>("logManager")
        .Field<&GlobalContext::httpManager>("httpManager")
        .Field<&GlobalContext::coroutineEngine>("coroutineEngine")
        .Field<&GlobalContext::eventDispatcher>("eventDispatcher")
        .Field<&GlobalContext::timerManager>("timerManager")
        .Field<&GlobalContext::langManager>("langManager")
        .Field<&GlobalContext::performManager>("performManager")
        .Field<&GlobalContext::tweenManager>("tweenManager")
        .Field<&GlobalContext::platformManager>("platformManager")
        .Field<&GlobalContext::toolManager>("toolManager")
        .Field<&GlobalContext::networkManager>("networkManager")
        .Field<&GlobalContext::protoManager>("protoManager")
        .Field<&GlobalContext::skinManager>("skinManager")
        .Field<&GlobalContext::hudNumberRender>("hudNumberRender")
        .Field<&GlobalContext::hudTitleRender>("hudTitleRender")
        .Field<&GlobalContext::hudTalkRender>("hudTalkRender")
        .Field<&GlobalContext::hudSetting>("hudSetting")
        .Field<&GlobalContext::atlasMng>("atlasMng")
        .Field<&GlobalContext::versionDownLoadTime>("versionDownLoadTime")
        .Field<&GlobalContext::streamManager>("streamManager")
        .Field<&GlobalContext::appMgr>("appMgr")
        .Field<&GlobalContext::verMgr>("verMgr")
        .Field<&GlobalContext::resMgr>("resMgr")
        .Field<&GlobalContext::downloadMgr>("downloadMgr")
        .Field<&GlobalContext::chainNodeMgr>("chainNodeMgr")
        .Field<&GlobalContext::assetBundleManager>("assetBundleManager")
        .Field<&GlobalContext::dynamicAtlasMgr>("dynamicAtlasMgr")
        .Field<&GlobalContext::flowManager>("flowManager")
        .Field<&GlobalContext::loginManager>("loginManager")
        .Field<&GlobalContext::luaManager>("luaManager")
        .Field<&GlobalContext::sceneManager>("sceneManager")
        .Field<&GlobalContext::caseManager>("caseManager")
        .Field<&GlobalContext::chunkSystem>("chunkSystem")
        .Field<&GlobalContext::loadingCanvas>("loadingCanvas")
        .Field<&GlobalContext::onLoadResourceAB>("onLoadResourceAB")
        .Field<&GlobalConstant::isMobilePlatform>("isMobilePlatform")
        .Field<&GlobalConstant::isTestUpdate>("isTestUpdate")
        .Field<&GlobalContext::isAuditMode>("isAuditMode")
        .Field<&GlobalContext::isMD5AuditMode>("isMD5AuditMode")
        .Field<&GlobalContext::isSubmitMode>("isSubmitMode")
        .Field<&GlobalContext::isUseSDKRealName>("isUseSDKRealName")
        .Field<&GlobalContext::isAllowQuitting>("isAllowQuitting")
        .Field<&GlobalContext::isUseAntiAddiction>("isUseAntiAddiction")
        .Field<&GlobalContext::isAuditIPMode>("isAuditIPMode")
        .Property<&ConfigurationFile, &SetConfigurationFile>("mpigfile")
        .Field<&GlobalContext::isAllCleanedLastScene>("isAllCleanedLastScene")
        .Field<&GlobalContext::mUiCamera>("mUiCamera");

    Class<GlobalConstant>("Orvane.GlobalConstant")
        .Property<&GlobalConstant::SINGLE_SCENE_ID>("SINGLE_SCENE_ID")
        .Field<&GlobalConstant::MAX_PLAYER>("MAX_PLAYER")
        .Field<&GlobalConstant::InVisiblePosition>("InVisiblePosition")
        .Field<&GlobalConstant::InVisibleV2Position>("InVisibleV2Position")
        .Field<&GlobalConstant::isForceCalReflectionDis>("isForceCalReflectionDis")
        .Field<&GlobalConstant::FRAME_PERIOD>("FRAME_PERIOD")
        .Field<&GlobalConstant::IS_NETWORK>("IS_NETWORK")
        .Field<&GlobalConstant::IS_DEBUG_MODE>("IS_DEBUG_MODE")
        .Field<&GlobalConstant::IS_CLEAN_LUACACHE>("IS_CLEAN_LUACACHE")
        .Field<&GlobalConstant::IS_DEBUG_FIGHT>("IS_DEBUG_FIGHT")
        .Field<&GlobalConstant::IS_CHECK_FIGHT>("IS_CHECK_FIGHT")
        .Field<&GlobalConstant::IS_SHOW_LOG>("IS_SHOW_LOG")
        .Field<&GlobalConstant::LOAD_ASSET_TYPE>("LOAD_ASSET_TYPE")
        .Property<&LocalResPath, &SetLocalResPath>("LOCAL_RES_PATH")
        .Field<&GlobalConstant::PATHCH_SIZE>("PATHCH_SIZE")
        .Field<&GlobalConstant::LANG_ID>("LANG_ID")
        .Field<&GlobalConstant::NEWBIE_SCENE_ID>("NEWBIE_SCENE_ID")
        .Field<&GlobalConstant::LOAD_CFG_TICK>("LOAD_CFG_TICK")
        .Field<&GlobalConstant::NEW_DOWNLOAD>("NEW_DOWNLOAD")
        .Field<&GlobalConstant::IS_PREDOWNLOADED>("IS_PREDOWNLOADED")
        .Field<&GlobalConstant::NEW_SCENE_CHUNK>("NEW_SCENE_CHUNK");

    // Scripts get copies of these two: after a change they assign them to the field again.
    Class<Multicast<std::string>>("Orvane.GlobalContext.ResourceABLoadCallback")
        .Method<&Listen<&Multicast<std::string>::Add, Multicast<std::string>, void(std::string)>>("Add")
        .Method<&Multicast<std::string>::Remove>("Remove");

    Class<ProgressInfo>("Orvane.GlobalContext.ProgressInfo")
        .Method<&ProgressInfo::Set>("Set(tips, progress, ptype, nextProgress)")
        .Method<&ProgressInfo::SaveProgress>("SaveProgress(progress, ptype)")
        .Method<&ProgressInfo::GetProgressByType>("GetProgressByType")
        .Method<&ProgressInfo::Clear>("Clear")
        .Method<&ProgressInfo::SetError>("SetError")
        .Method<&ProgressInfo::SetAutoIncrement>("SetAutoIncrement")
        .Method<&ProgressInfo::SetCount>("SetCount(curCount, totalCount)")
        .Method<&ProgressInfo::SetDownloadedInfo>("SetDownloadedInfo(downloadedSize, totalSize, speed)")
        .Method<&ProgressInfo::SetExtraTips>("SetExtraTips")
        .Method<&ProgressInfo::SetCountFormat>("SetCountFormat")
        .Method<&ProgressInfo::SetMB>("SetMB(progress, total)")
        .Field<&ProgressInfo::tips>("tips")
        .Field<&ProgressInfo::extraTips>("extraTips")
        .Field<&ProgressInfo::error>("error")
        .Field<&ProgressInfo::progress>("progress")
        .Field<&ProgressInfo::nextProgress>("nextProgress")
        .Field<&ProgressInfo::loadResProgress>("loadResProgress")
        .Field<&ProgressInfo::countFormat>("countFormat")
        .Field<&ProgressInfo::curCount>("curCount")
        .Field<&ProgressInfo::totalCount>("totalCount")
        .Field<&ProgressInfo::downloadedSize>("downloadedSize")
        .Field<&ProgressInfo::totalSize>("totalSize")
        .Field<&ProgressInfo::downloadedSpeed>("downloadedSpeed")
        .Field<&ProgressInfo::autoIncrement>("autoIncrement")
        .Field<&ProgressInfo::totalDecoSize>("totalDecoSize")
        .Field<&ProgressInfo::curDecoSize>("curDecoSize")
        .Field<&ProgressInfo::type>("type");

    Class<EventDispatcher>("Orvane.EventDispatcher")
        .Method<&Execute<int64_t>>("Execute(eventId, value)")
        .Method<&Execute<int64_t, bool>>("Execute(eventId, value, isOn)")
        .Method<&Execute<int64_t, int64_t>>("Execute(eventId, a, b)")
        .Method<&Execute<int64_t, std::string>>("Execute(eventId, value, text)")
        .Method<&Execute<std::string, int64_t>>("Execute(eventId, text, value)")
        .Method<&Execute<float, float, float>>("Execute(eventId, x, y, z)")
        .Method<&ExecuteTable>("Execute(eventId, args)");

    Class<TimerManager>("Orvane.TimerManager")
        .Method<&AddTimer>("AddTimer(start, interval, handler)")
        .Method<&TimerManager::RemoveTimer>("RemoveTimer")
        .Method<&TimerManager::Reset>("Reset");

    Class<LangManager>("Orvane.LangManager")
        .Method<&LangManager::DoLoad>("DoLoad")
        .Method<&LangManager::ReLoad>("ReLoad")
        .Method<&LangManager::GetText>("GetText")
        .Method<&LangManager::GetTextFormat>("GetTextFormat(msgCode, args)")
        .Method<&LangManager::IsSucc>("IsSucc");

    Class<VxData>("Orvane.VxData")
        .Property<&VxData::name, &VxData::set_name>("name")
        .Property<&VxData::id, &VxData::set_id>("id")
        .Property<&VxData::parent>("parent")
        .Property<&VxData::isCreate>("isCreate")
        .Method<&VxData::DirtyData>("DirtyData")
        .Method<&BindData>("Bind")
        .Method<&UnBindData>("UnBind")
        .Method<&VxData::GetData>("GetData")
        .Method<&VxData::IsServerObj>("IsServerObj")
        .Method<&VxData::Log>("Log")
        .Method<&VxData::ToStr>("ToStr");

    Class<VxObject>("Orvane.VxObject")
        .Property<&VxObject::id, &VxObject::set_id>("id")
        .Property<&VxObject::isActive>("isActive")
        .Method<&VxObject::SetActive>("SetActive(value, isForce)", false);

    Class<VxKeyValue>("Orvane.VxKeyValue").Field<&VxKeyValue::key>("key").Field<&VxKeyValue::value>("value");
}

}
