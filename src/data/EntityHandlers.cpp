#include "data/EntityHandlers.h"

#include "core/MathHelper.h"
#include "data/BaseCoreData.h"

namespace Orvane {

void MoveHandler::SetTaget(const Vector3& target, float speed) {
    if (MathHelper::Vector3Equal(target, targetPos, 1e-4f)) return;
    targetPos = target;
    if (speed > 0) moveSpeed = speed;
    Tell(moveType, MoveType::POINT);
}

void MoveHandler::StopMove() {
    moveDir = {};
    Tell(moveType, MoveType::DIR);
}

void CreateHandler::AddCreateData(std::shared_ptr<BaseCoreData> data) {
    mCreateList.push_back(std::move(data));
    DirtyData();
}

void DelHandler::AddDelData(const std::vector<int64_t>& ids) {
    if (ids.empty()) return;
    mDelList.insert(mDelList.end(), ids.begin(), ids.end());
    DirtyData();
}

}
