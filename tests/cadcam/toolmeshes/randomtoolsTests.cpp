/*
 * Makes random tools of the kinds in a table and checks that their meshes are closed and stay
 * inside the room that the dimensions leave. A number seeds a Dice, the roll function of a kind
 * draws dimensions from it, and making the tool may fail with an exception if they do not fit
 * together. Accepted tools go to ExpectFits, which compares the mesh of vxToolMeshCreator with the
 * box from GetRoom; typed mills go through it once more with an inset. The trace names the kind
 * and the number, from which a failing tool can be made again.
 */
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>
#include <cadcam/tools/special/OpticDiamondFaces.h>
#include <cadcam/tools/turning/converttogeneric.h>

#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <random>

// Whatever tool passes its checks has closed meshes that fit it. For a long run with other tools each time:
// --gtest_filter=vxToolMeshCreator.FitsWhateverToolIsAccepted --gtest_shuffle --gtest_repeat=100

namespace
{

using namespace cadcam;
using Box = vx3dBoundingBox<double>;
using Tool = misc::vxAutoPointer<vxTool>;
using Units = measures::vxMeasurable::Units;

// Draws the dimensions of one tool from one seed. All draws share m_random, so one more draw, or
// another order, changes whatever is drawn after it and gives another tool for the same seed.
class Dice
{
public:
    explicit Dice(std::uint64_t seed) : m_random(seed) {}

    // The end itself is never drawn, and it must not be 0, as it divides. Below(3) gives 0, 1 or
    // 2.
    std::uint32_t Below(std::uint32_t end) { return static_cast<std::uint32_t>(m_random() % end); }
    double Between(double least, double most) { return std::uniform_real_distribution(least, most)(m_random); }

    /// Often all, half or nothing, where shapes change.
    double PartOf(double whole)
    {
        // One draw in two takes a special value, so each of the three comes up about once in six.
        // An even draw would hardly ever hit them.
        const std::array special = {0.0, 0.5, 1.0};
        return whole * (Below(2) == 0 ? special[Below(3)] : Between(0, 1));
    }
    // One size in three is a whole number from 1 to 40. The others spread evenly over the powers
    // of ten from 0.1 to 100, so about as many fall between 0.1 and 1 as between 10 and 100.
    double Size() { return Below(3) == 0 ? Below(40) + 1 : std::pow(10, Between(-1, 2)); }
    double Angle(double least, double most)
    {
        // Rounding to steps of 5 can leave the range: 1.7 out of 1 to 180 becomes 0, and 88 out of
        // 0.1 to 89 becomes 90. It is up to the tool to accept or refuse these.
        return Below(2) == 0 ? std::round(Between(least, most) / 5) * 5 : Between(least, most);
    }
    MillCorner Corner(double largest) { return {PartOf(largest), CornerRadiusType{Below(3)}}; }

    // Everything scales with the diameter, so small and large tools get similar shapes. The
    // shoulder length adds to the flute length and cannot fall below it: a diameter of 10 gives
    // flutes from 0.5 to 50 and up to 50 more to the shoulder.
    MillBody Body(double diameter)
    {
        const double fluteLength = diameter * Between(0.05, 5);
        const double shoulderLength = fluteLength + diameter * PartOf(5);
        MillBody body = {.diameter = diameter,
                         .fluteLength = fluteLength,
                         .shoulderLength = shoulderLength,
                         .holder = vxHolderDefinition(diameter * Between(0.5, 5), diameter, Units::Metric),
                         .arbor = vxArborDefinition(diameter * Between(0.5, 3), diameter, Units::Metric),
                         .units = Units::Metric};
        // Half of the bodies get a shoulder of their own, thinner or thicker than the cutter. Its
        // second value lies between the flute length and the shoulder length and may equal either.
        if (Below(2) == 0)
            body.shoulder = vxShoulderDefinitionExtender(
                diameter * Between(0.2, 3), fluteLength + PartOf(shoulderLength - fluteLength), Units::Metric);
        return body;
    }

    // The type goes into the holder too, so that insert and holder agree. The hand is set after
    // SetDefaults, so the drawn one is the one that stays.
    InsertBody Insert(HolderInsertType type)
    {
        vxTurningSolidDefinitionParameters holder{.insertType = type, .holderType = Below(3)};
        holder.SetDefaults();
        holder.hand = Below(2) == 0 ? HolderHand::Left : HolderHand::Right;
        return {vxHolderDefinition(vxTurningSolidDefinition(holder)), Between(1, 8)};
    }

private:
    std::mt19937_64 m_random;
};

// Copies the tool behind a pointer to the base. Kind comes from the argument, which therefore
// needs its full type: passed as a base, only the base would be copied.
template <class Kind>
Tool Make(const Kind& tool)
{
    return misc::MakeAutoPointer<Kind>(tool);
}

/// @param size mostly the diameter
using Roll = Tool (*)(Dice& dice, double size);

// Serves the inserts that take the same two dimensions. The rolled size is not used: the diameter
// is 5 to 32 instead, and the other dimension is at most half of it.
template <class Kind, HolderInsertType Type>
Tool RollRegularInsert(Dice& dice, double /*size*/)
{
    const double diameter = dice.Between(5, 32);
    return Make(Kind(dice.Insert(Type), {dice.PartOf(diameter / 2), diameter}));
}

Tool RollAdvancedBarrel(Dice& dice, double size)
{
    const MillBody body = dice.Body(size);
    const double radius = size * dice.Between(0.5, 10);
    const auto flutes = BarrelFluteHeight{dice.Below(2)};
    const auto radial = BarrelRadialPosition{dice.Below(2)};
    // A height of the kind FluteLength is drawn three times as large, from 0.6 to 3 sizes instead
    // of 0.2 to 1.
    const double fluteHeight = size * dice.Between(0.2, 1) * (flutes == BarrelFluteHeight::FluteLength ? 3 : 1);
    // For a radial distance, position and profile radius add up to half the size: size 10 and
    // radius 20 give 5 - 20 = -15. The other kind takes the size itself.
    const double position = radial == BarrelRadialPosition::RadialDistance ? size / 2 - radius : size;
    return Make(vxBarrelAdvancedMill(
        {.fluteHeight = {flutes, fluteHeight, Units::Metric},
         .axialPosition = {BarrelAxialPosition{dice.Below(2)}, size * dice.Between(0.1, 1), Units::Metric},
         .radialPosition = {radial, position, Units::Metric},
         .profileRadius = radius,
         .corner = dice.Corner(size / 2),
         .shoulderLength = size * dice.Between(0.5, 5),
         .holder = body.holder,
         .arbor = body.arbor,
         .units = Units::Metric}));
}

Tool RollDrawnMill(Dice& dice, double size)
{
    std::vector<vxToolPartDefinition> parts;
    // The count is drawn once, from 0 to 3, and the comparison includes it, so there are one to
    // four parts.
    for (std::uint32_t count = dice.Below(4); parts.size() <= count;)
    {
        std::vector<vxTPoint2d<double>> points;
        double height = 0;
        // Two to five points, each higher than the one before, as the height grows by at least a
        // tenth of the size. Every part starts again at height 0.
        for (std::uint32_t corners = dice.Below(4) + 2; corners > 0; --corners, height += size * dice.Between(0.1, 1))
            points.push_back({size * dice.Between(0.1, 1), height});
        parts.push_back(vxCuttingPartDefinition(points, Units::Metric));
    }
    const MillBody body = dice.Body(size);
    return Make(vxGenericRevolvedTool(body.holder, body.arbor, vxToolShaft(parts), Units::Metric));
}

/// An insert whose last side may go on a little too far.
Tool RollDrawnInsert(Dice& dice, double size)
{
    std::vector<vxTPoint2d<double>> points;
    const std::uint32_t corners = dice.Below(5) + 3;
    for (std::uint32_t corner = 0; corner < corners; ++corner)
    {
        // A corner stays in the first 90 % of its own sector, so the corners go round in order and
        // no two coincide. With four corners the second lies between 90 and 171 degrees.
        const double angle = 360.0 * (corner + dice.Between(0, 0.9)) / corners;
        points.push_back({size * degrees::Cos(angle), size * degrees::Sin(angle)});
    }
    const vxTPoint2d<double> lastSide = points.front() - points.back();
    // Goes on from the first point in the direction of the last side, by at most 0.001. About once
    // in six the excess is 0, and the outline ends where it began.
    points.push_back(points.front() + (dice.PartOf(0.001) / GetLength(lastSide)) * lastSide);
    const vx2dContour<double> shank(vx2dPolyLine<double>({{0, 0}, {9, 0}, {9, 90}, {0, 90}, {0, 0}}));
    const vxContourTurningSolidDefinition holder(shank, 8, HolderHand::Left, ShankType::Rectangular, Units::Metric);
    return Make(vxContourTurningTool({vxHolderDefinition(holder), 2}, vx2dContour<double>(points)));
}

Tool RollSaw(Dice& dice, double size)
{
    // The straight length is drawn apart from the length, so it may exceed it.
    const vxChainSawTool::Blade blade = {.cornerRadius = dice.Between(0.01, 0.5) * size,
                                         .noseMode = dice.Below(2),
                                         .straightMode = dice.Below(2),
                                         .width = size,
                                         .length = size * dice.Between(2, 8),
                                         .straightLength = size * dice.Between(0.1, 8),
                                         .upperWidth = size * dice.Between(0.3, 2)};
    return Make(vxChainSawTool(
        {vxHolderDefinition(size, size, Units::Metric), size * dice.Between(0.01, 0.3), Units::Metric}, blade));
}

Tool RollOpticDiamond(Dice& dice, double size)
{
    const MillBody body = dice.Body(size);
    const vxOpticDiamondTool::Shape shape = {.radius = size,
                                             .includedAngle = dice.Angle(1, 90),
                                             .clearanceType = dice.Below(2),
                                             .clearanceAngle = dice.Angle(0, 60),
                                             .rakeAngle = dice.Angle(-90, 90),
                                             .tiltMode = dice.Below(3),
                                             .length = size * dice.Between(2, 20),
                                             .width = size * dice.Between(1, 10),
                                             .thickness = size * dice.Between(0.2, 2)};
    return Make(vxOpticDiamondTool(body.holder, body.arbor, shape, Units::Metric));
}

Tool RollSpeedShape(Dice& dice, double size)
{
    const MillBody body = dice.Body(size);
    const vxSpeedShapeTool::Dimensions dimensions = {.A = size,
                                                     .C = dice.PartOf(size / 2),
                                                     .D = size * dice.Between(0.1, 2),
                                                     .E = dice.Angle(0, 60),
                                                     .F = dice.Angle(0, 30),
                                                     .G = size * dice.Between(0.3, 10),
                                                     .H = size * dice.Between(0.1, 10)};
    return Make(vxSpeedShapeTool(body.holder, body.arbor, dimensions, Units::Metric));
}

// Limits may go beyond what a kind accepts, since refused dimensions are skipped, but some tries
// have to pass or the test fails for that kind. Lambdas without captures turn into the plain
// function pointers of Roll. A new kind is not tried until it has a row here.
const std::pair<const char*, Roll> Kinds[] = {
    {"drill", [](Dice& dice, double size) { return Make(vxDrill(dice.Body(size), dice.Angle(1, 180))); }},
    {"spot drill", [](Dice& dice, double size) { return Make(vxSpotDrill(dice.Body(size), dice.Angle(1, 180))); }},
    {"tap",
     [](Dice& dice, double size)
     { return Make(vxTapRH(dice.Body(size), {dice.Corner(2 * size), dice.Angle(1, 180), 0})); }},
    {"countersink",
     [](Dice& dice, double size) { return Make(vxCSink(dice.Body(size), dice.Corner(size / 2), dice.Angle(1, 180))); }},
    {"reamer", [](Dice& dice, double size) { return Make(vxReamer(dice.Body(size), dice.PartOf(1))); }},
    {"bore bar",
     [](Dice& dice, double size) { return Make(vxBoreBar(dice.Body(size), dice.Corner(size), dice.Angle(0.1, 30))); }},
    {"centre drill",
     [](Dice& dice, double size)
     {
         return Make(vxCtrDrill(dice.Body(size),
                                {dice.Angle(1, 180), dice.Angle(1, 180)},
                                {size * dice.Between(0.1, 1), dice.PartOf(3 * size)}));
     }},
    {"counterbore", [](Dice& dice, double size) { return Make(vxCntrBore(dice.Body(size))); }},
    {"end mill", [](Dice& dice, double size) { return Make(vxEndMill(dice.Body(size))); }},
    {"ball mill", [](Dice& dice, double size) { return Make(vxSpherMill(dice.Body(size))); }},
    {"bull mill", [](Dice& dice, double size) { return Make(vxBullMill(dice.Body(size), dice.PartOf(size / 2))); }},
    {"chamfer mill",
     [](Dice& dice, double size)
     {
         return Make(
             vxChamferMill(dice.Body(size), dice.Corner(2 * size), {dice.Angle(0.1, 89), size * dice.Between(1, 4)}));
     }},
    {"face mill",
     [](Dice& dice, double size)
     {
         return Make(
             vxFaceMill(dice.Body(size), dice.Corner(2 * size), {dice.Angle(0.1, 90), size * dice.Between(1, 4)}));
     }},
    {"slot mill", [](Dice& dice, double size) { return Make(vxSlotMill(dice.Body(size), dice.Corner(size / 2))); }},
    {"radius mill", [](Dice& dice, double size) { return Make(vxRadMill(dice.Body(size), dice.PartOf(size))); }},
    {"dovetail mill",
     [](Dice& dice, double size)
     { return Make(vxDoveMill(dice.Body(size), dice.Corner(size / 2), dice.Angle(0.1, 80))); }},
    {"taper mill",
     [](Dice& dice, double size)
     { return Make(vxTaperMill(dice.Body(size), dice.Corner(size / 2), dice.Angle(0.1, 80))); }},
    {"lollipop mill",
     [](Dice& dice, double size) { return Make(vxLolMill(dice.Body(size), size * dice.Between(0.1, 1))); }},
    {"convex-tip mill",
     [](Dice& dice, double size)
     {
         return Make(vxConvexTipMill(dice.Body(size),
                                     {dice.PartOf(size / 2), size * dice.Between(0.4, 4), dice.PartOf(size / 2)}));
     }},
    {"lens mill",
     [](Dice& dice, double size)
     { return Make(vxBarrelLensMill(dice.Body(size), {dice.PartOf(size / 2), size * dice.Between(0.4, 4)})); }},
    {"barrel mill",
     [](Dice& dice, double size)
     {
         return Make(vxBarrelMill(dice.Body(size),
                                  {size * dice.Between(0.2, 1), dice.PartOf(size / 2), size * dice.Between(0.4, 10)}));
     }},
    {"advanced barrel mill", RollAdvancedBarrel},
    {"tangent barrel mill",
     [](Dice& dice, double size)
     {
         return Make(
             vxBarrelTangentMill(dice.Body(size), {size * dice.Between(0.01, 0.5), size * dice.Between(0.5, 10)}));
     }},
    {"taper barrel mill",
     [](Dice& dice, double size)
     {
         return Make(vxBarrelTaperMill(dice.Body(size),
                                       {dice.Angle(1, 50),
                                        size * dice.Between(0.01, 0.5),
                                        size * dice.Between(0.5, 50),
                                        size * dice.Between(0.01, 0.5)}));
     }},
    {"drawn mill", RollDrawnMill},
    {"wire",
     [](Dice& dice, double size) { return Make(vxWireTool(size, dice.Size(), Units::Metric, dice.Below(2) == 0)); }},
    {"triangle", RollRegularInsert<vxTriangleTurningTool, HolderInsertType::Triangle>},
    {"square", RollRegularInsert<vxSquareTurningTool, HolderInsertType::Square>},
    {"pentagon", RollRegularInsert<vxPentagonalTurningTool, HolderInsertType::Pentagonal>},
    {"hexagon", RollRegularInsert<vxHexagonalTurningTool, HolderInsertType::Hexagonal>},
    {"octagon", RollRegularInsert<vxOctagonalTurningTool, HolderInsertType::Octagonal>},
    {"disc",
     [](Dice& dice, double)
     { return Make(vxRoundTurningTool(dice.Insert(HolderInsertType::Round), dice.Between(5, 32))); }},
    {"diamond",
     [](Dice& dice, double)
     {
         const double diameter = dice.Between(5, 32);
         return Make(vxDiamondTurningTool(dice.Insert(HolderInsertType::Diamond),
                                          {dice.PartOf(diameter / 2), diameter, dice.Angle(10, 90)}));
     }},
    {"parallelogram",
     [](Dice& dice, double)
     {
         const double width = dice.Between(2, 32);
         return Make(
             vxParallelogramTurningTool(dice.Insert(HolderInsertType::Parallelogram),
                                        {dice.PartOf(width / 2), dice.Angle(10, 90), width, dice.Between(5, 32)}));
     }},
    {"groove",
     [](Dice& dice, double)
     {
         const GrooveInsert insert = {.grooveType = dice.Below(5),
                                      .cornerRadius = dice.PartOf(2),
                                      .A = dice.Between(5, 30),
                                      .B = dice.Between(1, 6),
                                      .C = dice.Between(2, 20),
                                      .D = dice.Between(1, 12),
                                      .E = dice.Angle(0, 60)};
         return Make(vxGrooveTurningTool(dice.Insert(HolderInsertType::Groove), insert));
     }},
    {"drawn insert", RollDrawnInsert},
    {"saw", RollSaw},
    {"optic diamond", RollOpticDiamond},
    {"speed shape", RollSpeedShape}};

// --- Where the shaft of a tool may be

double GetWidth(const vxTypedRevolvedTool& mill)
{
    // This is the widest that the shaft may get, not its exact width. Cutter and shoulder both
    // count, as either may be the wider one; kinds that widen above their tip are treated below.
    const double usual = std::max(mill.GetDiameter(), mill.GetShoulderDefinition().GetShoulderDiameter());
    return VisitRevolvedTool(
        mill,
        [&](const vxTaperMill& taper)
        {
            // With a shoulder of its own the flank widens up to the end of the cutting part,
            // otherwise along the whole shaft. Diameter 10, an end at 20 and 45 degrees give 10 +
            // 2 * 20 * 1 = 50.
            const double flankEnd = taper.HasCustomShoulder() ? taper.GetCuttingPartLength() : taper.GetShaftLength();
            return std::max(usual, taper.GetDiameter() + 2 * flankEnd * degrees::Tan(taper.GetTaperAngle()));
        },
        [&](const vxRadMill& mill) { return usual + 2 * mill.GetCornerRadius(); },
        [&](const vxChamferMill& chamfer) { return std::max(usual, chamfer.GetOutsideDiameter()); },
        [&](const vxFaceMill& face) { return std::max(usual, face.GetOutsideDiameter()); },
        [&](const vxRevolvedTool&) { return usual; });
}

// Works out the box that the shaft must stay in, mostly from the dimensions and without the mesh.
// The overload for vxTool takes the kinds that no other one matches and relies on the tool's own
// box.
Box GetRoom(const vxTool& tool)
{
    return VisitTool(
        tool,
        [](const vxGenericRevolvedTool& drawn) { return drawn.GetBoundingBox(ToolParts::Shaft); },
        [](const vxTypedRevolvedTool& mill)
        {
            const double radius = GetWidth(mill) / 2;
            return Box{{-radius, -radius, 0}, {radius, radius, mill.GetShaftLength()}};
        },
        [](const vxTypedExtrudedTool& insert)
        {
            constexpr double LastSide = 1e-3; // may end there
            Box box = ConvertToGenericExtrudedTool(insert, 1e-4).GetBoundingBox(ToolParts::Shaft);
            // RollDrawnInsert may carry the last side this far past the first corner, in whatever
            // direction that side has, so the box grows on all sides.
            box.Inflate({LastSide, LastSide, LastSide});
            return box;
        },
        [](const vxChainSawTool& saw)
        {
            // A blade may be wider at either end, so the larger width counts for the whole length.
            const double x = std::max(saw.GetBladeUpperWidth(), saw.GetBladeWidth()) / 2;
            const double y = saw.GetBladeThickness() / 2;
            return Box{{-x, -y, 0}, {x, y, saw.GetBladeLength()}};
        },
        [](const vxOpticDiamondTool& diamond)
        {
            const auto& shape = diamond.GetShape();
            // With a positive rake the front lies at negative x while the edge still begins at x =
            // 0, hence the maximum with 0 below. The thickness is measured backwards from the
            // front.
            const double front = OpticDiamondFaces(shape).clearance.GetCentre().x;
            return Box{{front - shape.thickness, -shape.width / 2, 0},
                       {std::max(front, 0.0), shape.width / 2, shape.length}};
        },
        [](const vxSpeedShapeTool& tool)
        {
            const auto& size = tool.GetDimensions();
            // Leaning flanks are widest at the height D: A = 10, D = 5 and E = 45 give half a
            // width of 5 + 5 = 10.
            const double y = size.A / 2 + size.D * degrees::Tan(size.E);
            return Box{{-size.H, -y, 0}, {0, y, size.D}};
        },
        [](const vxTool& other) { return other.GetBoundingBox(ToolParts::Shaft); });
}

// Checks one tool with one inset. The room is only an outer limit, so a mesh that is too small
// still passes as long as its shaft has some volume. The chord tolerance is 0.2 % of the room's
// diagonal, which suits tiny and huge tools alike.
void ExpectFits(const vxTool& tool, double inset)
{
    const Box room = GetRoom(tool);
    const vxTPoint3d<double> size = room.max - room.min;
    const double tolerance = 2e-3 * GetLength(size);
    const vxToolMeshCreator creator(tool, {.chordTolerance = tolerance, .inset = inset});
    EXPECT_TRUE(tests::IsWatertight(creator.GetMesh(ToolParts::All)));
    // The shaft is meshed by itself as well, since the room covers neither arbor nor holder.
    const vxTMesh<float> shaft = creator.GetMesh(ToolParts::Shaft);
    EXPECT_TRUE(tests::IsWatertight(shaft));
    EXPECT_GT(tests::GetVolume(shaft), 0);

    const Box box = {vxTPoint3d<double>(shaft.GetBoundingBox().min), vxTPoint3d<double>(shaft.GetBoundingBox().max)};
    // The mesh is in float, so its corners may miss the limits by rounding, and more so the larger
    // the tool is.
    const double noise = 1e-5 * GetLength(size);
    for (const auto axis : Axes<vxTPoint3d<double>>)
    {
        EXPECT_GE(box.min.*axis, room.min.*axis - noise);
        EXPECT_LE(box.max.*axis, room.max.*axis + noise);
    }
}

/// Some kinds tell it when the inset leaves no room for their corner.
void ExpectFitsWithInset(const vxRevolvedTool& tool)
{
    // An exception passes if its error code is 0. Another code fails the test with its message,
    // and the remaining tools are still tried.
    try
    {
        ExpectFits(tool, 1e-3 * tool.GetDiameter());
    }
    catch (const misc::vxException& failed)
    {
        EXPECT_EQ(failed.GetErrorCode(), 0) << failed.GetMessage().ToAscii();
    }
}

TEST(vxToolMeshCreator, FitsWhateverToolIsAccepted)
{
    constexpr std::uint64_t Tries = 60;
    // The seed of Google Test counts only with --gtest_shuffle; otherwise the run is 0 and the
    // numbers are the same every time. Multiplying by Tries keeps the runs apart: run 0 takes 0 to
    // 59, run 3 takes 180 to 239.
    const int run = GTEST_FLAG_GET(shuffle) ? testing::UnitTest::GetInstance()->random_seed() : 0;
    const std::uint64_t seed = static_cast<std::uint64_t>(run) * Tries;
    for (const auto& [name, roll] : Kinds)
    {
        int accepted = 0;
        for (std::uint64_t number = seed; number < seed + Tries; ++number)
        {
            // The parentheses make a string of the blank and the number first, as two character
            // pointers cannot be added.
            SCOPED_TRACE(name + (" " + std::to_string(number)));
            // Each number gets a new Dice, so no tool depends on those before it.
            Dice dice(number);
            Tool tool;
            // Exceptions are forgiven here only while the tool is made. Meshing stands outside
            // this block, so a tool that is accepted but cannot be meshed fails the test.
            try
            {
                tool = roll(dice, dice.Size());
            }
            catch (const misc::vxException&) // the checks refuse such dimensions
            {
                continue;
            }
            ++accepted;
            EXPECT_NO_THROW(ExpectFits(*tool, 0));
            // Typed mills are tried with an inset as well; the second lambda takes the other kinds
            // and does nothing.
            VisitTool(*tool, [](const vxTypedRevolvedTool& mill) { ExpectFitsWithInset(mill); }, [](const vxTool&) {});
        }
        // Without this, a kind whose dimensions were all refused would pass untested.
        EXPECT_GT(accepted, 0) << name;
    }
}

} // namespace
