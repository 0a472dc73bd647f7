// Posts a toolpath for a machine, runs it there, and tells how near the tool comes to the path, and what goes wrong on
// the way. The toolpath leads round the upper edge of the workpiece, with the tool leaning outwards where the machine
// can do that. Any mill will do whose file names its objects as those of samples/machines do.

#include <rovan/host/vxRovanFacade.h>
#include <rovan/host/vxRovanKinematicProcessor.h>
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/posting/vxMachDefReader.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <post/creators/makepostedtpcreator.h>
#include <post/moves/postedmoves.h>

#include <cadcam/toolpath/vx5axMove.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <platform/messages.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <stdexcept>

namespace
{

using Machine = misc::vxAutoPointer<rovan::vxRovanMachDef>;
using Matrix = cadcam::vxMatrix<double, 4, 4>;
using Point = cadcam::vxTPoint3d<double>;

constexpr auto Metric = measures::vxUnitsFactory::Metric;
constexpr double ToolLength = 185; // from its tip to the end of the spindle

misc::vxAutoPointer<cadcam::vxTool> MakeTool()
{
    const cadcam::vxHolderDefinition holder(40, 80, Metric);
    return misc::MakeAutoPointer<cadcam::vxSpherMill>(
        cadcam::MillBody{10, 30, 105, holder, cadcam::vxArborDefinition(Metric), Metric});
}

/// The sample machines mount their tools there; the tool's own coordinates begin at its tip.
Matrix PlaceTool(const rovan::vxRovanMachDef& machine)
{
    const auto mount = machine.GetObject<const rovan::mkdCoordinateTransform>("tool_mount", machine.GetNameMap());
    return Matrix::Multiply(Matrix(mount->GetInitialMatrix()), Matrix::CreateTranslation({0, 0, -ToolLength}));
}

/// Of an object that the machine carries, in the frame of the part.
cadcam::vx3dBoundingBox<double> GetBox(const rovan::vxRovanMachDef& machine, const char* name)
{
    const auto object = machine.GetObject<const rovan::mkdPolygonalGeometry>(name, machine.GetNameMap());
    const auto& box = object->GetMesh()->GetBoundingBox();
    return {{box.min.x, box.min.y, box.min.z}, {box.max.x, box.max.y, box.max.z}};
}

/// In the frame of the workpiece.
cadcam::vxToolPath MakeToolpath(const rovan::vxRovanMachDef& machine, double lean)
{
    constexpr int Count = 72;
    constexpr double Depth = 1;
    const auto box = GetBox(machine, "workpiece");
    const Point centre{(box.min.x + box.max.x) / 2, (box.min.y + box.max.y) / 2, box.max.z};
    const auto add = [&](cadcam::vxToolPath& toolpath, double angle, double height)
    {
        const Point direction{std::sin(lean) * std::cos(angle), std::sin(lean) * std::sin(angle), std::cos(lean)};
        const Point edge{
            (box.max.x - box.min.x) / 2 * std::cos(angle), (box.max.y - box.min.y) / 2 * std::sin(angle), 0};
        const bool isRapid = height > 0;
        toolpath.AddMove(misc::MakeAutoPointer<cadcam::vx5axMove>(
            cadcam::vxCNCMove(centre + edge + height * direction, direction, isRapid ? 0 : 1500, isRapid)));
    };
    cadcam::vxToolPath toolpath;
    add(toolpath, 0, 60);
    for (int index = 0; index <= Count; ++index)
        add(toolpath, 2 * std::numbers::pi * index / Count, -Depth);
    add(toolpath, 0, 60);
    return toolpath;
}

/// How far the tip is from where it should be, at the worst: told by the machine itself.
double MeasureDeviation(const Machine& definition, const vxPostDefinitionRecord& record,
                        const cadcam::vxToolPath& toolpath, const post::PostedSteps& steps)
{
    vxRovanKinematicProcessor machine(definition);
    double worst = 0;
    auto move = toolpath.begin();
    for (const post::PostedStep& step : steps)
    {
        if (step.IsInserted())
            continue;
        const std::array<double, 3> linear = {step.GetPoint().x, step.GetPoint().y, step.GetPoint().z};
        for (std::size_t axis = 0; axis < record.axisNames.size(); ++axis)
            machine.ApplyAxisValues({{record.axisNames[axis], axis < 3 ? linear[axis] : step.GetAngles()[axis - 3]}});
        const Matrix place(machine.GetRelativeObjectTransform(record.toolName, record.workpieceName));
        worst = std::max(worst, GetLength(place.GetTranslation() - (*move)->GetPosition()));
        ++move;
    }
    return worst;
}

class Listener final : public vxRovanPluginNotificationHandler
{
public:
    explicit Listener(vxRovanFacade& simulation) : m_simulation(simulation) {}

    /// The short form doesn't come for what touches the stock.
    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator /*operation*/, MoveIterator /*move*/,
                          const double& /*fraction*/) override
    {
        Tell(event.GetFirstObjectCollidingComponentId() + u" hits " + event.GetSecondObjectCollidingComponentId());
    }
    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/) override
    {
        Tell(u"axis " + axis + u" can't go there");
    }
    void OnSimulationError(misc::vxException error) override
    {
        Tell(error.GetMessageWithHistory());
        m_simulation.StopSimulation(false);
    }

    [[nodiscard]] int CountFaults() const { return m_faultCount; }

private:
    void Tell(const misc::vxstring& fault)
    {
        ++m_faultCount;
        std::printf("%s\n", fault.ToAscii().c_str());
    }

    vxRovanFacade& m_simulation;
    int m_faultCount = 0;
};

/// @param picture null for none
/// @returns how often something has gone wrong
int Simulate(const char* machineFile, const vxRovanCADCAMInputOperation& operation, const char* picture)
{
    vxRovanStartUpParams settings;
    settings.SetCollControlEnabled(true);
    vxRovanFacade& simulation = *vxRovanFacade::Create(0, settings, 0);
    const auto listener = misc::MakeAutoPointer<Listener>(simulation);
    simulation.RegisterNotificationHandler(listener);
    simulation.EnableVerification(true);
    simulation.LoadMachineDefinition(machineFile, nullptr);
    simulation.LoadOperations({operation}, Metric, nullptr, nullptr);
    simulation.RunSimulation(false);
    while (simulation.GetSimulationStatus() == vxRovanSimulationStatus::Running)
    {
        platform::WaitForMessages();
        platform::HandleMessages();
    }
    if (picture != nullptr)
    {
        simulation.EnableToolpath(true);
        simulation.GetViewService().SetSceneSize(1200, 900);
        simulation.GetViewService().SaveScreen(picture, 1200, 900, u"image/png");
    }
    const int faults = listener->CountFaults();
    vxRovanFacade::Destroy();
    return faults;
}

} // namespace

int main(int argc, char** argv)
try
{
    if (argc != 2 && argc != 3)
        throw std::invalid_argument("usage: post machine.xml [picture.png]");
    vxIMachineStream files(argv[1]);
    const Machine machine = rovan::vxV2XMLReader(files).Read();
    const Matrix toolPlace = PlaceTool(*machine);
    machine->GetObject<rovan::mkdCoordinateTransform>("tool_transform", machine->GetNameMap())
        ->SetInitialMatrix(rovan::mkdCoordinateTransform::Matrix(toolPlace));

    // What posting has to know of the machine, and how it is to post.
    const vxPostDefinitionRecord record = vxMachDefReader::Read(*machine);
    post::PostingSetup setup{.parameters = record.parameters.value_or(post::vxQDLParam(Metric)),
                             .dynamics = record.dynamics};
    setup.parameters.machineLimits = post::vxQDLParam::AllLimits;
    setup.parameters.interpolationRapidRateStepEnable = true; // so that the tool stays on its path beside the part
    const auto creator = post::MakePostedTPCreator(record.machine, setup);

    const bool canLean = record.machine->GetRotaryAxes().size() > 1;
    const cadcam::vxToolPath toolpath = MakeToolpath(*machine, canLean ? 0.7 : 0);
    creator->CreatePostedToolpath(toolpath);

    const post::PostedSteps& steps = creator->GetPostedMoves();
    const auto moves = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    double time = 0;
    for (const post::PostedStep& step : steps)
    {
        moves->push_back(post::vxPostedMoveCaster::ToComplexMoveData(step));
        time += step.GetTime();
    }
    std::printf("%zu moves of the toolpath have become %zu of the machine, which take %.1f seconds.\n",
                toolpath.GetMoveCount(),
                steps.size(),
                time);
    std::printf("The tip comes within %.4f mm of each.\n", MeasureDeviation(machine, record, toolpath, steps));

    const int faults = Simulate(argv[1],
                                {"",
                                 record.axisNames,
                                 vxRovanCADCAMInputOperation::Tools{cadcam::vxEnrichedTool(MakeTool(), "tool", 1)},
                                 {{"tool_transform", toolPlace}},
                                 moves,
                                 "Round the edge",
                                 1},
                                argc == 3 ? argv[2] : nullptr);
    std::printf("The machine has gone there. Faults: %d\n", faults);
    return faults == 0 ? 0 : 1;
}
catch (const misc::vxException& error) // what the component raises; it is no std::exception
{
    std::fprintf(stderr, "post: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 2;
}
catch (const std::exception& error)
{
    std::fprintf(stderr, "post: %s\n", error.what());
    return 2;
}
