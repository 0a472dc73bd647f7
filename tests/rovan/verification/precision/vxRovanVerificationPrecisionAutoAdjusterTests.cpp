/*
 * Tests how a wanted precision is divided by a factor found from a target mesh and the stock, and
 * how the findings are shown as rows of a sheet. The fixture loads a sample job into a simulated
 * mill; its tests hand the adjuster a plate as target, with the workpiece and stock found in the
 * machine. The sheet needs no machine: it gets made-up findings, and the second column of its rows
 * is compared as text.
 */
#include <rovan/verification/precision/vxRovanVerificationPrecisionAutoAdjuster.h>
#include <rovan/verification/precision/vxRovanVerificationPrecisionSheetFeeder.h>

#include <platform/path.h>

#include <tests/rovan/shell/Simulation.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace rovan
{
namespace
{

using Adjuster = vxRovanVerificationPrecisionAutoAdjuster;
using Sheet = vxRovanVerificationPrecisionSheetFeeder;
using Utility = VerifierUtil::vxvPrecisionAutoAdjuster;
using Point = cadcam::vxTPoint3d<float>;

/// From above, with its middle at the origin.
TargetGroup::Mesh MakePlate(float side)
{
    // The two triangles facing up make a square at z = 10, and the third runs from one edge of it
    // down to the origin, so the mesh reaches from z = 0 to 10. For a side of 120 the corners lie
    // at -60 and 60.
    const float end = side / 2;
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(
        std::vector<Point>{{-end, -end, 10}, {end, -end, 10}, {end, end, 10}, {-end, end, 10}, {0, 0, 0}},
        std::vector<cadcam::MeshTriangle<float>>{{.points = {0, 1, 2}, .normals = {}, .normal = {0, 0, 1}},
                                                 {.points = {0, 2, 3}, .normals = {}, .normal = {0, 0, 1}},
                                                 {.points = {0, 4, 1}, .normals = {}, .normal = {0, -1, 0}}},
        measures::vxMeasurable::Units::Metric);
}

/// A mill whose tool goes 190 mm over the stock, within a square of 100 mm.
class PrecisionAutoAdjuster : public testing::Test
{
protected:
    PrecisionAutoAdjuster() { m_simulation.Load(tests::sampleJobs[0]); }

    [[nodiscard]] TargetGroup GetGroup()
    {
        const auto& objects = m_simulation.shell.GetKinematicsProcessor().GetObjectMap();
        return {.magazine = {},
                .workpiece = vxRovanMachDef::GetObject<mkdPolygonalGeometry>(u"workpiece", objects),
                .stock = vxRovanMachDef::GetObject<mkdStockGeometry>(u"stock", objects),
                .initialStock = {}};
    }

    tests::Simulation m_simulation{"mill3"};
};

TEST_F(PrecisionAutoAdjuster, GoesByHowMuchOfTheStockIsCut)
{
    const struct
    {
        float side;
        float factor;
    } cases[] = {{1000, 4.25F}, {120, 4}};
    for (const auto& [side, factor] : cases)
    {
        Adjuster adjuster(m_simulation.shell, GetGroup(), MakePlate(side), u"none.ini", 0);
        EXPECT_TRUE(adjuster.CanAdjust());
        EXPECT_FLOAT_EQ(adjuster.AdjustPrecision(1, true), 1 / factor) << side << " mm";
    }
}

TEST_F(PrecisionAutoAdjuster, NeverDividesTwice)
{
    Adjuster adjuster(m_simulation.shell, GetGroup(), MakePlate(1000), u"none.ini", 0);
    // 0 asks for the usual precision, here 1000 / 400 = 2.5, which becomes about 0.588. The
    // adjuster remembers question and answer: given its own answer, it returns it unchanged with
    // true, and the earlier 0 with false.
    const float usual = adjuster.AdjustPrecision(0, true);
    EXPECT_FLOAT_EQ(usual, 2.5F / 4.25F) << "of 400 cells along the side";
    EXPECT_EQ(adjuster.AdjustPrecision(usual, true), usual);
    EXPECT_EQ(adjuster.AdjustPrecision(usual, false), 0);

    // 0.5 isn't the last answer, so it counts as a new wish and is divided, to about 0.118. From
    // then on false leads back to 0.5.
    const float own = adjuster.AdjustPrecision(0.5F, true);
    EXPECT_FLOAT_EQ(own, 0.5F / 4.25F);
    EXPECT_EQ(adjuster.AdjustPrecision(own, true), own);
    EXPECT_EQ(adjuster.AdjustPrecision(own, false), 0.5F);
}

TEST_F(PrecisionAutoAdjuster, LeavesTheSimulationWhereItStands)
{
    m_simulation.shell.GoToNextMove();
    // Empties the record of what the step itself reported, so that the last check sees just what
    // the adjuster causes.
    m_simulation.listener.Take();
    const double x = m_simulation.GetAxisValue(u"X");
    Adjuster adjuster(m_simulation.shell, GetGroup(), MakePlate(1000), u"none.ini", 0);
    (void)adjuster.AdjustPrecision(1, true);
    EXPECT_EQ(m_simulation.GetNciNr(), 2U);
    EXPECT_EQ(m_simulation.GetAxisValue(u"X"), x);
    EXPECT_EQ(m_simulation.listener.Take(), "");
}

std::vector<std::string> GetValues(Sheet& sheet)
{
    std::vector<std::string> values;
    for (const auto& row : sheet.GetSheet().rows)
        values.push_back(row[1].text.ToAscii());
    return values;
}

TEST(PrecisionSheetFeeder, TellsWhatWasFound)
{
    using Texts = std::vector<std::string>;
    Sheet sheet;
    sheet.SetInfo({}, {});
    EXPECT_EQ(GetValues(sheet),
              (Texts{"", "not analyzed.", "not analyzed.", "not analyzed.", "not analyzed.", "1", "0.000."}));
    EXPECT_EQ(sheet.GetSheet().rows[1][0].text, u"Stock triangles # (< 10000 ): ");
    EXPECT_EQ(sheet.GetSheet().rows[2][0].text, u"Nails in the top view (>70%): ");

    // Shares come in as fractions and are shown in per cent, 0.8333 as 83.3, and 2045 ms are shown
    // as 2.045.
    sheet.SetInfo({},
                  {.verdict = Utility::Verdict::Suitable,
                   .triangles = 12,
                   .nailsFromAbove = 0.8333F,
                   .flatShare = 1,
                   .coverage = 0.05F,
                   .factor = 4.25F,
                   .milliseconds = 2045});
    EXPECT_EQ(GetValues(sheet), (Texts{"Yes!", "12", "83.3", "100", "5", "4.25", "2.045"}));
}

} // namespace
} // namespace rovan
