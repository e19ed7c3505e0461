#include "entities/AvatarParts.h"

#include "components/Part.h"
#include "components/PlayerModel.h"
#include "data/OutLookData.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    void Show(PlayerModel& model, const char* part, int32_t modelId) {
        if (modelId <= 0) model.RevertPart(part);
        else model.ChangePart(part, AvatarParts::GetPathByModelId(modelId));
    }
}

std::string AvatarParts::GetPathByModelId(int32_t modelId) {
    return ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", modelId));
}

bool AvatarParts::Update(PlayerModel& model, const OutLookData& outlook) {
    if (std::exchange(headID, outlook.headID) != outlook.headID) Show(model, Part::HEAD, headID);
    if (std::exchange(bodyID, outlook.bodyID) != outlook.bodyID) Show(model, Part::BODY, bodyID);
    if (leftWeaponID == outlook.leftWeaponID && rightWeaponID == outlook.rightWeaponID) return false;
    leftWeaponID = outlook.leftWeaponID;
    rightWeaponID = outlook.rightWeaponID;
    Show(model, Part::L_WEAPON, leftWeaponID);
    Show(model, Part::R_WEAPON, rightWeaponID);
    return true;
}

}
