#pragma once
#include <array>
#include <bit>
#include <cstdint>
#include <utility>
#include <vector>

#include "base/Vector.h"

namespace Orvane {

class PosData;

// Where the entities of the scene stand, by squares of the ground: whoever looks around meets only those who are near. A
// position that changes says so itself.
class AroundGrid {
public:
    ~AroundGrid() { Clear(); }

    void Add(int64_t id, PosData& pos);
    void Remove(PosData& pos);
    void Clear();
    void Move(const PosData& pos);

    // Calls each(id, position, distance) for those within `radius`, in the order in which they were added. Nobody may be
    // added or removed meanwhile.
    template <class Each> void ForAround(const Vector3& center, float radius, Each&& each) {
        Mark(center, radius);
        for (size_t word = 0; word < mMarked.size(); ++word)
            for (uint64_t bits = std::exchange(mMarked[word], 0); bits != 0; bits &= bits - 1) {
                const Place& place = mPlaces[word * 64 + size_t(std::countr_zero(bits))];
                each(place.id, *place.owner, Distance(center, place.pos));
            }
    }

private:
    // Squares that are SIDE * SQUARE apart share a list: distances tell who is meant.
    static constexpr float SQUARE = 16;
    static constexpr int32_t SIDE = 16;
    using Square = std::vector<uint32_t>;    // indices into mPlaces

    struct Place {
        Vector3 pos;
        int64_t id;
        PosData* owner;    // null: it has gone
    };

    Square& SquareOf(const Vector3& pos);
    void Mark(const Vector3& center, float radius);
    void CloseGaps();

    std::vector<Place> mPlaces;    // in order
    size_t mCount = 0;             // without the gaps
    std::array<Square, SIDE * SIDE> mSquares;
    std::vector<uint64_t> mMarked;    // a bit for each place
};

}
