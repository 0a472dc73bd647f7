#include <rovan/presentation/vxRovanPresentationParamsBinOutput.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <misc/files/vxStdOutputStream.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;

/// The files of a presentation in a folder.
struct PresentationFolder : testing::Test
{
    PresentationFolder()
    {
        std::filesystem::copy(DataFile("../samples/machines/mill3"), folder.Path());
        vxRovanSerializationServices::SaveSimulationObject(
            vxRovanSimulation(vxRovanOperationsProgramme(MakeOperations(sampleJobs[0]))),
            (folder.Path() / "simulation.bin").string());
        params.SetMachineDefinitionFileName(u"c:\\elsewhere\\mill3.xml");
        params.SetCaption(u"my part");
        params.SetSimulationMetrics(vxRovanPresentationParams::LengthBased);
    }
    ~PresentationFolder() override { vxRovanFacade::Destroy(); }

    misc::vxFileName WriteParams()
    {
        const misc::vxstring path = (folder.Path() / "part.bin").string();
        misc::vxStdOutputStream stream(path);
        vxRovanPresentationParamsBinOutput(stream) << params;
        stream.Close();
        return {path, false};
    }

    tests::TemporaryFolder folder;
    vxRovanPresentationParams params;
};

struct Notifier final : vxRovanFacade::vxRovanFacadeLoadNotifier
{
    void OnFacadeCreated(vxRovanFacade* created) override { facade = created; }

    vxRovanFacade* facade = nullptr;
};

} // namespace

TEST_F(PresentationFolder, OpensAsAPresentation)
{
    params.SetShowStockEdges(true);
    misc::vxFileName file = WriteParams();
    vxRovanStartUpParams start;
    ASSERT_TRUE(vxRovanFacade::ReadPresentationParamsBinFile(file.GetFullPath(), start));
    Notifier notifier;
    vxRovanFacade* const facade = vxRovanFacade::CreatePresentationFacade(0, file, 0, &notifier, start, nullptr);
    EXPECT_EQ(notifier.facade, facade);
    EXPECT_EQ(facade->GetCaption(), u"my part");
    EXPECT_EQ(facade->GetSimulationMetrics(), vxRovanPresentationParams::LengthBased);
    EXPECT_TRUE(facade->IsVerifierEnabled());
    EXPECT_TRUE(dynamic_cast<rovan::vxRovanVerificationPlugin&>(*facade->GetVerificationService()).AreEdgesShown());
    EXPECT_TRUE(facade->GetAutomaticRenderingScene());
    EXPECT_TRUE(facade->IsNextMoveAvailable());
}

TEST_F(PresentationFolder, LeavesNothingWhenItIsDamaged)
{
    vxRovanStartUpParams start;
    misc::vxFileName file = WriteParams();
    std::filesystem::resize_file(folder.Path() / "simulation.bin", 100);
    EXPECT_THROW(vxRovanFacade::CreatePresentationFacade(0, file, 0, nullptr, start, nullptr), misc::vxException);
    const Host host("mill3"); // as if nothing had been

    EXPECT_FALSE(vxRovanFacade::ReadPresentationParamsBinFile(folder.Path().string(), start));
    EXPECT_FALSE(vxRovanFacade::ReadPresentationParamsBinFile(u"none.bin", start));
}
