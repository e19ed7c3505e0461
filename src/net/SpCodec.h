#pragma once
#include <cstdint>
#include <vector>

#include "net/SpObject.h"
#include "net/SpStream.h"
#include "net/SpType.h"

namespace Orvane {

// Encodes and decodes tables: the number of fields, 16 bits for each (small integers and booleans themselves), then
// the other values behind their lengths. Little-endian. One thread at a time.
class SpCodec {
public:
    // False when a value doesn't fit its field, when there is no type, and when the stream is too small. What the type
    // doesn't know, or knows as another kind, is left out.
    bool Encode(const SpType* type, const SpObject& record, SpStream& stream);

    // From the stream's position on. No object when the data don't fit the type; throws when they end too early.
    SpObject Decode(const SpType* type, SpStream& stream);

private:
    static constexpr size_t FAILED = size_t(-1);

    size_t EncodeRecord(const SpType& type, const SpObject& record, size_t at);
    size_t EncodeValue(const SpField& field, const SpObject& value, size_t at);
    size_t EncodeArray(const SpField& field, const SpObject& array, size_t at);
    size_t EncodeSized(const SpType& type, const SpObject& record, size_t at);
    size_t EncodeText(const SpObject& text, size_t at);
    template <class T> size_t Put(size_t at, T value) {
        if (at + sizeof(T) <= mRoom) std::memcpy(mData + at, &value, sizeof(T));
        return at + sizeof(T);
    }

    // Nothing is read behind `end`. They return false when the data don't fit the type.
    bool DecodeRecord(const SpType& type, const uint8_t* at, const uint8_t* end, int32_t layer, SpObject& record);
    bool DecodeValue(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpTable& record);
    bool DecodeArray(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpTable& array);

    uint8_t* mData = nullptr;    // of the stream that is written
    size_t mRoom = 0;
    std::vector<std::pair<const SpField*, const SpObject*>>
        mQueue;                       // values for the data parts, those of the innermost record last
    std::vector<uint16_t> mTags;      // of the values in the data part, those of the innermost record last
    const uint8_t* mEnd = nullptr;    // of the record that was read last
    int32_t mDeepest = 5;             // layers that need no warning any more
};

}
