/*
 * Builds a triangle mesh from the turned copies of a profile. The copies are checked first, since
 * the code after that takes their first and last points and indexes one copy by the size of
 * another. The first copy decides which way the triangles face. A loop then joins each copy to the
 * next with a strip of triangles, and adds a fan round the axis for each cap.
 */
#include <cadcam/solidmeshes/vxMeshFactory.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cmath>

namespace vxMeshFactory
{
namespace
{

using cadcam::Revolution;
using cadcam::RevolutionAxis;
using cadcam::vxTPoint2d;
using cadcam::vxTPoint3d;

template <class T>
using Silhouettes = std::span<const cadcam::vx3dPolyLine<T>>;

template <class T>
void ValidateSilhouettes(Silhouettes<T> silhouettes)
{
    const auto require = [](bool isRight, const char16_t* fault)
    {
        if (!isRight)
            throw misc::vxException(0, misc::vxstring(u"vxMeshFactory::ValidateSilhouttes -> ") + fault);
    };
    // Must come first, as front() below needs a silhouette to exist.
    require(silhouettes.size() >= 2, u"Profile list must contain at least two profiles!");
    const std::size_t count = silhouettes.front().GetPoints().size();
    require(count > 0, u"Profiles must not be empty!");
    require(std::ranges::all_of(silhouettes, [&](const auto& other) { return other.GetPoints().size() == count; }),
            u"All profiles must contain the same number of points!");
}

/// A point on the axis, level with this one.
template <class T>
vxTPoint3d<T> GetCentre(const vxTPoint3d<T>& point, const Revolution& revolution)
{
    // With place (3, 4), an axis along Y runs through x = 3 and z = 4. The cast gives the centre
    // the same precision as the points around it.
    const vxTPoint2d<T> place = {static_cast<T>(revolution.place.x), static_cast<T>(revolution.place.y)};
    switch (revolution.axis)
    {
    case RevolutionAxis::X:
        return {point.x, place.x, place.y};
    case RevolutionAxis::Y:
        return {place.x, point.y, place.y};
    case RevolutionAxis::Z:
        return {place.x, place.y, point.z};
    }
    // Reached by a number cast to the enum that is none of its values.
    throw misc::vxException(0, u"Unknown axis of revolution");
}

/// Whether the profile has the solid on its left: then the volume that it sweeps is positive.
template <class T>
bool IsUpwards(const std::vector<vxTPoint3d<T>>& profile, const Revolution& revolution)
{
    // Adds up cone frustums of height h and radii a and b, without the factor pi / 3, which can't
    // change the sign. A cylinder of radius 2 that rises by 5 gives 5 * (4 + 4 + 4) = 60, and -60
    // when it runs down. In a ring, the outer side outweighs the inner one. A single point gives
    // 0, which counts as upwards.
    double volume = 0;
    for (std::size_t index = 1; index < profile.size(); ++index)
    {
        const vxTPoint3d<T> low = GetCentre(profile[index - 1], revolution);
        const vxTPoint3d<T> high = GetCentre(profile[index], revolution);
        const double a = GetLength(profile[index - 1] - low);
        const double b = GetLength(profile[index] - high);
        // Both centres share the two fixed coordinates, so the sum of the components below is the
        // signed height.
        const vxTPoint3d<T> rise = high - low; // along the axis
        volume += double(rise.x + rise.y + rise.z) * (a * a + a * b + b * b);
    }
    return volume >= 0;
}

} // namespace

template <class T>
cadcam::vxTMesh<T> CreateMeshFromSilhouettes(Silhouettes<T> silhouettes, std::uint32_t caps,
                                             measures::vxMeasurable::Units units, const Revolution& revolution)
{
    ValidateSilhouettes(silhouettes);
    const std::vector<vxTPoint3d<T>>& profile = silhouettes.front().GetPoints();
    const vxTPoint3d<T> start = GetCentre(profile.front(), revolution);
    const vxTPoint3d<T> end = GetCentre(profile.back(), revolution);

    // Copies turn from x to z about y, and so the other way round than about the other axes.
    const bool isTurned = revolution.axis == RevolutionAxis::Y;
    // Each of the three conditions flips the facing once, so two of them cancel out: an upward
    // profile about Y needs the swap, but not when it is to be inside out as well.
    const bool isOutwards = IsUpwards(profile, revolution) != (isTurned != revolution.isInsideOut);
    cadcam::vxContainerMeshDefines<T> loose(cadcam::vxTMesh<T>::DefaultPrecision);
    // Swapping the last two corners turns a triangle over. The calls below are written for an
    // upward profile about X or Z.
    const auto add = [&](const auto& a, const auto& b, const auto& c)
    { isOutwards ? loose.AddTriangle(a, b, c) : loose.AddTriangle(a, c, b); };
    for (std::size_t copy = 0; copy < silhouettes.size(); ++copy)
    {
        const std::vector<vxTPoint3d<T>>& here = silhouettes[copy].GetPoints();
        // The remainder leads from the last copy back to copy 0, which closes the turn.
        const std::vector<vxTPoint3d<T>>& next = silhouettes[(copy + 1) % silhouettes.size()].GetPoints();
        if ((caps & StartCap) != 0)
            add(start, next.front(), here.front());
        for (std::size_t point = 1; point < here.size(); ++point)
        {
            // These two triangles split a quadrilateral along the diagonal from next[point - 1] to
            // here[point]; both must use the same one, or they would overlap and leave a gap.
            add(here[point - 1], next[point - 1], here[point]);
            add(next[point - 1], next[point], here[point]);
        }
        if ((caps & EndCap) != 0)
            add(end, here.back(), next.back());
    }
    cadcam::vxTMesh<T> mesh(units);
    mesh.SetWelded(loose);
    return mesh;
}

// The template's body is in this source file, so other element types would compile against the
// header but fail to link.
template cadcam::vxTMesh<float> CreateMeshFromSilhouettes(Silhouettes<float>, std::uint32_t,
                                                          measures::vxMeasurable::Units, const Revolution&);
template cadcam::vxTMesh<double> CreateMeshFromSilhouettes(Silhouettes<double>, std::uint32_t,
                                                           measures::vxMeasurable::Units, const Revolution&);

} // namespace vxMeshFactory
