#pragma once
#include "core/ScriptBehaviour.h"
#include "engine/physics/NavMesh.h"

namespace Orvane {

// Part of each scene: adds the scene's navigation mesh while it is enabled.
class NavMeshHolder : public ScriptBehaviour {
public:
    Asset<NavMeshData> NavData;

    void OnEnable() override { _navDataInst = NavMesh::Add(NavData); }
    void OnDisable() override { NavMesh::Remove(std::exchange(_navDataInst, 0)); }

    template <class F> static void Fields(F& field) { field("NavData", &NavMeshHolder::NavData); }

private:
    int _navDataInst = 0;    // handle of the added mesh; 0: none
};

}
