#pragma once
#include <string>
#include <vector>

#include "base/Value.h"

namespace Orvane {

// The analytics service: it collects events and uploads them at times of its own. It keeps an instance for each app id.
// This class itself does nothing; it is used where there is no such service.
class AnalyticsSdk {
public:
    virtual ~AnalyticsSdk() = default;

    virtual void Init(const std::string& /*appId*/, const std::string& /*serverUrl*/) {}
    virtual void SetLogging(bool) {}    // the service's own log, on the console
    virtual void Track(const std::string& /*appId*/, const std::string& /*event*/, const ValueMap& /*properties*/) {}
    virtual void Login(const std::string& /*appId*/, const std::string& /*account*/) {}
    virtual void Logout(const std::string& /*appId*/) {}
    virtual void SetUserProperties(const std::string& /*appId*/, const ValueMap&) {}
    virtual ValueMap PresetProperties(const std::string& /*appId*/) { return {}; }    // "#os" ..., part of each event
    virtual void SetTracking(const std::string& /*appId*/, bool /*isOn*/) {}

    static AnalyticsSdk& current() { return *sCurrent; }
    static void Use(AnalyticsSdk* sdk) { sCurrent = sdk ? sdk : &sNone; }    // null: none

private:
    static AnalyticsSdk sNone;
    static AnalyticsSdk* sCurrent;
};

// Keeps a list of the calls, for tests.
class AnalyticsRecorder : public AnalyticsSdk {
public:
    AnalyticsRecorder() { Use(this); }
    ~AnalyticsRecorder() override { Use(nullptr); }

    struct Record {
        std::string call, appId;
        std::string text;    // the event, account or URL; of a switch "on" or "off"
        ValueMap properties;
    };
    std::vector<Record> calls;
    ValueMap presets{{"#os", "Linux"}};

    void Init(const std::string& appId, const std::string& serverUrl) override {
        calls.push_back({"Init", appId, serverUrl, {}});
    }
    void SetLogging(bool isOn) override { calls.push_back({"SetLogging", "", isOn ? "on" : "off", {}}); }
    void Track(const std::string& appId, const std::string& event, const ValueMap& properties) override {
        calls.push_back({"Track", appId, event, properties});
    }
    void Login(const std::string& appId, const std::string& account) override {
        calls.push_back({"Login", appId, account, {}});
    }
    void Logout(const std::string& appId) override { calls.push_back({"Logout", appId, "", {}}); }
    void SetUserProperties(const std::string& appId, const ValueMap& properties) override {
        calls.push_back({"SetUserProperties", appId, "", properties});
    }
    ValueMap PresetProperties(const std::string&) override { return presets; }
    void SetTracking(const std::string& appId, bool isOn) override {
        calls.push_back({"SetTracking", appId, isOn ? "on" : "off", {}});
    }
};

}
