#pragma once

#include <rovan/shell/material/JobMaterial.h>
#include <rovan/shell/material/StockDisplay.h>
#include <rovan/shell/material/handover.h>

namespace shell
{

/// All that has to do with what the machine carries.
///
/// A hand-over: Navigation calls HandOverStock, that asks Clamping who holds what, and StockPieces moves the material.
struct Material
{
    Material(Core& core, View& view, Motion& motion, vxRovanShellCollisionControl& collisions)
        : equipment(core, view, motion, collisions),
          meshes(core, view, collisions),
          clamping(core, meshes),
          pieces(core, equipment, clamping, meshes, collisions),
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
    StockPieces pieces;
    JobMaterial job;
    StockDisplay display;

private:
    Core& m_core;
};

} // namespace shell
