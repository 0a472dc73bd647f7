/*
 * Rejects diamond shapes whose faces can't form a body. The order matters: CheckRanges and
 * CheckWedge keep the cosine by which ClearanceSurface divides above 0, so that CheckFaces can
 * build the faces and test where they meet. The first condition that fails decides which code is
 * thrown.
 */
#include <cadcam/tools/special/checkopticdiamond.h>
#include <cadcam/errors/raising.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/special/OpticDiamondFaces.h>
#include <cadcam/values/tolerances.h>

#include <misc/numbers/fasttrigonometry.h>

#include <cmath>

namespace cadcam
{

namespace
{

using Plane = vxPlane<double>;
using Point = vxTPoint3d<double>;
using Shape = vxOpticDiamondTool::Shape;

void Require(bool isRight, std::uint32_t errorCode)
{
    if (!isRight)
        throw vxcadcamException(errorCode);
}

// Each condition says what must hold, so that it fails for what is no number.

void CheckRanges(const Shape& shape)
{
    // Infinity is above 0, so it needs a test of its own.
    const auto isSize = [](double length) { return length > 0 && std::isfinite(length); };
    Require(shape.radius >= Rounding, codes::NoseRadiusNotPositive);
    Require(shape.includedAngle >= Rounding && shape.includedAngle <= 90 - Rounding, codes::IncludedAngleOutOfRange);
    Require(std::abs(shape.rakeAngle) <= 90 - Rounding, codes::RakeAngleOutOfRange);
    Require(shape.clearanceAngle >= 0 && shape.clearanceAngle <= 90 - Rounding, codes::ClearanceAngleOutOfRange);
    Require(isSize(shape.length) && isSize(shape.width) && isSize(shape.thickness), codes::OpticDiamondSizeNotPositive);
}

Point GetCommonPoint(const Plane& a, const Plane& b, const Plane& c)
{
    const std::optional<Point> point = IntersectThreePlanes(a, b, c);
    if (!point)
        ThrowAt(u"intersect::vxPlaneIntersector<double>::IntersectThreePlanes", u"failed");
    return *point;
}

/// A cylinder below the edge leaves nothing between itself and the rake face when it leans as far as that does.
void CheckWedge(const Shape& shape)
{
    // For a cylinder, clearance 50 with rake 40 is already refused. A cone is exempt because its
    // axis stays level.
    Require(shape.clearanceType == 0 || shape.clearanceAngle + shape.rakeAngle < 90, codes::RakePlaneTooWide);
}

void CheckFaces(const Shape& shape)
{
    const OpticDiamondFaces faces(shape);
    const Plane edgeEnd = faces.clearance.GetPlaneAcross(-shape.includedAngle);
    const Plane flank = faces.clearance.GetTangentPlane(-shape.includedAngle);
    const bool isTilted = shape.tiltMode != 0;

    // Radius 1, an included angle of 60, no rake and no clearance put this corner at y = -1 / sin
    // 60 = -1.155, so the width must be at least 2.31.
    Require(-shape.width / 2 <= GetCommonPoint(faces.front, faces.edgeLevel, flank).y, codes::RakePlaneTooWide);
    Require(GetCommonPoint(faces.back, flank, faces.left).z <= shape.length, codes::SlantPlaneMeetsTop);

    const double fallToBack = misc::TanDeg(shape.clearanceAngle) * faces.back.GetOffset();
    // With clearance 10, an offset of 5 and radius 1 a cone is left with 1 - 0.88 = 0.12 at the
    // back; an offset of 6 makes it negative. A tilted section lies at -0.88 there, beyond -0.12,
    // which counts as flattened.
    const double backRadius = shape.clearanceType == 0 ? shape.radius - fallToBack : shape.radius;
    const double sectionAtBack = isTilted ? -fallToBack : 0;
    Require(backRadius >= 0, codes::BackCurveDegenerated);
    Require(-backRadius <= sectionAtBack, codes::BackCurveFlattened);

    constexpr std::uint32_t InvalidTool = codes::InvalidTool;
    Require(GetCommonPoint(faces.back, faces.edgeLevel, flank).y <= sectionAtBack, InvalidTool);
    // The start lies on both the rake face and the section, so the line is where these meet. It
    // runs upwards, and Intersect takes the smaller t, which gives the lower crossing.
    const std::optional<Point> edge =
        faces.clearance.Intersect(GetCommonPoint(faces.edgeLevel, faces.front, faces.section),
                                  Cross(faces.rakeFace.GetNormal(), faces.section.GetNormal()));
    Require(edge && -faces.back.GetOffset() <= edge->z, InvalidTool);
    // Untilted, the section lies at y = 0, within any width, so just the tilted one needs this.
    if (isTilted)
        Require(GetCommonPoint(faces.top, faces.front, faces.section).y <= shape.width / 2, InvalidTool);
    Require(GetCommonPoint(faces.back, edgeEnd, flank).y <= sectionAtBack, InvalidTool);
}

} // namespace

void CheckOpticDiamond(const Shape& shape)
{
    CheckRanges(shape);
    CheckWedge(shape);
    CheckFaces(shape);
}

} // namespace cadcam
