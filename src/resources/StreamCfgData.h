#pragma once
#include <memory>
#include <string>
#include <unordered_set>

#include "base/OrderedMap.h"
#include "resources/StreamCfgReader.h"
#include "resources/VxConfig.h"

namespace Orvane {
struct ConfigClass;
}

namespace Orvane::inline VxStream {

// Where the rows of a key are.
struct IndexData {
    int32_t Position = 0;
    int32_t SubLength = 0;    // how many rows; only in a file of arrays
    uint8_t KeyLength = 0;
    std::string Key;
};

// An open config stream: its columns and keys. The rows are read when they are asked for.
class StreamCfgBase {
public:
    explicit StreamCfgBase(Bytes bytes);
    virtual ~StreamCfgBase() = default;
    virtual void Clear();

    const IndexData* GetIndex(std::string_view key) const { return mIndexList.Find(key); }
    bool IsArray() const { return mIsArray; }
    const OrderedMap<std::string, StreamType>& TypeList() const { return mTypeList; }
    const OrderedMap<std::string, IndexData>& IndexList() const { return mIndexList; }
    const std::unordered_set<std::string>& UnLoadList() const { return mUnLoadList; }    // keys that nobody has read

protected:
    Value ReadData(int64_t& pos) const;              // one row; goes on to the next
    Value ReadRows(const IndexData& entry) const;    // the row of a key, or the list of its rows

    StreamCfgReader mReader;
    bool mIsArray;
    OrderedMap<std::string, StreamType> mTypeList;
    OrderedMap<std::string, IndexData> mIndexList;
    std::unordered_set<std::string> mUnLoadList;
};

class StreamCfgData : public StreamCfgBase {
public:
    using Records = OrderedMap<std::string, std::shared_ptr<VxConfig>>;

    explicit StreamCfgData(Bytes bytes) : StreamCfgBase(std::move(bytes)) {}    // for scripts only
    StreamCfgData(Bytes bytes, const std::string& className);

    std::shared_ptr<VxConfig> GetConfig(std::string_view skey);    // null: there is no such key
    std::shared_ptr<VxConfig> ReadConfig(const IndexData& entry);
    Records GetAllConfig();     // these two leave the stream empty
    Records GetLeftConfig();    // what nobody has read
    Value GetLuaConfig(std::string_view skey);
    Value ReadLuaConfig(const IndexData& entry);

    void RemoveUnLoad(const std::string& key);
    bool IsCacheOver() const { return mCacheOver; }    // every key has been read

private:
    const ConfigClass* mType = nullptr;
    bool mCacheOver = false;
};

}
