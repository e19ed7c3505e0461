#pragma once
#include <cstddef>
#include <utility>
#include <vector>

namespace Orvane {

// A queue: first in, first out. Its memory is used again.
template <class T> class Fifo {
public:
    bool empty() const { return size() == 0; }
    size_t size() const { return mItems.size() - mFirst; }
    void Add(T item) { mItems.push_back(std::move(item)); }
    T Take() {
        T item = std::move(mItems[mFirst++]);
        if (mFirst * 2 >= mItems.size()) {
            mItems.erase(mItems.begin(), mItems.begin() + std::ptrdiff_t(mFirst));
            mFirst = 0;
        }
        return item;
    }
    void clear() {
        mItems.clear();
        mFirst = 0;
    }

private:
    std::vector<T> mItems;
    size_t mFirst = 0;    // the ones before have been taken
};

}
