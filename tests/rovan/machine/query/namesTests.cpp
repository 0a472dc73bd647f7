/*
 * Checks the lookups that work on names: by kind, below an object, by preferred name, by number
 * and by collision group. Most tests share the machine that the fixture builds, with a main tree
 * and a magazine; each test gets a fresh one, so a test may change it. Many expectations hinge on
 * order, which is either that of the sorted names or that of the tree.
 */
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/toolparts.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using namespace rovan::vxRovanMachDefHelper;
using rovan::mkdObjectType;
using rovan::vxRovanMachDef;

class Names : public testing::Test
{
protected:
    Names()
    {
        // W2 is added before W1 and B before A, so that the order of the tree and that of the
        // names give different answers. T is in both trees.
        AddObjects(definition,
                   "turn:B ( fixture:F ( workpiece:W2 workpiece:W1 stock:S ) part:cabin_mh_left ) "
                   "slide:X ( turn:A ( tool:T ) turret:R adapter:M ) toolpath:path part:MH_cabin");
        AddObjects(definition, "tool:T tool:V", u"magazine");
    }

    vxRovanMachDef definition{Metric, true};
    // Declared after the definition, which it refers to. It is bound before the constructor adds
    // the objects, so the tests rely on it showing later additions.
    const rovan::vxNameMap& names = definition.GetNameMap();
};

TEST_F(Names, AreCollectedByKind)
{
    EXPECT_EQ(Join(CollectNamesOfKind(names, AxisKinds)), u"A B X");
    EXPECT_EQ(Join(CollectNamesOfKind(names, TransformKinds)), u"A B R X");
    // Capitals sort before small letters, hence cabin_mh_left at the end. The toolpath isn't among
    // the solids.
    EXPECT_EQ(Join(CollectNamesOfKind(names, SolidKinds)), u"F MH_cabin S T W1 W2 cabin_mh_left");
    EXPECT_EQ(Join(CollectNamesOfKindInAllTrees(definition, mkdObjectType::HeldTool)), u"T T V");
    EXPECT_EQ(Join(GetHousingNames(names)), u"cabin_mh_left");
}

TEST_F(Names, AreFoundBelowAnObject)
{
    // The order is that of the tree, and the object asked about isn't part of its own result, as
    // the next line shows with W1.
    EXPECT_EQ(Join(FindByName(names, u"B", mkdObjectType::WorkPiece)), u"W2 W1");
    EXPECT_EQ(Join(FindByName(names, u"W1", mkdObjectType::WorkPiece)), u"");
    EXPECT_EQ(FindFirstOfKindBelow(names, u"B", mkdObjectType::WorkPiece), u"W2");
    EXPECT_EQ(FindFirstOfKindBelow(names, u"other", mkdObjectType::WorkPiece), u"");
    EXPECT_EQ(FindChildOfKind(names, u"B", mkdObjectType::Fixture), u"F");
    // Only direct children count here: the workpieces are one level further down, below F.
    EXPECT_EQ(FindChildOfKind(names, u"B", mkdObjectType::WorkPiece), u"");

    EXPECT_TRUE(FindInSubtree(names, u"B", u"W1"));
    // Unlike the searches above, this one counts the object itself as part of its subtree.
    EXPECT_TRUE(FindInSubtree(names, u"W1", u"W1"));
    EXPECT_FALSE(FindInSubtree(names, u"W1", u"B"));
    EXPECT_FALSE(FindInSubtree(names, u"other", u"W1"));
    EXPECT_FALSE(FindInSubtree(names, u"B", u"other"));

    // F carries W2 first, yet W1 is the answer, the first by name.
    EXPECT_EQ(FindWorkpieceOf(names, u"F"), u"W1");
    EXPECT_EQ(FindWorkpieceOf(names, u"W2"), u"W2");
    EXPECT_THAT([&] { (void)FindWorkpieceOf(names, u"X"); }, Raises(178));
}

// The usual name beats the sorted order: A sorts before "workpiece" and B before "werkstueck", yet
// both lose. Without a usual name the first by name is taken, so B wins over a. The kind has to
// fit as well, so a stock called workpiece gives nothing.
TEST_F(Names, PreferTheUsualOnes)
{
    const struct
    {
        const char* machine;
        const char16_t* workpiece;
    } cases[] = {{"workpiece:werkstueck workpiece:A workpiece:workpiece", u"workpiece"},
                 {"workpiece:werkstueck workpiece:B", u"werkstueck"},
                 {"workpiece:a workpiece:B", u"B"},
                 {"stock:workpiece", u""}};
    for (const auto& [machine, workpiece] : cases)
    {
        vxRovanMachDef other(Metric, false);
        AddObjects(other, machine);
        EXPECT_EQ(FindWorkpiece(other.GetNameMap()), workpiece) << machine;
    }
    vxRovanMachDef other(Metric, false);
    AddObjects(other, "stock:a stock:stock tool:b tool:tool");
    EXPECT_EQ(FindStock(other.GetNameMap()), u"stock");
    EXPECT_EQ(FindTool(other.GetNameMap()), u"tool");
    EXPECT_EQ(FindTool(names), u"T");
}

TEST_F(Names, AreCountedByWhatObjectsAre)
{
    EXPECT_EQ(CountObjectsOfKind(names, mkdObjectType::RotationalAxis), 2);
    EXPECT_EQ(CountObjectsOfKind(names, mkdObjectType::WorkPiece), 2);
    // Derived kinds count too: F, W1, W2, S, T and the two cabin parts make 7.
    EXPECT_EQ(CountObjectsOfKind(names, mkdObjectType::PolygonalGeometry), 7); // toolpaths have no mesh
    EXPECT_EQ(CountObjectsOfKind(names, mkdObjectType::MountAdapter), 0);
    EXPECT_EQ(GetObjectTypeByName(definition, u"S"), mkdObjectType::StockGeometry);
}

// Numbers start at 1 and follow the names, so A is 1 although B comes first in the tree. A number
// past the end gives null, but 0 raises an error.
TEST_F(Names, NumberRotationalAxes)
{
    EXPECT_EQ(NameOf(GetRotationalAxis(definition, 1)), u"A");
    EXPECT_EQ(NameOf(GetRotationalAxis(definition, 2)), u"B");
    EXPECT_EQ(NameOf(GetRotationalAxis(definition, 3)), u"");
    EXPECT_THAT([&] { (void)GetRotationalAxis(definition, 0); }, Raises(0, u"Rotational axis index invalid!"));
}

TEST_F(Names, TellWhatMustNotTouch)
{
    const auto group = [](std::initializer_list<misc::vxstring> objects)
    {
        rovan::vxCollisionGroup side;
        for (const misc::vxstring& name : objects)
            side.AddName(name);
        return side;
    };
    definition.AddCollisionGroup(u"1", group({u"T", u"A"}), group({u"W1", u"F"}), false);
    definition.AddCollisionGroup(u"2", group({u"F"}), group({u"T", u"F"}), false);
    // T is on the first side of group 1, which gives W1 and F, and on the second side of group 2,
    // which gives F again. Duplicates are kept.
    EXPECT_EQ(Join(GetCollisionPartners(definition, u"T")), u"W1 F F");
    // F is on both sides of group 2 but gets only the partners T and F from its second side,
    // itself included.
    EXPECT_EQ(Join(GetCollisionPartners(definition, u"F")), u"T A T F");
    EXPECT_EQ(Join(GetCollisionPartners(definition, u"X")), u"");
}

TEST(ToolParts, AreFoundInLongerNames)
{
    using rovan::ToolPartDisplays;
    for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
        EXPECT_EQ(GetToolComponent(u"T12 " + GetToolPartId(part)), part);
    // The shaft is named first, yet the answer is Cutting, so the place within the name doesn't
    // decide.
    EXPECT_EQ(GetToolComponent(u"Shaft Part, Flute Part"), ToolPartDisplays::Cutting);
    EXPECT_THAT([] { (void)GetToolComponent(u"holder part"); }, Raises(200));
}

} // namespace
