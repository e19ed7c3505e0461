#pragma once
#include <array>
#include <bit>
#include <cstdint>
#include <utility>
#include <vector>

#include "base/Vector.h"

namespace Orvane {

class PosData;

// The positions of the scene's entities, sorted into squares of the ground, so that looking for those around a point
// visits only what is near. PosData calls Move when it changes.
class AroundGrid {
public:
    ~AroundGrid() { Clear(); }

    void Add(int64_t id, PosData& pos);
    void Remove(PosData& pos);
    void Clear();
    void Move(const PosData& pos);

    // Calls each(id, position, distance) for the entities within `radius`, in the order in which they were added.
    // `each` mustn't add or remove entities.
    template <class Each> void ForAround(const Vector3& center, float radius, Each&& each) {
        Mark(center, radius);
        for (size_t word = 0; word < mMarked.size(); ++word)
            for (uint64_t bits = std::exchange(mMarked[word], 0); bits != 0; bits &= bits - 1) {
                const Place& place = mPlaces[word * 64 + size_t(std::countr_zero(bits))];
                each(place.id, *place.owner, Distance(center, place.pos));
            }
    }

private:
    // Squares that are a multiple of SIDE apart share a list; their entities are told apart by the distance.
    static constexpr float SQUARE = 16;
    static constexpr int32_t SIDE = 16;
    using Square = std::vector<uint32_t>;    // indices into mPlaces

    struct Place {
        Vector3 pos;
        int64_t id;
        PosData* owner;    // null: removed
    };

    Square& SquareOf(const Vector3& pos);
    void Mark(const Vector3& center, float radius);
    void CloseGaps();

    std::vector<Place> mPlaces;    // in the order in which they were added
    size_t mCount = 0;             // entities; mPlaces may also have removed ones
    std::array<Square, SIDE * SIDE> mSquares;
    std::vector<uint64_t> mMarked;    // one bit for each element of mPlaces; set by Mark
};

}
