/*
 * Pins down how tools are told apart at run time: their type numbers and families, equality,
 * visiting, casting, and the search for parts made of meshes. A table with one default tool of
 * each kind feeds the tests that must hold for all kinds, while the others build the few tools
 * they need. The table is built once and shared, so tests that change a tool work on a copy.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/tools/queries/casttool.h>
#include <cadcam/tools/queries/meshparts.h>
#include <cadcam/tools/queries/visittool.h>
#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/values/matrices.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <set>

namespace
{

using namespace cadcam;
using Family = vxToolTypes::Family;
using Units = measures::vxUnitsFactory::Units;
using ToolPointer = misc::vxAutoPointer<vxTool>;

// A tool with the answers that vxToolTypes is expected to give for it.
struct Case
{
    ToolPointer tool;
    std::int32_t type;
    Family family;
    // False for the four generic kinds in the table: 30, 40, 42 and 45.
    bool isTyped = true;
};

// Builds the entry for one kind. The defaults suit a typed revolved tool, so only other families
// and generic tools need to spell out more.
template <class Kind>
Case Is(std::int32_t type, Family family = Family::Revolved, bool isTyped = true)
{
    // Some kinds have no default constructor and want their units. The choice must be made at
    // compile time, because the branch not taken wouldn't compile for such a kind.
    if constexpr (std::is_default_constructible_v<Kind>)
        return {misc::MakeAutoPointer<Kind>(), type, family, isTyped};
    else
        return {misc::MakeAutoPointer<Kind>(Units::Metric), type, family, isTyped};
}

/// One tool of every kind, as it is before anybody has given its dimensions.
const std::vector<Case>& GetTools()
{
    using enum Family;
    // A new kind belongs in this list, and the count in HaveTheirNumbers has to grow with it. The
    // numbers aren't unique: vxCtrDrill and vxCntrBore are both 8.
    static const std::vector<Case> tools = {
        Is<vxSpotDrill>(2),
        Is<vxDrill>(3),
        Is<vxTapRH>(4),
        Is<vxTapLH>(5),
        Is<vxReamer>(6),
        Is<vxBoreBar>(7),
        Is<vxCtrDrill>(8),
        Is<vxCntrBore>(8),
        Is<vxCSink>(9),
        Is<vxEndMill>(10),
        Is<vxSpherMill>(11),
        Is<vxChamferMill>(12),
        Is<vxFaceMill>(13),
        Is<vxSlotMill>(14),
        Is<vxRadMill>(15),
        Is<vxDoveMill>(16),
        Is<vxTaperMill>(17),
        Is<vxLolMill>(18),
        Is<vxBullMill>(19),
        Is<vxBarrelMill>(20),
        Is<vxConvexTipMill>(21),
        Is<vxTriangleTurningTool>(22, Turning),
        Is<vxDiamondTurningTool>(23, Turning),
        Is<vxParallelogramTurningTool>(24, Turning),
        Is<vxSquareTurningTool>(25, Turning),
        Is<vxPentagonalTurningTool>(26, Turning),
        Is<vxRoundTurningTool>(27, Turning),
        Is<vxOctagonalTurningTool>(28, Turning),
        Is<vxHexagonalTurningTool>(29, Turning),
        Is<vxGenericRevolvedTool>(30, Revolved, false),
        Is<vxGrooveTurningTool>(31, Turning),
        Is<vxGenericExtrudedTool>(40, Turning, false),
        Is<vxGenericSawingTool>(42, Sawing, false),
        Is<vxChainSawTool>(43, Sawing),
        Is<vxWireTool>(44, Wire),
        Is<vxGenericTool>(45, Generic, false),
        Is<vxBarrelAdvancedMill>(46),
        Is<vxOpticDiamondTool>(47, OpticDiamond),
        Is<vxSpeedShapeTool>(48, SpeedShape),
        Is<vxContourTurningTool>(49, Turning),
        Is<vxBarrelTangentMill>(50),
        Is<vxBarrelLensMill>(51),
        Is<vxBarrelTaperMill>(52),
    };
    return tools;
}

TEST(ToolKinds, HaveTheirNumbers)
{
    // Collects the kind indices. A set drops duplicates, so its size shows whether two kinds share
    // an index.
    std::set<std::size_t> kinds;
    for (const auto& [tool, type, family, isTyped] : GetTools())
    {
        SCOPED_TRACE(type);
        const vxToolTypes types(*tool);
        EXPECT_EQ(types.GetType(), type);
        EXPECT_EQ(types.GetFamily(), family);
        EXPECT_EQ(types.IsTypedTool(), isTyped);
        // The static questions must agree with the family found above, so each is asked of every
        // tool and not only of those for which the answer is yes.
        EXPECT_EQ(vxToolTypes::IsRevolvedTool(*tool), family == Family::Revolved);
        EXPECT_EQ(vxToolTypes::IsSawingTool(*tool), family == Family::Sawing);
        EXPECT_EQ(vxToolTypes::IsWireTool(*tool), family == Family::Wire);
        EXPECT_EQ(vxToolTypes::IsTurningTool(*tool), family == Family::Turning);
        // Needs both conditions: vxGenericExtrudedTool belongs to the Turning family but isn't
        // typed, so the answer for it is no.
        EXPECT_EQ(vxToolTypes::IsTypedTurningTool(*tool), family == Family::Turning && isTyped);
        kinds.insert(tool->GetKindIndex());
    }
    // The table has 43 entries but only 42 different type numbers, as 8 occurs twice. The kind
    // index therefore has to separate what the type number doesn't.
    EXPECT_EQ(kinds.size(), 43);
    // The type number can depend on a value as well as on the class: a wire tool built with true
    // as its last argument is 41, the default one in the table 44.
    EXPECT_EQ(vxToolTypes(vxWireTool(1, 1, Units::Metric, true)).GetType(), 41);
}

TEST(ToolKinds, EqualOnlyTheirCopies)
{
    // Compares each tool with a copy of each tool, 43 * 43 pairs. The copy keeps a tool from being
    // equal just by being the same object, and the addresses of the table entries tell which pairs
    // belong together. The two kinds of type 8 must differ as well.
    for (const Case& first : GetTools())
        for (const Case& second : GetTools())
            EXPECT_EQ(*first.tool == *second.tool->Copy(), &first == &second) << first.type << ", " << second.type;
}

TEST(ToolKinds, DifferAsLongAsTheirUnitsDo)
{
    for (const auto& [tool, type, family, isTyped] : GetTools())
    {
        SCOPED_TRACE(type);
        const ToolPointer converted = tool->Copy();
        const ToolPointer relabelled = tool->Copy();
        // Converts the numbers along with the units.
        converted->SetUnits(Units::Inch);
        // With true the numbers stay as they are and only the unit changes.
        relabelled->SetUnits(Units::Inch, true);
        // The converted tool has the same real size, yet it is unequal because its units differ.
        EXPECT_FALSE(*converted == *tool);
        // Only the relabelled copy is taken back and compared, since its numbers were never
        // recalculated and can't have picked up rounding errors.
        relabelled->SetUnits(Units::Metric, true);
        EXPECT_TRUE(*relabelled == *tool);
    }
}

TEST(VisitTool, CallsTheNearestCase)
{
    const auto name = [](const vxTool& tool)
    {
        // A drill fits all three cases, an end mill the last two, and a wire tool only the last.
        // The answer thus shows which of the fitting cases was chosen.
        return VisitTool(
            tool,
            [](const vxDrill&) { return "drill"; },
            [](const vxRevolvedTool&) { return "revolved"; },
            [](const vxTool&) { return "other"; });
    };
    EXPECT_STREQ(name(vxDrill()), "drill");
    EXPECT_STREQ(name(vxEndMill()), "revolved");
    EXPECT_STREQ(name(vxWireTool()), "other");
    // Without a case for vxTool nothing fits a wire tool, and that has to raise an error instead
    // of returning silently.
    EXPECT_THAT([] { VisitTool(vxWireTool(), [](const vxRevolvedTool&) {}); },
                tests::Raises<vxcadcamException>(codes::VisitNotImplemented));
}

// ---------------------------------------------------------------------------------------------------------------------

TEST(IsTurningTool, LooksAtTheCuttingPartsOfAGenericTool)
{
    using Matrix = vxMatrix<double, 4, 4>;
    const vxCuttingPartDefinition extruded{vxExtrudedSolidDefinition(Units::Metric)};
    const vxCuttingPartDefinition revolved(10, 5, Units::Metric);
    const Matrix moved = Matrix::CreateTranslation({1, 2, 3});
    // Even this tiny angle must count as a rotation.
    const Matrix turned = RotationMatrixAroundAxis<double>({0, 0, 1}, 1e-9);
    const auto isTurningTool = [](std::vector<PlacedToolPart> parts)
    { return vxToolTypes::IsTurningTool(vxGenericTool(std::move(parts), Units::Metric)); };
    // Shifting a cutting part is allowed, and the rotation of the holder doesn't matter because
    // only cutting parts are looked at.
    EXPECT_TRUE(isTurningTool({{extruded, {}}, {extruded, moved}, {vxHolderDefinition(9, 9, Units::Metric), turned}}));
    EXPECT_FALSE(isTurningTool({{extruded, {}}, {extruded, turned}}));
    // A single cutting part that isn't extruded is enough to turn the answer into no.
    EXPECT_FALSE(isTurningTool({{extruded, {}}, {revolved, {}}}));
}

TEST(FindMeshParts, TellsWhichTheyAre)
{
    // The same cube serves as holder, arbor and cutting part, so the answers can differ only by
    // the role in which it is used.
    const vxMeshSolidDefinition mesh(tests::Cube<double>());
    const vxHolderDefinition holder(mesh);
    const vxArborDefinition arbor(mesh);
    // The result is a set of flags. The arbor here has only units and no mesh, so it must not
    // appear.
    EXPECT_EQ(FindMeshParts(vxSpeedShapeTool(holder, vxArborDefinition(Units::Metric), {}, Units::Metric)),
              ToolParts::Holder);
    EXPECT_EQ(FindMeshParts(vxGenericRevolvedTool(holder, arbor, {}, Units::Metric)),
              ToolParts::Holder | ToolParts::Arbor);
    EXPECT_EQ(FindMeshParts(vxGenericTool({{vxCuttingPartDefinition(mesh), {}}, {arbor, {}}}, Units::Metric)),
              ToolParts::CuttingPart | ToolParts::Arbor);
    // Tools without any mesh give 0, the empty set of flags.
    for (const Case& tested : GetTools())
        EXPECT_EQ(FindMeshParts(*tested.tool), 0) << tested.type;
}

TEST(CastTool, GivesTheSameToolOrRefuses)
{
    // Matches the complete message, with 0 as the code. It is put together from the name of the
    // checker and its text, for instance "cadcam::vxToolCaster::vxCasting2WireChecker::Default:
    // vxCasting2WireChecker: Illegal casting". The two are separate arguments because they don't
    // always agree: one text names another checker, and one begins "illegal" in lower case.
    const auto illegal = [](const char16_t* checker, const char16_t* message)
    { return tests::Raises(0, misc::vxstring(u"cadcam::vxToolCaster::") + checker + u"::Default: " + message); };
    const ToolPointer wire = misc::MakeAutoPointer<vxWireTool>();
    const ToolPointer mill = misc::MakeAutoPointer<vxEndMill>();
    const ToolPointer drawnMill = misc::MakeAutoPointer<vxGenericRevolvedTool>();
    const ToolPointer insert = misc::MakeAutoPointer<vxRoundTurningTool>(Units::Metric);
    const ToolPointer drawnInsert = misc::MakeAutoPointer<vxGenericExtrudedTool>();
    const ToolPointer generic = misc::MakeAutoPointer<vxGenericTool>();

    // Comparing addresses shows that a cast hands back the very same tool and not a copy. The
    // casts that take a pointer are compared through Get(), those that take a reference through
    // the address of the result.
    EXPECT_EQ(CastToWireTool(wire).Get(), wire.Get());
    EXPECT_EQ(CastToRevolvedTool(mill).Get(), mill.Get());
    EXPECT_EQ(CastToRevolvedTool(drawnMill).Get(), drawnMill.Get());
    EXPECT_EQ(CastToTypedExtrudedTool(insert).Get(), insert.Get());
    EXPECT_EQ(&CastToTypedRevolvedTool(*mill), mill.Get());
    EXPECT_EQ(&CastToGenericExtrudedTool(*drawnInsert), drawnInsert.Get());
    EXPECT_EQ(&CastToGenericTool(*generic), generic.Get());

    EXPECT_THAT([&] { (void)CastToWireTool(mill); },
                illegal(u"vxCasting2WireChecker", u"vxCasting2WireChecker: Illegal casting"));
    EXPECT_THAT([&] { (void)CastToRevolvedTool(wire); },
                illegal(u"vxCasting2RevolvedChecker", u"vxCasting2RevolvedChecker: Illegal casting"));
    EXPECT_THAT([&] { (void)CastToTypedExtrudedTool(drawnInsert); },
                illegal(u"vxCasting2TypedExtrudedToolChecker", u"vxCasting2TypedExtrudedToolChecker: Illegal casting"));
    // A generic tool of the right family is refused where a typed one is wanted, and the next
    // check shows the reverse.
    EXPECT_THAT([&] { (void)CastToTypedRevolvedTool(*drawnMill); },
                illegal(u"vxCasting2TypedRevolvedChecker", u"vxCasting2TypedRevolvedChecker: illegal casting"));
    EXPECT_THAT([&] { (void)CastToGenericExtrudedTool(*insert); },
                illegal(u"vxCastingToGenericExtrudedChecker", u"vxCastingToExtrudedChecker: Illegal casting"));
    EXPECT_THAT([&] { (void)CastToGenericTool(*insert); },
                illegal(u"vxCastingToGenericToolChecker", u"vxCastingToGenericToolChecker: Illegal casting"));
    // An empty pointer fails with the message about null access, which names no checker.
    EXPECT_THAT([] { (void)CastToWireTool({}); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

} // namespace
