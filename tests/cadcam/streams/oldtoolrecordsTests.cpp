/*
 * Checks that tools in files of older versions are still read with the right values. Helpers build
 * the bytes of one tool for a version and leave out the fields it doesn't have; the tests read
 * them with FromBytes and mostly compare one number taken from the tool. Many cases stand in pairs
 * around a change of layout, with values that differ from the defaults, so a field that is skipped
 * or misread shows. A tool starts with a number for its kind, whose meaning depends on the
 * version.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/curverecords.h>
#include <cadcam/streams/meshrecords.h>
#include <cadcam/streams/toolrecords.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/turning/converttogeneric.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>
#include <tests/support/SampleTools.h>

#include <functional>

/// Tools as files of older versions have them, put together byte by byte.
namespace
{

using namespace cadcam;
using tests::FromBytes;
using tests::ToBytes;
using tests::ToolPointer;
using Version = std::uint32_t;
using Point = vxTPoint2d<double>;

constexpr std::size_t None = 0;
constexpr std::size_t One = 1;
constexpr int Millimetres = 1;

// An absent field becomes an empty string and adds nothing. The bytes are built in any case, since
// arguments are worked out before the call.
std::string If(bool isThere, const std::string& bytes)
{
    return isThere ? bytes : std::string();
}

/// Files know no units before.
std::string Units(Version version)
{
    return If(version >= 25, ToBytes(Millimetres));
}

std::string LineContour(const Point& start, const Point& end)
{
    return ToBytes(4, One, 1, 0, start, 0, end);
}

/// An arbor or a holder: a cylinder.
std::string Cylinder(Version version, double radius, double height)
{
    // The outline is only the outer side, a line at x = radius from y = 0 up to the height.
    const Point bottom{radius, 0};
    const Point top{radius, height};
    // Up to version 48 the outline is a 2 and two bare points; after that it is a contour. From 61
    // on the kind of solid, 0 for a revolved one, stands before it.
    if (version <= 48)
        return Units(version) + ToBytes(2, bottom, top);
    return Units(version) + If(version >= 61, ToBytes(0)) + LineContour(bottom, top);
}

/// What all mills have: 10 wide, with flutes of 20 and a shoulder of 40 that begins at 25 and is 8 wide; an arbor of 14
/// by 11 and a holder of 50 by 30.
std::string Body(Version version, double diameter = 10, double fluteLength = 20)
{
    // Up to version 22 the arbor is a diameter and a length, where 51 is the shoulder's 40 plus
    // the arbor's own 11. The holder changes one version earlier, so version 22 has two numbers
    // for the arbor and an outline for the holder.
    return ToBytes(diameter, fluteLength, 40.0) + (version <= 22 ? ToBytes(14.0, 51.0) : Cylinder(version, 7, 11)) +
           (version <= 21 ? ToBytes(50.0, 30.0) : Cylinder(version, 25, 30)) +
           If(version >= 131, ToBytes(Millimetres)) + If(version >= 130, ToBytes(8.0, 25.0));
}

/// The holder of an insert.
std::string TurningHolder(int insertType)
{
    vxTurningSolidDefinitionParameters values{.insertType = HolderInsertType(insertType)};
    values.SetDefaults();
    // SetDefaults runs after the type is set and fills these nine dimensions. The 12 written
    // before them is the height that tests look for, since a default holder is 10 high.
    const auto& [A, B, C, D, E, F, G, H, I] = values.dimensions;
    return ToBytes(Millimetres, 3, insertType, 0, 0, 0) + ToBytes(12.0, A, B, C, D, E, F, G, H, I);
}

/// What inserts have before the values of their kind; the thickness is 4.
std::string InsertHead(Version version, int insertType)
{
    // The 9s stand for values that later versions drop; the reader has to pass over them at their
    // exact width. In version 700, for instance, the order is units, thickness, four dropped
    // values, holder and one more dropped value.
    return If(version <= 746, ToBytes(Millimetres)) + ToBytes(4.0) + If(version <= 716, ToBytes(9.0, true, 9, 9)) +
           If(version >= 648, TurningHolder(insertType)) + If(version <= 915 && insertType != 8, ToBytes(9.0));
}

// Makes a getter a function from vxTool to double, so that all cases fit one table and flags read
// as 1 or 0. The cast throws std::bad_cast when the tool read is of another kind. Owner is apart
// from Kind because the getter may belong to a base class.
template <class Kind, class Owner, class Value>
std::function<double(const vxTool&)> Get(Value (Owner::*getter)() const)
{
    return [getter](const vxTool& tool) -> double { return (dynamic_cast<const Kind&>(tool).*getter)(); };
}

double GetShoulderDiameter(const vxTool& tool)
{
    return dynamic_cast<const vxTypedRevolvedTool&>(tool).GetShoulderDefinition().GetShoulderDiameter();
}
double GetShoulderBase(const vxTool& tool)
{
    return dynamic_cast<const vxTypedRevolvedTool&>(tool).GetShoulderDefinition().GetShoulderBaseLength();
}
double GetHolderHeight(const vxTool& tool)
{
    return tool.GetHolder().GetSolid().GetHeight();
}
double GetAll(const vxTool& tool)
{
    return tool.GetPartsLength(ToolParts::All);
}

struct Case
{
    const char* what;
    Version version;
    std::string bytes;
    std::function<double(const vxTool&)> get;
    double expected;
};

// An error raised in reading is reported with its case and the loop goes on, so one bad record
// doesn't hide those after it. A failed cast isn't caught here.
void Check(const std::vector<Case>& cases)
{
    for (const auto& [what, version, bytes, get, expected] : cases)
    {
        SCOPED_TRACE(std::string(what) + " in version " + std::to_string(version));
        try
        {
            EXPECT_DOUBLE_EQ(get(*FromBytes<ToolPointer>(bytes, {.version = version})), expected);
        }
        catch (const misc::vxException& raised)
        {
            ADD_FAILURE() << testing::PrintToString(raised.GetMessageWithHistory());
        }
    }
}

TEST(OldToolRecord, HasFewerPartsOfAMill)
{
    std::vector<Case> cases;
    // Pairs such as 22 and 23 or 129 and 130 stand around a change in Units, Cylinder or Body. In
    // 697 this mill still has the number 8, and in 698 it has 10.
    for (const Version version : {3U, 21U, 22U, 23U, 24U, 25U, 48U, 49U, 60U, 61U, 129U, 130U, 131U, 697U})
    {
        const std::string mill = ToBytes(8) + Units(version) + Body(version);
        // Shoulder length, arbor and holder; the sum of 81 has to be the same however the version
        // writes them.
        cases.push_back({"arbor and holder", version, mill, GetAll, 40 + 11 + 30});
        // Without fields of its own, the shoulder is as wide as the mill, 10, and begins where the
        // flutes end, at 20.
        cases.push_back({"shoulder", version, mill, GetShoulderDiameter, version >= 130 ? 8.0 : 10.0});
        cases.push_back({"shoulder's base", version, mill, GetShoulderBase, version >= 130 ? 25.0 : 20.0});
    }
    cases.push_back({"new number", 698, ToBytes(10, Millimetres) + Body(698), GetShoulderDiameter, 8});
    // Version 921 has the old number 8 again, so the numbering doesn't simply change once with
    // rising versions.
    cases.push_back({"old number", 921, ToBytes(8, Millimetres) + Body(921), GetShoulderDiameter, 8});
    Check(cases);
}

TEST(OldToolRecord, HasFewerValuesOfAMill)
{
    // A missing pilot diameter comes out as 20 / 3, two thirds of the 10 in Body, and a missing
    // length as 5.
    const auto centreDrill = [](int kind, Version version, const std::string& pilot)
    { return ToBytes(kind, Millimetres, 118.0, 61.0) + pilot + Body(version); };
    const auto getDiameter = Get<vxCtrDrill>(&vxCtrDrill::GetPilotDiameter);
    const auto getLength = Get<vxCtrDrill>(&vxCtrDrill::GetPilotLength);
    const auto getChamfer = Get<vxReamer>(&vxReamer::GetTipChamferRatio);
    const auto getFlatness = Get<vxConvexTipMill>(&vxConvexTipMill::GetFlatnessRadius);
    const auto getNeck = Get<vxLolMill>(&vxLolMill::GetOutsideDiameter);
    // These 40 bytes stand between a barrel mill's own values and its body in versions 741 to 753.
    // If they weren't passed over, the whole body would be read from the wrong place.
    const std::string dropped = ToBytes(9.0, 9, 9, 9, 9.0, 9, 9.0);
    const auto barrel = [&](int kind, Version version)
    {
        return ToBytes(kind, Millimetres, 10.0, 1.0, 12.0) + If(version >= 741 && version <= 753, dropped) +
               Body(version, 20, 18);
    };
    // The number 6 is a dovetail mill in version 154 but a reamer in 822. Body writes a shoulder
    // base of 25 from version 130 on, yet 153 has to give 20, so the field is read past without
    // being used.
    const auto dove = [](Version version) { return ToBytes(6, Millimetres, 0.0, 5.0, 0) + Body(version); };
    // Here too Body writes a shoulder 8 wide, but in version 551 the result is the mill's own 10;
    // the 8 counts from 552.
    const auto slot = [](Version version) { return ToBytes(13, Millimetres, 0.0, 0) + Body(version); };
    const auto getTaper = Get<vxBarrelTaperMill>(&vxBarrelTaperMill::GetTaperAngle);

    // In version 1118 a taper barrel is its number alone and has the default angle 20; in 1119 its
    // fields follow, with 21. The centre drill and the reamer of version 921 lack fields that 832
    // and 823 have.
    Check({
        {"pilot's diameter", 728, centreDrill(1, 728, ""), getDiameter, 20.0 / 3},
        {"pilot's diameter", 729, centreDrill(1, 729, ToBytes(3.0)), getDiameter, 3},
        {"pilot's length", 831, centreDrill(1, 831, ToBytes(3.0)), getLength, 5},
        {"pilot's length", 832, centreDrill(1, 832, ToBytes(3.0, 4.0)), getLength, 4},
        {"pilot", 921, centreDrill(5, 921, ""), getLength, 5},
        {"chamfer", 822, ToBytes(6, Millimetres) + Body(822), getChamfer, 0},
        {"chamfer", 823, ToBytes(6, Millimetres) + Body(823) + ToBytes(0.2), getChamfer, 0.2},
        {"chamfer", 921, ToBytes(12, Millimetres) + Body(921), getChamfer, 0},
        {"flat disc", 286, ToBytes(21, Millimetres, 1.0, 12.0) + Body(286), getFlatness, 0},
        {"flat disc", 287, ToBytes(21, Millimetres, 1.0, 12.0, 2.0) + Body(287), getFlatness, 2},
        {"dropped values", 740, barrel(20, 740), GetShoulderDiameter, 8},
        {"dropped values", 741, barrel(20, 741), GetShoulderDiameter, 8},
        {"dropped values", 753, barrel(20, 753), GetShoulderDiameter, 8},
        {"dropped values", 754, barrel(20, 754), GetShoulderDiameter, 8},
        {"dovetail's shoulder", 153, dove(153), GetShoulderBase, 20},
        {"dovetail's shoulder", 154, dove(154), GetShoulderBase, 25},
        {"slot mill's shoulder", 551, slot(551), GetShoulderDiameter, 10},
        {"slot mill's shoulder", 552, slot(552), GetShoulderDiameter, 8},
        {"taper barrel", 1118, ToBytes(52), getTaper, 20},
        {"taper barrel", 1119, ToBytes(52, 1, 21.0, 4.0, 500.0, 8.0) + Body(1119, 16), getTaper, 21},
        {"neck", 154, ToBytes(10, Millimetres) + Body(154, 20), getNeck, 14},
        {"neck", 155, ToBytes(10, Millimetres, 7.5) + Body(155, 20), getNeck, 7.5},
    });
}

TEST(OldToolRecord, IsMendedAndSaysSo)
{
    // A neck wider than the shoulder widens the shoulder, from 8 to 9. Flutes shorter than half
    // the diameter are lengthened, from 20 to 22 for a diameter of 44. A neck of 0 becomes 8, as
    // wide as the shoulder.
    const auto lollipop = [](double neck, double diameter, double fluteLength)
    { return ToBytes(10, Millimetres, neck) + Body(301, diameter, fluteLength); };
    const auto getNeck = Get<vxLolMill>(&vxLolMill::GetOutsideDiameter);
    struct Mended
    {
        Version version;
        std::string bytes;
        std::function<double(const vxTool&)> get;
        double expected;
        std::vector<LostData> lostData;
    };
    // With this tip a mill 10 wide is widened to 12. One that is 12 wide already stays as it is,
    // and nothing is reported.
    const std::string taperMill = ToBytes(16, Millimetres, 6.0, 5.0, 1);
    using enum LostData;
    const Mended cases[] = {
        {32, taperMill + Body(32), Get<vxTaperMill>(&vxTaperMill::GetDiameter), 12, {TaperMillWidened}},
        {32, taperMill + Body(32, 12), Get<vxTaperMill>(&vxTaperMill::GetDiameter), 12, {}},
        {301, lollipop(9, 20, 20), GetShoulderDiameter, 9, {LolMillShoulderWidened}},
        {301, lollipop(7, 44, 20), Get<vxTool>(&vxTool::GetCuttingPartLength), 22, {LolMillFlutesLengthened}},
        {301, lollipop(0, 20, 20), getNeck, 8, {LolMillNeckWidened}},
        {301, lollipop(8, 20, 20), getNeck, 8, {}},
    };
    for (const auto& [version, bytes, get, expected, lostData] : cases)
    {
        // Each case has its own list, so reports of one tool don't run into the next; it has to
        // stay empty when nothing is mended.
        std::vector<LostData> found;
        EXPECT_EQ(get(*FromBytes<ToolPointer>(bytes, {.version = version, .lostData = &found})), expected);
        EXPECT_EQ(found, lostData);
        for (const LostData lost : found)
            EXPECT_FALSE(GetText(lost).empty());
    }
}

TEST(OldToolRecord, HasFewerValuesOfAnInsert)
{
    // Up to version 594 the number of the tool is all there is. The 11 is the inscribed circle and
    // differs from the default 10, so it shows whether the fields were read.
    const auto triangle = [](int kind, Version version)
    { return ToBytes(kind) + If(version >= 595, InsertHead(version, 0) + ToBytes(0.5, 11.0)); };
    const auto disc = [](int kind, Version version)
    { return ToBytes(kind) + If(version >= 601, InsertHead(version, 6) + ToBytes(11.0)); };
    // The number 31, a disc in version 648, is a groove insert in 915. Its insert type 8 has no
    // dropped value after the holder, while the other types have one up to 915.
    const auto groove = [](Version version)
    { return ToBytes(31) + InsertHead(version, 8) + ToBytes(0, 0.5, 8.0, 4.5, 5.0, 6.0, 0.0); };
    const auto getCircle = Get<vxTriangleTurningTool>(&vxTriangleTurningTool::GetInscribedCircleDiameter);
    const auto getDiameter = Get<vxRoundTurningTool>(&vxRoundTurningTool::GetDiameter);
    const std::string outline = LineContour({0, 0}, {3, 4}) + ToBytes(4.0);
    const std::string holder = ToBytes(Millimetres, 5) + ToBytes(4, None, 12.0, 0, 1);
    // A holder height of 10 means the default holder and 12 the one from the file. The outline
    // tool has no fields in version 914, an outline and a thickness in 918, and a holder as well
    // in 919.
    Check({
        {"triangle", 594, triangle(26, 594), getCircle, 10},
        {"triangle", 595, triangle(26, 595), getCircle, 11},
        {"disc", 600, disc(31, 600), getDiameter, 10},
        {"disc", 601, disc(31, 601), getDiameter, 11},
        {"disc", 921, ToBytes(31), getDiameter, 10},
        {"holder", 647, disc(31, 647), GetHolderHeight, 10},
        {"holder", 648, disc(31, 648), GetHolderHeight, 12},
        {"dropped values", 716, disc(27, 716), GetHolderHeight, 12},
        {"dropped values", 717, disc(27, 717), GetHolderHeight, 12},
        {"units", 746, disc(27, 746), GetHolderHeight, 12},
        {"units", 747, disc(27, 747), GetHolderHeight, 12},
        {"dropped value", 915, disc(27, 915), getDiameter, 11},
        {"dropped value", 916, disc(27, 916), getDiameter, 11},
        {"groove", 915, groove(915), GetHolderHeight, 12},
        {"outline", 914, ToBytes(49), GetHolderHeight, 0},
        {"outline's holder", 918, ToBytes(49) + outline, GetHolderHeight, 0},
        {"outline's holder",
         919,
         ToBytes(49) + outline + holder,
         Get<vxTypedExtrudedTool>(&vxTypedExtrudedTool::GetThickness),
         4},
    });
}

TEST(OldToolRecord, HasFewerValuesOfOtherTools)
{
    // Cutting part, shaft, arbor and holder in that order. From version 260 the first two form a
    // list: the count 2, then 0 before the cutting part and 1 before the shaft, which the next
    // Cylinder writes in either layout.
    const auto drawn = [](Version version)
    {
        const std::string parts = version >= 260 ? ToBytes(std::size_t{2}, 0) + Cylinder(version, 15, 4) + ToBytes(1)
                                                 : Cylinder(version, 15, 4);
        return Units(version) + parts + Cylinder(version, 4, 30) + Cylinder(version, 7, 11) +
               Cylinder(version, 25, 30) + If(version >= 1031, ToBytes(misc::vxstring(u"abc")));
    };
    const auto getNameLength = [](const vxTool& tool)
    { return double(dynamic_cast<const vxGenericRevolvedTool&>(tool).GetName().size()); };
    const auto extruded = [](Version version, bool hasArbor)
    {
        return ToBytes(Millimetres) + Cylinder(version, 15, 4) + If(hasArbor, Cylinder(version, 7, 11)) +
               Cylinder(version, 25, 30);
    };
    // Gives 0 unless the holder is a mesh, which it becomes when the file has an arbor too. Its
    // height is then the holder's 30 less 0.01 at either end, 29.98; the arbor's 11 doesn't add to
    // it.
    const auto getTriangles = [](const vxTool& tool)
    {
        const vxSolidDefinition& solid = tool.GetHolder().GetSolid();
        return solid.GetKind() == SolidKind::Mesh ? tool.GetHolder().GetBoundingBox(tests::Metric).GetSizeZ() : 0;
    };
    const auto getPartCount = [](const vxTool& tool)
    { return double(dynamic_cast<const vxGenericTool&>(tool).GetParts().size()); };
    // The length is a float in version 1025 and a double in 1026. 9.1 has no exact float, so the
    // comparison fails if the value goes through one.
    const auto getWireLength = Get<vxWireTool>(&vxWireTool::GetLength);
    const auto getWireFlag = Get<vxWireTool>(&vxWireTool::GetFlag);
    const auto getThickness = Get<vxSawingTool>(&vxSawingTool::GetBladeThickness);
    const std::string chainSaw = ToBytes(20.0, 0, 1, 100.0, 6.0, 500.0, 300.0, 80.0);
    // The radius comes first, 0.6 against the default 0.5. The holder stands before the arbor
    // here, unlike in drawn.
    const std::string diamond = ToBytes(0.6, 60.0, 0, 25.0, -15.0, 0, 4.0, 2.0, 1.0);
    const auto getRadius = [](const vxTool& tool)
    { return dynamic_cast<const vxOpticDiamondTool&>(tool).GetShape().radius; };
    const auto getH = [](const vxTool& tool) { return dynamic_cast<const vxSpeedShapeTool&>(tool).GetDimensions().H; };
    // The 8 is H, which is there from version 1073; in 1072 it has to come out as 2.2, which isn't
    // among the bytes.
    const auto speedShape = [](Version version)
    {
        return ToBytes(48, Millimetres, 1.0, 2.0, 3.0) + ToBytes(4.0, 5.0, 6.0, 7.0) +
               If(version >= 1073, ToBytes(8.0)) + Cylinder(version, 25, 30) + Cylinder(version, 7, 11);
    };
    Check({
        {"shaft", 259, ToBytes(22) + drawn(259), GetAll, 4 + 30 + 11 + 30},
        {"shaft", 260, ToBytes(22) + drawn(260), GetAll, 4 + 30 + 11 + 30},
        {"name", 1030, ToBytes(30) + drawn(1030), getNameLength, 0},
        {"name", 1031, ToBytes(30) + drawn(1031), getNameLength, 3},
        {"arbor", 744, ToBytes(40) + extruded(744, false), getTriangles, 0},
        {"arbor", 745, ToBytes(40) + extruded(745, true), getTriangles, 29.98}, // drawn in by 0.01
        {"arbor", 899, ToBytes(40) + extruded(899, true), getTriangles, 29.98},
        {"arbor", 900, ToBytes(40) + extruded(900, false), getTriangles, 0},
        {"tool of any parts", 921, ToBytes(19) + extruded(921, true), getPartCount, 3},
        {"wire's flag", 598, ToBytes(23, Millimetres, 0.5F, 9.0F), getWireFlag, 1},
        {"wire's flag", 599, ToBytes(23, Millimetres, 0.5F, 9.0F, false), getWireFlag, 0},
        {"wire's length", 1025, ToBytes(41, Millimetres, 0.5F, 9.0F, false), getWireLength, 9},
        {"wire's length", 1026, ToBytes(41, Millimetres, 0.5, 9.1, false), getWireLength, 9.1},
        {"saw", 423, ToBytes(24), getThickness, 5},
        {"saw", 424, ToBytes(24, Millimetres, 6.0) + Cylinder(424, 25, 30), getThickness, 6},
        {"chain saw", 422, ToBytes(25, Millimetres), getThickness, 5},
        {"chain saw", 423, ToBytes(25, Millimetres) + chainSaw + Cylinder(423, 25, 30), getThickness, 6},
        {"diamond", 876, ToBytes(47), getRadius, 0.5},
        {"diamond",
         877,
         ToBytes(47, Millimetres) + diamond + Cylinder(877, 25, 30) + Cylinder(877, 7, 11),
         getRadius,
         0.6},
        {"speed shape", 876, ToBytes(48), getH, 0},
        {"speed shape", 1072, speedShape(1072), getH, 2.2},
        {"speed shape", 1073, speedShape(1073), getH, 8},
    });
}

/// A cutting part that stands on the holder of a drawn turning tool.
TEST(OldToolRecord, HasFewerValuesOfASolid)
{
    // The number of the tool and the arbor change with versions of their own, so they have to
    // follow the version even where only the solid is under test.
    const auto tool = [](const std::string& solid, Version version)
    {
        return ToBytes(version <= 697 ? 19 : 40, Millimetres) + solid +
               If(version >= 745 && version <= 899, Cylinder(version, 7, 11)) + Cylinder(version, 25, 30);
    };
    const auto getSolid = [](const vxTool& tool) -> const vxSolidDefinition&
    { return dynamic_cast<const vxGenericExtrudedTool&>(tool).GetCuttingPart().GetSolid(); };
    const auto getHeight = [&](const vxTool& tool) { return getSolid(tool).GetHeight(); };
    const auto getWidth = [&](const vxTool& tool) { return getSolid(tool).GetBoundingBox().GetSizeX(); };
    const auto getElements = [&](const vxTool& tool)
    { return double(GetRevolvedSolid(getSolid(tool)).GetProfile().GetElements().size()); };

    const vxTPoint3d<double> sweep{0, 0, 7};
    const vxTPoint3d<double> acrossZ{0, 0, 1};
    // A closed triangle 4 wide and 3 high. Its count is that of the 3 lines up to version 391 and
    // of the 4 points after. From 840 the axis of the plane stands before the sweep, and from 881
    // the polyline is wrapped in a contour of one element.
    const auto extruded = [&](Version version)
    {
        const std::vector<Point> corners = {{0, 0}, {4, 0}, {4, 3}, {0, 0}};
        std::string polyLine = ToBytes(5, corners.size() - (version <= 391 ? 1 : 0));
        for (const Point& corner : corners)
            polyLine += ToBytes(0, corner);
        return ToBytes(Millimetres, 1, One) + (version >= 881 ? ToBytes(4, One) + polyLine : polyLine) + ToBytes(0.0) +
               If(version >= 840, ToBytes(acrossZ)) + ToBytes(sweep);
    };
    // Shows how the plane was read: 7 is the length of the sweep, which lies along Y when no axis
    // is stored, and 3 is the height of the triangle when the axis is Z.
    const auto getSizeY = [&](const vxTool& tool) { return getSolid(tool).GetBoundingBox().GetSizeY(); };

    // Three lines that end at x = 5 and x = 6, away from the axis at x = 0. With two closing lines
    // added, version 365 has 3 + 2 = 5; the 3 of version 364 leaves room for just one of the
    // file's own lines.
    const std::string open = ToBytes(Millimetres, 0, 4, std::size_t{3}) + ToBytes(1, 0, Point{5, 0}, 0, Point{2, 0}) +
                             ToBytes(1, 0, Point{2, 0}, 0, Point{2, 9}) + ToBytes(1, 0, Point{2, 9}, 0, Point{6, 9});
    // Solids that are only a kind in the file get defaults, such as a wire 0 wide or a turning
    // holder 10 high. The mesh of version 300 has units and two zero counts, with no number before
    // them.
    Check({
        // Each solid gets a line from the axis at either end.
        {"closing lines", 364, tool(open, 364), getElements, 3},
        {"closing lines", 365, tool(open, 365), getElements, 5},
        {"polygon", 391, tool(extruded(391), 391), getSizeY, 7},
        {"polygon", 392, tool(extruded(392), 392), getSizeY, 7},
        {"plane", 839, tool(extruded(839), 839), getSizeY, 7},
        {"plane", 840, tool(extruded(840), 840), getSizeY, 3},
        {"outlines", 880, tool(extruded(880), 880), getSizeY, 3},
        {"outlines", 881, tool(extruded(881), 881), getSizeY, 3},
        {"wire", 835, tool(ToBytes(Millimetres, 4), 835), getWidth, 0},
        {"wire", 836, tool(ToBytes(Millimetres, 4, 2.0, 9.0, false), 836), getWidth, 2},
        {"turning holder", 647, tool(ToBytes(Millimetres, 3), 647), getHeight, 10},
        {"turning holder", 648, tool(TurningHolder(0), 648), getHeight, 12},
        {"contour turning holder", 918, tool(ToBytes(Millimetres, 5), 918), getHeight, 0},
        {"mesh", 300, tool(ToBytes(Millimetres, 2, Millimetres, None, None), 300), getHeight, 0},
    });
}

/// Arcs had no end points of their own, and what they work out misses those of the lines beside them.
TEST(OldToolRecord, HasInsertsWithGaps)
{
    // Written by hand because the current writer adds end points to arcs. Whatever isn't an arc
    // becomes a straight line, which suits outlines of lines and arcs.
    const auto write = [](const vx2dContour<double>& outline)
    {
        std::string bytes = ToBytes(4, outline.GetElements().size());
        for (const auto& element : outline.GetElements())
            if (const auto* const arc = dynamic_cast<const vx2dArc<double>*>(element.Get()))
                bytes += ToBytes(2, 0, arc->GetCenter(), arc->GetRadius(), arc->GetStartAngle(), arc->GetSweepAngle());
            else
                bytes += ToBytes(1, 0, element->GetStartPoint(), 0, element->GetEndPoint());
        return bytes;
    };
    const misc::vxAutoPointer<vxTypedExtrudedTool> inserts[] = {
        misc::MakeAutoPointer<vxTriangleTurningTool>(tests::Metric),
        misc::MakeAutoPointer<vxDiamondTurningTool>(tests::Metric),
        misc::MakeAutoPointer<vxSquareTurningTool>(tests::Metric)};
    // Version 881 is the first with contours as outlines, and 913 comes just before arcs have end
    // points.
    for (const auto& insert : inserts)
        for (const Version version : {881U, 913U})
        {
            SCOPED_TRACE(testing::Message() << insert->GetKindIndex() << " in version " << version);
            const vxGenericExtrudedTool drawn = ConvertToGenericExtrudedTool(*insert, 0.005);
            const auto& solid = dynamic_cast<const vxExtrudedSolidDefinition&>(drawn.GetCuttingPart().GetSolid());
            const std::string bytes =
                ToBytes(40, Millimetres, Millimetres, 1, One) + write(solid.GetProfile().elements.front()) +
                ToBytes(solid.GetProfile().planeOffset, solid.GetProfile().planeAxis, solid.GetExtrusionVector()) +
                If(version <= 899, Cylinder(version, 7, 11)) + Cylinder(version, 25, 30);
            const auto read = FromBytes<ToolPointer>(bytes, {.version = version});
            // Building the mesh is the actual check: the ends worked out from radius and angles
            // miss the neighbouring lines slightly, and the outline still has to give a solid.
            EXPECT_NO_THROW((void)vxToolMeshCreator(*read, {}).GetMesh(ToolParts::CuttingPart));
        }
}

TEST(OldToolRecord, MayHaveNoTool)
{
    // The number 9999 means no tool in these versions and gives null, while version 2003 refuses
    // it as an unknown type.
    EXPECT_TRUE(FromBytes<ToolPointer>(ToBytes(9999), {.version = 697}).IsNull());
    EXPECT_TRUE(FromBytes<ToolPointer>(ToBytes(9999), {.version = 921}).IsNull());
    const auto isRefused = [](int number, Version version)
    {
        EXPECT_THAT([&] { FromBytes<ToolPointer>(ToBytes(number), {.version = version}); },
                    tests::Raises<vxcadcamException>(codes::UnknownToolType))
            << number << ", " << version;
    };
    for (const int number : {9999, 0, -1, 32, 39, 44, 53})
        isRefused(number, 2003);
    for (const int number : {-1, 39, 10'000})
        isRefused(number, 697);
}

} // namespace
