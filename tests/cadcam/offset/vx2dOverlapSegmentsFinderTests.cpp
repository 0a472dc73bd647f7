/*
 * Checks which parameter intervals of each curve remain once the stretches it shares with the
 * other curves are taken out. Each row of a table gives a list of curves and the intervals that
 * should be left, and one loop compares them with what GetNonOverlappingIntervals returns, curve
 * by curve in input order. Intervals are fractions of a curve from its start, so 0.5 is its
 * middle.
 */
#include <cadcam/curves/copygeometry.h>
#include <cadcam/offset/vx2dOverlapSegmentsFinder.h>

#include <gtest/gtest.h>

#include <vector>

namespace
{

using cadcam::vx2dOverlapSegmentsFinder::GetNonOverlappingIntervals;
using intersect::ParameterIntervals;
using Arc = cadcam::vx2dArc<double>;
using Curves = std::vector<boost::shared_ptr<cadcam::vx2dGeometry<double>>>;
using Line = cadcam::vx2dLine<double>;

template <class... Kinds>
Curves MakeCurves(const Kinds&... kinds)
{
    // The cast to the base class hands lines and arcs to CopyGeometry as one type, so both can go
    // into one list.
    return {cadcam::CopyGeometry<boost::shared_ptr>(static_cast<const cadcam::vx2dGeometry<double>&>(kinds))...};
}

TEST(OverlapSegmentsFinder, RemovesSharedStretchesFromBoth)
{
    constexpr double Tolerance = 1e-3;
    const ParameterIntervals whole = {{0, 1}};
    const struct
    {
        const char* name;
        Curves curves;
        // Holds one entry per curve, empty if nothing of it is left, but a single curve yields no
        // entries at all. The short line at (1, 1.0005) is about 3.5e-4 from the diagonal, inside
        // the tolerance, and its start projects to (1 + 1.0005) / 8 = 0.2500625 of the long one.
        std::vector<ParameterIntervals> left;
    } cases[] = {
        {"a single curve", MakeCurves(Line({0, 0}, {1, 0})), {}},
        {"the same line twice", MakeCurves(Line({0, 0}, {2, 1}), Line({0, 0}, {2, 1})), {{}, {}}},
        {"a line and its way back", MakeCurves(Line({0, 0}, {2, 1}), Line({2, 1}, {0, 0})), {{}, {}}},
        {"partly on one line", MakeCurves(Line({0, 0}, {2, 0}), Line({1, 0}, {3, 0})), {{{0, 0.5}}, {{0.5, 1}}}},
        {"a common end", MakeCurves(Line({0, 0}, {2, 0}), Line({2, 0}, {3, 3})), {whole, whole}},
        {"a crossing", MakeCurves(Line({0, 0}, {2, 2}), Line({0, 2}, {2, 0})), {whole, whole}},
        {"a short line close to a long one",
         MakeCurves(Line({0, 0}, {4, 4}), Line({1, 1.0005}, {2, 2.0005})),
         {{{0, 0.2500625}, {0.5000625, 1}}, {}}},
        {"an arc and its chord", MakeCurves(Arc({0, 0}, 1, 0, 90), Line({1, 0}, {0, 1})), {whole, whole}},
        {"arcs of one circle", MakeCurves(Arc({0, 0}, 1, 0, 90), Arc({0, 0}, 1, 45, 90)), {{{0, 0.5}}, {{0.5, 1}}}},
        {"boxes that don't touch", MakeCurves(Line({0, 0}, {2, 0}), Line({0, 1e-4}, {2, 1e-4})), {whole, whole}},
    };
    for (const auto& [name, curves, left] : cases)
    {
        SCOPED_TRACE(name);
        const std::vector<ParameterIntervals> found = GetNonOverlappingIntervals(curves, Tolerance);
        ASSERT_EQ(found.size(), left.size());
        for (std::size_t curve = 0; curve < left.size(); ++curve)
        {
            ASSERT_EQ(found[curve].size(), left[curve].size());
            for (std::size_t i = 0; i < left[curve].size(); ++i)
            {
                EXPECT_NEAR(found[curve][i].start, left[curve][i].start, 1e-12);
                EXPECT_NEAR(found[curve][i].end, left[curve][i].end, 1e-12);
            }
        }
    }
}

} // namespace
