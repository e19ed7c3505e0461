#pragma once
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "core/Singleton.h"
#include "resources/StreamCfgData.h"

namespace Orvane {

// The config streams below "Res/Config/stream", by file name. Each is read once and kept.
class StreamDataMananger : public Singleton<StreamDataMananger> {
public:
    using Records = StreamCfgData::Records;

    std::optional<Bytes> LoadConfig(const std::string& sFile, bool bNeedCache);
    // All records of a file; after that it is empty. Nothing when it can't be read.
    std::optional<Records> ParseAllStream(const std::string& sFile, const std::string& sclassName);
    void ParseStream(const std::string& sFile, const std::string& sclassName, const std::optional<Bytes>& bytes);
    void ParseStream(const std::string& sFile);    // for scripts; throws when it can't be read

    // Of files that have been parsed.
    std::optional<Records> GetAllStream(const std::string& sFile);
    std::optional<Records> GetLeftStream(const std::string& sFile);
    std::shared_ptr<VxConfig> GetStream(const std::string& sFile, const std::string& skey,
                                        const std::string& subFilekey);
    StreamCfgData* GetStreamCfgData(const std::string& sFile);
    bool IsCacheOver(const std::string& sFile);    // every key has been read

    Value GetLuaStream(const std::string& sFile, const std::string& skey);
    void GetLuaAllStream(const std::string& sFile);

private:
    std::map<std::string, StreamCfgData> DataList;
};

}
