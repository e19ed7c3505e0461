#pragma once
#include <string>
#include <vector>

#include "resources/StreamCfgData.h"

namespace Orvane::inline VxStream {

// Makes a config stream. A row is a map by column; a key has one, or a list of them in a file of arrays.
class StreamCfgWriter {
public:
    using Columns = std::vector<std::pair<std::string, StreamType>>;

    StreamCfgWriter(bool isArray, Columns columns);
    void Add(const std::string& key, const Value& rows);
    Bytes Finish();

private:
    void Write(const void* data, size_t size);
    template <class T> void Write(T value) { Write(&value, sizeof value); }
    void WriteName(const std::string& name);
    void WriteRow(const Value& row);

    bool mIsArray;
    Columns mTypeList;
    std::vector<IndexData> mIndexList;
    Bytes mBuffer;
};

}
