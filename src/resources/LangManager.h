#pragma once
#include <string>
#include <unordered_map>

#include "base/Task.h"
#include "base/Value.h"
#include "core/VxSingleton.h"

namespace Orvane {

// The message texts of the language, by code (see MessageCode). No code is known while they load.
class LangManager : public VxSingleton<LangManager> {
public:
    void DoLoad() { Load(); }    // raises OnMsgConfigLoadComplete at the end, whatever was found
    void ReLoad() { Load(); }

    std::string GetText(int32_t msgCode) const;
    std::string GetTextFormat(int32_t msgCode, const ValueList& args) const;    // "{0}" is the first argument
    bool Has(int32_t msgCode) const { return mHints.contains(msgCode); }
    bool IsSucc(int32_t msgCode) const;

private:
    Task<> Load();
    void AddFile(const std::string& name, const std::string& text);
    std::unordered_map<int32_t, std::string> mHints;
};

}
