/*
 * Checks the axes of a post definition, looks single ones up and brings its lengths to other
 * units. ValidateAxes changes nothing and throws at the first broken rule: the count, then the
 * names, then repeated orders, then gaps in them. Scale multiplies the lengths of the axes itself,
 * while the dynamics and the parameters have units of their own and are converted through
 * SetUnits.
 */
#include <post/vxGenericPostDef.h>

#include <post/vxPostException.h>

#include <algorithm>
#include <set>

namespace
{

using post::GenericAxis;
using Type = GenericAxis::Type;
using Order = GenericAxis::Order;

bool HasEqualNames(const std::vector<GenericAxis>& axes)
{
    std::set<misc::vxstring> names;
    // An insertion fails for a name that is already in the set, so the search stops at the first
    // repeated one.
    return !std::ranges::all_of(axes, [&](const GenericAxis& axis) { return names.insert(axis.name).second; });
}

/// The orders that the axes of this type have. None may occur twice.
std::set<Order> CollectOrders(const std::vector<GenericAxis>& axes, Type type)
{
    std::set<Order> orders;
    // Axes with an order beyond Third are passed over: they neither count as present nor as
    // duplicates.
    for (const GenericAxis& axis : axes)
        if (axis.type == type && axis.order <= Order::Third && !orders.insert(axis.order).second)
            throw post::vxPostException(post::codes::DuplicateAxis);
    return orders;
}

} // namespace

void vxGenericPostDef::ValidateAxes() const
{
    if (axes.size() < 3 || axes.size() > 6)
        throw post::vxPostException(post::codes::InvalidAxisCount);
    if (HasEqualNames(axes))
        throw post::vxPostException(post::codes::DuplicateAxisName);
    const std::set<Order> translations = CollectOrders(axes, Type::Translation);
    const std::set<Order> rotations = CollectOrders(axes, Type::Rotation);
    // The set holds distinct orders up to Third, so three of them mean that none is missing.
    if (translations.size() < 3)
        throw post::vxPostException(post::codes::MissingTranslationAxis);
    // Relies on orders that count up from 0. As none occurs twice, the highest equals the count
    // less one only without a gap: a first and a third axis give a highest of 2 but a count of 2,
    // so 2 differs from 1 and this throws. No rotation axis at all is allowed, and is tested first
    // because rbegin of an empty set must not be read.
    if (!rotations.empty() && *rotations.rbegin() != static_cast<Order>(rotations.size() - 1))
        throw post::vxPostException(post::codes::MissingRotationAxis);
}

// The pointer leads into the axes vector, so it holds only until that is changed in size or
// replaced.
const GenericAxis* vxGenericPostDef::FindAxis(Type type, Order order) const noexcept
{
    const GenericAxis* found = nullptr;
    for (const GenericAxis& axis : axes)
        if (axis.type == type && axis.order == order)
            found = &axis;
    return found;
}

void vxGenericPostDef::Scale(Units newUnits, const double& factor)
{
    for (GenericAxis& axis : axes)
    {
        // The limits of a rotation axis are angles and stay as they are in any units; only the
        // point that it passes through is a length. For a translation axis the limits are lengths:
        // with a factor of 25.4, a maximum of 10 becomes 254.
        if (axis.type == Type::Rotation)
        {
            axis.point = factor * axis.point;
            continue;
        }
        axis.minimum *= factor;
        axis.maximum *= factor;
    }

    // A factor of exactly 1 leaves the numbers of the axes alone, and the parts are to follow
    // that. This goes only for a part in the same units as the definition; one that is held in
    // other units gets false here.
    const bool keepsNumbers = factor == 1;
    const auto setUnits = [&](measures::vxMeasurable& part)
    { part.SetUnits(newUnits, keepsNumbers && part.GetUnits() == GetUnits()); };
    if (machineDynamics)
        setUnits(*machineDynamics);
    if (parameters)
        setUnits(*parameters);
}
