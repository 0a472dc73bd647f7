#pragma once

#include <rovan/shell/material/Clamping.h>
#include <rovan/shell/material/vxRovanOperationMeshKeeper.h>

namespace shell
{

/// Some parts change their meshes at moves within an operation. However the simulation comes to a move, they look as if
/// it had gone all the way.
class GeometryReplay
{
public:
    GeometryReplay(Core& core, View& view, vxRovanShellCollisionControl& collisions, Clamping& clamping,
                   vxRovanOperationMeshKeeper& meshes)
        : m_core(core), m_view(view), m_collisions(collisions), m_clamping(clamping), m_meshes(meshes)
    {
    }

    /// After every move.
    void ReplayMoveGeometry();
    void OnOperationChanged();
    /// The handlers know of the programme.
    void Enable() noexcept { m_isEnabled = true; }
    /// The programme has gone.
    void Forget();

private:
    Core& m_core;
    View& m_view;
    vxRovanShellCollisionControl& m_collisions;
    Clamping& m_clamping;
    vxRovanOperationMeshKeeper& m_meshes;
    bool m_isEnabled = false;
};

} // namespace shell
