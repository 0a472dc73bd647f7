/*
 * Checks which object carries a workpiece, which meshes move along with it and which stock belongs
 * to it. Each test builds its machines from descriptions, asks by name and compares the names that
 * come back. No machine is shared between tests, so names such as W and X recur at different
 * places in the tree.
 */
#include <rovan/machine/query/carriers.h>

#include <tests/rovan/machine/query/Machines.h>
#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using namespace rovan::vxRovanMachDefHelper;
using rovan::vxRovanMachDef;

// The two searches differ in one row, "two setups twice": the nearest carrier of W is P1, which
// holds one setup, while FindCarrier goes on to P, which holds P1 and P2. A spindle is a carrier
// itself, but a turret is passed over for the turning axis above it.
TEST(FindCarrier, FindsWhatMovesTheWholeSetup)
{
    const struct
    {
        const char* name;
        const char* machine;
        const char16_t* carrier;        ///< of W
        const char16_t* nearestCarrier; ///< likewise
    } cases[] = {
        {"table", "slide:X ( fixture:F ( workpiece:W stock:S ) )", u"X", u"X"},
        {"two setups",
         "slide:X ( transform:P1 ( workpiece:W stock:S ) transform:P2 ( workpiece:W2 stock:S2 ) )",
         u"P1",
         u"P1"},
        {"two setups twice",
         "slide:X ( transform:P ( transform:P1 ( workpiece:W ) transform:P2 ( workpiece:W2 ) ) transform:Q ( "
         "workpiece:V ) )",
         u"P",
         u"P1"},
        {"fixtures of two setups",
         "slide:X ( transform:P1 ( workpiece:W fixture:F ) transform:P2 ( fixture:G ) )",
         u"X",
         u"X"},
        {"stock in a side branch", "turn:A ( transform:P1 ( workpiece:W ) transform:P2 ( stock:S ) )", u"A", u"A"},
        {"side branch above the axis",
         "transform:bed ( slide:X ( workpiece:W ) transform:P ( stock:S ) )",
         u"bed",
         u"bed"},
        {"workpiece spindle", "turn:A ( spindle:C ( workpiece:W ) )", u"C", u"C"},
        {"holder spindle", "turn:A ( turret:C ( workpiece:W ) )", u"A", u"A"},
        {"turning before sliding", "turn:A ( slide:X ( workpiece:W ) )", u"A", u"A"},
        {"adapter", "adapter:M ( workpiece:W )", u"", u""},
        {"nothing", "workpiece:W", u"", u""},
        {"unknown", "slide:X ( workpiece:V )", u"", u""},
    };
    for (const auto& [name, machine, carrier, nearestCarrier] : cases)
    {
        vxRovanMachDef definition(Metric, false);
        AddObjects(definition, machine);
        EXPECT_EQ(NameOf(FindCarrier(definition, u"W")), carrier) << name;
        EXPECT_EQ(NameOf(FindNearestCarrier(definition, u"W")), nearestCarrier) << name;
    }
}

TEST(GetCarrierMeshNames, ListsWhatMovesWithAnObject)
{
    vxRovanMachDef table(Metric, false);
    AddObjects(table, "slide:X ( part:P fixture:F ( workpiece:W stock:S toolpath:path ) fixture:empty )");
    // NewObject gives a fixture a cube, so the mesh has to be swapped for one without triangles.
    // That keeps this fixture out of the lists below.
    dynamic_cast<rovan::mkdPolygonalGeometry&>(*table.GetKinematicObject(u"empty"))
        .SetMesh(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Metric));
    EXPECT_EQ(Join(GetCarrierMeshNames(table, u"W", false)), u"F");
    // With true, the part on the slide and the workpiece itself join the fixture. Stock and
    // toolpath stay out either way.
    EXPECT_EQ(Join(GetCarrierMeshNames(table, u"W", true)), u"P F W");
    EXPECT_EQ(Join(GetCarrierMeshNames(table, u"other", true)), u"");

    vxRovanMachDef lathe(Metric, false);
    AddObjects(lathe, "spindle:C ( part:chuck workpiece:W stock:S initial:I )");
    EXPECT_EQ(Join(GetCarrierMeshNames(lathe, u"W", false)), u"chuck W");
}

TEST(Carriers, MayHaveAnotherNameByNow)
{
    vxRovanMachDef definition(Metric, false);
    AddObjects(definition, "turn:C ( fixture:F workpiece:W stock:S ) slide:X");
    // Two objects are called X from here on. Going by the name of the carrier could lead to the
    // slide, which carries nothing.
    definition.GetKinematicObject(u"C")->SetName(u"X");
    EXPECT_EQ(Join(GetCarrierMeshNames(definition, u"W", false)), u"F");
    EXPECT_EQ(FindStockName(definition, u"W"), u"S");
}

TEST(FindStockName, StaysWithinTheSameAxis)
{
    vxRovanMachDef definition(Metric, false);
    AddObjects(definition,
               "turn:A ( stock:S3 ) turn:C ( transform:T ( fixture:F ( workpiece:W ) stock:S1 ) part:P ) "
               "workpiece:top stock:S2 ( stock:S5 )");
    AddObjects(definition, "transform:M ( part:jaw transform:N ( stock:S4 ) )", u"magazine");
    EXPECT_EQ(FindStockName(definition, u"W"), u"S1");
    EXPECT_EQ(FindStockName(definition, u"P"), u"S1");
    // A is an axis itself, so what counts is its surroundings: S2 at the top level is found, not
    // S3, which A carries.
    EXPECT_EQ(FindStockName(definition, u"A"), u"S2");
    EXPECT_EQ(FindStockName(definition, u"S5"), u"S5"); // not the one that carries it
    // The call names no tree, so the search has to reach the magazine too.
    EXPECT_EQ(FindStockName(definition, u"jaw"), u"S4");
    EXPECT_THAT([&] { (void)FindStockName(definition, u"other"); }, Raises(10));
}

TEST(GetSolidNamesByBranch, SortsWithinBranches)
{
    vxRovanMachDef definition(Metric, false);
    AddObjects(definition, "part:z1 ( initial:I transform:T ( tool:a2 ) ) slide:X ( toolpath:path part:m )");
    // m comes last although it sorts before z1, since X starts a branch of its own. Within the
    // first branch a2 precedes z1, which carries it. Initial stock and toolpath are left out.
    EXPECT_EQ(Join(GetSolidNamesByBranch(definition)), u"a2 z1 m");
}

} // namespace
