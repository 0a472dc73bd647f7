#pragma once

#include <engines/collision/core/Pose.h>

#include <cadcam/mesh/vxTMesh.h>

#include <random>

/// Meshes to be checked for collisions. All are closed and centred, and face outwards.
namespace shapes
{

using Mesh = cadcam::vxTMesh<float>;
using Random = std::mt19937_64;

[[nodiscard]] Mesh MakeBox(float x, float y, float z);
[[nodiscard]] Mesh MakeSphere(float radius, unsigned segments);
/// Along z.
[[nodiscard]] Mesh MakeCylinder(float radius, float height, unsigned segments);
[[nodiscard]] Mesh MakeTorus(float radius, float thickness, unsigned segments);
/// A cylinder with a bore along z.
[[nodiscard]] Mesh MakeTube(float innerRadius, float outerRadius, float height, unsigned segments);

/// Joins the lists, without uniting anything.
[[nodiscard]] Mesh Join(const Mesh& first, const Mesh& second);
[[nodiscard]] Mesh Move(Mesh mesh, float x, float y, float z);
[[nodiscard]] Mesh TurnInsideOut(const Mesh& mesh);

/// One of the shapes above, dented at random, from 8 to some hundred triangles, about as large as 1.
[[nodiscard]] Mesh MakeRandom(Random& random);

[[nodiscard]] double GetRandom(Random& random, double low, double high);
[[nodiscard]] collision::Vector GetRandomDirection(Random& random);
/// Turned by up to this angle about any axis, and moved by up to this distance.
[[nodiscard]] collision::Pose GetRandomPose(Random& random, double angle, double distance);
/// About an axis through the origin, as long as the angle.
[[nodiscard]] collision::Pose Rotate(const collision::Vector& rotation, const collision::Vector& position = {});

} // namespace shapes
