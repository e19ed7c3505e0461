#include "resources/ResLoaderMgr.h"

#include "base/Text.h"

namespace Orvane::inline Game {

namespace {
    constexpr std::pair<std::string_view, std::string_view> EXTENSIONS[] = {
        {".png", "=a"}, {".jpg", "=b"}, {".mat", "=c"}, {".fbx", "=d"}, {".txt", "=e"}, {".bytes", "=f"}, {".asset", "=g"},
        {".exr", "=h"}, {ResLoaderMgr::SCENE_EXTENSION, "=i"}, {".shader", "=j"}, {".font", "=k"}, {".shadervariants", "=l"},
        {".cginc", "=m"}, {".hlsl", "=n"}, {".prefab", "=o"}, {".mp3", "=p"}, {".anim", "=q"}, {".controller", "=r"},
        {".lighting", "=s"}, {".cubemap", "=t"}, {".ttf", "=u"}, {".tga", "=v"}, {".xml", "=w"}, {".mp4", "=az"}};

    std::string Convert(std::string_view path) {
        std::string_view name = path.substr(path.find_last_of("/\\") + 1);
        if (size_t dot = name.rfind('.'); dot != name.npos)
            for (auto& [extension, code] : EXTENSIONS)
                if (name.substr(dot) == extension) return ToLower(Replace(path, extension, code));     // also where it stands before
        return ToLower(path);
    }
}

const std::string& ResLoaderMgr::GetConvertAddressName(std::string_view assetName) {
    auto known = mAddressNameDic.find(assetName);
    if (known == mAddressNameDic.end()) known = mAddressNameDic.emplace(assetName, Convert(assetName)).first;
    return known->second;
}

}
