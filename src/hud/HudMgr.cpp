#include "hud/HudMgr.h"
