// Runs a programme on a machine, and tells of each collision, of each near miss, of each axis that leaves its limits,
// and of what keeps collisions from being found. The exit code is 0 only when there was none of these. Programmes for
// the sample machines lie beside them. Instead of a programme it takes what --save has written.
// Options, each with the name of a file:
//
//   --setup    tells the machinist what to mount where, in a zip archive
//   --save     keeps the programme with its tools in a file whose name ends in ".sim"
//   --presentation
//              makes a program that shows all of it to somebody who has nothing of this software
//   --film     shows the work from near by, as an mp4 file. It takes as long as the film, which is half a minute at
//   most,
//              and three seconds for the first collision
//   --picture  shows where the first collision begins, or how the machine stands in the end
//   --part     saves what is left of the stock
//   --report   nobody watches: all is simulated at once, and the file says what has happened. With --picture, too, the
//              programme then runs once more
//
// and --toolpath with feed, height, collisions, sequence, operation or tool: the picture shows the way of the tool,
// coloured by that.

#include "Gouges.h"
#include "Programme.h"
#include "ToolpathLegend.h"

#include <rovan/messages/vxRovanUtils.h>
#include <rovan/report/vxRovanSimulationEventCounter.h>
#include <rovan/report/vxRovanSimulationReport.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <platform/messages.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <optional>
#include <set>
#include <span>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <utility>

namespace
{

constexpr float Tolerance = 0.02F; // of the saved part, in mm

/// What the program is to make of the programme. Null for no such file.
struct Files
{
    const char* picture = nullptr;
    const char* film = nullptr;
    const char* toolpath = nullptr; ///< not a file, but what its colours tell in the picture
    const char* part = nullptr;
    const char* report = nullptr;
    const char* setup = nullptr;
    const char* save = nullptr;
    const char* presentation = nullptr;
};

/// Looks at the tool from near by. All that could be in the way is seen through.
void ShowCollision(vxRovanFacade& simulation)
{
    constexpr float Surroundings = 2.5F; // of the tool and the part
    vxIRovanViewService& view = simulation.GetViewService();
    view.EnableToolFocus(true);
    const vxRovanView tool = view.GetCurrentView();
    view.EnableMachineFocus(true); // a view that follows the tool turns with it
    vxRovanView camera = view.GetCurrentView().CreateIso();
    const vxRovanView::Point tip = simulation.GetToolTip();
    camera.SetViewPoint(tip + (camera.GetViewPoint() - camera.GetSceneCenter()));
    camera.SetSceneCenter(tip);
    camera.SetOrthoLeft(Surroundings * tool.GetOrthoLeft());
    camera.SetOrthoRight(Surroundings * tool.GetOrthoRight());
    camera.SetOrthoBottom(Surroundings * tool.GetOrthoBottom());
    camera.SetOrthoTop(Surroundings * tool.GetOrthoTop());
    view.SetCurrentView(camera);

    view.EnableGeometries(true, true);
    view.EnableWorkpiece(false, false, false);
    view.EnableStock(true, true, false);
    view.EnableFixture(true, true);
    view.EnableMachineHousing(false, false, false);
}

/// Goes along with the work. What is around it is seen through.
void ShowWork(vxIRovanViewService& view)
{
    view.EnableWorkAreaFocus(true);
    view.EnableGeometries(true, true);
    view.EnableWorkpiece(false, false, false);
    view.EnableFixture(true, false);
    view.EnableMachineHousing(false, false, false);
}

/// Looks at what is left of the stock, and at what holds it.
void ShowPart(vxRovanFacade& simulation)
{
    vxIRovanViewService& view = simulation.GetViewService();
    view.EnableGeometries(false, false);
    view.EnableTools(false, false, false);
    view.EnableWorkpiece(false, false, false); // the finished part, which the stock should have become
    view.EnableFixture(true, false);
    view.SetDisplayWorkpieceSpindleDirection(false);
    view.FitToScreen();
}

using ToolpathColours = tpgraphic::vxToolpathColorScheme;
constexpr std::pair<std::string_view, ToolpathColours::ToolpathDrawModes> Colourings[] = {
    {"feed", ToolpathColours::Feed},
    {"height", ToolpathColours::Height},
    {"collisions", ToolpathColours::ObjectInterference},
    {"sequence", ToolpathColours::Toolpathsequence},
    {"operation", ToolpathColours::Operationnumber},
    {"tool", ToolpathColours::Toolnumber},
};

/// Also says what the colours mean.
void ShowToolpath(vxRovanFacade& simulation, std::string_view colouring)
{
    const auto chosen = std::ranges::find(Colourings, colouring, [](const auto& one) { return one.first; });
    if (chosen == std::end(Colourings))
        throw std::invalid_argument("a toolpath has no colours for " + std::string(colouring));
    simulation.GetToolpathManager()->GetIniParams().SetDrawMode(chosen->second);
    simulation.EnableToolpath(true);
    for (const auto& [color, meaning] : GetLegend(simulation, chosen->second))
        std::printf("toolpath: red %.0f%%, green %.0f%%, blue %.0f%%: %s\n",
                    100 * color.GetRed(),
                    100 * color.GetGreen(),
                    100 * color.GetBlue(),
                    meaning.c_str());
}

constexpr int Width = 1200; // of pictures and films
constexpr int Height = 900;

void SavePicture(vxRovanFacade& simulation, const char* file, void (*show)(vxRovanFacade&))
{
    vxIRovanViewService& view = simulation.GetViewService();
    view.SetSceneSize(Width, Height);
    show(simulation);
    view.SaveScreen(file, Width, Height, u"image/png");
}

/// Hears what happens. All of it comes while the program handles its messages.
class Report final : public vxRovanPluginNotificationHandler
{
public:
    /// @param pictureFile for the first collision; null for none
    Report(vxRovanFacade& simulation, const char* pictureFile) : m_simulation(simulation), m_pictureFile(pictureFile) {}

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& /*fraction*/) override
    {
        Write(operation, move, Join(event, " hits "));
        m_touches = true;
        if (!move.IsValid() || m_crash || !IsWatched())
            return;
        m_crash.emplace(operation, move);
        m_simulation.PauseSimulation();
    }

    /// A contact is told at the end of its move or later, when the tool may be free again. So the first one is shown
    /// where it begins, in a film for a while.
    void ShowCrash()
    {
        constexpr int Steps = 50;
        if (!m_crash || std::exchange(m_isCrashShown, true))
            return;
        const auto& [operation, move] = *m_crash;
        m_touches = move->GetNciNr() == operation->GetComplexMoveListBegin()->GetNciNr(); // it has no places on its way
        m_isLooking = true;
        m_simulation.SetAutomaticRenderingScene(false, false, false);
        for (int step = 1; step <= Steps && !m_touches; ++step)
            m_simulation.SetCurrentMoveBySimulationProgression(
                m_simulation.GetSimulationProgression(*move, static_cast<double>(step) / Steps));
        m_simulation.SetAutomaticRenderingScene(true, false, true);
        m_isLooking = false;
        if (m_simulation.GetViewService().CaptureInProgress())
            std::this_thread::sleep_for(std::chrono::seconds(3));
        TakePicture(ShowCollision);
        m_simulation.RunSimulation(false);
    }

    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& /*fraction*/) override
    {
        Write(operation, move, Join(event, " comes close to "));
    }

    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/) override
    {
        Write(m_simulation.GetCurrentOperation(),
              m_simulation.GetCurrentMove(),
              "axis " + Name(axis) + " can't go there");
    }

    /// Comes at the end of the programme.
    void OnGougeReport(vxRovanDeviationReport& report) override
    {
        for (const Gouge& gouge : ListGouges(m_simulation, report))
            Write(gouge.operation, gouge.move, gouge.text);
    }

    /// Lines of the log come here, too, with kind 0. Of these, message boxes are for the user.
    void OnWarningMessage(const misc::vxWarningMessage& warning) override
    {
        const misc::vxstring boxPrefix = vxRovanUtils::GetDefaultMessageBoxLogPrefix();
        if (warning.kind != 0)
            Warn(warning.message);
        else if (warning.message.View().starts_with(boxPrefix))
            Warn(warning.message.Mid(boxPrefix.size()));
    }

    /// Tells it once.
    void Warn(const misc::vxstring& text)
    {
        if (m_warnings.insert(text).second)
            std::printf("warning: %s\n", Name(text).c_str());
    }
    [[nodiscard]] std::size_t CountWarnings() const { return m_warnings.size(); }

    void OnSimulationError(misc::vxException error) override
    {
        const std::string line = "error: " + Name(error.GetMessageWithHistory());
        std::printf("%s\n", line.c_str());
        m_faults.insert(line);
        m_simulation.StopSimulation(false);
    }

    void OnLastSimulationStepCompleted() override { m_hasEnded = true; }

    /// @returns whether nothing has gone wrong
    [[nodiscard]] bool Finish()
    {
        TakePicture(ShowPart);
        std::printf("The programme has %s. Faults: %zu, warnings: %zu\n",
                    m_hasEnded ? "run to its end" : "stopped before its end",
                    m_faults.size(),
                    CountWarnings());
        return m_hasEnded && m_faults.empty() && m_warnings.empty();
    }

private:
    [[nodiscard]] bool IsWatched() const
    {
        return m_pictureFile != nullptr || m_simulation.GetViewService().CaptureInProgress();
    }

    /// Only one is taken. Without it the run goes on all the same.
    void TakePicture(void (*show)(vxRovanFacade&))
    try
    {
        if (const char* const file = std::exchange(m_pictureFile, nullptr))
            SavePicture(m_simulation, file, show);
    }
    catch (const misc::vxException& error)
    {
        Warn(error.GetMessageWithHistory());
    }

    static std::string Name(const misc::vxstring& text) { return text.ToAscii(); }

    /// Of a tool, its part is named, such as the holder.
    static std::string Join(const vxRovObjectInterferenceEvent& event, const char* verb)
    {
        return Name(event.GetFirstObjectCollidingComponentId()) + verb +
               Name(event.GetSecondObjectCollidingComponentId());
    }

    /// The first move is made when the job is loaded, and again when it runs. So what goes wrong is told once.
    void Write(OperationIterator operation, MoveIterator move, const std::string& what)
    {
        const std::string line = Describe(operation, move) + ": " + what;
        if (m_isLooking || !m_faults.insert(line).second)
            return;
        std::printf("%s\n", line.c_str());
    }

    /// The move, and where it leads. What touches as soon as the machine is loaded has no move.
    static std::string Describe(OperationIterator operation, MoveIterator move)
    {
        if (!move.IsValid())
            return "before the first move";
        std::ostringstream text;
        text << "operation " << operation->GetOperationNumber() << ", move " << move->GetBlockNr() << ", to";
        for (std::size_t axis = 0; const auto& name : operation->GetAxisNames())
            text << ' ' << Name(*name) << ' ' << move->GetAxisValue(axis++);
        return text.str();
    }

    vxRovanFacade& m_simulation;
    const char* m_pictureFile;
    std::optional<std::pair<OperationIterator, MoveIterator>> m_crash; ///< the first one
    bool m_isCrashShown = false;
    bool m_isLooking = false; ///< for the place of the crash, which was told
    bool m_touches = false;   ///< since somebody has asked
    bool m_hasEnded = false;
    std::set<std::string> m_faults;
    std::set<misc::vxstring> m_warnings;
};

/// Looks for collisions all the way of each move, and for what comes nearer than 5 mm. Pictures are light.
vxRovanStartUpParams ChooseSettings()
{
    vxRovanStartUpParams settings;
    vxRovanCollisionDetectionParameters checks;
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    checks.SetObjectComponentsCollisionDetailsComputingEnabled(true); // which part of the tool it was
    settings.SetCollisionDetectionParameters(checks);
    settings.SetCollControlEnabled(true);
    settings.SetProximityDetectionEnabled(true);
    settings.SetShowStock(1, 0); // whatever a user has hidden before
    settings.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
    settings.SetBgColor({0.94F, 0.95F, 0.97F});
    return settings;
}

/// @returns whether nothing has gone wrong
bool WriteReport(vxRovanFacade& simulation, Report& listener, const Files& files)
{
    vxRovanFacade::ReportCreatorParametrization wanted{
        .reportPath = files.report, .stockPath = {}, .tolerance = Tolerance};
    if (files.part != nullptr)
        wanted.stockPath = files.part;
    simulation.SimulateAllAndWriteReport(wanted, nullptr);
    const auto report = simulation.GetLastSimulationReport();
    for (const misc::vxWarningMessage& warning : report->GetWarningsList())
        listener.Warn(warning.message);
    const vxRovanSimulationEventCounter events(report->GetEvents());
    const unsigned int faults =
        events.GetCollisionsCount() + events.GetProximitiesCount() + events.GetOutOfRangeEventsCount() + events.GetVerifierGougesCount();
    std::printf("The report is in %s. Faults: %u, warnings: %zu\n", files.report, faults, listener.CountWarnings());
    return faults == 0 && listener.CountWarnings() == 0 &&
           report->GetRunningTime() > 0; // which an unfinished run doesn't have
}

/// In seconds.
double GetMachiningTime(const opCollection::vxRovanOperationList& operations)
{
    double time = 0;
    for (auto operation = operations.GetOperationListBegin(); operation != operations.GetOperationListEnd();
         operation++)
        for (auto move = operation->GetComplexMoveListBegin(); move != operation->GetComplexMoveListEnd(); move++)
            time += move->GetTime();
    return time;
}

/// Shows the machine as fast as it works, or twice as fast, and so on, where that would take long.
void StartFilm(vxRovanFacade& simulation, const char* fileName)
{
    constexpr double LongestFilm = 30; // in seconds
    simulation.SetSimulationMetrics(rovan::SimulationMetrics::TimeBased);
    const double doublings = std::log2(GetMachiningTime(simulation.GetOperations()) / LongestFilm);
    simulation.SetSimulationSpeed(static_cast<short>(std::clamp(std::ceil(doublings), 0.0, 20.0)));
    vxIRovanViewService& view = simulation.GetViewService();
    view.SetSceneSize(Width, Height);
    ShowWork(view);
    view.StartVideoCapture(fileName, 25, 0xFFFFFFFF);
}

/// @returns whether nothing has gone wrong
bool Simulate(const char* machine, const char* programme, const Files& files)
{
    vxRovanFacade& simulation = *vxRovanFacade::Create(0, ChooseSettings(), 0);
    const auto report = misc::MakeAutoPointer<Report>(simulation, files.picture);
    simulation.RegisterNotificationHandler(report);
    simulation.EnableVerification(true); // the stock is cut along, and what touches it is told
    simulation.LoadMachineDefinition(machine, nullptr);
    const vxRovanSimulation job = ReadJob(programme, machine);
    simulation.LoadSimulation(job, nullptr, {});
    if (files.toolpath != nullptr)
        ShowToolpath(simulation, files.toolpath);
    if (files.setup != nullptr)
        simulation.WriteJobSetupToFile(files.setup, programme, nullptr);
    if (files.save != nullptr)
        vxRovanSerializationServices::SaveSimulationObject(job, files.save);
    if (files.presentation != nullptr)
        simulation.SaveAsExe(files.presentation, false, {});

    if (files.report != nullptr)
        if (const bool isClean = WriteReport(simulation, *report, files); files.picture == nullptr)
            return isClean;

    if (files.film != nullptr)
        StartFilm(simulation, files.film);

    // It runs while this thread handles its messages.
    simulation.RunSimulation(false);
    while (simulation.GetSimulationStatus() == vxRovanSimulationStatus::Running)
    {
        platform::WaitForMessages();
        platform::HandleMessages();
        report->ShowCrash();
    }
    if (simulation.GetViewService().CaptureInProgress()) // or it has failed, which was told
        simulation.GetViewService().EndVideoCapture();
    const bool isClean = report->Finish();
    if (files.part != nullptr)
        simulation.GetVerificationService()->ExportStocks(files.part, Tolerance);
    return isClean;
}

/// @returns the file that belongs to the option
const char*& Choose(Files& files, std::string_view option)
{
    if (option == "--picture")
        return files.picture;
    if (option == "--film")
        return files.film;
    if (option == "--toolpath")
        return files.toolpath;
    if (option == "--part")
        return files.part;
    if (option == "--report")
        return files.report;
    if (option == "--setup")
        return files.setup;
    if (option == "--save")
        return files.save;
    if (option == "--presentation")
        return files.presentation;
    throw std::invalid_argument("usage: simulate [--picture file.png] [--film file.mp4] [--toolpath feed] "
                                "[--part file.stl] [--report file.xml] [--setup file.zip] [--save file.sim] "
                                "[--presentation file] "
                                "machine.xml programme.txt (or file.sim)");
}

} // namespace

int main(int argc, char** argv)
try
{
    Files files;
    std::span<char*> arguments(argv + 1, argv + argc);
    while (arguments.size() >= 2 && std::string_view(arguments[0]).starts_with("--"))
    {
        Choose(files, arguments[0]) = arguments[1];
        arguments = arguments.subspan(2);
    }
    if (arguments.size() != 2)
        Choose(files, "");
    const bool isClean = Simulate(arguments[0], arguments[1], files);
    vxRovanFacade::Destroy();
    return isClean ? 0 : 1;
}
catch (const misc::vxException& error) // what the component raises; it is no std::exception
{
    std::fprintf(stderr, "simulate: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 2;
}
catch (const std::exception& error)
{
    std::fprintf(stderr, "simulate: %s\n", error.what());
    return 2;
}
