#pragma once

namespace Orvane {

void RegisterEngineForScripts();      // what scripts see of the engine; before the first interpreter is made
void RegisterDrawingForScripts();     // cameras, lights, renderers, and the assets that they show
void RegisterControlsForScripts();    // buttons, sliders and the like, with their events
void RegisterGeometryForScripts();    // matrices, planes, curves, and sums with numbers and colours
void RegisterMeshesForScripts();      // meshes, the vertices of widgets, and lists of drawings
void RegisterWorldForScripts();       // motions, rays, ways, sounds, and the machine

}
