#pragma once
#include <utility>
#include <vector>

namespace Orvane {

struct ListExtension {
    template <class T> static T Pop(std::vector<T>& list) {    // the last element; T() when there is none
        if (list.empty()) return T();
        T last = std::move(list.back());
        list.pop_back();
        return last;
    }
};

}
