#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxstring.h>

#include <cstdint>

namespace post
{

/// One axis of a machine as its post definition describes it.
struct ROVAN_API GenericAxis
{
    enum class Type : std::uint32_t
    {
        Generic,
        Translation,
        Rotation
    };
    enum class Position : std::uint32_t
    {
        Head, ///< moves the tool
        Table ///< moves the workpiece
    };

    /// Among the axes of the same type.
    enum class Order : std::uint32_t
    {
        First,
        Second,
        Third
    };

    misc::vxstring name;
    Type type = Type::Generic;
    Order order = Order::First;
    Position position = Position::Head;
    cadcam::vxTPoint3d<double> direction = {};
    cadcam::vxTPoint3d<double> point = {}; ///< any point on a rotation axis
    double minimum = 0;                    ///< degrees for a rotation axis, otherwise a length, as is the maximum
    double maximum = 0;

    bool operator==(const GenericAxis&) const = default;
};

} // namespace post
