#pragma once
#include <vector>

#include "base/Vector.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "data/ScriptList.h"

namespace Orvane {

class AroundGrid;

// A position or direction. Changes below POS_EPILON are ignored. While aysnState is off, listeners aren't called; when
// it is switched on they are called once if something has changed.
class VectorData : public VxData {
public:
    static constexpr float POS_EPILON = 0.01f;

    explicit VectorData(std::string name) : VxData(std::move(name), true, false) {}

    void SetPos(const Vector3& pos);
    void SetPos(float x, float y, float z) { SetPos({x, y, z}); }
    const Vector3& GetPos() const { return mVector; }
    void set_aysnState(bool state);
    const VxKeyValues& GetAysnPosData();    // for the scripts: {id, x, y, z}, always the same list
    void Destroy() override;

    Vector3 mVector;
    bool mAysn = false;
    bool isNeedAysn = false;    // changed since listeners were called last

protected:
    virtual void OnMove() {}    // called after mVector has changed and before listeners are called

private:
    void Notify();
    ScriptList mAysnData;
};

class ForwardData : public VectorData {
public:
    ForwardData() : VectorData(DataDefine::Forward) {}
};

class PosData : public VectorData {
public:
    static constexpr float CALC_INTERVAL = 0.2f;

    PosData() : VectorData(DataDefine::Pos) {}
    ~PosData() override;

    void AddAround(int64_t id) { mAroundList.push_back(id); }
    // Ids of the entities around, with its own. The list is kept for CALC_INTERVAL seconds, whatever the radius; radius
    // 0: the scene's own.
    const std::vector<int64_t>& GetAroundList(float radius);
    void Destroy() override;

    std::vector<int64_t> mAroundList;
    double mAsynTime = 0;    // time at which mAroundList was made
    float toHeroDis = 0;     // distance to the hero, or to the entity that has looked around last

private:
    friend AroundGrid;
    void OnMove() override;
    AroundGrid* mGrid = nullptr;    // the scene's grid, while the entity is in it
    uint32_t mPlace = 0;            // index in the grid
};

}
