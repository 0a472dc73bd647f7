/*
 * Computes tip, centre and radius of the tool from the present state of the simulation. The tip is
 * the led point, taken from the tool's coordinates to those of the workpiece; the centre adds the
 * radius along the tool's axis. Nothing is cached, so each call reflects the current position.
 */
#include <rovan/toolpath/vxToolpathPostHelper.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/toolpath/recording/toolradius.h>

namespace tpgraphic
{
// Read anew at each call, whereas m_job is fixed at construction. The two fit together only while
// the simulation stays in the operation that the job was made for.
const opCollection::vxRovanCoreOperation& vxToolpathPostHelper::GetOperation() const
{
    return *misc::Borrow(m_simulation.GetPosition().operation);
}

misc::vxAutoPointer<const rovan::mkdHeldTool> vxToolpathPostHelper::FindHeldTool() const
{
    if (m_job.toolName.empty() || GetOperation().tools.empty())
        return nullptr;
    return rovan::vxRovanMachDef::GetObject<const rovan::mkdHeldTool>(
        m_job.toolName, m_simulation.GetKinematicsProcessor().GetObjectMap());
}

vxToolpathPostHelper::Matrix vxToolpathPostHelper::GetPlaceOnWorkpiece() const
{
    const rovan::vxMachineKinematicsProcessor& machine = m_simulation.GetKinematicsProcessor();
    // Both names must be there for a relative place; if either is empty, the place in the machine
    // is used.
    if (m_job.objectName.empty() || m_job.workpieceName.empty())
        return machine.GetObjectTransform(m_job.toolName);
    return machine.GetRelativeObjectTransform(m_job.toolName, m_job.workpieceName);
}

/// Which point of the tool the moves lead, as seen from the tool.
vxToolpathPostHelper::Point vxToolpathPostHelper::GetLedPoint() const
{
    // A tool without an entry is led at the origin of its own coordinates.
    const auto& points = GetOperation().toolPoints;
    const auto point = points.find(m_job.toolName);
    return point == points.end() ? Point() : point->second;
}

vxToolpathPostHelper::Point vxToolpathPostHelper::GetToolTipInWorkpieceCoordinates() const
{
    if (!FindHeldTool())
        return {};
    Point tip = GetLedPoint();
    tip.Transform(GetPlaceOnWorkpiece());
    return tip;
}

vxToolpathPostHelper::Point vxToolpathPostHelper::GetToolCenterInWorkpieceCoordinates() const
{
    if (!FindHeldTool())
        return {};
    const Matrix place = GetPlaceOnWorkpiece();
    // The third column of the matrix is the tool's z axis as the workpiece sees it. With the axis
    // at (0, 0, 1), a radius of 5 and the tip at (10, 20, 0), the centre is (10, 20, 5).
    return GetToolTipInWorkpieceCoordinates() + GetToolRadius() * Point(place(0, 2), place(1, 2), place(2, 2));
}

float vxToolpathPostHelper::GetToolRadius() const
{
    const auto tool = FindHeldTool();
    // No tool gives a radius of 0, which is a value and does not throw. Only a tool for which no
    // radius is found leaves this empty.
    const std::optional<float> radius = tool ? FindToolRadius(*tool) : 0;
    if (!radius)
        throw misc::vxException(0, u"vxToolVisitorForPostHelper: Not implemented!");
    return *radius;
}

} // namespace tpgraphic
