#pragma once
#include "base/OrderedMap.h"
#include "base/Vector.h"
#include "hud/CSerialzieStream.h"

namespace Orvane {

// A binary archive. A record reads and writes itself with one function, in which the order of the values is fixed; the
// archive has no names or types. Damaged archives raise no error: values that can't be read keep what they had, or are
// empty. The functions with a name ignore it; SerializeText writes it.
class CSerialize {
public:
    CSerialize(SerializeType type, std::span<const uint8_t> buffer, int32_t size)
        : m_arFile(type, buffer, size), m_arType(type) {}

    bool IsLoading() const { return m_arType == SerializeType::read; }
    // Version of the format: says which fields the records have.
    void SetVersion(int32_t version) { m_nVersion = version; }
    int32_t GetVersion() const { return m_nVersion; }

    void Read(std::string& value) { m_arFile.ReadString(value); }
    void Read(Rect& value);
    template <class T> void Read(T& value) { m_arFile.ReadInt(value); }
    void Write(const std::string& value) { m_arFile.WriteString(value); }
    void Write(const Rect& value);
    template <class T> void Write(const T& value) { m_arFile.WriteInt(value); }
    template <class T> void ReadWriteValue(T& value) { IsLoading() ? Read(value) : Write(value); }
    template <class T> void ReadWriteValue(std::string_view, T& value) { ReadWriteValue(value); }

    // Most records in a list; a larger number means that the archive is damaged.
    static constexpr uint32_t MAX_COUNT = 0x100000;

    // Calls entry(archive, key, value), which reads or writes one entry. When reading, null values are left out, and a
    // later entry replaces one with the same key.
    template <class K, class V, class Entry> void SerializeDictionary(OrderedMap<K, V>& dict, Entry entry) {
        int32_t count = ReadWriteCount(dict.size());
        SerializeEntries(*this, dict, count, entry);
    }
    template <class K, class V, class Entry>
    void SerializeDictionary(std::string_view, OrderedMap<K, V>& dict, Entry entry) {
        SerializeDictionary(dict, entry);
    }
    template <class T> void SerializeStructArray(std::vector<T>& list) {
        int32_t count = ReadWriteCount(list.size());
        if (IsLoading()) {
            list.clear();
            for (int32_t i = 0; i < count && !m_arFile.IsAtEnd(); ++i) list.emplace_back().Serialize(*this);
        } else {
            for (T& one : list) one.Serialize(*this);
        }
    }
    std::span<const uint8_t> GetBuffer() const { return m_arFile.GetBuffer(); }
    int32_t GetBufferSize() const { return m_arFile.GetBufferSize(); }
    bool IsAtEnd() const { return m_arFile.IsAtEnd(); }

private:
    int32_t ReadWriteCount(size_t size);

    CSerialzieStream m_arFile;
    SerializeType m_arType;
    int32_t m_nVersion = 0;
};

// Reads or writes the entries of a dictionary, for CSerialize and SerializeText.
template <class Archive, class K, class V, class Entry>
void SerializeEntries(Archive& ar, OrderedMap<K, V>& dict, int32_t count, Entry entry) {
    if (!ar.IsLoading()) {
        for (auto& [key, value] : dict) {
            K copy = key;
            entry(ar, copy, value);
        }
        return;
    }
    dict.clear();
    for (int32_t i = 0; i < count && !ar.IsAtEnd(); ++i) {
        K key{};
        V value{};
        entry(ar, key, value);
        if (value) dict.Set(key, std::move(value));
    }
}

}
