#pragma once

#include <rovan/shell/collision/vxRovanShellCollisionControl.h>

/// Parts can look otherwise in some operations: as these bring them, or as bodies that turn with a spindle. This gives
/// them those meshes, and later their own ones again.
class vxRovanOperationMeshKeeper
{
public:
    using Object = rovan::mkdKinematicObject;

    vxRovanOperationMeshKeeper(shell::Core& core, shell::View& view, vxRovanShellCollisionControl& collisions)
        : m_core(core), m_view(view), m_collisions(collisions)
    {
    }

    // A change of operation, in this order

    /// The operation is current; takes the meshes that it brings.
    void Activate(const shell::Core::Operation& operation);
    /// Shows which way its spindles turn, and what turns with them.
    void BuildSpindleGraphics(const shell::Core::Operation& operation);
    /// Tells the picture, the checks and the verification of all parts that have changed.
    void NotifyChangedObjects(const shell::Core::Operation& operation, const shell::Core::Operation* previous);

    /// From now on the target has the mesh that the source has.
    /// @param source empty for no mesh
    void ReplaceObjectMeshByName(const misc::vxstring& source, const misc::vxstring& target);
    /// Somebody else has changed the mesh.
    void ObjectMeshChanged(const Object& object);

    /// Parts get their own meshes back.
    void Forget();
    /// The simulation starts again. Before the jump to the first move.
    void Rewind();

private:
    shell::Core& m_core;
    shell::View& m_view;
    vxRovanShellCollisionControl& m_collisions;
};
