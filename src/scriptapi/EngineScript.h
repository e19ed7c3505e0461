#pragma once

namespace Orvane {

// Registers the engine's classes for scripts, and calls the next ones; called once, before the first interpreter is
// made.
void RegisterEngineForScripts();
void RegisterDrawingForScripts();     // cameras, lights, renderers, and the assets that they draw
void RegisterControlsForScripts();    // buttons, sliders and similar widgets, with their events
void RegisterGeometryForScripts();    // matrices, planes, curves, and calculations with numbers and colours
void RegisterMeshesForScripts();      // meshes, the vertices of widgets, and command buffers
void RegisterWorldForScripts();       // motions, ray casts, paths on the navigation mesh, sounds, and the device

}
