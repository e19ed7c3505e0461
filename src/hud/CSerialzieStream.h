#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

enum class SerializeType { read, write, append };

// The bytes of an archive, with little-endian numbers. For reading, the caller must keep the bytes. A value that can't
// be read whole keeps what it had.
class CSerialzieStream {
public:
    enum class SeekOrigin { Begin, Current, End };

    CSerialzieStream(SerializeType type, std::span<const uint8_t> buffer, int32_t size) {
        ResetStream(type, buffer, size);
    }
    CSerialzieStream(const CSerialzieStream&) = delete;
    void ResetStream(SerializeType type, std::span<const uint8_t> buffer, int32_t size);

    void ReadInt(int32_t& value) { ReadValue(value); }
    void ReadInt(uint8_t& value) { ReadValue(value); }
    void ReadInt(bool& value);
    void ReadInt(float& value) { ReadValue(value); }
    void ReadString(std::string& value);    // "" if it isn't complete
    void WriteInt(int32_t value) { WriteValue(value); }
    void WriteInt(uint8_t value) { WriteValue(value); }
    void WriteInt(bool value) { WriteValue(uint8_t(value)); }
    void WriteInt(float value) { WriteValue(value); }
    void WriteString(std::string_view value);

    bool CanRead() const { return m_arType == SerializeType::read; }
    bool CanSeek() const { return true; }
    bool CanWrite() const { return !CanRead(); }
    int32_t Length() const { return m_nSize; }
    int32_t Position() const { return m_nPos; }
    void set_Position(int32_t position) { Seek(position, SeekOrigin::Begin); }
    void Flush() { m_nPos = m_nSize = 0; }    // empties the archive
    int32_t Read(std::span<uint8_t> buffer);
    void Write(std::span<const uint8_t> buffer);
    int32_t Seek(int32_t offset, SeekOrigin origin);    // SeekOrigin::End: a positive offset moves backwards
    void SetLength(int32_t length);

    std::span<const uint8_t> GetBuffer() const { return m_pData; }    // may be longer than the content
    int32_t GetBufferSize() const { return m_nPos; }
    bool IsAtEnd() const { return mWasShort || size_t(m_nPos) >= m_pData.size(); }

private:
    template <class T> void ReadValue(T& value);
    template <class T> void WriteValue(T value);
    void auto_grow(size_t count);

    std::vector<uint8_t> mOwn;           // the written bytes
    std::span<const uint8_t> m_pData;    // mOwn, or the caller's bytes
    int32_t m_nSize = 0, m_nPos = 0;
    SerializeType m_arType = SerializeType::read;
    bool mWasShort = false;    // a value was longer than the rest of the bytes
};

}
