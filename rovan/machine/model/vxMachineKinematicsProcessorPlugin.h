#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>
#include <rovan/machine/model/vxAxisLimitViolation.h>

namespace rovan
{

/// Hears what happens to the objects of a machine.
class ROVAN_API vxMachineKinematicsProcessorPlugin
{
public:
    using Matrix = mkdKinematicObject::Matrix;

    virtual ~vxMachineKinematicsProcessorPlugin() = default;

    /// Axes are about to get new values.
    virtual void OnBeforeApply() {}

    /// Whether OnTransformChanged is to be called. It comes for many objects in each step.
    [[nodiscard]] virtual bool HearsOfEachObject() const { return true; }

    /// An object has moved since then. Comes once for each, when all have their new places.
    virtual void OnTransformChanged(mkdKinematicObject* /*object*/, const Matrix& /*before*/, const Matrix& /*now*/) {}
    virtual void OnAfterApply() {}

    /// The axis has got the value all the same.
    virtual void OnAxisLimitViolation(vxAxisLimitViolation /*kind*/, const misc::vxstring& /*axis*/, double /*value*/)
    {
    }

    /// @param parent null for a top-level object
    virtual void OnObjectAdded(mkdKinematicObject* object, mkdKinematicObject* parent) = 0;
    virtual void OnObjectRemoved(mkdKinematicObject* object) = 0;

    /// All objects are about to be removed at once.
    virtual void OnClear() {}
};

} // namespace rovan
