#include <rovan/shell/motion/vxRovanRTCPProcessor.h>

#include <algorithm>
#include <array>

using rovan::vxMachineKinematicsProcessor;
using Point = vxRovanRTCPProcessor::Point;

namespace
{

/// Lines along which the tip can go: as many as there are directions, each with a way out of what the others reach.
class TipLines
{
public:
    /// @param way of the tip for each unit of the axis
    /// @returns whether it is a new direction
    bool Add(const Point& way)
    {
        constexpr double Shortest = 1e-3;
        Point rest = way;
        for (std::size_t i = 0; i < m_count; ++i)
            rest = rest - Dot(rest, m_directions[i]) * m_directions[i];
        if (m_count == m_directions.size() || !(GetLength(rest) > Shortest))
            return false;
        m_ways(0, m_count) = way.x;
        m_ways(1, m_count) = way.y;
        m_ways(2, m_count) = way.z;
        m_directions[m_count++] = 1 / GetLength(rest) * rest;
        return true;
    }

    /// How far it goes along each line to get there. To be called when there are three.
    [[nodiscard]] std::array<double, 3> Divide(Point way) const
    {
        way.Transform(m_ways.GetInverse());
        return {way.x, way.y, way.z};
    }

private:
    cadcam::vxMatrix<double, 3, 3> m_ways;
    std::array<Point, 3> m_directions; ///< across each other
    std::size_t m_count = 0;
};

} // namespace

vxRovanRTCPProcessor::vxRovanRTCPProcessor(const vxMachineKinematicsProcessor& machine,
                                           std::span<const misc::vxstring> axisNames, const Ends& ends)
    : m_tool(MakeChain(machine, axisNames, ends.tool)), m_workpiece(MakeChain(machine, axisNames, ends.workpiece))
{
    if (ends.isTurning)
        LeaveOutSpindle(m_workpiece);
    for (const Chain* const chain : {&m_tool, &m_workpiece})
        for (const Link& link : *chain)
            if (link.axisIndex && link.object->GetType() == rovan::mkdObjectType::TranslationalAxis)
                m_linearAxes.push_back(*link.axisIndex);
    std::ranges::sort(m_linearAxes);
}

vxRovanRTCPProcessor::Chain vxRovanRTCPProcessor::MakeChain(const vxMachineKinematicsProcessor& machine,
                                                            std::span<const misc::vxstring> axisNames,
                                                            const misc::vxstring& name)
{
    if (name.empty())
        return {};
    Chain chain;
    const auto add = [&chain](const misc::vxAutoPointer<const rovan::mkdKinematicObject>& object)
    {
        Link& link = chain.emplace_back();
        link.object = object;
        link.axis = dynamic_cast<const rovan::mkdAxis*>(object.Get());
        link.transform = dynamic_cast<const rovan::mkdCoordinateTransform*>(object.Get());
        link.geometry = dynamic_cast<const rovan::mkdGeometry*>(object.Get());
    };
    add(rovan::vxRovanMachDef::GetObject<rovan::mkdKinematicObject>(name, machine.GetObjectMap()));
    for (const auto& carrier : machine.GetKinematicChain(name))
    {
        add(carrier);
        const auto axis = std::ranges::find(axisNames, carrier->GetName());
        if (axis != axisNames.end())
            chain.back().axisIndex = axis - axisNames.begin();
    }
    std::ranges::reverse(chain);
    return chain;
}

/// The nearest axis that turns what the chain ends with.
void vxRovanRTCPProcessor::LeaveOutSpindle(Chain& chain)
{
    const auto spindle =
        std::find_if(chain.rbegin(),
                     chain.rend(),
                     [](const Link& link) { return link.object->GetType() == rovan::mkdObjectType::RotationalAxis; });
    if (spindle != chain.rend())
        chain.erase(std::prev(spindle.base()));
}

vxRovanRTCPProcessor::Matrix vxRovanRTCPProcessor::GetPlace(const Chain& chain, std::span<const float> axisValues)
{
    Matrix place;
    for (const Link& link : chain)
        if (link.axis != nullptr && (link.axisIndex || !link.axis->HasGivenMatrix()))
        {
            const float value =
                link.axisIndex ? axisValues[*link.axisIndex] : static_cast<float>(link.axis->GetValue());
            place = Matrix::MultiplyAffine(place, Matrix(link.axis->ComputeMotionMatrix(value)));
        }
        else if (link.transform != nullptr)
            place = Matrix::MultiplyAffine(place, Matrix(link.transform->GetCurrentMatrix()));
        else if (link.geometry != nullptr)
            place = Matrix::MultiplyAffine(place, Matrix(link.geometry->GetGeometryTransform()));
    return place;
}

Point vxRovanRTCPProcessor::GetToolPoint(std::span<const float> axisValues) const
{
    Point tip = GetPlace(m_tool, axisValues).GetTranslation();
    tip.Transform(GetPlace(m_workpiece, axisValues).GetInverse());
    return tip;
}

/// With the rotary axes where they are, each linear axis moves the tip along a line of its own. So what is missing to
/// the right place tells how far they have to go.
std::optional<std::vector<float>> vxRovanRTCPProcessor::FindAxisValues(const Point& target, double tolerance,
                                                                       std::span<const float> axisValues,
                                                                       const Axes& linearAxes) const
{
    std::vector<float> values(axisValues.begin(), axisValues.end());
    const Point now = GetToolPoint(values);
    TipLines lines;
    Axes chosen;
    for (const std::size_t axis : linearAxes)
    {
        constexpr float Way = 100; // long enough for values that are floats
        values[axis] += Way;
        if (lines.Add(1.0 / Way * (GetToolPoint(values) - now)))
            chosen.push_back(axis);
        values[axis] = axisValues[axis];
    }
    for (const Point& direction : {Point{1, 0, 0}, Point{0, 1, 0}, Point{0, 0, 1}})
        lines.Add(direction); // where no axis leads, there must be no way to go

    const std::array<double, 3> ways = lines.Divide(target - now);
    for (std::size_t i = 0; i < chosen.size(); ++i)
        values[chosen[i]] = static_cast<float>(values[chosen[i]] + ways[i]);
    if (!(GetLength(GetToolPoint(values) - target) <= tolerance))
        return std::nullopt;
    return values;
}
