#pragma once
#include "components/VxModel.h"

namespace Orvane {

// The model of players: a skeleton whose pieces (body, head, weapons) can be changed, drawn as one mesh. It can sit on a
// mount, which carries further mounts, or on a throne. Its parts are described in Part.h.
class PlayerModel : public VxModel {
public:
    PlayerModel();
    ~PlayerModel() override;

    virtual void ChangePart(std::string part, std::string path);    // `part` is one of Part's names
    virtual void RevertPart(std::string part);                      // back to the model's own piece
    virtual void Ride(std::string path, int32_t magicType);
    virtual void UnRide();
    virtual Task<> Throne(std::string path, std::string animPath);
    virtual void UnThrone();
    virtual void SetAlwaysEffect();                                // the mount's effects stay, whatever the quality
    virtual void MoreRideMount(int32_t modelId, int32_t index);    // a further mount on point `index`, from 0 on
    virtual void DeleteMoreMountModel();

    // PlayerModel.cpp, PlayerModelParts.cpp and PlayerModelMount.cpp; what else it needs is declared there by its author.
};

// That of the local hero: loaded first, and reported when it is seen.
class HeroModel : public PlayerModel {
public:
    bool SetVisible(bool isShow) override;
};

}
