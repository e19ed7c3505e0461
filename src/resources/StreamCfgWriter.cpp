/*
 * Builds a config stream in one buffer: header and columns, then the rows in the order of the Add
 * calls, then the index of the keys. Add notes in mIndexList where each key's rows start, and
 * Finish writes that list out. Finish comes last and once, since it gives the buffer away.
 */
#include "resources/StreamCfgWriter.h"

#include <stdexcept>

namespace Orvane::inline VxStream {

StreamCfgWriter::StreamCfgWriter(bool isArray, Columns columns) : mIsArray(isArray), mTypeList(std::move(columns)) {
    // The count has one byte in the header: 255 columns fit, 256 throw.
    if (mTypeList.size() > UINT8_MAX) throw std::length_error("too many columns for a config stream");
    Write(uint8_t(isArray));
    Write(int32_t(0));    // how many keys, and where they are: known at the end
    Write(int32_t(0));
    Write(uint8_t(mTypeList.size()));
    for (auto& [name, type] : mTypeList) {
        Write(type);
        WriteName(name);
    }
}

void StreamCfgWriter::Add(const std::string& key, const Value& rows) {
    // Taken before the rows are written, so it is the position of the first one.
    mIndexList.push_back({int32_t(mBuffer.size()), int32_t(rows.list().size()), uint8_t(key.size()), key});
    if (!mIsArray) return WriteRow(rows);
    for (auto& row : rows.list()) WriteRow(row);
}

Bytes StreamCfgWriter::Finish() {
    // The buffer's size is where the index will start, so this has to come before the loop that
    // appends it. Offset 1 skips the array flag.
    int32_t header[] = {int32_t(mIndexList.size()), int32_t(mBuffer.size())};
    memcpy(&mBuffer[1], header, sizeof header);
    for (auto& entry : mIndexList) {
        Write(entry.Position);
        if (mIsArray) Write(entry.SubLength);
        WriteName(entry.Key);
    }
    return std::move(mBuffer);
}

void StreamCfgWriter::Write(const void* data, size_t size) {
    auto* bytes = static_cast<const uint8_t*>(data);
    mBuffer.insert(mBuffer.end(), bytes, bytes + size);
}

void StreamCfgWriter::WriteName(const std::string& name) {
    if (name.size() > UINT8_MAX) throw std::length_error("too long a name for a config stream: " + name);
    Write(uint8_t(name.size()));
    Write(name.data(), name.size());
}

// A row holds bare values without names or marks, so it can only be read with the same columns in
// the same order.
void StreamCfgWriter::WriteRow(const Value& row) {
    for (auto& [name, type] : mTypeList) {
        const Value& value = row[name];
        std::string text = value.ToText();
        switch (type) {
            case StreamType::Int: Write(value.ToInt()); break;
            case StreamType::Long: Write(value.ToLong()); break;
            case StreamType::Float: Write(value.ToFloat()); break;
            case StreamType::Bool: Write(uint8_t(value.ToBool())); break;
            case StreamType::Double: Write(value.ToDouble()); break;
            // The length comes first, in four bytes: "ab" takes six.
            case StreamType::String: Write(int32_t(text.size())); Write(text.data(), text.size());
        }
    }
}

}
