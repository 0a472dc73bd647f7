#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>
#include <rovan/machine/model/mkdObjectTypes.h>

/// Sets of kinds that many ask for. A single kind is compared: `object.GetType() == mkdObjectType::Fixture`.
namespace rovan::vxRovanMachDefHelper
{

inline constexpr mkdObjectTypes AxisKinds = mkdObjectType::TranslationalAxis | mkdObjectType::RotationalAxis;

/// What moves what it carries. Mount adapters don't count.
inline constexpr mkdObjectTypes TransformKinds =
    AxisKinds | mkdObjectType::CoordinateTransform | mkdObjectType::RevolvingSet;

/// What can collide. Initial stocks and toolpaths are only shown.
inline constexpr mkdObjectTypes SolidKinds =
    mkdObjectType::PolygonalGeometry | mkdObjectType::Fixture | mkdObjectType::HeldTool | mkdObjectType::StockGeometry |
    mkdObjectType::WireEDMHead | mkdObjectType::WorkPiece | mkdObjectType::TailStock;

[[nodiscard]] inline bool IsAxis(const mkdKinematicObject& object) noexcept
{
    return AxisKinds.Contains(object.GetType());
}

[[nodiscard]] inline bool IsSolidKind(const mkdKinematicObject& object) noexcept
{
    return SolidKinds.Contains(object.GetType());
}

} // namespace rovan::vxRovanMachDefHelper
