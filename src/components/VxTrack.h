#pragma once
#include <array>
#include <memory>
#include <unordered_map>

#include "base/Value.h"
#include "base/Vector.h"
#include "components/VxComponent.h"

namespace Orvane {

class BasePath;
enum class PathType : int32_t;

// Leads an entity along a path: [[PathType, ignoreFace], {the path's own parameters}].
class VxTrack : public VxComponent {
public:
    VxTrack() : VxComponent("track") {}

    // `endCallBack` hears the end; at once, and with an empty list, when the text is no path.
    virtual void GoPath(std::string pathData, Delegate<void(ValueList)> endCallBack);
    bool IsOnPath() const { return mPathHandler != nullptr; }
    virtual void SetTargetPos(const Vector3& pos) { mTargetPos = pos; }
    // For all paths of that kind, instead of the usual limits; see BasePath::SetLimitToMesh.
    void SetLimitToMesh(PathType pathType, bool x, bool y, bool z, bool isYLimitToMeshUp);

    void UnInit() override;
    void Loop() override;

protected:
    void OnUpdateComponent() override;    // the path goes on with the new model
    void OnReleaseObject() override;
    virtual void OnHitGround(ValueList args);    // what is thrown ends there
    virtual void OnHitWall(ValueList args) { (void)args; }
    virtual void OnAtHighest(ValueList args) { (void)args; }
    virtual void OnChangeTrack(ValueList args) { (void)args; }
    virtual void OnForward(ValueList args);

private:
    void DropPath();

    std::shared_ptr<BasePath> mPathHandler;    // null: it isn't led
    Vector3 mTargetPos;
    std::unordered_map<PathType, std::array<bool, 4>> mLimitToMesh;    // x, y, z, y only from below
};

}
