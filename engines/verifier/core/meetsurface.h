#pragma once

#include <engines/verifier/core/TileSurfaces.h>

#include <functional>
#include <optional>

namespace verifier
{

struct SurfaceHit
{
    double distance; ///< from the beginning of the line, in its lengths
    bool isEntering; ///< the material
    Vector normal;
    std::uint32_t cause;
};

/// Where a line first meets what begins in a tile.
/// @param surfaces for pictures; right for the tile
/// @param first, last the part of the line's length that counts
/// @param isThere for parts of the surface that may be missing; all are there for null
[[nodiscard]] std::optional<SurfaceHit>
MeetSurface(const TileSurfaces& surfaces, std::size_t tile, const Vector& from, const Vector& way, double first,
            double last, const std::function<bool(const TileSurfaces::Quad&)>& isThere = nullptr);

}
