/*
 * Builds presentations, opens or unpacks them, and compares the outcome with what went in. The
 * fixture's tests write a machine, a simulation and parameters into a temporary folder by hand and
 * open them with CreatePresentationFacade. The other tests let a host save a program with
 * SaveAsExe, run it with a target folder, and look at the files it leaves there. Handlers
 * registered with the host before the save add files, observe the view or set up verifiers.
 * Facades opened as presentations are held by plain pointers and end with vxRovanFacade::Destroy.
 */
#include <rovan/machine/v2xml/vxIMachineStream.h>
#include <rovan/notify/vxRovanDependence.h>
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
        // Nothing set in the parameters names this file, yet opening fails once it is cut short,
        // so the name simulation.bin must stay as it is.
        vxRovanSerializationServices::SaveSimulationObject(
            vxRovanSimulation(vxRovanOperationsProgramme(MakeOperations(sampleJobs[0]))),
            (folder.Path() / "simulation.bin").string());
        // The directory is not the one that holds the copied machine, so a presentation can open
        // only if mill3.xml is looked up beside the parameters.
        params.SetMachineDefinitionFileName(u"c:\\elsewhere\\mill3.xml");
        params.SetCaption(u"my part");
        params.SetSimulationMetrics(vxRovanPresentationParams::LengthBased);
    }
    // A destructor's body runs before the members are destroyed, so the facade is gone before the
    // temporary folder is.
    ~PresentationFolder() override { vxRovanFacade::Destroy(); }

    // Stores the parameters as they stand at the time of the call. Tests therefore change params
    // first; later changes do not reach part.bin.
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

// Keeps the pointer announced during creation, so that a test can compare it with the one that the
// creating call returns.
struct Notifier final : vxRovanFacade::vxRovanFacadeLoadNotifier
{
    void OnFacadeCreated(vxRovanFacade* created) override { facade = created; }

    vxRovanFacade* facade = nullptr;
};

} // namespace

TEST_F(PresentationFolder, OpensAsAPresentation)
{
    // The two edge settings get opposite values. Stock edges are checked at the verification
    // plugin and machine edges at the view, so mixing them up would show.
    params.SetShowStockEdges(true);
    params.SetShowMachineEdges(false);
    params.SetBgType(mmedia::vxOpenGLBackgroundImage::Image);
    params.SetBgFile(u"back.png");
    // The camera looks straight down Z, from 500 to 3, with Y upwards. Its box is 80 wide (-40 to
    // 40) and 60 high (-30 to 30), the same proportions as the 80 by 60 scene below.
    vxRovanView camera;
    camera.SetSceneCenter({1, 2, 3});
    camera.SetViewPoint({1, 2, 500});
    camera.SetUpDirection({0, 1, 0});
    camera.SetOrthoLeft(-40);
    camera.SetOrthoRight(40);
    camera.SetOrthoTop(30);
    camera.SetOrthoBottom(-30);
    params.SetCapturedView(camera, 0);
    misc::vxFileName file = WriteParams();
    vxRovanStartUpParams start;
    // Fills the start-up parameters that the facade is then created with, so the test stops here
    // if reading fails.
    ASSERT_TRUE(vxRovanFacade::ReadPresentationParamsBinFile(file.GetFullPath(), start));
    Notifier notifier;
    vxRovanFacade* const facade = vxRovanFacade::CreatePresentationFacade(0, file, 0, &notifier, start, nullptr);
    EXPECT_EQ(notifier.facade, facade);
    EXPECT_EQ(facade->GetCaption(), u"my part");
    EXPECT_EQ(facade->GetSimulationMetrics(), vxRovanPresentationParams::LengthBased);
    EXPECT_TRUE(facade->IsVerifierEnabled());
    // The cast is to a reference, so a service of another type throws std::bad_cast and fails the
    // test instead of yielding a null pointer.
    EXPECT_TRUE(dynamic_cast<rovan::vxRovanVerificationPlugin&>(*facade->GetVerificationService()).AreEdgesShown());
    EXPECT_TRUE(facade->GetAutomaticRenderingScene());
    EXPECT_TRUE(facade->IsNextMoveAvailable());

    vxIRovanViewService& view = facade->GetViewService();
    view.SetSceneSize(80, 60); // the first picture
    EXPECT_FALSE(view.GetShowEdges());
    EXPECT_EQ(view.GetBgType(), mmedia::vxOpenGLBackgroundImage::Image);
    // The parameters hold the bare name back.png, while the view reports it with the folder of the
    // parameter file in front.
    EXPECT_EQ(view.GetBgImage(), file.GetFolder() + u"back.png");
    EXPECT_EQ(view.GetCurrentView().GetSceneCenter(), camera.GetSceneCenter());
    EXPECT_FLOAT_EQ(view.GetCurrentView().GetOrthoRight(), 40);
}

TEST_F(PresentationFolder, LooksLikeThatOnlyWithItsOwnMachine)
{
    params.SetBgType(mmedia::vxOpenGLBackgroundImage::Image);
    misc::vxFileName file = WriteParams();
    vxRovanStartUpParams start;
    vxRovanFacade* const facade = vxRovanFacade::CreatePresentationFacade(0, file, 0, nullptr, start, nullptr);
    // The machine is replaced before the scene gets its size. The saved background must then not
    // be applied to the new machine, although the parameters ask for an image.
    facade->NewMachineDefinition();
    facade->GetViewService().SetSceneSize(80, 60);
    EXPECT_NE(facade->GetViewService().GetBgType(), mmedia::vxOpenGLBackgroundImage::Image);
}

TEST_F(PresentationFolder, LeavesNothingWhenItIsDamaged)
{
    vxRovanStartUpParams start;
    misc::vxFileName file = WriteParams();
    // Only the simulation is cut, to 100 bytes. The parameters and the machine stay intact, so the
    // exception comes from reading the job.
    std::filesystem::resize_file(folder.Path() / "simulation.bin", 100);
    EXPECT_THROW(vxRovanFacade::CreatePresentationFacade(0, file, 0, nullptr, start, nullptr), misc::vxException);
    const Host host("mill3"); // as if nothing had been

    // A folder in place of a file and a name that does not exist are both answered with false, not
    // with an exception.
    EXPECT_FALSE(vxRovanFacade::ReadPresentationParamsBinFile(folder.Path().string(), start));
    EXPECT_FALSE(vxRovanFacade::ReadPresentationParamsBinFile(u"none.bin", start));
}

/// A host that reads its machines with the help of further files.
struct StreamWithCompanions final : vxIMachineStream
{
    using vxIMachineStream::vxIMachineStream;
    // Hands out a copy, so the names have to be in companions before the list is asked for. The
    // test fills it before loading the machine.
    std::vector<misc::vxstring> GetAuxiliaryList() override { return companions; }

    std::vector<misc::vxstring> companions;
};

TEST(SavedPresentation, BringsTheFilesThatTheHostNames)
{
    namespace fs = std::filesystem;
    const tests::TemporaryFolder folder;
    StreamWithCompanions stream(Host::GetMachineFile("mill3"));
    for (const char* const name : {"key.dat", "vxCustomStreamService.so"})
    {
        // The content of each file is its own name, which is why key.dat is later expected to
        // contain the text key.dat.
        tests::WriteBytes(folder.Path() / name, name);
        stream.companions.emplace_back((folder.Path() / name).string());
    }
    // No such file was written. Saving and unpacking have to succeed all the same.
    stream.companions.emplace_back(u"none.dat");

    Host host;
    host.facade.LoadMachineDefinition(&stream, nullptr);
    host.Load(sampleJobs[0]);
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(80, 60);
    view.SetBgType(mmedia::vxOpenGLBackgroundImage::Image);
    const misc::vxstring image = (folder.Path() / "back.png").string();
    // Writes a real picture of 8 by 6 pixels, so the background image set next exists on disk when
    // the presentation is made.
    view.SaveScreen(image, 8, 6, u"image/png");
    view.SetBgImage(image);
    // Looks at the view in the middle of SaveAsExe. At that moment the background goes by its name
    // inside the presentation; after the call the view must have its full path back.
    struct Handler final : vxRovanPluginNotificationHandler
    {
        explicit Handler(const vxIRovanViewService& shown) : view(shown) {}
        void OnCreatePresentation(std::vector<vxRovanDependence>& /*files*/) override { image = view.GetBgImage(); }

        const vxIRovanViewService& view;
        misc::vxstring image;
    };
    const auto handler = misc::MakeAutoPointer<Handler>(view);
    host.facade.RegisterNotificationHandler(handler);
    const std::string program = (folder.Path() / "demo").string();
    host.facade.SaveAsExe(program, false, {});
    EXPECT_EQ(handler->image, u"tempBGImage.png") << "the name for whoever writes down how the view looks";
    EXPECT_EQ(view.GetBgImage(), image);

    const fs::path unpacked = folder.Path() / "unpacked";
    EXPECT_EQ(std::system((program + " " + unpacked.string()).c_str()), 0);
    EXPECT_EQ(tests::ReadBytes(unpacked / "key.dat"), "key.dat");
    EXPECT_TRUE(fs::exists(unpacked / "tempBGImage.png"));
    EXPECT_TRUE(fs::exists(unpacked / "simulation.bin"));
    EXPECT_TRUE(fs::exists(unpacked / "mill3.xml"));
    EXPECT_FALSE(fs::exists(unpacked / "vxCustomStreamService.so")) << "the machine lies in ordinary files there";
}

/// A handler that brings a file under a name of its own.
struct FileBringer final : vxRovanPluginNotificationHandler
{
    explicit FileBringer(misc::vxstring filePath) : path(std::move(filePath)) {}
    void OnCreatePresentation(std::vector<vxRovanDependence>& files) override
    {
        // Adds one entry per name, each with the same source path, behind whatever the list
        // already holds.
        for (const misc::vxstring& name : names)
            files.push_back({.path = path, .name = name});
    }

    misc::vxstring path;
    std::vector<misc::vxstring> names;
};

TEST(SavedPresentation, KeepsWhatHandlersBringWithinItsFolder)
{
    const tests::TemporaryFolder folder;
    tests::WriteBytes(folder.Path() / "own", "own");
    const auto bringer = misc::MakeAutoPointer<FileBringer>((folder.Path() / "own").string());
    Host host("mill3");
    host.Load(sampleJobs[0]);
    host.facade.RegisterNotificationHandler(bringer);
    const std::string program = (folder.Path() / "demo").string();
    // Each name breaks the rules in its own way. The first climbs out with a backslash; the second
    // enters notes and goes up twice, ending one level above the folder; the third ends in a
    // separator and names no file; the last has a dot as a part of its path, though plain vice.stl
    // is accepted below.
    for (const char* const name : {"..\\outside", "notes/../../outside", "notes\\", "./vice.stl"})
    {
        bringer->names = {misc::vxstring(name)};
        EXPECT_THROW(host.facade.SaveAsExe(program, false, {}), misc::vxException) << name;
    }
    // Both kinds of separator lead into a subfolder. The last two names are those of files that
    // the presentation has itself, and its own files win over the handler's. The same host saves
    // here after four refused attempts, so a refusal must leave it usable.
    bringer->names = {u"notes\\first.txt", u"notes/second.txt", u"vice.stl", u"simulation.bin"};
    host.facade.SaveAsExe(program, false, {});
    const auto unpacked = folder.Path() / "unpacked";
    EXPECT_EQ(std::system((program + " " + unpacked.string()).c_str()), 0);
    EXPECT_EQ(tests::ReadBytes(unpacked / "notes" / "first.txt"), "own");
    EXPECT_EQ(tests::ReadBytes(unpacked / "notes" / "second.txt"), "own");
    EXPECT_NE(tests::ReadBytes(unpacked / "vice.stl"), "own") << "the machine has one";
    EXPECT_NE(tests::ReadBytes(unpacked / "simulation.bin"), "own");
}

/// Chooses when stocks begin, as hosts do.
struct Chooser final : vxRovanPluginNotificationHandler
{
    void OnVerificationStarted(vxRovanVerifier* verifier, unsigned long long /*count*/) override
    {
        // The two sets differ in nonCuttingEdge and arbor, so a presentation that swapped them
        // would be noticed.
        verifier->SetCheckedParts({.edge = true, .nonCuttingEdge = false, .arbor = true, .holder = false});
        verifier->SetCutParts({.edge = true, .nonCuttingEdge = true, .arbor = false, .holder = false});
        verifier->SetDrawMode(vxRovanVerifier::DrawMode::Tool);
    }
};

TEST(SavedPresentation, CutsItsStocksAsTheHostDoes)
{
    // 2.5 has an exact binary form, so the precision can be compared with EXPECT_EQ after being
    // saved and read.
    constexpr float CellSize = 2.5F;
    const tests::TemporaryFolder folder;
    const std::string program = (folder.Path() / "demo").string();
    const std::string unpacked = (folder.Path() / "unpacked").string();
    {
        // The host ends with this block. Chooser is registered only here, so the settings found
        // later must have come out of the unpacked files.
        Host host("mill3");
        // Registered before verification is enabled and the job is loaded, so that the handler is
        // in place when a verifier starts.
        host.facade.RegisterNotificationHandler(misc::MakeAutoPointer<Chooser>());
        host.facade.EnableVerification(true);
        host.Load(sampleJobs[0]);
        host.facade.GetVerificationService()->SetVerifierParameter(0, CellSize);
        host.facade.SaveAsExe(program, false, {});
    }
    EXPECT_EQ(std::system((program + " " + unpacked).c_str()), 0);

    misc::vxFileName file(misc::vxstring(unpacked + "/vxRovanPresentation.bin"), false);
    vxRovanStartUpParams start;
    ASSERT_TRUE(vxRovanFacade::ReadPresentationParamsBinFile(file.GetFullPath(), start));
    vxRovanFacade& facade = *vxRovanFacade::CreatePresentationFacade(0, file, 0, nullptr, start, nullptr);
    // The first round checks the state after opening, the second the state after the restart that
    // ends the first round. The verifier is fetched anew in each round instead of being kept
    // across the restart.
    for (const char* const when : {"at first", "after a restart"})
    {
        SCOPED_TRACE(when);
        vxRovanVerifier* const verifier = facade.GetVerificationService()->GetVerifier(0);
        ASSERT_NE(verifier, nullptr);
        EXPECT_EQ(verifier->GetPrecision(), CellSize);
        EXPECT_EQ(verifier->GetDrawMode(), vxRovanVerifier::DrawMode::Tool);
        // Flags A are what SetCutParts was given and flags B what SetCheckedParts was given, in
        // the order edge, nonCuttingEdge, arbor, holder.
        EXPECT_EQ(verifier->GetToolPartFlagsA(), (vxRovanVerifier::Parts{true, true, false, false}));
        EXPECT_EQ(verifier->GetToolPartFlagsB(), (vxRovanVerifier::Parts{true, false, true, false}));
        facade.RestartSimulation();
    }
    // This test has no fixture whose destructor would end the facade. It goes here, before the
    // temporary folder does.
    vxRovanFacade::Destroy();
}
