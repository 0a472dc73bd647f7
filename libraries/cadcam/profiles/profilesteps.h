#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <cstddef>

/// Steps on the way to a normed profile that the questions about profiles and their composition take, too.
namespace cadcam::vxRevolvedProfileNormalization
{

/// How far lines may run from the arcs of a profile where only its shape matters.
constexpr double ChordTolerance = 0.01F;

/// The profile with lines in the place of arcs. There are never millions of them, whatever the radius.
[[nodiscard]] vx2dPolyLine<double> PolygonizeProfile(const vx2dContour<double>& profile,
                                                     double chordTolerance = ChordTolerance);

enum class VerticalEnd
{
    Bottom,
    Top
};

/// The element that begins furthest left; among several, the one at that end. What lies within the tolerance counts as
/// the same place, and the later element wins.
[[nodiscard]] std::size_t FindLeftmostStart(const vx2dContour<double>& profile, VerticalEnd end, double tolerance);

/// Lets a closed profile begin there. Others stay as they are.
void StartLeftmost(vx2dContour<double>& profile, VerticalEnd end, double tolerance);

/// Whether the profile may get smaller when lines that run back along one another are removed.
enum class Shrinking
{
    Forbidden,
    Allowed
};

/// Leaves out lines that run back along the one before them.
void RemoveFolds(vx2dContour<double>& profile, double tolerance, Shrinking shrinking);

/// Removes folds, and makes one line of those that go straight on. No other contours stay inside.
void Simplify(vx2dContour<double>& profile, double tolerance, Shrinking shrinking);

/// What becomes of pieces that don't follow each other.
enum class Scattered
{
    Bridge, ///< lines lead from each to the next
    Compose ///< they are put together like the pieces of a tool
};

/// Lets every element begin exactly where the one before it ends, whatever their order and direction were.
void MakeContinuous(vx2dContour<double>& profile, double tolerance, Scattered scattered);

/// The same as Normalize for everybody. What composes pieces must only bridge them here, or both would go on for ever.
bool Normalize(vx2dContour<double>& profile, double tolerance, Scattered scattered);

} // namespace cadcam::vxRevolvedProfileNormalization
