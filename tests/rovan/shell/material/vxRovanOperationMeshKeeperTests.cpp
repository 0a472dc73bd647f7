/*
 * Checks which mesh a part shows as the walk goes from one operation to another: a replacement
 * that the operation brings, the ring a jaw sweeps while its spindle turns, or the part's own
 * mesh. The tests write replacements or spindle modes into the operations, set the walk on one of
 * them and read the mesh back. The writing comes before the entering, as the meshes are expected
 * to change on entering. The own mesh has to come back on leaving the operation, on unloading and
 * after an error.
 */
#include "ChuckWithJaws.h"

#include <gtest/gtest.h>

#include <tests/support/Solids.h>

namespace
{

using tests::ChuckWithJaws;
using Mode = vxRovanOperationDefines::TurningSpindleMode;

// gtest makes a new object for each test, so what one test does to operations, axes or meshes does
// not reach the next.
struct AJob : testing::Test
{
    [[nodiscard]] opCollection::vxRovanCoreOperation& GetOperation(std::size_t index)
    {
        return *chuck.simulation.shell.GetProgramme()->GetOperationAt(index);
    }
    void Enter(std::size_t index) { chuck.simulation.shell.GetWalk().SetCurrentOperation(GetOperation(index), false); }
    // Replaces the whole list of stock spindles, so a second call for the same operation overrides
    // the first. It only writes to the operation; Enter makes the walk take it up.
    void Turn(std::size_t index, Mode mode)
    {
        vxRovanOperationDefines::SpindleInformation spindle;
        spindle.SetId(u"main_spindle");
        spindle.SetMode(mode);
        GetOperation(index).stockSpindles = {spindle};
    }
    [[nodiscard]] tests::Mesh GetMesh(const misc::vxstring& part) { return chuck.GetPart(part).GetMesh(); }

    ChuckWithJaws chuck{tests::MakeBox(-20, 20, -20, 20, 0, 100)};
};

TEST_F(AJob, BringsMeshesForItsOperations)
{
    const auto own = GetMesh(u"workpiece");
    const auto other = tests::MakeBox(-5, 5, -5, 5, 0, 50);
    // The second name belongs to no part, and entering must pass over it without an error.
    GetOperation(1).meshReplacements = {{u"workpiece", other}, {u"nobody", other}};
    Enter(0);
    // The second round shows that the own mesh outlives a replacement and that the same
    // replacement can be brought again.
    for (int turn = 0; turn < 2; ++turn)
    {
        EXPECT_EQ(GetMesh(u"workpiece"), own);
        Enter(1);
        EXPECT_EQ(GetMesh(u"workpiece"), other);
        Enter(0);
    }
    // Unloads while the replacement is on show, so that unloading itself has to give the mesh
    // back.
    Enter(1);
    chuck.simulation.shell.UnloadSimulation();
    EXPECT_EQ(GetMesh(u"workpiece"), own);
}

TEST_F(AJob, ChecksJawsAsTheyTurn)
{
    const auto own = GetMesh(u"jaw");
    Turn(0, Mode::NotTurning);
    Turn(1, Mode::TurningClockwise);
    Enter(0);
    EXPECT_EQ(GetMesh(u"jaw"), own);
    Enter(1);
    // The jaw stands 50 further out than it is drawn: from 100 to 130.
    const double volume = std::numbers::pi * (130 * 130 + 10 * 10 - 100 * 100) * 100;
    // The outer corners, 10 to the side, run at hypot(130, 10), while the flat inner face comes as
    // near as 100. That makes pi * 7000 * 100, about 2.2 million, of which 0.2 percent is left for
    // the facets of the mesh.
    EXPECT_TRUE(tests::IsSolid(*GetMesh(u"jaw"), volume, 0.002 * volume));
    Enter(0);
    EXPECT_EQ(GetMesh(u"jaw"), own);
}

/// In the machine, since the jaw moves along with its mesh.
TEST_F(AJob, SweepsJawsAnewThatHaveMoved)
{
    Turn(1, Mode::TurningClockwise);
    Enter(1);
    for (const int place : {50, 0, -20, 50})
    {
        chuck.simulation.shell.ApplyAxisValue(u"C1", 3.0 * place);
        chuck.simulation.shell.ApplyAxisValue(u"J", place);
        double inner = 1e9;
        double outer = 0;
        for (auto point : GetMesh(u"jaw")->GetPoints())
        {
            // Mesh points are relative to the jaw; only in the machine is their distance from the
            // z axis the radius at which they turn.
            point.Transform(chuck.GetPart(u"jaw").GetTransform());
            const double radius = std::hypot(double(point.x), double(point.y));
            inner = std::min(inner, radius);
            outer = std::max(outer, radius);
        }
        EXPECT_NEAR(inner, 50 + place, 0.01);
        const double swept = std::hypot(80.0 + place, 10.0);
        // At place 50 this is hypot(130, 10), about 130.38. The ring may reach a little further
        // but not less far, or it would miss what the jaw's corners touch.
        EXPECT_GE(outer, swept);
        EXPECT_NEAR(outer, swept, 0.06); // the sides of the mesh lie within its corners
    }
}

TEST_F(AJob, ClosesJawsOnPartsThatTurn)
{
    using Command = vxChuckJawsStateChangeAttribute;
    const auto command = misc::MakeAutoPointer<Command>(u"main_spindle", Command::Clamp, 0);
    command->SetClampTargetId(u"stock");
    chuck.GetMove(1, 1).AddAttribute(command);
    Turn(1, Mode::TurningClockwise);
    Enter(1);
    // Runs while the jaw shows its ring, yet has to close the jaw as it is drawn: its flat face
    // stands at 50 and the stock's side at 20, hence -30. A ring of that inner radius would
    // already cut the stock's corners at 28.3.
    chuck.simulation.shell.GetJaws().ComputeClampingPositions(true);
    EXPECT_NEAR(chuck.GetMove(1, 1).GetAxisValue(3), 20 - 50, 0.11);
}

/// Else nobody would notice that it is there.
TEST_F(AJob, LeavesPartsThatCanNotBeRevolved)
{
    const auto flat = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(measures::vxUnitsFactory::Metric);
    // A single triangle at one height, which sweeps no volume about the z axis. The jaw must keep
    // this very mesh rather than show an empty one.
    flat->AddTriangle({60, 0, 70}, {90, 0, 70}, {60, 30, 70});
    chuck.GetPart(u"jaw").SetMesh(flat);
    Turn(1, Mode::Turning);
    Enter(1);
    EXPECT_EQ(GetMesh(u"jaw"), flat);
}

/// A handler that fails within the change of operation.
TEST_F(AJob, GivesPartsBackAlsoAfterAnError)
{
    const auto own = GetMesh(u"jaw");
    Turn(1, Mode::Turning);
    Enter(0);
    chuck.simulation.listener.react = [](const std::string& words)
    {
        if (words == "operation")
            throw misc::vxException(0, u"no");
    };
    EXPECT_THROW(Enter(1), misc::vxException);
    // The ring is already in place when the handler throws, so the failed change leaves something
    // to take back.
    EXPECT_NE(GetMesh(u"jaw"), own);
    // With the handler still set, the next change of operation would throw as well.
    chuck.simulation.listener.react = {};
    Enter(0);
    EXPECT_EQ(GetMesh(u"jaw"), own);
}

/// Jaws that turn are still checked as they do.
TEST_F(AJob, GoesOnAfterMaterialThatDoesNotFit)
{
    const vxRovanSimulation::NamedMeshes none;
    const vxRovanSimulation::NamedMeshes unfit = {{u"jaw", tests::MakeBox(0, 1, 0, 1, 0, 1)}};
    Turn(0, Mode::Turning);
    // Only the first operation turns here, so the jaw's own mesh is read in the second.
    Enter(1);
    const auto own = GetMesh(u"jaw");
    Enter(0);
    EXPECT_NE(GetMesh(u"jaw"), own);
    EXPECT_THROW(chuck.simulation.shell.UpdateCuttingMaterial({unfit, none, none}, nullptr), misc::vxException);
    // The refused material must neither take the ring away nor, as the next change shows, make the
    // keeper lose the own mesh.
    EXPECT_NE(GetMesh(u"jaw"), own);
    Enter(1);
    EXPECT_EQ(GetMesh(u"jaw"), own);
}

} // namespace
