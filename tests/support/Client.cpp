#include "support/Client.h"

#include "base/File.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"

namespace Orvane {

void StartClient(const std::string& platformFile, Platform platform) {
    App::platform = platform;
    WriteFile(JoinPath(App::packagePath, "platform.txt"), platformFile);
    GlobalContext::Init(GlobalContext::ContextType::Start);
}

namespace {
    std::string EventName(int32_t event) { return std::string(NameOf(VxEventType::Id(event))); }
}

template <class... Args> void EventEar::Listen(int32_t event) {
    GlobalContext::eventDispatcher->Register(event, Delegate<void(Args...)>(
                                                        [this, event](Args... args) {
                                                            std::string text;
                                                            ((text += (text.empty() ? "" : ",") + Value(args).ToText()),
                                                             ...);
                                                            mHeard += EventName(event) + "(" + text + ") ";
                                                        },
                                                        life()));
}

EventEar::EventEar(std::vector<int32_t> events) {
    for (int32_t event : events) {
        Listen<int64_t>(event);
        Listen<int64_t, bool>(event);
        Listen<int64_t, std::string>(event);
        Listen<int32_t, int64_t, int32_t>(event);
        GlobalContext::eventDispatcher->Register(event, Delegate<void(ValueList)>(
                                                            [this, event](ValueList args) {
                                                                std::string text;
                                                                for (auto& arg : args)
                                                                    text += (text.empty() ? "" : ",") + arg.ToText();
                                                                mHeard += EventName(event) + "(" + text + ") ";
                                                            },
                                                            life()));
    }
}

}
