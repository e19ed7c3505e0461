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

// Moves an entity along a path, given as JSON text: [[PathType, ignoreFace], {parameters of the path}].
class VxTrack : public VxComponent {
public:
    VxTrack() : VxComponent("track") {}

    // `endCallBack` is called at the end of the path; if the text is no path, at once and with an empty list.
    virtual void GoPath(std::string pathData, Delegate<void(ValueList)> endCallBack);
    bool IsOnPath() const { return mPathHandler != nullptr; }
    virtual void SetTargetPos(const Vector3& pos) { mTargetPos = pos; }
    // Replaces the usual limits for all paths of this type; see BasePath::SetLimitToMesh.
    void SetLimitToMesh(PathType pathType, bool x, bool y, bool z, bool isYLimitToMeshUp);

    void UnInit() override;
    void Loop() override;

protected:
    void OnUpdateComponent() override;    // the path continues with the new model
    void OnReleaseObject() override;
    virtual void OnHitGround(ValueList args);    // ends the path of a thrown object
    virtual void OnHitWall(ValueList args) { (void)args; }
    virtual void OnAtHighest(ValueList args) { (void)args; }
    virtual void OnChangeTrack(ValueList args) { (void)args; }
    virtual void OnForward(ValueList args);

private:
    void DropPath();
    static void End(const std::shared_ptr<BasePath>& path);    // calls its end callback

    std::shared_ptr<BasePath> mPathHandler;    // null: not on a path
    Vector3 mTargetPos;
    // Limits for x, y, z, and whether y is limited only from below.
    std::unordered_map<PathType, std::array<bool, 4>> mLimitToMesh;
};

}
