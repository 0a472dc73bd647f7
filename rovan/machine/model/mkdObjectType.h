#pragma once

#include <cstdint>

namespace rovan
{

/// What an object of a machine is: one bit for each class that has objects. Sets of kinds are bits put together. Files
/// and hosts know the numbers.
enum class mkdObjectType : std::uint32_t
{
    TranslationalAxis = 0x1,
    PolygonalGeometry = 0x2,
    HeldTool = 0x4,
    CoordinateTransform = 0x8,
    WorkPiece = 0x10,
    StockGeometry = 0x20,
    ToolpathGeometry = 0x40,
    InitialStock = 0x80,
    RotationalAxis = 0x200,
    Fixture = 0x400,
    WireEDMHead = 0x800,
    MountAdapter = 0x1000,
    RevolvingSet = 0x2000,
    TailStock = 0x4000
};

} // namespace rovan
