#pragma once

#include <rovan/machine/model/mkdAxis.h>

#include <optional>
#include <span>
#include <vector>

namespace rovan
{

/// Places a single object straight from a step's axis values, and leaves the axes that carry it as they are.
class ROVAN_API vxKinematicLineApplier
{
public:
    using Object = misc::vxAutoPointer<mkdKinematicObject>;
    using Matrix = mkdKinematicObject::Matrix;

    /// @param ancestors of the target, the nearest first
    vxKinematicLineApplier(std::span<const Object> ancestors, Object target);

    /// Places the target and returns the place that its ancestors give it. An axis without a value of its own in the
    /// list counts with the value or the matrix that it has. An object that nothing carries stays where it is.
    /// @param values at least one for each axis name
    Matrix Apply(std::span<const misc::vxstring> axisNames, std::span<const float> values);

private:
    struct Carrier
    {
        misc::vxAutoPointer<mkdCoordinateTransform> transform;
        const mkdAxis* axis = nullptr;         ///< the same object when it is one
        std::optional<std::size_t> valueIndex; ///< in the list of axis values
        std::optional<float> value;            ///< to which the motion belongs
        Matrix motion;
    };

    void BindAxes(std::span<const misc::vxstring> axisNames);
    [[nodiscard]] static const Matrix& GetMotion(Carrier& carrier, std::span<const float> values);

    std::vector<Carrier> m_carriers; ///< from the top down
    std::vector<misc::vxstring> m_axisNames;
    Object m_target;
};

} // namespace rovan
