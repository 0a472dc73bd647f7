/*
 * Posts toolpaths for sample machines and runs the result in the simulation, to see that the tool
 * cuts what it should and touches nothing else. A test copies a machine with the limits of its C
 * axis written into the file, and gives PostAndRun a function that makes the toolpath once the box
 * of the stock is known. PostAndRun posts it, loads the same file into a host and runs the moves
 * there. The Outcome brings back the contacts heard, the number of rewinds and the mesh of the cut
 * stock.
 */
#include <rovan/machine/posting/vxMachDefReader.h>

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <post/creators/makepostedtpcreator.h>
#include <post/moves/postedmoves.h>

#include <cadcam/toolpath/vx5axMove.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/values/vectors.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/TemporaryFolder.h>

#include <gtest/gtest.h>

#include <fstream>
#include <functional>
#include <numbers>

namespace
{

using Matrix = cadcam::vxMatrix<double, 4, 4>;
using Point = cadcam::vxTPoint3d<double>;
using Box = cadcam::vx3dBoundingBox<double>;

constexpr auto Metric = measures::vxUnitsFactory::Metric;
constexpr double ToolLength = 150;
constexpr double BallRadius = 5;

/// A sample machine whose C axis turns once at most, and may hold the part beside its own line.
class ShortMachine
{
public:
    ShortMachine(const std::string& sample, const std::string& axisC, const std::string& shortAxisC)
    {
        const auto original = tests::DataFile("../samples/machines/" + sample);
        // The target folder exists, so the sample's content lands directly in it, and the edit
        // below leaves the sample itself alone.
        std::filesystem::copy(original, m_folder.Path(), std::filesystem::copy_options::recursive);
        m_file = m_folder.Path() / (sample + ".xml");
        std::stringstream text;
        text << std::ifstream(m_file).rdbuf();
        std::string machine = text.str();
        // Replaces the first place where the text stands. If there is none, find returns npos and
        // replace throws, so no test runs with the old limits unnoticed.
        machine.replace(machine.find(axisC), axisC.size(), shortAxisC);
        std::ofstream(m_file) << machine;
    }

    [[nodiscard]] misc::vxstring GetFile() const { return misc::vxFileName(m_file.string(), false).GetFullPath(); }

private:
    tests::TemporaryFolder m_folder;
    std::filesystem::path m_file;
};

/// What the toolpath makes at the bottom of a pocket.
struct Dome
{
    static constexpr double Radius = 60;
    static constexpr double Depth = 8; ///< below the top of the stock

    // The top of the sphere, at centre.z + 60, lies 8 below the top of the stock.
    explicit Dome(const Box& stock)
        : centre{(stock.min.x + stock.max.x) / 2, (stock.min.y + stock.max.y) / 2, stock.max.z - Radius - Depth}
    {
    }

    /// Five times around, up to the middle.
    [[nodiscard]] cadcam::vxToolPath MakeToolpath() const
    {
        constexpr int Count = 5 * 24;
        constexpr double Steepest = 0.45;
        cadcam::vxToolPath toolpath;
        // Index -1 is the rapid approach, with the angles of index 0 but 50 farther out. Then 24
        // steps of 15 degrees make a round while the lean falls evenly from 0.45 to 0: at index
        // 60, after two and a half rounds, it is 0.225. The tool points along the sphere's normal
        // throughout.
        for (int index = -1; index <= Count; ++index)
        {
            const bool isRapid = index < 0;
            const double turn = 2 * std::numbers::pi * std::max(index, 0) / 24;
            const double lean = Steepest * (1 - static_cast<double>(std::max(index, 0)) / Count);
            const Point normal{std::sin(lean) * std::cos(turn), std::sin(lean) * std::sin(turn), std::cos(lean)};
            toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
                cadcam::vxCNCMove(centre + (Radius + (isRapid ? 50 : 0)) * normal, normal, 3000, isRapid)));
        }
        return toolpath;
    }

    Point centre;
};

/// Hears what touches the stock, but for the tool's edge where it cuts.
class Contacts final : public vxRovanPluginNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator /*operation*/, MoveIterator /*move*/,
                          const double& /*fraction*/) override
    {
        // Puts what is heard into one string, so a failed comparison prints each pair.
        heard += event.GetFirstObjectCollidingComponentId().ToAscii() + " hits " +
                 event.GetSecondObjectCollidingComponentId().ToAscii() + ", ";
    }

    std::string heard;
};

/// What came of a toolpath that was posted for a machine, and run there with the stock.
struct Outcome
{
    std::string contacts;
    std::ptrdiff_t rewindCount = 0;
    misc::vxAutoPointer<const cadcam::vxTMesh<float>> stock;
};

/// @param make makes the toolpath for the box of the stock
Outcome PostAndRun(const misc::vxstring& file, post::vxQDLParam parameters,
                   const std::function<cadcam::vxToolPath(const Box&)>& make)
{
    vxIMachineStream files(file);
    const auto machine = rovan::vxV2XMLReader(files).Read();
    const auto& names = machine->GetNameMap();
    const auto mount = machine->GetObject<const rovan::mkdCoordinateTransform>("tool_mount", names);
    // Puts the tool 150 below the mount. This has to be in the machine before vxMachDefReader
    // reads it for posting.
    const Matrix toolPlace =
        Matrix::Multiply(Matrix(mount->GetInitialMatrix()), Matrix::CreateTranslation({0, 0, -ToolLength}));
    machine->GetObject<rovan::mkdCoordinateTransform>("tool_transform", names)
        ->SetInitialMatrix(rovan::mkdCoordinateTransform::Matrix(toolPlace));
    const auto stock = machine->GetObject<const rovan::mkdPolygonalGeometry>("stock", names);
    const auto& box = stock->GetMesh()->GetBoundingBox();

    const vxPostDefinitionRecord record = vxMachDefReader::Read(*machine);
    // Replaces whatever the caller has chosen, as the tests depend on the limits of the axes.
    parameters.machineLimits = post::vxQDLParam::AllLimits;
    const auto creator =
        post::MakePostedTPCreator(record.machine, {.parameters = parameters, .dynamics = record.dynamics});
    creator->CreatePostedToolpath(make({{box.min.x, box.min.y, box.min.z}, {box.max.x, box.max.y, box.max.z}}));
    const auto moves = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const post::PostedStep& step : creator->GetPostedMoves())
        moves->push_back(post::vxPostedMoveCaster::ToComplexMoveData(step));

    vxRovanStartUpParams params;
    params.SetCollControlEnabled(true);
    tests::Host host({}, params);
    host.facade.EnableVerification(true);
    host.facade.LoadMachineDefinition(file, nullptr);
    const auto tool = misc::MakeAutoPointer<cadcam::vxSpherMill>(cadcam::MillBody{
        2 * BallRadius, 20, 40, cadcam::vxHolderDefinition(60, 60, Metric), cadcam::vxArborDefinition(Metric), Metric});
    // The host has read the file anew and knows nothing of the matrix set above, so toolPlace goes
    // along with the operation. Posting and simulation would otherwise differ in where the tool
    // is.
    host.facade.LoadOperations(
        {vxRovanCADCAMInputOperation("",
                                     record.axisNames,
                                     vxRovanCADCAMInputOperation::Tools{cadcam::vxEnrichedTool(tool, "tool", 1)},
                                     {{"tool_transform", toolPlace}},
                                     moves,
                                     "Toolpath",
                                     1)},
        Metric,
        nullptr,
        nullptr);
    const auto contacts = misc::MakeAutoPointer<Contacts>();
    // Has to be registered before the run, or contacts would go unheard.
    host.facade.RegisterNotificationHandler(contacts);
    host.facade.RunSimulation(false);
    EXPECT_TRUE(host.HandleMessages());
    return {contacts->heard,
            std::ranges::count(
                creator->GetPostedMoves(), post::vxPostedMove::RewindRetract, &post::PostedStep::GetMoveType),
            host.facade.GetVerificationService()->GetStockMesh(0, u"")};
}

/// Posted, and run with the stock: nothing but the tool's edge touches
/// that, and it becomes what the toolpath says.
TEST(PostedToolpathTest, WindsAroundAnAxisThatTurnsOnce)
{
    const ShortMachine machines[] = {
        {"trunnion5", R"(rzz="0" minvalue="-3600" maxvalue="3600")", R"(rzz="0" minvalue="-180" maxvalue="180")"},
        {"gantry5", R"(rzz="0" minvalue="-360" maxvalue="360")", R"(rzz="0" minvalue="0" maxvalue="360")"}};
    for (const ShortMachine& sample : machines)
    {
        SCOPED_TRACE(sample.GetFile().ToAscii());
        Point centre;
        // The box of the stock is known only inside PostAndRun, so the dome is made there, and its
        // centre comes out through the capture for the check below.
        const Outcome outcome = PostAndRun(sample.GetFile(),
                                           post::vxQDLParam(Metric),
                                           [&](const Box& stock)
                                           {
                                               const Dome dome(stock);
                                               centre = dome.centre;
                                               return dome.MakeToolpath();
                                           });
        // Five rounds are 1800 degrees and the axis has 360, which takes at least five stretches
        // with four rewinds between them.
        EXPECT_GE(outcome.rewindCount, 4);
        EXPECT_EQ(outcome.contacts, "");
        std::size_t count = 0;
        for (const auto& point : outcome.stock->GetPoints())
        {
            const Point fromCentre = Point{point.x, point.y, point.z} - centre;
            // Keeps the cap of the dome: 15 beside the centre line is a lean of about 0.25, well
            // within the toolpath's 0.45, and a height of 48 or more leaves out what lies deeper.
            if (std::hypot(fromCentre.x, fromCentre.y) > 15 || fromCentre.z < 0.8 * Dome::Radius)
                continue;
            ++count;
            // Accepts 59.8 to 61. The rounds are 0.45 / 5 = 0.09 apart, about 5.4 along the
            // sphere, so a ball of radius 5 leaves ridges a little lower than 1.
            ASSERT_NEAR(GetLength(fromCentre), Dome::Radius + 0.4, 0.6); // with what remains between the rounds
        }
        // Without this, a mesh with no points in the cap would pass.
        EXPECT_GT(count, 100);
    }
}

/// Drills into the top from all sides, and goes from hole to hole just above it.
cadcam::vxToolPath MakeHoles(const Box& stock)
{
    constexpr double Lean = 0.7;
    constexpr double Clearance = 10;
    const Point top{(stock.min.x + stock.max.x) / 2, (stock.min.y + stock.max.y) / 2, stock.max.z};
    cadcam::vxToolPath toolpath;
    for (int hole = 0; hole < 6; ++hole)
    {
        const double turn = 110 * hole * std::numbers::pi / 180;
        const Point way{std::cos(turn), std::sin(turn), 0};
        const Point direction = std::sin(Lean) * way + Point{0, 0, std::cos(Lean)};
        // Dividing by cos(Lean) makes the height count straight up: from 10 above the top to 2
        // below it and back. Only the way in is a cut. The way to the next hole is rapid, while
        // the tool's direction swings by 110 degrees.
        for (const double height : {Clearance, -2.0, Clearance})
            toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
                cadcam::vxCNCMove(top + 20 * way + height / std::cos(Lean) * direction, direction, 1000, height > 0)));
    }
    return toolpath;
}

/// Rapid moves just above the stock have to be divided where axes turn.
TEST(PostedToolpathTest, PassesOverTheStock)
{
    const std::string axisC = R"(rzz="0" minvalue="-360" maxvalue="360")";
    // Replaces the text by itself, so the axis keeps its limits here.
    const ShortMachine machine("gantry5", axisC, axisC);
    post::vxQDLParam parameters(Metric);
    parameters.interpolationRapidRateStepEnable = true;
    EXPECT_EQ(PostAndRun(machine.GetFile(), parameters, MakeHoles).contacts, "");
}

} // namespace
