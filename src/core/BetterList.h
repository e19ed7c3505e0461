#pragma once
#include <algorithm>
#include <cstdint>
#include <utility>
#include <vector>

namespace Orvane {

// A list whose storage can be written directly: fill `buffer`, then set `size`. Clearing keeps the storage, so that a
// mesh that is built in each frame allocates nothing. Operations with a negative index do nothing.
template <class T> class BetterList {
public:
    std::vector<T> buffer;    // as long as the capacity
    int32_t size = 0;         // number of elements; `buffer` holds old ones behind them

    T& operator[](int32_t i) { return buffer[size_t(i)]; }    // up to the capacity, not the size
    const T& operator[](int32_t i) const { return buffer[size_t(i)]; }

    void AllocateMore() { Resize(std::max(capacity() * 2, 32)); }
    void PreAllocate(int32_t nSize) {
        if (capacity() < nSize) Resize(nSize);
    }
    void CleanPreWrite(int32_t nSize) {
        size = 0;
        PreAllocate(nSize);
    }

    void Add(T item) {
        if (size == capacity()) AllocateMore();
        buffer[size_t(size++)] = std::move(item);
    }
    void Insert(int32_t index, T item) {    // past the end: appended
        if (index < 0) return;
        Add(std::move(item));
        if (index < size) std::rotate(At(index), At(size - 1), At(size));
    }

    bool Contains(const T& item) const { return Find(item) < size; }
    bool Remove(const T& item) {
        int32_t found = Find(item);
        if (found == size) return false;
        RemoveAt(found);
        return true;
    }
    void RemoveAt(int32_t index, int32_t nCount = 1) {
        if (index < 0 || index >= size || nCount <= 0) return;
        Shrink(std::move(At(index + std::min(nCount, size - index)), At(size), At(index)));
    }
    bool SetItemNull(const T& item) {
        int32_t found = Find(item);
        if (found == size) return false;
        buffer[size_t(found)] = T();
        return true;
    }
    T Pop() { return size ? std::exchange(buffer[size_t(--size)], T()) : T(); }

    void Clear() { size = 0; }
    void ClearAnSetNull() { Shrink(buffer.begin()); }
    void ClearNullItem() {    // removes the elements that are null
        if constexpr (requires(T item) { item == nullptr; })
            Shrink(std::remove_if(At(0), At(size), [](const T& item) { return item == nullptr; }));
    }
    void Release() {
        buffer = {};
        size = 0;
    }
    void Trim() {
        if (size < capacity()) Resize(size);
    }
    const std::vector<T>& ToArray() {    // the storage itself, cut to the size
        Trim();
        return buffer;
    }

    void Reverse() { std::reverse(At(0), At(size)); }
    // Bubble sort, for short lists that are nearly in order. comparer(later, earlier) below 0 swaps two neighbours.
    // Returns whether any were swapped.
    template <class F> bool Sort(F&& comparer) {
        bool isChanged = false;
        for (int32_t bound = size - 1, last = 0; bound > 0; bound = std::exchange(last, 0)) {
            for (int32_t i = 0; i < bound; ++i) {
                if (comparer((*this)[i + 1], (*this)[i]) >= 0) continue;
                std::swap((*this)[i], (*this)[i + 1]);
                isChanged = true;
                last = i;
            }
        }
        return isChanged;
    }
    // The same with comparer(earlier, later): above 0 swaps them.
    template <class F, class P> bool Sort(F&& comparer, const P& param) {
        return Sort([&](const T& later, const T& earlier) { return comparer(earlier, later, param) > 0 ? -1 : 0; });
    }

    // For range-based loops. Elements may be added and removed meanwhile: the size is read anew at each step.
    struct End {};
    struct Iterator {
        BetterList& list;
        int32_t i;
        T& operator*() const { return list[i]; }
        void operator++() { ++i; }
        bool operator!=(End) const { return i < list.size; }
    };
    Iterator begin() { return {*this, 0}; }
    End end() { return {}; }

private:
    int32_t capacity() const { return int32_t(buffer.size()); }
    auto At(int32_t i) { return buffer.begin() + i; }
    int32_t Find(const T& item) const {
        return int32_t(std::find(buffer.begin(), buffer.begin() + size, item) - buffer.begin());
    }
    void Resize(int32_t capacity) {
        std::vector<T> other(size_t(std::max(capacity, 0)));
        if (size > 0) std::move(buffer.begin(), At(std::min(int32_t(buffer.size()), capacity)), other.begin());
        buffer = std::move(other);
    }
    void Shrink(typename std::vector<T>::iterator end) {
        std::fill(end, At(size), T());
        size = int32_t(end - buffer.begin());
    }
};

}
