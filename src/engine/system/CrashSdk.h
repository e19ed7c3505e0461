#pragma once
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "engine/system/Log.h"

namespace Orvane {

// The service that collects crash reports. This class itself does nothing; it is used where there is no such service.
class CrashSdk {
public:
    using Extras = OrderedMap<std::string, std::string>;
    virtual ~CrashSdk() = default;

    virtual void SetDebugMode(bool) {}
    virtual void SetDefaults(const std::string& /*channel*/, const std::string& /*version*/,
                             const std::string& /*user*/, int64_t /*delay*/) {}
    virtual void SetAutoReport(LogKind /*from*/) {}    // from this severity up
    virtual void SetQuitAfterReport(bool) {}
    virtual void SetUser(const std::string&) {}
    virtual void OnLog(Log::Listener) {}    // the service passes log messages on, too
    virtual void RemoveOnLog(const Log::Listener&) {}
    virtual void OnExtras(Delegate<Extras()>) {}    // asked for each report
    virtual void Start(const std::string& /*appId*/) {}
    virtual void Write(const std::string& /*line*/) {}    // into the service's own log

    static CrashSdk& current() { return *sCurrent; }
    static void Use(CrashSdk* sdk) { sCurrent = sdk ? sdk : &sNone; }    // null: none

private:
    static CrashSdk sNone;
    static CrashSdk* sCurrent;
};

// Keeps a list of the calls, as "Start(0123456789)", for tests.
class CrashRecorder : public CrashSdk {
public:
    CrashRecorder() { Use(this); }
    ~CrashRecorder() override { Use(nullptr); }

    std::vector<std::string> calls;
    std::vector<Log::Listener> listeners;
    Delegate<Extras()> extras;

    void SetDebugMode(bool isOn) override;
    void SetDefaults(const std::string& channel, const std::string& version, const std::string& user,
                     int64_t delay) override;
    void SetAutoReport(LogKind from) override;
    void SetQuitAfterReport(bool quits) override;
    void SetUser(const std::string& user) override;
    void OnLog(Log::Listener listener) override { listeners.push_back(std::move(listener)); }
    void RemoveOnLog(const Log::Listener& listener) override { std::erase(listeners, listener); }
    void OnExtras(Delegate<Extras()> extras) override { this->extras = std::move(extras); }
    void Start(const std::string& appId) override;
    void Write(const std::string& line) override;
};

}
