#include "resources/StreamCfgData.h"

#include "core/LogHelper.h"
#include "resources/ConfigClass.h"

namespace Orvane::inline VxStream {

namespace {
    constexpr int32_t MAX_EMPTY_ROWS = 1000;    // without a byte behind them

    template <class V> void AddNew(OrderedMap<std::string, V>& map, const std::string& key, V value) {
        if (map.Has(key)) throw std::runtime_error("the config stream has \"" + key + "\" twice");
        map.Set(key, std::move(value));
    }
}

StreamCfgBase::StreamCfgBase(Bytes bytes) : mReader(std::move(bytes)), mIsArray(mReader.ReadArray()) {
    int64_t pos = 10;
    for (int32_t i = mReader.ReadTypeNum(); i > 0; --i) {
        uint8_t length = mReader.ReadByte(pos + 1);
        AddNew(mTypeList, mReader.ReadUTF8String(pos + 2, length), StreamType(mReader.ReadByte(pos)));
        pos += length + 2;
    }
    pos = mReader.ReadIndexPos();
    for (int32_t i = mReader.ReadIndexNum(); i > 0; --i) {
        IndexData entry;
        entry.Position = mReader.ReadInt32(pos);
        pos += 4;
        if (mIsArray) {
            entry.SubLength = mReader.ReadInt32(pos);
            pos += 4;
        }
        entry.KeyLength = mReader.ReadByte(pos);
        entry.Key = mReader.ReadUTF8String(pos + 1, entry.KeyLength);
        pos += entry.KeyLength + 1;
        AddNew(mIndexList, entry.Key, entry);
        mUnLoadList.insert(entry.Key);
    }
}

void StreamCfgBase::Clear() {
    mTypeList.clear();
    mIndexList.clear();
    mUnLoadList.clear();
    mReader = StreamCfgReader({});
}

Value StreamCfgBase::ReadData(int64_t& pos) const {
    auto next = [&](int64_t width) { return std::exchange(pos, pos + width); };
    auto read = [&](StreamType type) -> Value {
        switch (type) {
            case StreamType::Int: return mReader.ReadInt32(next(4));
            case StreamType::Long: return mReader.ReadInt64(next(8));
            case StreamType::Float: return mReader.ReadFloat(next(4));
            case StreamType::Bool: return mReader.ReadBoolean(next(1));
            case StreamType::Double: return mReader.ReadDouble(next(8));
            case StreamType::String: {
                int32_t length = mReader.ReadInt32(next(4));
                return mReader.ReadUTF8String(next(length), length);
            }
        }
        return {};    // a column of an unknown type has no bytes in the row
    };
    ValueMap row;
    for (auto& [name, type] : mTypeList) row.Set(name, read(type));
    return row;
}

Value StreamCfgBase::ReadRows(const IndexData& entry) const {
    int64_t pos = entry.Position;
    if (!mIsArray) return ReadData(pos);
    ValueList rows;
    for (int32_t i = 0; i < entry.SubLength; ++i) {
        rows.push_back(ReadData(pos));
        if (i >= MAX_EMPTY_ROWS && pos == entry.Position)
            throw std::runtime_error("the config stream has too many rows");
    }
    return rows;
}

StreamCfgData::StreamCfgData(Bytes bytes, const std::string& className)
    : StreamCfgBase(std::move(bytes)), mType(ConfigClass::Find(className)) {
    if (!mType) LogHelper::Error("StreamCfgData.ParseProperty() can't find class " + className);
}

std::shared_ptr<VxConfig> StreamCfgData::GetConfig(std::string_view skey) {
    const IndexData* entry = GetIndex(skey);
    return entry && !skey.empty() ? ReadConfig(*entry) : nullptr;
}

std::shared_ptr<VxConfig> StreamCfgData::ReadConfig(const IndexData& entry) {
    if (!mType) throw std::runtime_error("the config stream has no class of records");
    auto record = mType->make();
    Value rows = ReadRows(entry);
    RemoveUnLoad(entry.Key);
    record->StreamOnLoad(mIsArray, rows);
    return record;
}

StreamCfgData::Records StreamCfgData::GetAllConfig() {
    Records all;
    for (auto& [key, entry] : mIndexList) all.Set(key, ReadConfig(entry));
    Clear();
    return all;
}

StreamCfgData::Records StreamCfgData::GetLeftConfig() {
    Records left;
    for (auto& [key, entry] : mIndexList)
        if (mUnLoadList.contains(key)) left.Set(key, ReadConfig(entry));
    Clear();
    return left;
}

Value StreamCfgData::GetLuaConfig(std::string_view skey) {
    const IndexData* entry = GetIndex(skey);
    return entry && !skey.empty() ? ReadLuaConfig(*entry) : Value();
}

Value StreamCfgData::ReadLuaConfig(const IndexData& entry) {
    Value rows = ReadRows(entry);
    RemoveUnLoad(entry.Key);
    return rows;
}

void StreamCfgData::RemoveUnLoad(const std::string& key) {
    if (mUnLoadList.erase(key) && mUnLoadList.empty()) mCacheOver = true;
}

}
