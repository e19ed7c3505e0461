#pragma once
#include <string>
#include <vector>

#include "base/Value.h"

namespace Orvane {

// The analytics service: it takes events, and uploads them when it likes. One instance serves each app id. This class
// itself does nothing: it stands in where there is none.
class AnalyticsSdk {
public:
    virtual ~AnalyticsSdk() = default;

    virtual void Init(const std::string& /*appId*/, const std::string& /*serverUrl*/) {}
    virtual void SetLogging(bool) {}    // its own, on the console
    virtual void Track(const std::string& /*appId*/, const std::string& /*event*/, const ValueMap& /*properties*/) {}
    virtual void Login(const std::string& /*appId*/, const std::string& /*account*/) {}
    virtual void Logout(const std::string& /*appId*/) {}
    virtual void SetUserProperties(const std::string& /*appId*/, const ValueMap&) {}
    virtual ValueMap PresetProperties(const std::string& /*appId*/) { return {}; }    // as "#os"
    virtual void SetTracking(const std::string& /*appId*/, bool /*isOn*/) {}

    static AnalyticsSdk& current() { return *sCurrent; }
    static void Use(AnalyticsSdk* sdk) { sCurrent = sdk ? sdk : &sNone; }    // null: none

private:
    static AnalyticsSdk sNone;
    static AnalyticsSdk* sCurrent;
};

// Writes down what it is told.
class AnalyticsRecorder : public AnalyticsSdk {
public:
    AnalyticsRecorder() { Use(this); }
    ~AnalyticsRecorder() override { Use(nullptr); }

    struct Record {
        std::string call, appId, text;
        ValueMap properties;
    };    // text: the event, account, URL or switch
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
