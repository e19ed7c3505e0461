#pragma once
#include <cstdint>
#include <memory>

#include "base/Life.h"
#include "base/Make.h"

namespace Orvane {

// Base of entities and effect instances. Their owner calls Loop in each frame.
class VxObject : public Living, public std::enable_shared_from_this<VxObject> {
public:
    virtual ~VxObject() = default;
    virtual int64_t id() const { return mId; }
    virtual void set_id(int64_t id) { mId = id; }
    bool isActive() const { return mIsActive; }

    virtual void Init() {}
    virtual void Uninit() { mIsActive = false; }
    virtual void Loop() = 0;
    virtual void LateLoop() = 0;
    virtual void SetActive(bool value, bool isForce = false) {
        (void)isForce;
        mIsActive = value;
    }

protected:
    int64_t mId = 0;
    bool mIsActive = false;
};

}
