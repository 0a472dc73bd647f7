#include <rovan/toolpath/vxToolpathPostHelper.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>

#include <cadcam/tools/queries/visittool.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{
namespace
{

using cadcam::ToolParts;

/// Nothing for saws that are drawn freely, and for inserts that haven't been made into drawn ones.
std::optional<double> FindRadius(const cadcam::vxTool& tool)
{
    using Radius = std::optional<double>;
    return cadcam::VisitTool(
        tool,
        [](const cadcam::vxSlotMill& mill) -> Radius { return mill.GetPartsLength(ToolParts::CuttingPart) / 2; },
        [](const cadcam::vxChamferMill& mill) -> Radius { return mill.GetPartsLength(ToolParts::CuttingPart) / 2; },
        [](const cadcam::vxDoveMill& mill) -> Radius
        {
            const double radius = mill.GetDiameter() / 2;
            const double length = mill.GetPartsLength(ToolParts::CuttingPart);
            return radius > length ? length / 2 : radius;
        },
        [](const cadcam::vxRevolvedTool& mill) -> Radius { return mill.GetDiameter() / 2; },
        [](const cadcam::vxChainSawTool& saw) -> Radius { return saw.GetCornerRadius() / 2; },
        [](const cadcam::vxOpticDiamondTool& diamond) -> Radius { return diamond.GetShape().radius; },
        [](const cadcam::vxSpeedShapeTool&) -> Radius { return 0; },
        [](const cadcam::vxGenericTool&) -> Radius { return 0; },
        [](const cadcam::vxWireTool&) -> Radius { return 0; },
        [](const cadcam::vxGenericExtrudedTool&) -> Radius { return 0; },
        [](const cadcam::vxTool&) -> Radius { return {}; });
}

/// In the units of the machine.
std::optional<float> FindRadius(const rovan::mkdHeldTool& holder)
{
    const cadcam::vxTool& tool = *holder.GetTool();
    const std::optional<double> radius = FindRadius(tool);
    if (!radius || tool.GetUnits() == holder.GetUnits())
        return radius;
    return static_cast<float>(*radius * measures::GetScaleFactor(tool.GetUnits(), holder.GetUnits()));
}

vxToolpathPostHelper::Point GetAxis(const vxToolpathPostHelper::Matrix& place)
{
    return {place(0, 2), place(1, 2), place(2, 2)};
}

} // namespace

const opCollection::vxRovanCoreOperation& vxToolpathPostHelper::GetOperation() const
{
    return *misc::Borrow(m_simulation.GetPosition().operation);
}

misc::vxAutoPointer<const rovan::mkdHeldTool> vxToolpathPostHelper::FindHeldTool() const
{
    if (m_job.toolName.empty() || GetCurrentToolCount() == 0)
        return nullptr;
    return rovan::vxRovanMachDef::GetObject<const rovan::mkdHeldTool>(
        m_job.toolName, m_simulation.GetKinematicsProcessor().GetObjectMap());
}

vxToolpathPostHelper::Matrix vxToolpathPostHelper::GetPlaceOnWorkpiece() const
{
    const rovan::vxMachineKinematicsProcessor& machine = m_simulation.GetKinematicsProcessor();
    if (m_job.objectName.empty() || m_job.workpieceName.empty())
        return machine.GetObjectTransform(m_job.toolName);
    return machine.GetRelativeObjectTransform(m_job.toolName, m_job.workpieceName);
}

/// Which point of the tool the moves lead, as seen from the tool.
vxToolpathPostHelper::Point vxToolpathPostHelper::GetLedPoint() const
{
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
    return GetToolTipInWorkpieceCoordinates() + GetToolRadius() * GetAxis(GetPlaceOnWorkpiece());
}

vxToolpathPostHelper::ToolVector
vxToolpathPostHelper::GetToolPointAndVector(const vxToolpathGraphicIniParams& settings) const
{
    constexpr float SmallestRadius = 1e-6F;
    const auto tool = FindHeldTool();
    if (!tool)
        return {};
    const float radius = FindRadius(*tool).value_or(0);
    const float length = settings.GetToolAxisByRadius() ? radius : settings.GetToolAxisLength();
    const bool isAtCenter = settings.GetToolpathPosition() == ToolpathSettings::ToolpathPosition::ToolCenter;
    const Point axis = GetAxis(GetPlaceOnWorkpiece());
    const Point start = GetToolTipInWorkpieceCoordinates() + (isAtCenter ? radius : 0) * axis;
    return {start, start + length * axis, !isAtCenter || std::abs(radius) > SmallestRadius};
}

vxToolpathPostHelper::Point vxToolpathPostHelper::GetToolAxis() const
{
    return FindHeldTool() ? GetAxis(m_simulation.GetKinematicsProcessor().GetObjectTransform(m_job.toolName))
                          : GetAxis({});
}

float vxToolpathPostHelper::GetToolRadius() const
{
    const auto tool = FindHeldTool();
    const std::optional<float> radius = tool ? FindRadius(*tool) : 0;
    if (!radius)
        throw misc::vxException(0, u"vxToolVisitorForPostHelper: Not implemented!");
    return *radius;
}

std::uint32_t vxToolpathPostHelper::GetCurrentToolNumber() const
{
    const auto& tools = GetOperation().tools;
    if (tools.empty())
        return 0;
    const auto tool = std::ranges::find(tools, m_job.toolName, &vxRovanToolData::name);
    return tool == tools.end() ? tools.front().number : tool->number;
}

} // namespace tpgraphic
