#pragma once

#include <rovan/shell/material/GeometryReplay.h>
#include <rovan/shell/material/JobMaterial.h>
#include <rovan/shell/material/StockHandOver.h>

namespace shell
{

/// All that has to do with what the machine carries.
struct Material
{
    Material(Core& core, View& view, Motion& motion, vxRovanShellCollisionControl& collisions)
        : equipment(core, view, motion, collisions),
          clamping(core),
          meshes(core, view, collisions),
          transfer(core, equipment, clamping, meshes, collisions),
          replay(core, view, collisions, clamping, meshes),
          job(core, view, meshes)
    {
    }

    Equipment equipment;
    Clamping clamping;
    vxRovanOperationMeshKeeper meshes;
    StockTransfer transfer;
    GeometryReplay replay;
    JobMaterial job;
};

} // namespace shell
