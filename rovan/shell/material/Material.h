#pragma once

#include <rovan/shell/material/JobMaterial.h>
#include <rovan/shell/material/StockDisplay.h>
#include <rovan/shell/material/StockHandOver.h>

namespace shell
{

/// All that has to do with what the machine carries.
struct Material
{
    Material(Core& core, View& view, Motion& motion, vxRovanShellCollisionControl& collisions)
        : equipment(core, view, motion, collisions),
          meshes(core, view, collisions),
          clamping(core, meshes),
          transfer(core, equipment, clamping, meshes, collisions),
          job(core, view, meshes),
          display(core, view, meshes),
          m_core(core)
    {
    }

    /// The simulation starts again, or its stocks are cut anew: nothing has been clamped or handed over. Before the
    /// jump to the first move.
    void Rewind();

    Equipment equipment;
    vxRovanOperationMeshKeeper meshes;
    Clamping clamping;
    StockTransfer transfer;
    JobMaterial job;
    StockDisplay display;

private:
    Core& m_core;
};

} // namespace shell
