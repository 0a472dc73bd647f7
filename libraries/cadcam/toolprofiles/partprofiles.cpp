#include <cadcam/toolprofiles/partprofiles.h>
#include <cadcam/curves/making/transforming.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/offset/offsetprofile.h>
#include <cadcam/profiles/vxRevolvedProfileComposition.h>
#include <cadcam/solids/visitsolid.h>

namespace cadcam
{

double GetTop(const vxTool& tool, ToolParts::Mask parts)
{
    const vx3dBoundingBox<double> box = tool.GetBoundingBox(parts);
    return box.IsInitialized() ? box.max.z : 0;
}

vx2dContour<double> MoveUp(const vx2dContour<double>& profile, double height)
{
    return TransformContour(profile, vxMatrix<double, 3, 3>({1, 0, 0, 0, 1, height, 0, 0, 1}));
}

vx2dContour<double> GetStandingProfile(const vxToolPartDefinition& part, double height,
                                       const OutlinePrecision& precision)
{
    return VisitSolid(
        part.GetSolid(),
        [&](const vxRevolvedSolidDefinition& solid)
        {
            return MoveUp(
                OffsetProfileContour(solid.GetProfile(),
                                     {.chordTolerance = precision.chordTolerance, .distance = precision.inset}),
                height);
        },
        [](const vxSolidDefinition&) { return vx2dContour<double>(); });
}

bool TryJoinProfile(vx2dContour<double>& composite, const vx2dContour<double>& piece)
{
    return vxRevolvedProfileComposition::AddProfile(composite, piece, ProfileGap);
}

void JoinProfile(vx2dContour<double>& composite, const vx2dContour<double>& piece)
{
    if (!TryJoinProfile(composite, piece))
        throw vxcadcamException(codes::CantConnectContours);
}

} // namespace cadcam
