#include <cadcam/tools/special/checkopticdiamond.h>
#include <cadcam/errors/raising.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/special/OpticDiamondFaces.h>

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

void CheckRanges(const Shape& shape)
{
    constexpr double Tolerance = 1e-12;
    Require(!(shape.radius < Tolerance), codes::NoseRadiusNotPositive);
    Require(!(shape.includedAngle < Tolerance || shape.includedAngle > 90 - Tolerance), codes::IncludedAngleOutOfRange);
    Require(!(std::abs(shape.rakeAngle) > 90 - Tolerance), codes::RakeAngleOutOfRange);
    Require(!(shape.clearanceAngle < 0 || shape.clearanceAngle > 90 - Tolerance), codes::ClearanceAngleOutOfRange);
    Require(!(shape.length <= 0 || shape.width <= 0 || shape.thickness <= 0), codes::OpticDiamondSizeNotPositive);
}

Point GetCommonPoint(const Plane& a, const Plane& b, const Plane& c)
{
    const std::optional<Point> point = IntersectThreePlanes(a, b, c);
    if (!point)
        ThrowAt(u"intersect::vxPlaneIntersector<double>::IntersectThreePlanes", u"failed");
    return *point;
}

void CheckFaces(const Shape& shape)
{
    const OpticDiamondFaces faces(shape);
    const Plane edgeEnd = faces.clearance.GetPlaneAcross(-shape.includedAngle);
    const Plane flank = faces.clearance.GetTangentPlane(-shape.includedAngle);
    const bool isTilted = shape.tiltMode != 0;

    Require(!(-shape.width / 2 > GetCommonPoint(faces.front, faces.edgeLevel, flank).y), codes::RakePlaneTooWide);
    Require(!(GetCommonPoint(faces.back, flank, faces.left).z > shape.length), codes::SlantPlaneMeetsTop);

    const double fallToBack = misc::TanDeg(shape.clearanceAngle) * faces.back.GetOffset();
    const double backRadius = shape.clearanceType == 0 ? shape.radius - fallToBack : shape.radius;
    const double sectionAtBack = isTilted ? -fallToBack : 0;
    Require(!(backRadius < 0), codes::BackCurveDegenerated);
    Require(!(-backRadius > sectionAtBack), codes::BackCurveFlattened);

    constexpr std::uint32_t InvalidTool = codes::InvalidTool;
    Require(!(GetCommonPoint(faces.back, faces.edgeLevel, flank).y > sectionAtBack), InvalidTool);
    const std::optional<Point> edge =
        faces.clearance.Intersect(GetCommonPoint(faces.edgeLevel, faces.front, faces.section),
                                  Cross(faces.rakeFace.GetNormal(), faces.section.GetNormal()));
    Require(edge && !(-faces.back.GetOffset() > edge->z), InvalidTool);
    if (isTilted)
        Require(!(GetCommonPoint(faces.top, faces.front, faces.section).y > shape.width / 2), InvalidTool);
    Require(!(GetCommonPoint(faces.back, edgeEnd, flank).y > sectionAtBack), InvalidTool);
}

} // namespace

void CheckOpticDiamond(const Shape& shape)
{
    CheckRanges(shape);
    CheckFaces(shape);
}

} // namespace cadcam
