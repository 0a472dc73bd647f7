#pragma once

/// Of collision checks, in millimetres, when the host has chosen none.
constexpr double UsualTargetTolerance = 0.1;

/// Both say how far a shape may be from what it stands for: that of collision checks, which also covers what the
/// cutting leaves, and that of the meshes alone. All are lengths in the units of the machine.

/// @param targetOffset how much material is to be left
[[nodiscard]] constexpr double ConvertToCollDetTolerance(const double& targetTolerance, const double& targetOffset,
                                                         const double& stlTolerance) noexcept
{
    return stlTolerance + stlTolerance + targetTolerance - targetOffset;
}

[[nodiscard]] constexpr double ConvertToSTLTolerance(const double& collDetTolerance, const double& targetOffset,
                                                     const double& targetTolerance) noexcept
{
    return (collDetTolerance - targetTolerance + targetOffset) * 0.5;
}
