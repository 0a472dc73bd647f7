/*
 * Compares what is shown with and without the simulation engine. The first test checks that a
 * part's graphics take their place from a node of the engine, the second that both ways give the
 * same picture, and the third that a separate engine window can be closed while the simulation
 * goes on.
 */
#include <rovan/view/ObjectGraphics.h>

#include <engines/simulation/vxEngine.h>

#include <platform/imagefiles.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/HostWindow.h>
#include <tests/support/Meshes.h>
#include <tests/support/ScreenUser.h>
#include <tests/support/TemporaryFolder.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

namespace
{

vxRovanStartUpParams MakeParams(int engine, int isIntegrated)
{
    vxRovanStartUpParams params = tests::WithoutChecks();
    params.SetCoreEngine(engine);
    params.SetDemsaIntegrateInOpenGLArena(isIntegrated);
    return params;
}

TEST(EnginePictures, ShowPartsWhereTheEngineHasThem)
{
    const rovan::mkdPolygonalGeometry part(u"part",
                                           misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>()),
                                           {},
                                           measures::vxUnitsFactory::Metric);
    const auto engine = demsa::CreateEngine({});
    engine->SetRootNode(engine->GetNodeFactory().CreateRootNode());
    const demsa::vxMachineItemNode node = engine->GetNodeFactory().CreateMachineGeometryNode();
    node.SetParentNode(engine->GetRootNode());
    const auto place = demsa::Matrix::CreateTranslation(demsa::Point{1, 2, 3});
    node.StandAt(place);
    engine->RefreshVisualization();
    const rovan::ObjectGraphics graphics(part);
    const auto getPlace = [](const mmedia::vx3dGraphicObjectCollection& made)
    { return made.GetParts().begin()->second->GetTransformation(); };
    // Without a node the part stays at the identity, although the engine has moved its own node by
    // (1, 2, 3).
    EXPECT_EQ(getPlace(graphics.Make({})), demsa::Matrix());
    EXPECT_EQ(getPlace(graphics.Make({}, node)), place);
}

TEST(EnginePictures, LookAsWithoutTheEngine)
{
    const tests::TemporaryFolder folder;
    for (const tests::SampleJob& job : {tests::sampleJobs[1], tests::sampleJobs[4]})
    {
        std::vector<std::uint8_t> pixels[2];
        for (const int engine : {0, 1})
        {
            // Each engine gets a fresh host that makes the same two steps, so that the engine is
            // the only difference between the pictures.
            tests::Host host(job.machine, MakeParams(engine, 1));
            host.Load(job);
            host.facade.GoNStepsFw(2);
            const misc::vxstring file(folder.Path().string() + "/picture.png");
            host.facade.GetViewService().SaveScreen(file, 300, 200, u"image/png");
            // Read at once, because the next round writes to the same file. A picture that can't
            // be loaded makes value() throw.
            pixels[engine] = platform::LoadImage(file).value().pixels;
        }
        EXPECT_EQ(pixels[1], pixels[0]) << job.machine;
    }
}

TEST(EnginePictures, HaveAWindowOfTheirOwnIfTheHostWantsThat)
{
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    const tests::HostWindow window;
    // The user acts on the screen from outside, so the virtual screen and the host's window have
    // to be there before it.
    tests::ScreenUser user(window.GetNumber());
    {
        tests::Host host("trunnion5", MakeParams(1, 0), window.GetNumber());
        host.Load(tests::sampleJobs[1]);
        user.WaitForWindow();
        EXPECT_EQ(user.GetCaption(), "Simulation engine");
        host.facade.GoNStepsFw(1);
        user.CloseWindow();
        // Closing reaches the program as a message, so messages must be handled here before the
        // window can vanish. The waits are ten times 50 ms, half a second in all.
        for (int round = 0; round < 10; ++round)
        {
            platform::WaitForMessages(std::chrono::milliseconds(50));
            platform::HandleMessages();
        }
        user.WaitForEmptyScreen();
        // One more step shows that the simulation outlives the window.
        host.facade.GoNStepsFw(1);
    }
}

} // namespace
