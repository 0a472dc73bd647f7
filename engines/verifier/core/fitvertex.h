#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <array>
#include <span>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// Where the surface crosses an edge of the lattice, and how it faces there.
struct Crossing
{
    Vector place;
    Vector normal;           ///< of length 1, out of the material
    std::uint32_t cause = 0; ///< the move or the triangle that left it
};

struct FittedVertex
{
    Vector place;
    Vector normal;
    bool isFlat;   ///< the surface is as good as plane around it
    bool isSmooth; ///< or bent, but without an edge
};

/// The point that lies best on the planes of all crossings: on the edge or in the corner when they have one. It stays
/// in the cube. Where the planes leave a choice, it is the point nearest to the middle of the crossings.
/// @param middle, half of the cube
[[nodiscard]] FittedVertex FitVertex(std::span<const Crossing> crossings, const Vector& middle, double half);

}
