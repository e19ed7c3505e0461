#pragma once
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>

#include "base/Value.h"

namespace Orvane {

// A reusable buffer of fixed size. Behind the data it is filled with zeros, so that a record which was cut short reads
// as if its last fields were missing. Writing too much moves the position behind the end: see IsOverflow.
class SpStream {
public:
    explicit SpStream(int32_t capacity) : mBuffer(size_t(capacity) + SPARE) {}

    int32_t tag = 0;    // of the protocol whose data this is

    int32_t Length() const { return int32_t(mTail); }
    int32_t Capacity() const { return int32_t(Room()); }
    int32_t Position() const { return int32_t(mPosition); }
    void set_Position(int32_t position) { mPosition = size_t(std::max(position, 0)); }
    bool IsOverflow() const { return mPosition > Room(); }
    const uint8_t* Buffer() const { return mBuffer.data(); }
    operator std::span<const uint8_t>() const { return {mBuffer.data(), mTail}; }

    void ClearBuffer() { mPosition = mTail = 0; }
    void FillBuffer(std::span<const uint8_t> data) {
        if (data.size() > Room()) throw std::length_error("the data don't fit into the stream");
        if (!data.empty()) std::memcpy(mBuffer.data(), data.data(), data.size());
        mPosition = 0;
        mTail = data.size();
        ClearRest();
    }

private:
    friend class SpCodec;
    friend class SpPacker;
    static constexpr size_t SPARE = 16;    // bytes behind the end, so that whole words can be written there
    size_t Room() const { return mBuffer.size() - SPARE; }
    void Wrote(size_t end) {    // everything up to there
        mPosition = end;
        mTail = std::max(mTail, std::min(end, Room()));
        ClearRest();
    }
    void ClearRest() {    // zeros behind the data
        if (mTail < mUsed) std::memset(mBuffer.data() + mTail, 0, mUsed - mTail);
        mUsed = mTail;
    }

    Bytes mBuffer;
    size_t mPosition = 0;
    size_t mTail = 0;
    size_t mUsed = 0;    // behind it everything is zero
};

}
