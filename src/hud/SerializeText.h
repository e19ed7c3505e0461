/*
 * Reads or writes named values through one text stream, in the direction fixed by the constructor.
 * Because ReadWriteValue serves both directions, the same serializing code can describe saving and
 * loading.
 */
#pragma once
#include "hud/CSerialize.h"
#include "hud/CSerialzieTextStream.h"

namespace Orvane {

// The same as CSerialize, but as readable text with one value in each line.
class SerializeText {
public:
    SerializeText() : m_arType(SerializeType::write) {}    // to write
    explicit SerializeText(std::string text) : m_arFile(std::move(text)), m_arType(SerializeType::read) {}    // to read
    const std::string& text() const { return m_arFile.text(); }

    bool IsLoading() const { return m_arType == SerializeType::read; }
    bool IsAtEnd() const { return m_arFile.IsAtEnd(); }
    void SetVersion(int32_t version) { m_nVersion = version; }
    int32_t GetVersion() const { return m_nVersion; }

    template <class T> void ReadWriteValue(std::string_view name, T& value) {
        IsLoading() ? m_arFile.ReadValue(name, value) : m_arFile.WriteValue(name, value);
    }
    template <class K, class V, class Entry>
    void SerializeDictionary(std::string_view name, OrderedMap<K, V>& dict, Entry entry) {
        // When writing, this is the number stored; when reading, ReadWriteValue overwrites it with
        // the number from the text.
        int32_t count = int32_t(dict.size());
        ReadWriteValue(name, count);
        // The unsigned comparison also catches negative counts: -1 becomes 4294967295, exceeds
        // MAX_COUNT and is treated as 0 entries.
        SerializeEntries(*this, dict, uint32_t(count) > CSerialize::MAX_COUNT ? 0 : count, entry);
    }

private:
    CSerialzieTextStream m_arFile;
    SerializeType m_arType;
    int32_t m_nVersion = 0;
};

}
