/*
 * Tests the two steps in which the adjuster decides. CheckApplicability takes a job or turns it
 * down, judged by its stock, its number of moves and its tools; ComputeAdjustment derives a factor
 * from the share of the stock that the traces of the tools sweep. Both report through a
 * vxAdjustmentInfo, where -1 stands for a figure that has not been measured. The stock consists of
 * flat blocks, so the expected shares can be read from their x ranges. The last test replaces some
 * of the default settings from a file.
 */
#include <verifierutil/vxvPrecisionAutoAdjuster.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <platform/path.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace VerifierUtil
{

// GoogleTest finds this function through the namespace of its argument, so it stands in
// VerifierUtil itself and not in the unnamed namespace below.
void PrintTo(vxvPrecisionAutoAdjuster::Verdict verdict, std::ostream* out)
{
    *out << "verdict " << static_cast<std::int32_t>(verdict);
}

namespace
{

using Adjuster = vxvPrecisionAutoAdjuster;
using Verdict = Adjuster::Verdict;
using Info = Adjuster::vxAdjustmentInfo;
using Trace = Adjuster::Trace;
using Point = cadcam::vxTPoint3d<float>;
using Mesh = cadcam::vxTMesh<float>;

constexpr auto Metric = measures::vxMeasurable::Units::Metric;

/// Stands on the table.
struct Block
{
    float left;
    float right;
    float height;
};

/// Side by side, from y = 0 to 100. Each face has so many stripes.
Adjuster::Mesh MakeStock(const std::vector<Block>& blocks, int stripes = 1)
{
    // A block gets a top and a bottom but no side walls, with two triangles to a stripe, so 4 *
    // stripes in all. 2500 stripes make 10,000 triangles, and 2501 make 10,004.
    std::vector<Point> points;
    std::vector<cadcam::MeshTriangle<float>> triangles;
    const auto addFace = [&](const Block& block, float height, float up)
    {
        for (int i = 0; i < stripes; ++i)
        {
            const float front = 100 * static_cast<float>(i) / static_cast<float>(stripes);
            const float back = 100 * static_cast<float>(i + 1) / static_cast<float>(stripes);
            // Index of the stripe's first corner, read before the four points are added. Stripes
            // share no points.
            const auto first = static_cast<std::uint32_t>(points.size());
            points.insert(points.end(),
                          {{block.left, front, height},
                           {block.right, front, height},
                           {block.right, back, height},
                           {block.left, back, height}});
            triangles.push_back({.points = {first, first + 1, first + 2}, .normals = {}, .normal = {0, 0, up}});
            triangles.push_back({.points = {first, first + 2, first + 3}, .normals = {}, .normal = {0, 0, up}});
        }
    };
    for (const Block& block : blocks)
    {
        addFace(block, block.height, 1);
        addFace(block, 0, -1);
    }
    return misc::MakeAutoPointer<Mesh>(std::move(points), std::move(triangles), Metric);
}

// Measures 100 by 100, so a strip of width 1 along its whole length is a hundredth of its area.
const Adjuster::Mesh Plate = MakeStock({{0, 100, 10}});

TEST(VerifierPrecisionAutoAdjuster, TellsWhichJobsAreSuitable)
{
    const misc::vxAutoPointer<cadcam::vxTool> mill = misc::MakeAutoPointer<cadcam::vxEndMill>();
    const misc::vxAutoPointer<cadcam::vxTool> wire =
        misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 180, measures::vxUnitsFactory::Metric, true);
    // Some cases stand on both sides of a limit: 10,000 and 10,004 triangles, 40,000 and 40,001
    // moves. The steps and the gap differ in how much of the area lies at the top height: 81 % is
    // enough, while 75 % (0 to 40 and 65 to 100) and 50 % are not. One wire among the tools is
    // enough to turn the job down.
    const struct
    {
        const char* name;
        Adjuster::Mesh stock;
        std::uint32_t moves;
        Adjuster::Tools tools;
        Verdict verdict;
    } cases[] = {
        {"a plate", Plate, 40'000, {mill}, Verdict::Suitable},
        {"no stock", {}, 1, {mill}, Verdict::UnsuitableMesh},
        {"no triangles", misc::MakeAutoPointer<Mesh>(Metric), 1, {mill}, Verdict::UnsuitableMesh},
        {"just few enough triangles", MakeStock({{0, 100, 10}}, 2500), 1, {mill}, Verdict::Suitable},
        {"too many", MakeStock({{0, 100, 10}}, 2501), 1, {mill}, Verdict::UnsuitableMesh},
        {"a cube", MakeStock({{0, 100, 100}}), 1, {mill}, Verdict::MostlySides},
        {"many moves", Plate, 40'001, {mill}, Verdict::TooManyMoves},
        {"a low step", MakeStock({{0, 81, 10}, {81, 100, 5}}), 1, {mill}, Verdict::Suitable},
        {"a step in the middle", MakeStock({{0, 50, 10}, {50, 100, 5}}), 1, {mill}, Verdict::NotFlat},
        {"a gap", MakeStock({{0, 40, 10}, {65, 100, 10}}), 1, {mill}, Verdict::NotFlat},
        {"no tools", Plate, 1, {}, Verdict::NoTools},
        {"a wire", Plate, 1, {mill, wire}, Verdict::UnsupportedTools},
    };
    for (const auto& [name, stock, moves, tools, verdict] : cases)
    {
        Info info;
        EXPECT_EQ(Adjuster(stock, moves).CheckApplicability(tools, info), verdict == Verdict::Suitable) << name;
        EXPECT_EQ(info.verdict, verdict) << name;
    }
}

TEST(VerifierPrecisionAutoAdjuster, MeasuresTheStock)
{
    // This job is turned down, having no tools and a step in the middle, but the figures of its
    // stock are filled in all the same.
    Info info;
    (void)Adjuster(MakeStock({{0, 50, 10}, {50, 100, 5}}), 1).CheckApplicability({}, info);
    EXPECT_EQ(info.triangles, 8);
    // The box around both blocks is 100 by 100 by 10. Its top has 10,000, and the top with one
    // side of each direction has 10,000 + 1,000 + 1,000 = 12,000. For the cube above this ratio
    // would be a third.
    EXPECT_FLOAT_EQ(info.nailsFromAbove, 10'000 / 12'000.F);
    EXPECT_NEAR(info.flatShare, 0.5F, 0.011F); // a line more or less runs along the step
    // The coverage comes from ComputeAdjustment, which has not run here.
    EXPECT_EQ(info.coverage, -1);
}

/// Over the middle of the plate, from x = 0 on.
Trace MakeSlot(float length, float width)
{
    // At z = 5 the tool is 5 below the top of the plate, so the move cuts.
    return {.diameter = width, .points = {{.position = {0, 50, 5}}, {.position = {length, 50, 5}}}};
}

TEST(VerifierPrecisionAutoAdjuster, ChoosesTheFactorByWhatTheToolsSweep)
{
    const Trace slot = MakeSlot(100, 20);
    Trace rapid = slot;
    // The flag speaks of the move that ends in this point. The slot's single move becomes a rapid
    // one, which sweeps nothing.
    rapid.points.back().isRapid = true;
    Trace plunge = slot;
    // Goes from z = 5 to -5 without moving in x or y, so the swept area is 0.
    plunge.points.back().position = {0, 50, -5};
    Trace detour = slot; // from the first half of the slot to the second
    // The last move is counted from (50, 50), where the last cut ended, and not from (100, 60),
    // where the rapid moves lead. That completes the slot, so the result is the same as for the
    // whole one.
    detour.points = {{.position = {0, 50, 5}},
                     {.position = {50, 50, 5}},
                     {.position = {50, 60, 5}, .isRapid = true},
                     {.position = {100, 60, 5}, .isRapid = true},
                     {.position = {100, 50, 5}}};
    // The more is swept, the smaller the factor. A slot 20 wide takes 20 of 100 rows of the plate
    // and about one more at its edge, hence 0.21. What is swept twice counts once. Without traces,
    // or with a tool whose diameter is 0, the plate counts as swept completely and the factor
    // stays at 1.
    const struct
    {
        const char* name;
        std::vector<Trace> traces;
        float coverage;
        float factor;
    } cases[] = {
        {"nothing", {}, 1, 1},
        {"a slot", {slot}, 0.21F, 3.75F},
        {"twice the same", {slot, slot}, 0.21F, 3.75F},
        {"a narrow one", {MakeSlot(100, 2)}, 0.04F, 4.25F},
        {"half of the plate", {MakeSlot(100, 50)}, 0.51F, 3.25F},
        {"all of it", {MakeSlot(100, 120)}, 1, 1},
        {"without touching it", {rapid}, 0, 4.25F},
        {"down in one place", {plunge}, 0, 4.25F},
        {"on from the last place where it cut", {detour}, 0.21F, 3.75F},
        {"a tool without diameter", {slot, MakeSlot(1, 0)}, 1, 1},
    };
    for (const auto& [name, traces, coverage, factor] : cases)
    {
        Info info;
        Adjuster(Plate, 1).ComputeAdjustment(traces, info);
        EXPECT_NEAR(info.coverage, coverage, 0.02F) << name; // a row of cells at each side
        EXPECT_EQ(info.factor, factor) << name;
    }
}

TEST(VerifierPrecisionAutoAdjuster, ReadsItsSettings)
{
    const tests::TemporaryFolder folder;
    const auto file = folder.Path() / "x.ini";
    const misc::vxstring path = platform::FromSystemPath(file.native());
    tests::WriteBytes(file,
                      "[verifier]\nprecautoadjustmentenable=2\nprecautoadjustmentrasterx=50\n"
                      "precautoadjustmentsecondadjustmentfactor=1.5\n"
                      "[broken]\nprecautoadjustmentmeshflatnesstreshold=\n");
    Adjuster adjuster(Plate, 1);
    adjuster.ReadSettings(path, u"verifier");
    // A value of 2 does not switch it on.
    EXPECT_FALSE(adjuster.GetSettings().isEnabled);
    EXPECT_EQ(adjuster.GetSettings().rasterX, 50);
    // What the file does not name keeps its default, here and for the area of the step below, even
    // though the factor of that same step is replaced.
    EXPECT_EQ(adjuster.GetSettings().rasterY, 100);
    EXPECT_EQ(adjuster.GetSettings().steps[1].area, 0.2F);
    EXPECT_EQ(adjuster.GetSettings().steps[1].factor, 1.5F);

    Info info;
    EXPECT_FALSE(adjuster.CheckApplicability({}, info));
    EXPECT_EQ(info.verdict, Verdict::Disabled);
    // That it is disabled is noticed before the stock is measured.
    EXPECT_EQ(info.triangles, -1);

    EXPECT_THAT([&] { adjuster.ReadSettings(path, u"broken"); }, tests::Raises(misc::codes::NoNumberInText));
}

} // namespace
} // namespace VerifierUtil
