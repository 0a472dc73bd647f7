/*
 * Answers how far a place is from a mesh and on which side of its surface it lies. The search
 * works on pairs of bodies, so the place is stood in for by a tiny triangle, made once and moved
 * to wherever somebody asks; the sign comes from a separate test of the inside. That test needs a
 * surface without gaps, so the constructor refuses other meshes.
 */
#include <engines/verifier/Target.h>
#include <engines/verifier/core/VerifierException.h>

#include <engines/collision/core/nearest.h>
#include <engines/collision/core/search.h>

#include <algorithm>
#include <limits>

namespace verifier
{
namespace
{

/// The distance between bodies can be asked for, and this one is as good as a point.
cadcam::vxTMesh<float> MakePoint()
{
    cadcam::MeshTriangle<float> triangle;
    triangle.points = {0, 1, 2};
    constexpr float size = 1e-6F;
    return {{{}, {size, 0, 0}, {0, size, 0}}, {triangle}, measures::vxUnitsFactory::Metric};
}

} // namespace

Target::Target(const cadcam::vxTMesh<float>& mesh) : m_body(mesh), m_point(MakePoint())
{
    if (!m_body.GetTree().HasInside() || m_body.HasOpenPieces())
        throw VerifierException(codes::OpenTarget);
}

double Target::GetDistance(const Vector& place) const
{
    // Without a limit, the search can't miss, and a single one is enough.
    const double distance = FindNearest(place, std::numeric_limits<double>::infinity()).distance;
    return IsInside(place) ? -distance : distance;
}

Target::Nearest Target::FindNearest(const Vector& place, double limit) const
{
    const collision::BodyPair pair(m_body.GetTree(), m_point.GetTree(), {cadcam::vxMatrix<double, 3, 3>(), place});
    constexpr double farAway = 1e12;
    constexpr double rounding = 1e-5; // also of the point, which has a size
    // Widened a little, so that a limit that is just the true distance doesn't miss it by
    // rounding: a limit of 2 becomes 2.00003. An infinite one is cut to farAway.
    auto nearest = collision::FindNearest(pair, std::min(farAway, limit * (1 + rounding) + rounding), 0);
    // A limit that was too small costs a second search, not the answer.
    if (!nearest)
        nearest = collision::FindNearest(pair, farAway, 0);
    const collision::Triangle& triangle = m_body.GetTree().GetTriangles()[nearest ? nearest->ids.first : 0];
    return {nearest ? nearest->distance : farAway,
            Facet({Vector(triangle[0]), Vector(triangle[1]), Vector(triangle[2])})};
}

}
