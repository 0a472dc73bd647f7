#include <rovan/shell/motion/vxRovanRTCPProcessor.h>

#include <rovan/shell/motion/poselike.h>

#include <algorithm>

using rovan::vxMachineKinematicsProcessor;
using Point = cadcam::vxTPoint3d<double>;

vxRovanRTCPProcessor::vxRovanRTCPProcessor(const vxRovanMachineDefinitionHolder::Definition& definition,
                                           const vxMachineKinematicsProcessor& machine, const Ends& ends,
                                           const LinearAxes& linearAxes)
    : m_ends(ends), m_linearAxes(linearAxes), m_machine(definition, nullptr)
{
    PoseLike(machine, m_machine);
}

Point vxRovanRTCPProcessor::GetToolPoint(const Move& move)
{
    m_machine.ApplyAllAxesValues(m_axisNames, move.GetAxisValues(), true);
    return static_cast<Point>(m_machine.GetRelativeObjectTransform(m_ends.tool, m_ends.workpiece).GetTranslation());
}

/// With the rotary axes where they are, each linear axis moves the tip along a line of its own. So what is missing to
/// the right place tells how far they have to go.
bool vxRovanRTCPProcessor::ComputeIntermediatePosition(const Operation& operation, const Move& previous,
                                                       const Move& next, Move& position, double tolerance)
{
    std::array<std::size_t, 3> indices{};
    for (std::size_t axis = 0; axis < indices.size(); ++axis)
    {
        const auto index = operation.axisNames.Find(m_linearAxes[axis]);
        if (!index)
            return false;
        indices[axis] = *index;
    }
    m_axisNames.clear();
    for (const auto& name : operation.axisNames.GetList())
        m_axisNames.push_back(*name);

    const Point start = GetToolPoint(previous);
    const Point target = start + position.GetCompletionFactor() * (GetToolPoint(next) - start);
    const Point now = GetToolPoint(position);

    constexpr float Way = 100; // long enough for places that come as floats
    cadcam::vxMatrix<double, 3, 3> effects;
    for (std::size_t axis = 0; axis < indices.size(); ++axis)
    {
        Move moved = position;
        moved.SetAxisValue(indices[axis], position.GetAxisValue(indices[axis]) + Way);
        const Point effect = 1.0 / Way * (GetToolPoint(moved) - now);
        effects(0, axis) = effect.x;
        effects(1, axis) = effect.y;
        effects(2, axis) = effect.z;
    }
    if (std::abs(effects.GetDeterminant()) < 1e-6)
        return false; // the axes lie in one plane

    Point missing = target - now;
    missing.Transform(effects.GetInverse());
    Move corrected = position;
    for (std::size_t axis = 0; const double way : {missing.x, missing.y, missing.z})
    {
        const std::size_t index = indices[axis++];
        corrected.SetAxisValue(index, static_cast<float>(position.GetAxisValue(index) + way));
    }
    if (!(GetLength(GetToolPoint(corrected) - target) <= tolerance))
        return false;
    position = std::move(corrected);
    return true;
}
