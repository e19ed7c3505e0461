#pragma once
#include "base/OrderedMap.h"
#include "base/Vector.h"
#include "hud/CSerialzieStream.h"

namespace Orvane {

// An archive that records read or write themselves through, by one routine for both ways. Nothing in it tells what a value
// is: the order counts. Damaged or short ones raise no error: what can't be read stays as it was, or is empty.
class CSerialize {
public:
    CSerialize(SerializeType type, std::span<const uint8_t> buffer, int32_t size)
        : m_arFile(type, buffer, size), m_arType(type) {}

    bool IsLoading() const { return m_arType == SerializeType::read; }
    void SetVersion(int32_t version) { m_nVersion = version; }    // says which fields the records have
    int32_t GetVersion() const { return m_nVersion; }

    void Read(std::string& value) { m_arFile.ReadString(value); }
    void Read(Rect& value);
    template <class T> void Read(T& value) { m_arFile.ReadInt(value); }
    void Write(const std::string& value) { m_arFile.WriteString(value); }
    void Write(const Rect& value);
    template <class T> void Write(const T& value) { m_arFile.WriteInt(value); }
    template <class T> void ReadWriteValue(T& value) { IsLoading() ? Read(value) : Write(value); }
    template <class T> void ReadWriteValue(std::string_view, T& value) { ReadWriteValue(value); }    // as SerializeText

    static constexpr uint32_t MAX_COUNT = 0x100000;    // of records; a larger number is taken for damage

    // entry(archive, key, value) reads or writes one of them. Read, a null value is left out, and a later one replaces an
    // earlier one with its key.
    template <class K, class V, class Entry> void SerializeDictionary(OrderedMap<K, V>& dict, Entry entry) {
        int32_t count = ReadWriteCount(dict.size());
        SerializeEntries(*this, dict, count, entry);
    }
    template <class K, class V, class Entry>
    void SerializeDictionary(std::string_view, OrderedMap<K, V>& dict, Entry entry) {    // as SerializeText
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

// The entries of a dictionary, for both kinds of archives.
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
