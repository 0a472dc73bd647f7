#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <cstdint>

/// The arc that a posted move is a piece of.
struct ROVAN_API vxHelixFitInfo
{
    using Point = cadcam::vxTPoint3d<double>;

    enum Direction : std::uint32_t
    {
        Clockwise = 1, ///< about the axis as it was found, which has been reversed since
        CounterClockwise = 2
    };
    enum Kind : std::uint32_t
    {
        PlanarArc = 1,
        Helix = 2
    };
    enum Place : std::uint32_t
    {
        FirstMove,
        InnerMove,
        LastMove
    };

    Direction direction = {};
    Kind kind = {};
    double signedRadius = 0;  ///< negative for more than half a turn
    Point centre = {};        ///< on the part as it lies on the machine while all axes are at 0
    Point machineCentre = {}; ///< where the linear axes stand for the centre
    Place place = FirstMove;
    Point axis = {}; ///< about which the arc turns counter-clockwise
    double rise = 0;
    double sweepAngle = 0; ///< degrees

    bool operator==(const vxHelixFitInfo&) const = default;
};
