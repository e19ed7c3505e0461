#pragma once
#include <cstdint>
#include <vector>

#include "net/SpKey.h"

namespace Orvane {

// The names of a table's entries, each at its place. They are found by a small index: for each of 64 hashes the last
// name that has it.
class SpNames {
public:
    static constexpr size_t NOWHERE = size_t(-1);

    // One object for each list of names. It is never freed: the lists come from schemas, so they are few.
    static const SpNames& Keep(std::vector<SpKey> names);

    size_t size() const { return mNames.size() - 1; }
    SpKey operator[](size_t place) const { return mNames[place]; }
    [[gnu::always_inline]] size_t Find(SpKey name) const {
        size_t place = mLast[name.Hash()];
        return mNames[place] == name ? place : Search(name);
    }
    // Whether both have the same names at the same places. `kept` must come from Keep.
    bool IsLike(const SpNames& kept) const {
        return this == &kept || mTwin == &kept || (size() == kept.size() && Compare(kept));
    }
    void Add(SpKey name);
    void Clear();

private:
    size_t Search(SpKey name) const;
    bool Compare(const SpNames& kept) const;

    std::vector<SpKey> mNames{SpKey::Invalid()};    // ends with an invalid one
    uint16_t mLast[64] = {};
    mutable const SpNames* mTwin = nullptr;    // the result of the last comparison that succeeded
};

}
