#pragma once

namespace Orvane {

void RegisterEntitiesForScripts();    // what stands in the world, and its effects

}
