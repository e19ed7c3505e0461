#pragma once
#include <cstdint>
#include <vector>

#include "net/SpBlock.h"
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

    const SpObject* Arrange(const SpType& type, const SpTable& table);
    static bool IsSmall(const SpObject& value);    // is encoded among the codes
    // From `at` on; they return the end.
    size_t EncodeRecord(const SpType& type, const SpObject& record, size_t at);
    size_t EncodeOther(const SpField& field, const SpObject& value, size_t at);
    size_t EncodeArray(const SpField& field, const SpObject& array, size_t at);
    size_t EncodeSized(const SpType& type, const SpObject& record, size_t at);
    size_t EncodeText(const SpObject& text, size_t at);
    void Reserve(size_t end) {
        if (end > mOutput.size()) mOutput.resize(end * 2);
    }

    // Into the block. Nothing is read behind `end`. They return null or false when the data don't fit the type.
    SpTable* DecodeRecord(const SpType& type, const uint8_t*& from, const uint8_t* end, int32_t layer, SpBlock& block);
    bool DecodeOther(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpBlock& block,
                     SpObject& value);
    bool DecodeArray(const SpField& field, const uint8_t* at, const uint8_t* end, int32_t layer, SpTable& array);
    void WarnOfDepth(const SpType& type, int32_t layer);

    SpBlock mArranged;       // see Arrange
    Bytes mOutput;           // the encoded record, before it is copied to the stream
    int32_t mDeepest = 5;    // layers that need no warning any more
};

}
