#include "ChuckWithJaws.h"

#include <gtest/gtest.h>

#include <tests/support/Solids.h>

namespace
{

using tests::ChuckWithJaws;
using Mode = vxRovanOperationDefines::TurningSpindleMode;

struct AJob : testing::Test
{
    [[nodiscard]] opCollection::vxRovanCoreOperation& GetOperation(std::size_t index)
    {
        return *chuck.simulation.shell.GetProgramme()->GetOperationAt(index);
    }
    void Enter(std::size_t index) { chuck.simulation.shell.SetCurrentOperation(GetOperation(index), false); }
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
    GetOperation(1).meshReplacements = {{u"workpiece", other}, {u"nobody", other}};
    Enter(0);
    for (int turn = 0; turn < 2; ++turn)
    {
        EXPECT_EQ(GetMesh(u"workpiece"), own);
        Enter(1);
        EXPECT_EQ(GetMesh(u"workpiece"), other);
        Enter(0);
    }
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
    EXPECT_TRUE(tests::IsSolid(*GetMesh(u"jaw"), volume, 0.002 * volume));
    Enter(0);
    EXPECT_EQ(GetMesh(u"jaw"), own);
}

/// Else nobody would notice that it is there.
TEST_F(AJob, LeavesPartsThatCanNotBeRevolved)
{
    const auto flat = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(measures::vxUnitsFactory::Metric);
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
    EXPECT_NE(GetMesh(u"jaw"), own);
    chuck.simulation.listener.react = {};
    Enter(0);
    EXPECT_EQ(GetMesh(u"jaw"), own);
}

} // namespace
