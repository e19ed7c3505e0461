#include "resources/Notices.h"

#include "base/Json.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "core/ResourceDefine.h"
#include "engine/bundles/Bundle.h"
#include "engine/objects/TextAsset.h"
#include "resources/LangManager.h"

namespace Orvane {

namespace {
    // For packages without such a file.
    constexpr std::pair<std::string_view, std::string_view> DEFAULTS[] = {
        {"110", "The server's information can't be read. Try again?"},
        {"111", "{0} can't be fetched. Try again?"},
        {"124", "{0} can't be fetched."},
        {"125", "{0} can't be saved."},
        {"canNotWrite", "{0} can't be written: {1}. Try again?"},
        {"waitOn", "Wait"},
        {"toLogin", "Back to the login"},
        {"awaitStart", "The server with the game's settings doesn't answer yet."},
        {"awaitServers", "The list of the servers isn't here yet."},
        {"awaitScripts", "The game's scripts can't be started yet."},
        {"awaitLogin", "The login server doesn't answer yet."},
        {"awaitLogic", "The game server doesn't answer yet."},
        {"logicClosed", "The game server can't be reached. Back to the login."},
        {"awaitRole", "The game server hasn't let your role in yet."},
        {"awaitScene", "The game server hasn't opened the way yet."},
        {"linkLost", "The connection to the game server is lost."},
        {"sceneRefused", "This place can't be entered now."},
        {"sceneUnknown", "This place isn't known to your version of the game."},
        {"awaitFiles", "The game's files can't be fetched at the moment."},
        {"scriptsHung", "The game's scripts hung, and the client had to start anew. Run them again? {0}"},
        {"runScripts", "Run them"},
        {"quit", "Quit"},
        {"noTables", "The game's tables can't be read. Try again?"},
    };

    std::string Packaged(std::string_view name) {
        if (auto file = Bundle::FindBuiltIn<TextAsset>(ResourceDefine::noticesPath)) {
            Value texts;
            if (!Json::TryParse(file->text(), texts))
                LogHelper::Warning(std::string("The package's texts are no JSON: ") + ResourceDefine::noticesPath);
            else if (texts[name].IsText()) return texts[name].text();
        }
        for (auto& [known, text] : DEFAULTS)
            if (known == name) return std::string(text);
        return {};
    }
}

std::string Notices::Get(int32_t msgCode, std::string_view otherwise) {
    auto& language = GlobalContext::langManager;
    if (language && language->Has(msgCode)) return language->GetText(msgCode);
    std::string text = Packaged(std::to_string(msgCode));
    if (text.empty()) text = otherwise;
    return text.empty() && language ? language->GetText(msgCode) : text;
}

std::string Notices::Get(std::string_view name) { return Packaged(name); }

}
