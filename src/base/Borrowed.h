#pragma once
#include <utility>
#include <vector>

namespace Orvane {

// The memory of a list, for one pass that repeats often. Others who need it meanwhile get an empty one. Its place has to
// outlive the pass.
template <class T> class Borrowed {
public:
    explicit Borrowed(std::vector<T>& place) : mPlace(place), mList(std::exchange(place, {})) { mList.clear(); }
    ~Borrowed() { mPlace = std::move(mList); }
    Borrowed(const Borrowed&) = delete;
    Borrowed& operator=(const Borrowed&) = delete;

    std::vector<T>& operator*() { return mList; }
    std::vector<T>* operator->() { return &mList; }

private:
    std::vector<T>& mPlace;
    std::vector<T> mList;
};

}
