/*
 * Multiplies the motions of the transforms above one object into its place without setting any
 * axis. Apply looks up which value belongs to which axis only when the list of names differs from
 * the last one, and GetMotion keeps each axis's matrix until its value changes, so repeated steps
 * cost little.
 */
#include <rovan/kinematics/vxKinematicLineApplier.h>

#include <algorithm>
#include <ranges>

namespace rovan
{

vxKinematicLineApplier::vxKinematicLineApplier(std::span<const Object> ancestors, Object target)
    : m_target(std::move(target))
{
    // Ancestors come nearest first; reversed, they stand in the order in which Apply multiplies
    // them.
    for (const Object& object : std::views::reverse(ancestors))
        if (auto transform = misc::DynamicPointerCast<mkdCoordinateTransform>(object))
        {
            Carrier& carrier = m_carriers.emplace_back();
            carrier.axis = dynamic_cast<const mkdAxis*>(transform.Get());
            carrier.transform = std::move(transform);
        }
}

vxKinematicLineApplier::Matrix vxKinematicLineApplier::Apply(std::span<const misc::vxstring> axisNames,
                                                             std::span<const float> values)
{
    Matrix place;
    if (m_carriers.empty())
        return place;
    if (!std::ranges::equal(axisNames, m_axisNames))
        BindAxes(axisNames);
    for (Carrier& carrier : m_carriers)
        place = Matrix::MultiplyAffine(place, GetMotion(carrier, values));
    m_target->SetTransform(place);
    return place;
}

void vxKinematicLineApplier::BindAxes(std::span<const misc::vxstring> axisNames)
{
    for (Carrier& carrier : m_carriers)
    {
        const misc::vxstring& name = carrier.transform->GetName();
        // An axis that is missing from the new list must not keep an index into the old one.
        carrier.valueIndex.reset();
        for (std::size_t i = 0; i < axisNames.size(); ++i)
            if (axisNames[i] == name)
                carrier.valueIndex = i; // of a name that comes twice, the last value counts
    }
    m_axisNames.assign(axisNames.begin(), axisNames.end());
}

const vxKinematicLineApplier::Matrix& vxKinematicLineApplier::GetMotion(Carrier& carrier, std::span<const float> values)
{
    // An axis that was given a matrix has no value to compute from, so its matrix is taken as it
    // is.
    if (carrier.axis == nullptr || (!carrier.valueIndex && carrier.axis->HasGivenMatrix()))
        return carrier.transform->GetCurrentMatrix();
    const float value = carrier.valueIndex ? values[*carrier.valueIndex] : static_cast<float>(carrier.axis->GetValue());
    // An empty optional equals no float, so the first call computes the matrix.
    if (carrier.value != value)
    {
        carrier.motion = carrier.axis->ComputeMotionMatrix(value);
        carrier.value = value;
    }
    return carrier.motion;
}

} // namespace rovan
