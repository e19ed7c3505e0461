#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Vector.h"

namespace Orvane {

// Lines of the form "name:value". Values are read in their order; the names aren't checked. "//" begins a comment, and
// a character after a backslash is taken literally.
class CSerialzieTextStream {
public:
    explicit CSerialzieTextStream(std::string text = {}) : m_pData(std::move(text)) {}
    const std::string& text() const { return m_pData; }
    bool IsAtEnd() const { return m_nPos >= m_pData.size(); }

    void WriteValue(std::string_view name, bool value) { WriteLine(name, value ? "True" : "False"); }
    void WriteValue(std::string_view name, uint8_t value) { WriteLine(name, std::to_string(value)); }
    void WriteValue(std::string_view name, int32_t value) { WriteLine(name, std::to_string(value)); }
    void WriteValue(std::string_view name, float value);
    void WriteValue(std::string_view name, const Rect& value);    // as left, lower, right and upper edge
    void WriteValue(std::string_view name, const std::string& value);

    // A value that can't be read is 0, false or "".
    void ReadValue(std::string_view name, bool& value);
    void ReadValue(std::string_view name, uint8_t& value);
    void ReadValue(std::string_view name, int32_t& value);
    void ReadValue(std::string_view name, float& value);
    void ReadValue(std::string_view name, Rect& value);
    void ReadValue(std::string_view name, std::string& value);

private:
    void WriteLine(std::string_view name, std::string_view value);
    std::string Read(std::string_view name);
    void readHeadstring();
    std::string readString();
    bool trySkipEnter();

    std::string m_pData;
    size_t m_nPos = 0;
};

}
