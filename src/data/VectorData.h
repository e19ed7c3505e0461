#pragma once
#include <vector>

#include "base/Vector.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "data/ScriptList.h"

namespace Orvane {

class AroundGrid;

// A position or direction. Tiny changes don't count; while nobody looks (aysnState off) listeners wait for the last one.
class VectorData : public VxData {
public:
    static constexpr float POS_EPILON = 0.01f;

    explicit VectorData(std::string name) : VxData(std::move(name), true, false) {}

    void SetPos(const Vector3& pos);
    void SetPos(float x, float y, float z) { SetPos({x, y, z}); }
    const Vector3& GetPos() const { return mVector; }
    void set_aysnState(bool state);
    const VxKeyValues& GetAysnPosData();    // {id, x, y, z} for the scripts, always the same list
    void Destroy() override;

    Vector3 mVector;
    bool mAysn = false;
    bool isNeedAysn = false;    // a change that listeners don't know yet

protected:
    virtual void OnMove() {}    // mVector is new, and nobody has been told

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
    // Who stands around, itself included. Within CALC_INTERVAL it is the last list, whatever the radius; 0 is the scene's.
    const std::vector<int64_t>& GetAroundList(float radius);
    void Destroy() override;

    std::vector<int64_t> mAroundList;
    double mAsynTime = 0;    // when that list was made
    float toHeroDis = 0;     // to the hero, or to whoever looked around last

private:
    friend AroundGrid;
    void OnMove() override;
    AroundGrid* mGrid = nullptr;    // of the scene, while the entity is in it
    uint32_t mPlace = 0;            // in there
};

}
