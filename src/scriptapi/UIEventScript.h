#pragma once

namespace Orvane {

void RegisterUIEventsForScripts();    // pointer events of widgets

}
