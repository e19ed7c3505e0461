/*
 * Stores an obstacle's centre, size and carving flag; becoming active or inactive does nothing
 * further.
 */
#include "engine/NavObstacle.h"

namespace Orvane {

void NavObstacle::set_center(const Vector3& center) { mCenter = center; }
void NavObstacle::set_size(const Vector3& size) { mSize = size; }
void NavObstacle::set_carves(bool carves) { mCarves = carves; }
void NavObstacle::OnActiveChanged() {}

}
