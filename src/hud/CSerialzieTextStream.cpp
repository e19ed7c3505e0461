/*
 * Writes values as text lines and reads them back in the same order. Each ReadValue first jumps
 * behind the next colon, then collects characters up to a separator, and finally turns them into
 * the wanted type. m_nPos stands just behind what was last consumed, so a reader must ask for the
 * values in the order in which they were written.
 */
#include "hud/CSerialzieTextStream.h"

#include "base/Text.h"

namespace Orvane {

void CSerialzieTextStream::WriteLine(std::string_view name, std::string_view value) {
    m_pData.append(name).append(":").append(value).append("\r\n");
}

void CSerialzieTextStream::WriteValue(std::string_view name, float value) { WriteLine(name, NumberText(value)); }

void CSerialzieTextStream::WriteValue(std::string_view name, const Rect& value) {
    WriteLine(name, Join({NumberText(value.x), NumberText(value.y), NumberText(value.xMax()), NumberText(value.yMax())},
                         ","));
}

void CSerialzieTextStream::WriteValue(std::string_view name, const std::string& value) {
    std::string escaped;
    for (size_t i = 0; i < value.size(); ++i) {
        // Only the first slash of a pair needs the backslash: a//b becomes a\//b, in which
        // readString finds no comment.
        bool isRemark = value.compare(i, 2, "//") == 0;
        if (isRemark || Contains(";,\\\r\n\t", {&value[i], 1})) escaped += '\\';
        escaped += value[i];
    }
    WriteLine(name, escaped);
}

void CSerialzieTextStream::readHeadstring() {
    size_t colon = m_pData.find(':', m_nPos);
    m_nPos = colon == m_pData.npos ? m_pData.size() : colon + 1;
}

// Skips a comment and the end of its line.
bool CSerialzieTextStream::trySkipEnter() {
    if (m_pData.compare(m_nPos, 2, "//") != 0) return false;
    m_nPos = std::min(m_pData.find_first_of("\r\n", m_nPos), m_pData.size());
    // Steps over two characters for \r\n, one for a lone \r or \n, and none at the end of the
    // text.
    m_nPos += m_pData.compare(m_nPos, 2, "\r\n") == 0 ? 2 : !IsAtEnd();
    return true;
}

std::string CSerialzieTextStream::readString() {
    std::string value;
    while (!IsAtEnd()) {
        if (trySkipEnter()) continue;
        char byte = m_pData[m_nPos++];
        if (byte == '\t' || (byte == ' ' && value.empty())) continue;
        if (byte == '\\') {
            if (!IsAtEnd()) value += m_pData[m_nPos++];
        } else if (byte == '\r' || byte == '\n') {
            if (byte == '\r' && !IsAtEnd() && m_pData[m_nPos] == '\n') ++m_nPos;
            break;
        } else if (byte == ';' || byte == ',') {
            // Separators before a value are skipped, so 1,,2 gives 1 and then 2; a line end,
            // however, ends even an empty value.
            if (!value.empty()) break;
        } else {
            value += byte;
        }
    }
    // If there is nothing but spaces, npos + 1 wraps to 0 and all is erased.
    value.erase(value.find_last_not_of(' ') + 1);
    return value;
}

std::string CSerialzieTextStream::Read(std::string_view) {
    readHeadstring();
    return readString();
}

void CSerialzieTextStream::ReadValue(std::string_view name, bool& value) {
    std::string text = ToLower(Read(name));
    value = text == "true" || ParseNumber<int32_t>(text).value_or(0) != 0;
}
void CSerialzieTextStream::ReadValue(std::string_view name, uint8_t& value) {
    value = uint8_t(ParseNumber<int32_t>(Read(name)).value_or(0));
}
void CSerialzieTextStream::ReadValue(std::string_view name, int32_t& value) {
    value = ParseNumber<int32_t>(Read(name)).value_or(0);
}
void CSerialzieTextStream::ReadValue(std::string_view name, float& value) {
    value = ParseNumber<float>(Read(name)).value_or(0);
}
void CSerialzieTextStream::ReadValue(std::string_view, Rect& value) {
    float corners[4] = {};
    readHeadstring();
    // The commas end the first three values and the line end the fourth: 10,20,110,70 becomes x
    // 10, y 20, width 100 and height 50.
    for (float& corner : corners) corner = ParseNumber<float>(readString()).value_or(0);
    value = {corners[0], corners[1], corners[2] - corners[0], corners[3] - corners[1]};
}
void CSerialzieTextStream::ReadValue(std::string_view name, std::string& value) { value = Read(name); }

}
