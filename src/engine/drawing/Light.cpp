#include "engine/drawing/Light.h"

namespace Orvane {

std::vector<Light*>& Light::sAll = *new std::vector<Light*>;

void Light::OnActiveChanged() {
    if (isActive()) sAll.push_back(this);
    else std::erase(sAll, this);
}

}
