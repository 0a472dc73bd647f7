/*
 * Checks what the simulation shows by looking at its pictures. A test changes something through
 * the view service, the facade or the tree of the machine definition, then measures how many
 * pixels have a certain colour or how many values differ from an earlier picture. PictureTest
 * saves pictures to a temporary folder and needs no window; PictureInAWindowTest reads single
 * pixels of a window on a virtual screen, and so can follow frames over time. The measures lean on
 * the plain blue background from MakeParams: what isn't blue belongs to the scene.
 */
#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/objects/vx3dCustomGraphic.h>

#include <platform/imagefiles.h>

#include <tests/rovan/host/FrameCounter.h>
#include <tests/rovan/host/Host.h>
#include <tests/support/HostWindow.h>
#include <tests/support/TemporaryFolder.h>
#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <thread>

namespace
{

using Group = ObjectGroupType;
using State = ObjectGroupVisualState;

/// How much of a picture looks like this, from 0 to 1.
template <class Test>
double GetShare(const platform::Image& picture, const Test& test)
{
    // Steps from pixel to pixel and needs at least three channels. With 400 by 300 pixels of three
    // channels, 30000 hits give 30000 * 3 / 360000 = 0.25. An empty picture gives 0 / 0, which is
    // not a number and fails the comparisons made with it.
    std::size_t count = 0;
    for (std::size_t pixel = 0; pixel < picture.pixels.size(); pixel += static_cast<std::size_t>(picture.channels))
        count += test(picture.pixels[pixel], picture.pixels[pixel + 1], picture.pixels[pixel + 2]);
    return static_cast<double>(count) * picture.channels / static_cast<double>(picture.pixels.size());
}

bool IsBackground(int red, int green, int blue)
{
    // The match is exact, so a pixel in which an edge blends with the background already counts as
    // scene.
    return red == 0 && green == 0 && blue == 255;
}

bool IsRed(int red, int green, int blue)
{
    // (150, 40, 40) is red, as 40 is less than 50; (150, 60, 40) isn't.
    return red > 100 && green < red / 3 && blue < red / 3;
}

vxRovanStartUpParams MakeParams(bool hasSeveralViews)
{
    vxRovanStartUpParams params = tests::WithoutChecks();
    params.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
    // Colours go from 0 to 1 here; this one must arrive in the picture as (0, 0, 255), or
    // IsBackground finds nothing.
    params.SetBgColor({0, 0, 1});
    // The coordinate system and the ruler would be counted as parts of the machine.
    params.SetCoordinateSystemDisplayEnable(false);
    params.SetReferenceRulerDisplayEnabled(false);
    params.SetMultiviewEnabled(hasSeveralViews);
    return params;
}

/// Which part of the first picture looks otherwise in the second.
double GetDifference(const platform::Image& first, const platform::Image& second)
{
    // Values that differ by up to 8 are taken as equal. Channels count one by one, so a pixel that
    // changes only in red adds a third of what a wholly changed one does. A second picture smaller
    // than the first makes at() throw.
    constexpr int Rounding = 8;
    std::size_t count = 0;
    for (std::size_t value = 0; value < first.pixels.size(); ++value)
        count += std::abs(first.pixels[value] - second.pixels.at(value)) > Rounding;
    return static_cast<double>(count) / static_cast<double>(first.pixels.size());
}

/// A host without a screen, which saves pictures.
class PictureTest : public testing::Test
{
protected:
    [[nodiscard]] platform::Image Save(vxIRovanViewService& view) const
    {
        // The name is the same for each call, so a picture replaces the one before; what a test
        // wants to compare later it must keep in memory.
        const misc::vxstring file = (folder.Path() / "picture.png").string();
        view.SaveScreen(file, 400, 300, u"image/png");
        const auto picture = platform::LoadImage(file);
        EXPECT_TRUE(picture.has_value());
        // A picture that can't be read has already failed the test; the empty one only lets it run
        // on to its end.
        return picture.value_or(platform::Image());
    }

    tests::TemporaryFolder folder;
};

TEST_F(PictureTest, ShowsWhatTheHostWantsToSee)
{
    const tests::Host host("trunnion5", MakeParams(false));
    vxIRovanViewService& view = host.facade.GetViewService();
    // What isn't background is the scene: a background of 0.7 leaves 0.3 for the machine.
    const double machine = 1 - GetShare(Save(view), IsBackground);
    EXPECT_GT(machine, 0.25) << "fits the picture";

    view.SetObjectGroupVisualState(Group::Geometries, State::Hidden);
    const double rest = 1 - GetShare(Save(view), IsBackground);
    EXPECT_LT(rest, machine / 2);

    view.SetObjectGroupVisualState(Group::Geometries, State::Visible);
    // Showing the geometries again must bring back the same picture, but for 0.001 of 120000
    // pixels, which is 120.
    EXPECT_NEAR(1 - GetShare(Save(view), IsBackground), machine, 0.001);
    host.facade.LoadMachineDefinition(tests::Host::GetMachineFile("mill3"), nullptr);
    // The view was made for the machine before, so it is fitted to the new one.
    view.FitToScreen();
    EXPECT_GT(1 - GetShare(Save(view), IsBackground), 0.1);
}

/// The drill goes down into the table.
const tests::SampleJob crash = {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}, {0, 0, -600}}}};

TEST_F(PictureTest, ShowsWhatCollides)
{
    class Watcher final : public vxRovanPluginNotificationHandler
    {
    public:
        explicit Watcher(std::function<void()> onCollision) : m_onCollision(std::move(onCollision)) {}
        void OnCollisionEvent(const vxRovCollisionEvent&, OperationIterator, MoveIterator, const double&) override
        {
            m_onCollision();
        }

    private:
        std::function<void()> m_onCollision;
    };

    vxRovanStartUpParams params = MakeParams(false);
    params.SetCollControlEnabled(true);
    tests::Host host("mill3", params);
    vxIRovanViewService& view = host.facade.GetViewService();
    // Nothing is red before the job, so red that is found later comes from the collision.
    EXPECT_LT(GetShare(Save(view), IsRed), 0.001);
    double shareOfRed = 0;
    // The picture is taken within the event, while the simulation stands at the collision. The
    // largest share is kept, so later events that show less red can't spoil the result.
    host.facade.RegisterNotificationHandler(
        misc::MakeAutoPointer<Watcher>([&] { shareOfRed = std::max(shareOfRed, GetShare(Save(view), IsRed)); }));
    host.Load(crash);
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    EXPECT_GT(shareOfRed, 0.01);
}

/// What is one unit wide in the scene stands for a length on the screen, in the same unit.
TEST_F(PictureTest, MeasuresInTheUnitsOfTheJob)
{
    const tests::Host host("mill3", MakeParams(false));
    vxIRovanViewService& view = host.facade.GetViewService();
    const auto measure = [&](measures::vxMeasurable::Units units)
    {
        const tests::SampleJob job = {"mill3", {u"X", u"Y", u"Z"}, {{{0, 0, 0}}}};
        host.facade.LoadOperations(tests::MakeOperations(job), units, nullptr, nullptr);
        // The size is the same for each measurement, so the results differ by the unit alone.
        view.SetSceneSize(400, 300);
        return view.GetZoom() / view.GetCurrentView().GetOrthoRight();
    };
    const float inInches = measure(measures::vxUnitsFactory::Inch); // the picture begins after the job was loaded
    const float inMillimetres = measure(measures::vxUnitsFactory::Metric);
    EXPECT_NEAR(inInches / inMillimetres, 25.4, 0.01);
    // Going back to inches must give the first value again; a factor that piled up with each
    // change of units would show here.
    EXPECT_FLOAT_EQ(measure(measures::vxUnitsFactory::Inch), inInches);
}

TEST_F(PictureTest, EachViewHasItsOwnLook)
{
    const tests::Host host("trunnion5", MakeParams(true));
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(400, 300);
    ASSERT_TRUE(view.IsMultiView());
    view.SetMultiViewLayout(vxIRovanViewService::TwoViewsB);
    ASSERT_TRUE(view.FocusView(1));
    // This touches the focused view alone, which is view 1.
    view.SetObjectGroupVisualState(Group::Geometries, State::Hidden);
    const double second = 1 - GetShare(Save(view), IsBackground);
    ASSERT_TRUE(view.FocusView(0));
    const double first = 1 - GetShare(Save(view), IsBackground);
    // View 0 still has its geometries, so it must show more than twice as much as view 1.
    EXPECT_GT(first, 2 * second);
    EXPECT_FALSE(view.FocusView(3)) << "isn't seen";
}

TEST_F(PictureTest, ViewsThatChangeTogetherAreDrawnAtTheEnd)
{
    using Update = vxIRovanViewService::MultiViewUpdate;
    const tests::Host host("mill3", MakeParams(true));
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(400, 300);
    view.SetMultiViewLayout(vxIRovanViewService::FourViews);
    const auto frames = misc::MakeAutoPointer<tests::FrameCounter>();
    host.facade.RegisterNotificationHandler(frames);
    {
        // The update lives until the closing brace. While it does, the changes to the views are
        // gathered and no frame may be drawn, hence the count of 0 inside the block.
        Update update(&view, Update::AllViews | Update::Queued);
        for (auto each = update.begin(); each != update.end(); ++each)
            view.EnableTools(false, false, false);
        EXPECT_EQ(frames->count, 0);
    }
    view.RenderScene();
    // The layout shows four views, so the frame after the update needs at least one drawing for
    // each.
    EXPECT_GE(frames->count, 4);
}

TEST_F(PictureTest, SeveralViewsCanChangeTogether)
{
    using Update = vxIRovanViewService::MultiViewUpdate;
    const tests::Host host("trunnion5", MakeParams(true));
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(400, 300);
    view.SetMultiViewLayout(vxIRovanViewService::TwoViewsA);
    ASSERT_TRUE(view.FocusView(2));
    // Walks through the views that the mask selects, switches the tools off in each and returns
    // their numbers. The update has ended when visit returns, so the checks below see the focus as
    // it was put back.
    const auto visit = [&](int mask)
    {
        std::vector<int> visited;
        Update update(&view, mask);
        for (auto each = update.begin(); each != update.end(); ++each)
        {
            visited.push_back(*each);
            EXPECT_EQ(view.GetFocusedView(), *each);
            view.EnableTools(false, false, false);
        }
        return visited;
    };
    // TwoViewsA shows the views 0 and 2, which leaves 1 and 3 as the hidden ones.
    EXPECT_EQ(visit(Update::HiddenViews | Update::Queued), (std::vector{1, 3}));
    EXPECT_EQ(view.GetFocusedView(), 2);
    EXPECT_EQ(view.GetMultiViewLayout(), vxIRovanViewService::TwoViewsA);
    // View 2 has the focus and wasn't among the hidden views, so its tools are still on. The next
    // visit includes it and switches them off.
    EXPECT_TRUE(view.IsToolsEnabled());
    EXPECT_EQ(visit(Update::ShownViews), (std::vector{0, 2}));
    EXPECT_FALSE(view.IsToolsEnabled());
    EXPECT_EQ(visit(Update::AllViews), (std::vector{0, 1, 2, 3}));
    EXPECT_EQ(visit(Update::FocusedView), std::vector{2});
    // Queued says how to update and selects no view, so by itself it visits none.
    EXPECT_EQ(visit(Update::Queued), std::vector<int>());
}

TEST_F(PictureTest, ShowsWhatIsCutWithinTheUncutStock)
{
    const tests::Host host("mill3", MakeParams(false));
    vxIRovanViewService& view = host.facade.GetViewService();
    vxRovanMDef& tree = *host.facade.GetMDef();
    const auto paint = [&](const misc::vxstring& name, std::uint32_t colour)
    {
        vxRovanMDefNode node;
        node.Name = name;
        // The node is found by its name and filled with its present data first; writing it back
        // then changes nothing but colour and transparency.
        tree.GetNodeData(node);
        node.Color = colour;
        node.Transparency = 0;
        tree.SetNodeData(node);
    };
    // Green is the middle byte, so the value means the same whether red or blue comes first. The
    // initial stock is painted black, which can't pass for green.
    paint(u"workpiece", 0x00FF00);
    paint(u"initialstock", 0);
    // Everything else is hidden, so that only the workpiece and the initial stock around it are
    // left to fit and to measure.
    for (const Group group : {Group::Stock, Group::Geometries, Group::Tools, Group::Fixture, Group::MachineHousing})
        view.SetObjectGroupVisualState(group, State::Hidden);
    view.FitToScreen();
    const auto getGreenShare = [&](State state)
    {
        view.SetObjectGroupVisualState(Group::InitialStock, state);
        // Black fails this test, as 0 isn't greater than 0, and so does the blue background.
        return GetShare(Save(view), [](int red, int green, int blue) { return green > 2 * std::max(red, blue); });
    };
    const double share = getGreenShare(State::Hidden);
    EXPECT_GT(share, 0.01);
    // With a share of 0.05 this allows 0.04 to 0.06: the workpiece shines through a visible
    // initial stock. An opaque one covers it and leaves less than 0.01.
    EXPECT_NEAR(getGreenShare(State::Visible), share, share / 5);
    EXPECT_LT(getGreenShare(State::Opaque), share / 5);
}

/// Whatever was shown before, of machines that have gone.
TEST_F(PictureTest, ShowsTheMachineThatThereIs)
{
    for (const bool hasSeveralViews : {false, true})
    {
        // The reference comes from a host that has loaded nothing but mill3. The inner braces end
        // that host before the next one is made.
        platform::Image expected;
        {
            const tests::Host host("mill3", MakeParams(hasSeveralViews));
            expected = Save(host.facade.GetViewService());
        }
        tests::Host host("trunnion5", MakeParams(hasSeveralViews));
        vxIRovanViewService& view = host.facade.GetViewService();
        for (const tests::SampleJob& job : tests::sampleJobs)
        {
            SCOPED_TRACE(job.machine);
            host.facade.LoadMachineDefinition(tests::Host::GetMachineFile(job.machine), nullptr);
            host.Load(job);
            // The focus on the tool is on during the run and off again afterwards, so whatever it
            // left behind in the view would show in the last comparison.
            view.EnableToolFocus(true);
            host.facade.RunSimulation(false);
            EXPECT_TRUE(host.HandleMessages());
            view.EnableToolFocus(false);
            static_cast<void>(Save(view));
        }
        EXPECT_THROW(host.facade.LoadMachineDefinition(u"/nowhere.xml", nullptr), misc::vxException);
        // A machine that fails to load takes the former one with it: every pixel is background,
        // and the share is exactly 1.
        EXPECT_EQ(GetShare(Save(view), IsBackground), 1) << "none";
        host.facade.LoadMachineDefinition(tests::Host::GetMachineFile("mill3"), nullptr);
        // Nobody calls FitToScreen here, so loading itself must bring back the view of a fresh
        // host, along with the right machine.
        EXPECT_LT(GetDifference(expected, Save(view)), 0.001);
    }
}

TEST_F(PictureTest, ShowsWhatStandsOut)
{
    const tests::Host host("trunnion5", MakeParams(false));
    vxIRovanViewService& view = host.facade.GetViewService();
    vxRovanMDef& tree = *host.facade.GetMDef();
    const platform::Image plain = Save(view);
    for (const char16_t* const name : {u"X", u"A", u"bed"})
    {
        vxRovanMDefNode node;
        node.Name = name;
        // Fills in the node that has this name, which Highlight and Unhighlight are then given.
        tree.GetNodeData(node);
        tree.Highlight(node, false, {1, 0, 0});
        EXPECT_GT(GetDifference(plain, Save(view)), 0.001) << node.Name.ToAscii();
        tree.Unhighlight(node, true);
        // The limit is ten times stricter than the one above: of 360000 values, fewer than 36 may
        // still differ.
        EXPECT_LT(GetDifference(plain, Save(view)), 0.0001) << node.Name.ToAscii();
    }
}

TEST_F(PictureTest, TellsOfTheViewToWhichTheUserTurns)
{
    class ViewListener final : public vxRovanPluginNotificationHandler
    {
    public:
        void OnBeforeSelectedViewChange() override { heard += "leaves "; }
        void OnSelectedViewChanged() override { heard += "turns "; }
        std::string heard;
    };
    const tests::Host host("trunnion5", MakeParams(true));
    vxIRovanViewService& view = host.facade.GetViewService();
    view.SetSceneSize(400, 300);
    const auto listener = misc::MakeAutoPointer<ViewListener>();
    host.facade.RegisterNotificationHandler(listener);
    view.SetMultiViewLayout(vxIRovanViewService::TwoViewsB);
    ASSERT_TRUE(view.FocusView(0));
    // Taken in view 0, so the last comparison has to turn back to this view first.
    const platform::Image plain = Save(view);
    vxRovanMDefNode node;
    node.Name = u"bed";
    // A copy of the tree still works on the machine that is shown: what it highlights appears in
    // the host's picture.
    vxRovanMDef copy(*host.facade.GetMDef());
    copy.GetNodeData(node);
    copy.Highlight(node, false, {1, 0, 0});
    EXPECT_GT(GetDifference(plain, Save(view)), 0.001);
    // Forgets what the layout and the first focus have told, so that the next turn is heard alone.
    listener->heard.clear();

    ASSERT_TRUE(view.FocusView(1));
    // One turn gives one pair of calls, the first before the change and the second after it.
    EXPECT_EQ(listener->heard, "leaves turns ");
    {
        using Update = vxIRovanViewService::MultiViewUpdate;
        // The update moves the focus through the views for its own use and puts it back, which
        // handlers mustn't hear of.
        Update update(&view, Update::AllViews | Update::Queued);
        for (auto each = update.begin(); each != update.end(); ++each)
            continue;
    }
    EXPECT_EQ(listener->heard, "leaves turns ") << "the user hasn't turned anywhere";
    ASSERT_TRUE(view.FocusView(0));
    // The highlight was never taken back by a call; turning from one view to another has ended it.
    EXPECT_LT(GetDifference(plain, Save(view)), 0.0001) << "nothing stands out any more";
}

TEST_F(PictureTest, ShowsWhichWaySpindlesTurn)
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    const tests::Host host("millturn", MakeParams(false));
    vxIRovanViewService& view = host.facade.GetViewService();
    static_cast<void>(Save(view));
    vxRovanMDefNode bed;
    bed.Name = u"bed";
    host.facade.GetMDef()->GetNodeData(bed);
    host.facade.GetMDef()->SetVisibility(bed, false); // which stands before the chuck
    view.FitToScreen();
    const auto load = [&](Mode mode)
    {
        auto operations = tests::MakeOperations(tests::sampleJobs[3]);
        // The mode is set for the first operation, the one that is shown after loading.
        operations.front().SetStockTurningSpindleMode(u"main_spindle", mode);
        host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);
        return Save(view);
    };
    const auto getShareOfArrows = [](const platform::Image& picture)
    {
        // Finds orange: (200, 120, 20) passes, as 200 is above 150 and 120 above 40. Grey fails
        // for lack of a lead in red, and pure red because its green isn't above twice its blue.
        return GetShare(picture,
                        [](int red, int green, int blue) { return red > 100 && red > green + 30 && green > 2 * blue; });
    };
    // For a share of 120000 pixels this is 60 of them; arrows are thin.
    constexpr double Some = 0.0005;
    const platform::Image clockwise = load(Mode::TurningClockwise);
    EXPECT_GT(getShareOfArrows(clockwise), Some);
    // Both pictures have arrows, so the difference shows that they point another way.
    EXPECT_GT(GetDifference(clockwise, load(Mode::TurningCounterClockwise)), Some);
    view.SetDisplayWorkpieceSpindleDirection(false);
    EXPECT_EQ(getShareOfArrows(Save(view)), 0);
    view.SetDisplayWorkpieceSpindleDirection(true);
    EXPECT_GT(getShareOfArrows(Save(view)), Some);
    // The display is switched on here, so the arrows are missing only because the spindle stands
    // still.
    EXPECT_EQ(getShareOfArrows(load(Mode::NotTurning)), 0);
}

TEST_F(PictureTest, TellsHowMuchTimeHasPassed)
{
    using Settings = rovan::SharedSettings;
    tests::Host host("mill3", MakeParams(false));
    vxRovanFacade& facade = host.facade;
    host.Load(tests::sampleJobs[0]);
    const auto getShareOfText = [&]
    {
        // Two pictures that differ in nothing but this switch: what changes between them is the
        // text. The display stays on afterwards, so each call has to switch it off first.
        facade.ShowSimulationModeDisplay(false);
        const platform::Image plain = Save(facade.GetViewService());
        facade.ShowSimulationModeDisplay(true);
        return GetDifference(plain, Save(facade.GetViewService()));
    };
    EXPECT_EQ(getShareOfText(), 0);
    facade.SetSimulationMetrics(Settings::TimeBased);
    EXPECT_GT(getShareOfText(), 0.01);
    facade.SetSimulationMetrics(Settings::MoveBased);
    EXPECT_EQ(getShareOfText(), 0);
    // Time is measured again before the simulation goes, so that the missing simulation is the
    // only reason for the missing text.
    facade.SetSimulationMetrics(Settings::TimeBased);
    facade.UnloadSimulation();
    EXPECT_EQ(getShareOfText(), 0);
}

TEST_F(PictureTest, ShowsMeshesOfTheHost)
{
    const tests::Host host("mill3", MakeParams(false));
    vxIRovanViewService& view = host.facade.GetViewService();
    const platform::Image plain = Save(view);
    const misc::vxstring file = (folder.Path() / "green.png").string();
    platform::Image green{.size = {2, 2}, .channels = 3, .pixels = {}};
    for (int pixel = 0; pixel < 4; ++pixel)
        green.pixels.insert(green.pixels.end(), {0, 255, 0});
    // The texture is read from a file, so the four green pixels, 12 values in all, have to be
    // saved before the mesh can use them.
    ASSERT_TRUE(platform::SaveImage(green, file.View(), u"image/png"));

    const auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(measures::vxUnitsFactory::Metric);
    mesh->AddTriangle({-200, -200, 400}, {200, -200, 400}, {0, 200, 400});
    using Points = vxRovanGraphRepresentation::ImagePoints::element_type;
    vxRovanGraphRepresentation& picture = *view.GetGraphRepresentation();
    // There is one point of the image for each corner of the triangle, in the same order. The
    // graphic must be there under its key before it can be given a texture.
    picture.AddCustomGraphic(u"mine", mesh, misc::MakeAutoPointer<Points>(Points{{0, 0}, {1, 0}, {0, 1}}));
    picture.SetCustomGraphicTexture(u"mine", file, {});
    const auto isGreen = [](int red, int green, int blue)
    { return green > 100 && red < green / 3 && blue < green / 3; };
    EXPECT_GT(GetShare(Save(view), isGreen), 0.003);
    picture.SetCustomGraphicVisible(u"mine", false);
    // Not even rounding is allowed for beyond what GetDifference ignores: a hidden mesh must leave
    // no trace.
    EXPECT_EQ(GetDifference(Save(view), plain), 0);
    // The call for all graphics also brings back the one that was hidden by its key.
    picture.SetCustomGraphicsVisible(true);
    EXPECT_GT(GetShare(Save(view), isGreen), 0.003);
    picture.ClearCustomGraphics();
    EXPECT_EQ(GetDifference(Save(view), plain), 0);
}

/// A green square over the machine.
struct HostSquare final : mmedia::vx3dCustomGraphic
{
    [[nodiscard]] bool IsDynamic() const override { return true; }
    // As wide as the rectangle that Draw paints and without thickness, since glRectf draws at a
    // height of 0. The two have to be changed together.
    [[nodiscard]] Box GetBoundingBox() const override { return {{-200, -200, 0}, {200, 200, 0}}; }
    void Draw() override
    {
        // With lighting on, the colour would depend on the light; without it the square stays pure
        // green, which the strict test for green below counts on.
        glDisable(GL_LIGHTING);
        glColor3f(0, 1, 0);
        glRectf(-200, -200, 200, 200);
    }
};

TEST_F(PictureTest, ShowsObjectsOfTheHostInAllViews)
{
    const auto isGreen = [](int red, int green, int blue) { return green > 200 && red < 50 && blue < 50; };
    for (const bool hasSeveralViews : {false, true})
    {
        const tests::Host host("mill3", MakeParams(hasSeveralViews));
        vxIRovanViewService& view = host.facade.GetViewService();
        view.SetSceneSize(400, 300);
        vxRovanGraphRepresentation& picture = *view.GetGraphRepresentation();
        const auto square = misc::MakeAutoPointer<HostSquare>();
        // Lifts the square by 400 units over the machine, where nothing covers it.
        square->SetTransformation(cadcam::vxMatrix<float, 4, 4>::CreateTranslation({0, 0, 400}));
        for (const misc::vxstring key : {u"mine", u"table"})
        {
            picture.AddGraphicObject(key, misc::MakeAutoPointer<HostSquare>()); // makes room for the next one
            picture.AddGraphicObject(key, square);
            for (int number = 0; number < (hasSeveralViews ? 4 : 1); ++number)
            {
                view.FocusView(number);
                EXPECT_GT(GetShare(Save(view), isGreen), 0.003) << number;
            }
            // The object itself is given and not its key. Nothing green may be left in the picture
            // before the next key is tried.
            picture.RemoveGraphicObject(*square);
            EXPECT_EQ(GetShare(Save(view), isGreen), 0);
        }
    }
}

/// Without a window, only saved pictures are seen.
struct PictureInAWindowTest : testing::Test
{
    void SetUp() override
    {
        // Skipping leaves window and host empty, which is fine because the test's body doesn't run
        // then.
        if (!screen.IsThere())
            GTEST_SKIP() << "needs Xvfb";
        window = std::make_unique<tests::HostWindow>(std::uint16_t{200}, std::uint16_t{150});
        host = std::make_unique<tests::Host>("mill3", MakeParams(false), window->GetNumber());
        // Without animation a change is complete at once, so the tests begin with a view that has
        // come to rest. Those that want to see movement set a length themselves.
        host->facade.GetViewService().SetAnimationLength(0);
        host->facade.GetViewService().FitToScreen();
    }
    // Looks at the middle of the window of 200 by 150 pixels. Blue is the lowest byte, and 255 is
    // taken for the background.
    [[nodiscard]] std::uint32_t GetBlue() const { return window->GetColor(100, 75) & 0xFF; }
    /// The screen may show a frame a little later.
    [[nodiscard]] bool BecomesBackground() const
    {
        // Waits up to 100 times 20 ms, so two seconds at most, and stops as soon as the background
        // is there.
        for (int trial = 0; trial < 100 && GetBlue() != 255; ++trial)
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return GetBlue() == 255;
    }

    // Members go in reverse order: first the host, then the window it draws in, and last the
    // screen that holds the window.
    const tests::VirtualScreen screen;
    std::unique_ptr<tests::HostWindow> window;
    std::unique_ptr<tests::Host> host;
};

TEST_F(PictureInAWindowTest, LetsObjectsFade)
{
    class Watcher final : public vxRovanPluginNotificationHandler
    {
    public:
        explicit Watcher(const PictureInAWindowTest& test) : m_test(test) {}
        void OnRender() override { blues.push_back(m_test.GetBlue()); }
        std::vector<std::uint32_t> blues; ///< on the way to the background

    private:
        const PictureInAWindowTest& m_test;
    };
    vxIRovanViewService& view = host->facade.GetViewService();
    const auto watcher = misc::MakeAutoPointer<Watcher>(*this);
    host->facade.RegisterNotificationHandler(watcher);
    const std::uint32_t before = GetBlue();
    ASSERT_LT(before, 200U);
    // These vanish at once, as the animation still has no length. Only the geometries are left to
    // fade, so the blues recorded later are theirs.
    for (const Group group : {Group::Tools, Group::Workpiece, Group::Stock, Group::InitialStock, Group::Fixture})
        view.SetObjectGroupVisualState(group, State::Hidden);
    watcher->blues.clear();
    view.SetAnimationLength(2500);
    view.SetObjectGroupVisualState(Group::Geometries, State::Hidden);
    EXPECT_TRUE(BecomesBackground());
    // The set drops repeated values, so at least four different blues are needed. A sudden change
    // would give no more than two, the one before and the one after.
    EXPECT_GT(std::set(watcher->blues.begin(), watcher->blues.end()).size(), 3U);

    watcher->blues.clear();
    view.SetObjectGroupVisualState(Group::Geometries, State::Hidden);
    // Setting the state that is already there starts no new animation and gives a single frame.
    EXPECT_EQ(watcher->blues.size(), 1U) << "nothing has changed";
}

TEST_F(PictureInAWindowTest, StandsStillDuringLongWork)
{
    vxIRovanViewService& view = host->facade.GetViewService();
    const std::uint32_t before = GetBlue();
    // While the lock is on, the window keeps its last picture, although the machine and the
    // visible groups change beneath it.
    host->facade.SetRenderLock(true);
    host->facade.LoadMachineDefinition(tests::Host::GetMachineFile("wireedm"), nullptr);
    for (const Group group : {Group::Geometries,
                              Group::Tools,
                              Group::Workpiece,
                              Group::Stock,
                              Group::InitialStock,
                              Group::Fixture,
                              Group::WireEDMHead})
        view.SetObjectGroupVisualState(group, State::Hidden);
    EXPECT_EQ(GetBlue(), before);

    constexpr std::uint32_t Background = 255;
    // This corner lies outside the former 200 by 150 pixels, so it turns blue only once the
    // picture has grown with the window. The mask drops the highest byte, which isn't part of the
    // colour.
    const auto showsCorner = [&] { return (window->GetColor(297, 222) & 0xFFFFFF) == Background; };
    window->Resize(300, 225);
    for (int trial = 0; trial < 100 && !showsCorner(); ++trial)
    {
        // The new size reaches the host as a message, so messages have to be handled while
        // waiting.
        platform::WaitForMessages(std::chrono::milliseconds(20));
        platform::HandleMessages();
    }
    EXPECT_TRUE(showsCorner());
    // The window grew by half, so the middle moved from (100, 75) to (150, 112). Scaling may
    // change the colour slightly, hence the 2.
    EXPECT_NEAR(window->GetColor(150, 112) & 0xFF, before, 2) << "the same, only larger";

    host->facade.SetRenderLock(false);
    EXPECT_TRUE(BecomesBackground()) << "what changed meanwhile";
}

TEST_F(PictureInAWindowTest, LetsAllViewsGoBackTogether)
{
    // Without this, the assignment would build the new host while the old one is still alive.
    host.reset();
    host = std::make_unique<tests::Host>("mill3", MakeParams(true), window->GetNumber());
    vxIRovanViewService& view = host->facade.GetViewService();
    view.SetAnimationLength(0);
    view.SetMultiViewLayout(vxIRovanViewService::TwoViewsB);
    const vxRovanView before = view.GetCurrentView();
    // How far the eye has moved, as a share of the length of its first position vector, so the
    // limits don't depend on the size of the machine.
    const auto getDistance = [&]
    {
        return GetLength(view.GetCurrentView().GetViewPoint() - before.GetViewPoint()) /
               GetLength(before.GetViewPoint());
    };
    vxRovanView below = before;
    // Mirrors the eye at the centre of the scene: with the centre at 10 and the eye at 110, it
    // goes to -90.
    below.SetViewPoint(2 * before.GetSceneCenter() - before.GetViewPoint());
    view.SetCurrentView(below);
    EXPECT_GT(getDistance(), 0.1);

    const auto frames = misc::MakeAutoPointer<tests::FrameCounter>();
    host->facade.RegisterNotificationHandler(frames);
    view.SetAnimationLength(1000);
    view.ResetViewsContent();
    // The checks follow directly, so ResetViewsContent may return only when the movement has
    // ended.
    EXPECT_GT(frames->count, 4) << "goes there in steps";
    EXPECT_LT(getDistance(), 0.001);
}

/// They stand on toolpaths, which nothing else shows.
TEST_F(PictureTest, ShowsWorkCoordinatePoints)
{
    const tests::Host host("trunnion5", MakeParams(false));
    vxRovanMDefNode carrier;
    carrier.Name = u"workpiece_transform";
    vxRovanMDefNode toolpath;
    toolpath.Name = u"way";
    toolpath.Type = vxRovanMDefNode::Toolpath;
    // The toolpath is added beneath the carrier, which is named by its node in the machine.
    host.facade.GetMDef()->AddNode(carrier, toolpath);

    auto operations = tests::MakeOperations(tests::sampleJobs[1]);
    const vxRovanOperationDefines::WorkCoordinatePoint point(u"workpiece");
    (*point.GetTransforms())[1] = {};
    for (auto& operation : operations)
        operation.SetWorkCoordinatePoint(point);
    host.facade.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);
    vxIRovanViewService& view = host.facade.GetViewService();
    // Taken after the job was loaded, so the difference below comes from the points alone.
    const platform::Image plain = Save(view);
    view.ShowWorkCoordinatePoint(true);
    EXPECT_GT(GetDifference(plain, Save(view)), 0.0001);
}

TEST_F(PictureTest, ShowsThosePartsOfAToolThatAreWanted)
{
    tests::Host host("mill3", MakeParams(true));
    host.Load(tests::sampleJobs[0]);
    vxIRovanViewService& view = host.facade.GetViewService();
    view.EnableToolFocus(true);
    // What could hide the tool is taken away, and the view is fitted to what is left.
    for (const Group group : {Group::Workpiece, Group::Stock, Group::InitialStock})
        view.SetObjectGroupVisualState(group, State::Hidden);
    view.FitToScreen();
    const platform::Image whole = Save(view);
    vxRovanMDefNode part;
    part.Name = u"tool";
    // The name alone isn't enough: the type picks the cutting part of the tool.
    part.Type = vxRovanMDefNode::ToolCutting;
    host.facade.GetMDef()->GetNodeData(part);
    host.facade.GetMDef()->SetVisibility(part, false);
    EXPECT_GT(GetDifference(whole, Save(view)), 0.001);
    // Enabling the tools overrides the hiding of a single part, so the picture is that of the
    // whole tool again.
    view.EnableTools(true, false, false);
    EXPECT_LT(GetDifference(whole, Save(view)), 0.0001) << "the whole tool";
}

TEST_F(PictureTest, HandlersMayDoAnythingWithinAFrame)
{
    class Drawer final : public vxRovanPluginNotificationHandler
    {
    public:
        void OnRender() override { Act(); }
        void OnObjectRender(const misc::vxstring&) override { Act(); }

        std::function<void()> act;
        int wait = 0;

    private:
        void Act()
        {
            // Waits for the given number of calls: with 3, the fourth one acts. The action is
            // taken out before it runs, so frames that it draws itself don't start it again, and
            // the function lives on until its call is over.
            if (act && wait-- == 0)
                std::exchange(act, nullptr)();
        }
    };
    using Action = void (*)(vxRovanFacade&);
    // What a handler may do in the middle of a frame: unload, load, draw again, change the views,
    // throw, and even destroy the facade.
    constexpr Action actions[] = {
        [](vxRovanFacade& facade) { facade.UnloadSimulation(); },
        [](vxRovanFacade& facade) { facade.LoadMachineDefinition(tests::Host::GetMachineFile("mill3"), nullptr); },
        [](vxRovanFacade& facade) { facade.GetViewService().RenderScene(); },
        [](vxRovanFacade& facade) { facade.GetViewService().SetMultiViewLayout(vxIRovanViewService::TwoViewsA); },
        [](vxRovanFacade& facade) { facade.GetViewService().EnableToolFocus(true); },
        [](vxRovanFacade& facade)
        {
            using Update = vxIRovanViewService::MultiViewUpdate;
            // An update within a frame moves the focus while a view is being drawn, and resets the
            // content of each view on the way.
            Update update(&facade.GetViewService(), Update::AllViews);
            for (auto view = update.begin(); view != update.end(); ++view)
                facade.GetViewService().ResetViewsContent();
        },
        [](vxRovanFacade& facade)
        {
            // A frame is asked for under the lock, within the frame that is already being drawn.
            facade.SetRenderLock(true);
            facade.GetViewService().RenderScene();
            facade.SetRenderLock(false);
        },
        [](vxRovanFacade&) { throw std::runtime_error("theirs"); },
        [](vxRovanFacade&) { vxRovanFacade::Destroy(); }};
    for (const Action action : actions)
        for (const int wait : {0, 3})
        {
            SCOPED_TRACE(&action - actions);
            tests::Host host("trunnion5", MakeParams(true));
            host.Load(tests::sampleJobs[1]);
            vxIRovanViewService& view = host.facade.GetViewService();
            view.SetSceneSize(200, 150);
            const auto drawer = misc::MakeAutoPointer<Drawer>();
            host.facade.RegisterNotificationHandler(drawer);
            drawer->wait = wait;
            // Set last, so that registering and sizing the views can't use up the action before
            // RenderScene below.
            drawer->act = [&] { action(host.facade); };
            try
            {
                view.RenderScene();
            }
            catch (const std::runtime_error& error)
            {
                // An exception of the handler may pass through RenderScene to the host, but it
                // must arrive unchanged.
                EXPECT_STREQ(error.what(), "theirs");
            }
            // An empty function proves that the action has run; without this check a handler that
            // is never called would pass.
            EXPECT_FALSE(drawer->act);
            if (host.facade.GetMDef() != nullptr)
            {
                // One pixel of the scene is enough to show that pictures can be made after the
                // disturbed frame.
                EXPECT_LT(GetShare(Save(view), IsBackground), 1) << "goes on";
            }
        }
}

} // namespace
