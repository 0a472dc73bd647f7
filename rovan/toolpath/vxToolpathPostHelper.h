#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/operations/input/vxRovanOperationDefines.h>

#include <cadcam/values/vxMatrix.h>
#include <cadcam/values/vxTPoint3d.h>

namespace rovan
{
class mkdHeldTool;
}

namespace tpgraphic
{

/// Tells where the tool of the current operation stands, as seen from the workpiece that it works on.
///
/// Lengths are in the units of the machine. Without a workpiece the places are those in the machine. The tip is the
/// point that the moves lead, which an operation may choose; the centre lies above it by the tool's radius.
class vxToolpathPostHelper
{
public:
    using Point = cadcam::vxTPoint3d<float>;
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    using ToolJob = vxRovanOperationDefines::ToolJob;

    /// @param simulation lives as long as this object
    /// @param job as vxRovanToolAssociation::GetToolJob gives it for the current operation
    vxToolpathPostHelper(SteppedSimulation& simulation, ToolJob job) : m_simulation(simulation), m_job(std::move(job))
    {
    }

    /// (0, 0, 0) for an operation without tools, as is the centre.
    [[nodiscard]] Point GetToolTipInWorkpieceCoordinates() const;
    /// @throws misc::vxException "vxToolVisitorForPostHelper: Not implemented!" for a saw that is drawn freely
    [[nodiscard]] Point GetToolCenterInWorkpieceCoordinates() const;

    /// How far the centre lies above the tip: not always half the diameter.
    /// @throws misc::vxException "vxToolVisitorForPostHelper: Not implemented!" for a saw that is drawn freely
    [[nodiscard]] float GetToolRadius() const;

private:
    [[nodiscard]] const opCollection::vxRovanCoreOperation& GetOperation() const;
    [[nodiscard]] misc::vxAutoPointer<const rovan::mkdHeldTool> FindHeldTool() const;
    [[nodiscard]] Matrix GetPlaceOnWorkpiece() const;
    [[nodiscard]] Point GetLedPoint() const;

    SteppedSimulation& m_simulation;
    ToolJob m_job;
};

} // namespace tpgraphic
