#include "resources/LangManager.h"

#include "base/Json.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ResourceDefine.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

Task<> LangManager::Load() {
    mHints.clear();
    std::vector<Asset<TextAsset>> files;
    try {
        if (ResourceHelper::resLoader) files = co_await ResourceHelper::resLoader->LoadTextAssetsAsync("config_msg_cn");
    } catch (const std::exception& error) { LogHelper::Exception(error); }
    mHints.clear();    // another Load may have filled it meanwhile
    for (auto& name : ResourceDefine::hintDefines) {
        auto file = std::find_if(files.begin(), files.end(), [&](auto& file) { return file && file->name == name; });
        AddFile(name, file == files.end() ? "" : (*file)->text());
    }
    GlobalContext::eventDispatcher->Execute(VxEventType::OnMsgConfigLoadComplete, int64_t(0));
}

// {"124": "a text", "--": "a comment"}. Of two texts with the same code the first one counts.
void LangManager::AddFile(const std::string& name, const std::string& text) {
    if (Trim(text) == "null") return LogHelper::Warning("load hint file error: " + name);
    std::vector<std::pair<std::string, Value>> texts;
    try {
        texts = Json::Members(text);
    } catch (const std::exception& error) {
        return LogHelper::Warning("load hint file error: " + name + ": " + error.what());
    }
    for (auto& [key, value] : texts) {
        bool isNumber = key.find_first_not_of("0123456789") == key.npos;
        int32_t code = isNumber ? ParseNumber<int32_t>(key).value_or(0) : 0;
        if (code == 0 || !value.IsText()) continue;
        if (!mHints.try_emplace(code, value.text()).second) LogHelper::Warning("repeat message code: " + key);
    }
}

std::string LangManager::GetText(int32_t msgCode) const {
    auto found = mHints.find(msgCode);
    return found == mHints.end() ? Format("unknown message code: #{0}", msgCode) : found->second;
}

std::string LangManager::GetTextFormat(int32_t msgCode, const ValueList& args) const {
    return mHints.contains(msgCode) ? FormatList(GetText(msgCode), args) : GetText(msgCode);
}

bool LangManager::IsSucc(int32_t msgCode) const { return msgCode == MessageCode::SUCCESS; }

}
