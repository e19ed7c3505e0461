#include "data/AroundGrid.h"

#include <algorithm>

#include "base/Numbers.h"
#include "data/VectorData.h"

namespace Orvane {

AroundGrid::Square& AroundGrid::SquareOf(const Vector3& pos) {
    auto wrap = [](float way) { return size_t(Floor(way / SQUARE) & (SIDE - 1)); };
    return mSquares[wrap(pos.z) * SIDE + wrap(pos.x)];
}

void AroundGrid::Add(int64_t id, PosData& pos) {
    if (pos.mGrid) pos.mGrid->Remove(pos);
    if (mPlaces.size() > 2 * mCount + 64) CloseGaps();
    pos.mGrid = this;
    pos.mPlace = uint32_t(mPlaces.size());
    mPlaces.push_back({pos.GetPos(), id, &pos});
    ++mCount;
    mMarked.resize(mPlaces.size() / 64 + 1);
    SquareOf(pos.GetPos()).push_back(pos.mPlace);
}

void AroundGrid::Remove(PosData& pos) {
    if (pos.mGrid != this) return;
    Place& place = mPlaces[pos.mPlace];
    std::erase(SquareOf(place.pos), pos.mPlace);
    place.owner = nullptr;
    pos.mGrid = nullptr;
    --mCount;
}

void AroundGrid::Clear() {
    for (Place& place : mPlaces)
        if (place.owner) place.owner->mGrid = nullptr;
    mPlaces.clear();
    mCount = 0;
    for (Square& square : mSquares) square.clear();
}

void AroundGrid::Move(const PosData& pos) {
    Place& place = mPlaces[pos.mPlace];
    Square &from = SquareOf(place.pos), &to = SquareOf(pos.GetPos());
    place.pos = pos.GetPos();
    if (&from == &to) return;
    std::erase(from, pos.mPlace);
    to.push_back(pos.mPlace);
}

void AroundGrid::CloseGaps() {
    std::erase_if(mPlaces, [](const Place& place) { return !place.owner; });
    for (Square& square : mSquares) square.clear();
    for (uint32_t i = 0; i < mPlaces.size(); ++i) {
        mPlaces[i].owner->mPlace = i;
        SquareOf(mPlaces[i].pos).push_back(i);
    }
}

void AroundGrid::Mark(const Vector3& center, float radius) {
    auto square = [](float way) -> int64_t { return Floor<int32_t>(way / SQUARE); };
    auto first = [&](float way) { return square(way - radius); };
    auto count = [&](float way) { return std::clamp<int64_t>(square(way + radius) - first(way) + 1, 0, SIDE); };
    int64_t x = first(center.x), z = first(center.z), columns = count(center.x), rows = count(center.z);
    for (int64_t row = z; row < z + rows; ++row)
        for (int64_t column = x; column < x + columns; ++column)
            for (uint32_t i : mSquares[size_t((row & (SIDE - 1)) * SIDE + (column & (SIDE - 1)))])
                if (Distance(center, mPlaces[i].pos) <= radius) mMarked[i / 64] |= uint64_t(1) << (i % 64);
}

}
