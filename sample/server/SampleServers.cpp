#include "server/SampleServers.h"

#include <stdexcept>

#include "base/File.h"
#include "base/Json.h"
#include "base/JsonFile.h"
#include "base/Text.h"
#include "core/CommonHelper.h"

namespace Orvane {

namespace {
    std::string Read(const std::string& folder, const char* name) {
        auto text = ReadFile(JoinPath(folder, name));
        if (!text) throw std::runtime_error(JoinPath(folder, name) + " can't be read.");
        return *text;
    }
    std::string Md5(const std::string& text) { return CommonHelper::GetMD5Code(ToBytes(text), text.size()); }
}

SampleServers::SampleServers(const std::string& sources, const std::string& package)
    : valley(sources), logic(accounts, Read(sources, "Assets/Proto/common.txt")) {
    valley.Open(logic);
    Value list = ReadJsonFile(JoinPath(sources, "Web/server.json"));
    for (auto& server : list.EditMap()["servers"].EditList()) {
        server.Set("loginPort", int32_t(login.port()));
        server.Set("logicPort", int32_t(logic.port()));
    }
    std::string servers = Json::Write(list), notice = Read(sources, "Web/notice.json");

    const Value about = ReadJsonFile(JoinPath(sources, "pack.json"))["package"];
    Value record = Value::Map({{"server", Md5(servers)},
                               {"notice", Md5(notice)},
                               {"version", about["appVersion"]},
                               {"resource_version", about["resVersion"]},
                               {"cdn", web.Url("/cdn/")},
                               {"custom", web.Url("")}});
    web.On("/static/md5/publish.json", {200, Json::Write(record)});
    web.On("/static/server/publish.json", {200, servers});
    web.On("/static/notice/login/publish.json", {200, notice});
    web.On("/api/convert", {200, "{}"});

    const std::string files =
        JoinPath(package, about["folder"].text()) + "/";    // the same for phones, whose package has no bundles
    for (auto* player : {"Windows", "Android", "iOS"}) {
        web.Serve(Format("/cdn/Resources/{0}/Version/", player), files);
        web.Serve(Format("/cdn/Resources/{0}/Res/{1}/", player, about["resVersion"].ToText()), files);
    }

    Value platform = Value::Map({{"serverKey", web.Url("/")}, {"channelKey", "publish"}, {"platformId", 1}});
    if (!WriteFile(JoinPath(package, "platform.txt"), Json::Write(platform, 2)))
        throw std::runtime_error(JoinPath(package, "platform.txt") + " can't be written.");
}

}
