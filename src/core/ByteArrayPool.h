#pragma once
#include <utility>
#include <vector>

#include "base/Value.h"

namespace Orvane::inline Core {

// Keeps unused buffers of one size for the next caller.
class ByteArrayPool {
public:
    ByteArrayPool(size_t size, size_t capacity) : _size(size) { _pool.reserve(capacity); }

    Bytes Rent() {
        if (_pool.empty()) return Bytes(_size);
        Bytes buffer = std::move(_pool.back());
        _pool.pop_back();
        return buffer;
    }
    void Return(Bytes buffer) {    // a buffer of another size isn't kept
        if (buffer.size() == _size) _pool.push_back(std::move(buffer));
    }
    void Clear() { _pool.clear(); }

private:
    std::vector<Bytes> _pool;
    size_t _size;
};

}
