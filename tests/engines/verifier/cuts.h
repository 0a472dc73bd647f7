#pragma once

#include "Judge.h"

#include <engines/verifier/core/Stock.h>

/// A cube of 20 mm, from the origin upwards, and what is cut off it.
namespace cuts
{

constexpr double Side = 20;

using Poses = std::vector<vxRigidFrame>;
using verifier::Bodies;

[[nodiscard]] cadcam::vxTMesh<float> MakeCube();
[[nodiscard]] verifier::Stock MakeStock(double cell, unsigned threadCount);

/// Of the cutting part.
[[nodiscard]] Bodies MakeBodies(const cadcam::vxRevolvedTool& tool, double chordTolerance);

/// The same as triangles.
[[nodiscard]] Bodies MakeSolids(const cadcam::vxRevolvedTool& tool, double chordTolerance);

/// How deep a place lies in the uncut cube; below 0 outside.
[[nodiscard]] double GetDepthInCube(const verifier::Vector& place);

/// A point of the stock's lattice.
struct Vertex
{
    verifier::Vector place;
    float depth;
    std::uint32_t cause;

    bool operator==(const Vertex&) const = default;
};
[[nodiscard]] std::vector<Vertex> ReadVertices(const verifier::Stock& stock);

/// From each pose to the next.
/// @param bodies must outlive the cuts
[[nodiscard]] std::vector<verifier::Cut> MakeCuts(const Poses& poses, const Bodies& bodies);

}
