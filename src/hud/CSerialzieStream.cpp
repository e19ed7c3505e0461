/*
 * Moves numbers and strings between variables and a run of bytes at one position, m_nPos. Numbers
 * pass through ReadValue and WriteValue as raw memory, strings as a length and their bytes.
 * Reading and writing share m_pData, a view of the caller's bytes or of mOwn, so whatever resizes
 * mOwn must set it again.
 */
#include "hud/CSerialzieStream.h"

#include <algorithm>
#include <bit>
#include <cstring>

// Numbers are copied as they lie in memory, so only such a machine gives the format.
static_assert(std::endian::native == std::endian::little);

namespace Orvane {

void CSerialzieStream::ResetStream(SerializeType type, std::span<const uint8_t> buffer, int32_t size) {
    m_arType = type;
    m_nSize = std::max(size, 0);
    m_nPos = 0;
    mWasShort = false;
    if (type == SerializeType::read) {
        m_nSize = std::min(m_nSize, int32_t(buffer.size()));
        m_pData = buffer.first(size_t(m_nSize));
        return;
    }
    mOwn.assign(size_t(m_nSize), 0);
    std::copy_n(buffer.begin(), std::min(buffer.size(), mOwn.size()), mOwn.begin());
    m_pData = mOwn;
}

void CSerialzieStream::auto_grow(size_t count) {
    constexpr size_t BLOCK = 4096;
    if (size_t(m_nPos) + count <= mOwn.size()) return;
    // Room for 4 bytes in an empty buffer gives 4096; 4 more than that give 4096 + 2 * 4096 =
    // 12288.
    mOwn.resize((count + BLOCK - 1) / BLOCK * BLOCK + mOwn.size() * 2);
    m_pData = mOwn;
}

int32_t CSerialzieStream::Read(std::span<uint8_t> buffer) {
    // After SetLength has shortened the content, Seek can still go past m_nSize; the rest then
    // counts as 0, not as negative.
    int32_t count = std::min(int32_t(buffer.size()), std::max(m_nSize - m_nPos, 0));
    std::copy_n(m_pData.begin() + m_nPos, count, buffer.begin());
    m_nPos += count;
    return count;
}

void CSerialzieStream::Write(std::span<const uint8_t> buffer) {
    if (!CanWrite()) return;
    auto_grow(buffer.size());
    std::copy(buffer.begin(), buffer.end(), mOwn.begin() + m_nPos);
    m_nPos += int32_t(buffer.size());
    m_nSize = std::max(m_nSize, m_nPos);
}

template <class T> void CSerialzieStream::ReadValue(T& value) {
    // m_nPos never exceeds the size of m_pData, so the subtraction can't wrap. With 3 bytes left,
    // an int32_t isn't read, the position stays, and IsAtEnd() stops loops over entries.
    mWasShort = m_pData.size() - size_t(m_nPos) < sizeof(T);
    if (mWasShort) return;
    memcpy(&value, &m_pData[size_t(m_nPos)], sizeof(T));
    m_nPos += int32_t(sizeof(T));
}

template <class T> void CSerialzieStream::WriteValue(T value) {
    uint8_t bytes[sizeof(T)];
    memcpy(bytes, &value, sizeof(T));
    Write(bytes);
}

// The header calls these templates from other source files, which can't see their bodies.
template void CSerialzieStream::ReadValue(int32_t&);
template void CSerialzieStream::ReadValue(uint8_t&);
template void CSerialzieStream::ReadValue(float&);
template void CSerialzieStream::WriteValue(int32_t);
template void CSerialzieStream::WriteValue(uint8_t);
template void CSerialzieStream::WriteValue(float);

void CSerialzieStream::ReadInt(bool& value) {
    uint8_t byte = value;
    ReadValue(byte);
    value = byte != 0;
}

void CSerialzieStream::ReadString(std::string& value) {
    int32_t count = 0;
    ReadValue(count);
    value.clear();
    if (count <= 0 || size_t(count) > m_pData.size() - size_t(m_nPos)) return;
    value.assign(reinterpret_cast<const char*>(&m_pData[size_t(m_nPos)]), size_t(count));
    m_nPos += count;
}

void CSerialzieStream::WriteString(std::string_view value) {
    WriteInt(int32_t(value.size()));
    Write({reinterpret_cast<const uint8_t*>(value.data()), value.size()});
}

int32_t CSerialzieStream::Seek(int32_t offset, SeekOrigin origin) {
    // 64 bits keep the sum from overflowing. With a length of 100, End and an offset of 10 lead to
    // 90.
    int64_t from = origin == SeekOrigin::Begin ? 0 : origin == SeekOrigin::Current ? m_nPos : m_nSize;
    int64_t to = origin == SeekOrigin::End ? from - offset : from + offset;
    m_nPos = int32_t(std::clamp<int64_t>(to, 0, int64_t(m_pData.size())));
    if (CanWrite()) m_nSize = std::max(m_nSize, m_nPos);
    return m_nPos;
}

void CSerialzieStream::SetLength(int32_t length) {
    m_nSize = std::clamp(length, 0, int32_t(m_pData.size()));
    m_nPos = std::min(m_nPos, m_nSize);
}

}
