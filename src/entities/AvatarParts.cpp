#include "entities/AvatarParts.h"

#include "components/Part.h"
#include "components/PlayerModel.h"
#include "data/OutLookData.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    bool Show(PlayerModel& model, const char* part, int32_t modelId) {
        std::string path = modelId > 0 ? AvatarParts::GetPathByModelId(modelId) : "";
        bool isMissing = modelId > 0 && path.empty();
        if (isMissing || path == model.PathOf(part)) return false;
        if (path.empty()) model.RevertPart(part);
        else model.ChangePart(part, path);
        return true;
    }
}

std::string AvatarParts::GetPathByModelId(int32_t modelId) {
    return ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", modelId));
}

bool AvatarParts::Update(PlayerModel& model, const OutLookData& outlook) {
    Show(model, Part::HEAD, outlook.headID);
    Show(model, Part::BODY, outlook.bodyID);
    bool isLeftNew = Show(model, Part::L_WEAPON, outlook.leftWeaponID);
    return Show(model, Part::R_WEAPON, outlook.rightWeaponID) || isLeftNew;
}

}
