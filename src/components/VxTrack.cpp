#include "components/VxTrack.h"

#include "base/Json.h"
#include "components/BasePath.h"
#include "components/VxListener.h"
#include "engine/objects/Transform.h"

namespace Orvane {

namespace {
    bool IsThrown(PathType type) {
        return type == PathType::Parabola || type == PathType::TargetParabola || type == PathType::PowerParabola;
    }
    std::array<bool, 4> UsualLimits(PathType type) {
        bool isFlying = IsThrown(type) || type == PathType::Linear || type == PathType::Whirlwind;
        return {true, !isFlying, true, false};
    }
}

void VxTrack::SetLimitToMesh(PathType pathType, bool x, bool y, bool z, bool isYLimitToMeshUp) {
    mLimitToMesh[pathType] = {x, y, z, isYLimitToMeshUp};
}

void VxTrack::GoPath(std::string pathData, Delegate<void(ValueList)> endCallBack) {
    Value data;
    bool isPath = Json::TryParse(pathData, data) && data.IsList() && !data.list().empty() && data.list()[0].IsList() &&
                  !data.list()[0].list().empty();
    if (!isPath) return endCallBack({});
    const ValueList& header = data.list()[0].list();
    auto type = PathType(header[0].ToInt());
    DropPath();
    if (!mTransform) return endCallBack({});
    auto path = PathFactory::Create(type, *mTransform, data.list().size() > 1 ? data.list()[1] : Value(), mTargetPos);
    if (!path) return;
    // The end callback of the former path may have begun another one.
    auto begun = std::exchange(mPathHandler, path);
    Wake();
    path->onStop = std::move(endCallBack);
    path->isIgnoreFace = header.size() > 1 && header[1].ToBool();
    path->onChangeTrack = Bind<&VxTrack::OnChangeTrack>(this);
    path->Start();
    path->onHitWall = Bind<&VxTrack::OnHitWall>(this);
    path->onHitGround = Bind<&VxTrack::OnHitGround>(this);
    path->onAtHighest = Bind<&VxTrack::OnAtHighest>(this);
    path->onForward = Bind<&VxTrack::OnForward>(this);
    auto known = mLimitToMesh.find(type);
    auto limits = known != mLimitToMesh.end() ? known->second : UsualLimits(type);
    path->SetLimitToMesh(limits[0], limits[1], limits[2], limits[3]);
    End(begun);
}

void VxTrack::DropPath() { End(std::exchange(mPathHandler, nullptr)); }

void VxTrack::End(const std::shared_ptr<BasePath>& path) {
    if (!path) return;
    path->Stop();
    path->Destroy();
}

void VxTrack::Loop() {
    auto path = mPathHandler;    // kept alive: a listener may start another path
    if (!path) return Rest();
    path->Loop(mTargetPos);
    if (path != mPathHandler || path->status() != PathStatus::Destroy) return;
    mPathHandler = nullptr;
    path->Destroy();
}

void VxTrack::OnUpdateComponent() {
    if (mPathHandler) mPathHandler->SetTransform(mTransform.get());
}
void VxTrack::OnReleaseObject() {
    if (mPathHandler) mPathHandler->SetTransform(nullptr);
}

void VxTrack::OnHitGround(ValueList) {
    if (mPathHandler && IsThrown(mPathHandler->pathType())) DropPath();
}
void VxTrack::OnForward(ValueList args) { SendEvent(ComEvent::TRACK_ON_FORWARD, args); }

void VxTrack::UnInit() {
    auto path = std::exchange(mPathHandler, nullptr);
    if (!path) return;
    path->Destroy();
    mTargetPos = {};
}

}
