#pragma once
#include <utility>
#include <vector>

namespace Orvane {

// Takes the memory of `place` for a list that is filled anew each time, so that a function that runs often allocates
// nothing. The list begins empty; its memory goes back to `place` when the Borrowed is destroyed. A second one on the
// same place meanwhile allocates memory of its own. The place has to outlive the Borrowed.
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
