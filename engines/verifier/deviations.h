#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <cstdint>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// How far points of the stock's surface lie from that of the target: above 0 outside.
struct Deviation
{
    struct Point
    {
        double distance;
        Vector place;

        bool operator==(const Point&) const = default;
    };

    std::uint32_t cause; ///< the move that left them there; with StockCause when none has
    Point lowest;        ///< an infinite distance when there is none below the harmless ones
    Point highest;       ///< the same above them

    bool operator==(const Deviation&) const = default;
};

/// Distances that nobody wants to know about.
struct HarmlessDistances
{
    double from;
    double to;

    bool operator==(const HarmlessDistances&) const = default;

    [[nodiscard]] bool Contains(const HarmlessDistances& others) const noexcept
    {
        return from <= others.from && others.to <= to;
    }
};

}
