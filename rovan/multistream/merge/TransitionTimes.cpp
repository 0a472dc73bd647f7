/*
 * Finds how long the way between two sets of axis values takes, by posing the machine at both and
 * measuring how far its objects get. The constructor sorts out the axes and collects the objects
 * by kind. Compute then takes the first kind in which something moves, and in it the longest time.
 * Values are given for all merged axes, in the order of the names given to the constructor.
 */
#include <rovan/multistream/merge/TransitionTimes.h>

#include <rovan/machine/query/names.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace
{

using rovan::mkdObjectType;
using Point = cadcam::vxTPoint3d<float>;

// The order matters, as Compute stops at the first kind that gives a time.
constexpr mkdObjectType Kinds[] = {mkdObjectType::HeldTool,
                                   mkdObjectType::Fixture,
                                   mkdObjectType::StockGeometry,
                                   mkdObjectType::MountAdapter,
                                   mkdObjectType::WorkPiece};

// Compared with the square, so ways up to about 0.003 count as none.
constexpr float LeastSquaredDistance = 1e-5F;
constexpr float LeastRate = 1e-6F; ///< of feed, and of time

float GetTime(const Point& from, const Point& to, float feedRate)
{
    const float squaredDistance = GetSquaredLength(from - to);
    // A way of 50 at a rate of 10 takes 5 seconds. The test of the rate also keeps the division
    // away from 0.
    if (squaredDistance <= LeastSquaredDistance || feedRate <= LeastRate)
        return 0;
    const float time = std::sqrt(squaredDistance) / feedRate;
    return time <= LeastRate ? 0 : time;
}

} // namespace

TransitionTimes::TransitionTimes(const Definition& definition, const AxisNames& axisNames) : m_definition(definition)
{
    for (std::size_t axis = 0; axis < axisNames.size(); ++axis)
        if (definition->ContainsObjectInTree(axisNames[axis], {}))
        {
            m_axes.push_back(axis);
            m_axisNames.push_back(axisNames[axis]);
        }
    for (const mkdObjectType kind : Kinds)
        m_objects.push_back(rovan::vxRovanMachDefHelper::CollectNamesOfKind(definition->GetNameMap(), kind));
}

float TransitionTimes::Compute(std::span<const float> from, std::span<const float> to, float feedRate)
{
    const std::vector<Points> starts = Pose(from);
    const std::vector<Points> ends = Pose(to);
    for (std::size_t kind = 0; kind < starts.size(); ++kind)
    {
        float longest = 0;
        for (std::size_t object = 0; object < starts[kind].size(); ++object)
            longest = std::max(longest, GetTime(starts[kind][object], ends[kind][object], feedRate));
        // If no tool moves and two fixtures need 2 and 3 seconds, the result is 3, and the kinds
        // after them aren't looked at.
        if (longest > 0)
            return longest;
    }
    return 0;
}

/// Where all objects stand, by kind.
std::vector<TransitionTimes::Points> TransitionTimes::Pose(std::span<const float> values)
{
    // One machine serves all poses, and each call moves it. That is why the points are copied out
    // before the next pose.
    if (!m_machine)
        m_machine.emplace(m_definition, nullptr);
    std::vector<float> machineValues;
    for (const std::size_t axis : m_axes)
        machineValues.push_back(values[axis]);
    m_machine->ApplyAllAxesValues(m_axisNames, machineValues, true);

    std::vector<Points> places;
    for (const Objects& objects : m_objects)
    {
        Points& points = places.emplace_back();
        for (const misc::vxstring& name : objects)
            points.push_back(m_machine->GetObjectTransform(name).GetTranslation());
    }
    return places;
}
