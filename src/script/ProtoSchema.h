#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Orvane {

struct ProtoType;

struct ProtoField {
    enum Kind { INTEGER, BOOLEAN, STRING, DOUBLE, RECORD };
    std::string name;
    int32_t tag = 0;
    Kind kind = RECORD;
    const ProtoType* type = nullptr;    // of a record
    bool isArray = false;
    bool isMap = false;    // an array of records with two fields, which scripts see as key and value
    int32_t key = -1;      // the tag of the field by which scripts find the elements of an array; -1: they count from 1
    double scale = 1;      // an integer stands for a number with decimals, times this
};

struct ProtoType {
    std::string name;                  // with those that it stands in: "Role.Item"
    std::vector<ProtoField> fields;    // by tag
    const ProtoField* Find(int32_t tag) const;
};

// A protocol schema of the scripts' own, from its text or compiled. The client itself reads only a part of this
// language: see SpProtoParser.
class ProtoSchema {
public:
    struct Protocol {
        std::string name;
        int32_t tag = 0;
        const ProtoType *request = nullptr, *response = nullptr;
        bool isConfirmed = false;    // answered without a response type
    };

    explicit ProtoSchema(std::string_view data);    // throws when it is no schema

    const ProtoType* FindType(std::string_view name) const;
    const Protocol* FindProtocol(std::string_view name) const;
    const Protocol* FindProtocol(int32_t tag) const;

private:
    friend class ProtoTextReader;
    void ReadCompiled(std::span<const uint8_t> data);

    std::vector<std::unique_ptr<ProtoType>> mTypes;
    std::vector<Protocol> mProtocols;
};

// One field of a record as it lies in the data.
struct ProtoPart {
    int32_t tag;
    int32_t number;                   // a small one, or -1: it is in `data`
    std::span<const uint8_t> data;    // without its length
};

// Numbers lie in the data with the lowest byte first.
int64_t ReadProtoNumber(std::span<const uint8_t> data);    // signed, as long as the data

inline std::span<const uint8_t> TakeProtoData(std::span<const uint8_t>& from) {    // a length, and what it belongs to
    if (from.size() < 4) throw std::runtime_error("the data are damaged");
    size_t size = uint32_t(ReadProtoNumber(from.first(4)));
    if (size > from.size() - 4) throw std::runtime_error("the data are damaged");
    auto taken = from.subspan(4, size);
    from = from.subspan(4 + size);
    return taken;
}

// Calls each(part) for the fields of a record, and gives its size.
template <class F> size_t ForProtoParts(std::span<const uint8_t> data, F&& each) {
    auto number = [&](size_t at) { return int32_t(uint16_t(ReadProtoNumber(data.subspan(at, 2)))); };
    if (data.size() < 2 || data.size() < 2 + 2 * size_t(number(0))) throw std::runtime_error("the data are damaged");
    size_t count = size_t(number(0));
    auto rest = data.subspan(2 + 2 * count);
    int32_t tag = 0;
    for (size_t i = 0; i < count; ++i) {
        int32_t value = number(2 + 2 * i);
        if (value & 1) tag += (value + 1) / 2;    // skips some
        else if (value == 0) each(ProtoPart{tag++, -1, TakeProtoData(rest)});
        else each(ProtoPart{tag++, value / 2 - 1, {}});
    }
    return data.size() - rest.size();
}

}
