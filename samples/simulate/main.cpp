// Runs a programme on a machine, and tells of each collision, of each near miss, of each axis that leaves its limits,
// of what is cut into the finished part, and of what keeps all that from being found. Programmes for the sample
// machines lie beside them. Options.cpp lists what else it does.

#include "Gouges.h"
#include "Options.h"
#include "Pictures.h"
#include "Programme.h"

#include <rovan/messages/vxRovanUtils.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/report/vxRovanSimulationEventCounter.h>
#include <rovan/report/vxRovanSimulationReport.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <platform/messages.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <limits>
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

/// Of the saved part.
float GetTolerance(const vxRovanFacade& simulation)
{
    return simulation.GetCurrentMachineDefinitionUnits() == measures::vxUnitsFactory::Metric ? 0.02F : 0.001F;
}

/// Hears what happens. All of it comes while the program handles its messages.
class Report final : public vxRovanPluginNotificationHandler
{
public:
    struct Crash
    {
        OperationIterator operation;
        MoveIterator move;
    };

    explicit Report(vxRovanFacade& simulation) : m_simulation(simulation) {}

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& /*fraction*/) override
    {
        Write(operation, move, Join(event, " hits "), m_faults);
        if (!move.IsValid() || m_crash)
            return;
        m_crash = {operation, move};
        if (m_pausesAtCrash)
            m_simulation.PauseSimulation();
    }

    /// The first one. What touches before there is a programme doesn't count.
    [[nodiscard]] const std::optional<Crash>& GetCrash() const { return m_crash; }

    /// The next run pauses at its first crash.
    void AwaitCrash()
    {
        m_crash.reset();
        m_pausesAtCrash = true;
    }

    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& /*fraction*/) override
    {
        Write(operation, move, Join(event, " comes close to "), m_nearMisses);
    }

    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/) override
    {
        Write(m_simulation.GetCurrentOperation(),
              m_simulation.GetCurrentMove(),
              "axis " + Name(axis) + " can't go there",
              m_faults);
    }

    /// Comes at the end of the programme.
    void OnGougeReport(vxRovanDeviationReport& report) override
    {
        if (m_hasFinished)
            return;
        m_gougeCount = 0;
        for (const Gouge& gouge : ListGouges(m_simulation, report))
        {
            std::printf("%s: %s\n", Describe(gouge.operation, gouge.move).c_str(), gouge.text.c_str());
            m_gougeCount += gouge.moveCount;
        }
    }

    /// Lines of the log come here, too, with kind 0. Of these, message boxes are for the user.
    void OnWarningMessage(const misc::vxWarningMessage& warning) override
    {
        const misc::vxstring boxPrefix = vxRovanUtils::GetDefaultMessageBoxLogPrefix();
        if (warning.kind == rovan::LargeTurnWarning)
            Warn(Describe(m_simulation.GetCurrentOperation(), m_simulation.GetCurrentMove()) + ": " + warning.message);
        else if (warning.kind != 0)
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

    /// Says how the programme went. If it runs again, nothing is told twice.
    /// @returns whether nothing has gone wrong
    [[nodiscard]] bool Finish()
    {
        m_hasFinished = true;
        const std::size_t faultCount = m_faults.size() + m_gougeCount;
        std::printf("The programme has %s. Faults: %zu, near misses: %zu, warnings: %zu\n",
                    m_hasEnded ? "run to its end" : "stopped before its end",
                    faultCount,
                    m_nearMisses.size(),
                    CountWarnings());
        return m_hasEnded && faultCount == 0 && m_warnings.empty();
    }

private:
    using Lines = std::set<std::string>;

    static std::string Name(const misc::vxstring& text) { return text.ToAscii(); }

    /// Of a tool, its part is named, such as the holder.
    static std::string Join(const vxRovObjectInterferenceEvent& event, const char* verb)
    {
        return Name(event.GetFirstObjectCollidingComponentId()) + verb +
               Name(event.GetSecondObjectCollidingComponentId());
    }

    /// The first move is made when the job is loaded, and again when it runs. So what goes wrong is told once.
    void Write(OperationIterator operation, MoveIterator move, const std::string& what, Lines& told)
    {
        const std::string line = Describe(operation, move) + ": " + what;
        if (!m_hasFinished && told.insert(line).second)
            std::printf("%s\n", line.c_str());
    }

    /// The move, and where it leads. What touches as soon as the machine is loaded has no move.
    static std::string Describe(OperationIterator operation, MoveIterator move)
    {
        if (!move.IsValid())
            return "before the first move";
        std::ostringstream text;
        text << "operation " << operation->GetOperationNumber() << ", move " << move->GetBlockNr()
             << (move->IsRapid() ? ", rapid to" : ", to");
        for (std::size_t axis = 0; const auto& name : operation->GetAxisNames())
            text << ' ' << Name(*name) << ' ' << move->GetAxisValue(axis++);
        return text.str();
    }

    vxRovanFacade& m_simulation;
    std::optional<Crash> m_crash;
    bool m_pausesAtCrash = false;
    bool m_hasEnded = false;    ///< the programme
    bool m_hasFinished = false; ///< the list of what goes wrong
    std::size_t m_gougeCount = 0;
    Lines m_faults; ///< all others
    Lines m_nearMisses;
    std::set<misc::vxstring> m_warnings;
};

double ReadDistance(const char* text)
{
    char* end = nullptr;
    const double distance = std::strtod(text, &end);
    if (end == text || *end != 0 || !(distance >= 0))
        throw std::invalid_argument(std::string(text) + " is no distance");
    return distance;
}

/// Looks for collisions all the way of each move. Pictures are light.
vxRovanStartUpParams ChooseSettings(const Options& options)
{
    vxRovanStartUpParams settings;
    vxRovanCollisionDetectionParameters checks;
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    checks.SetInterpolatedCheckingParameters({1, 0.2});               // in a film
    checks.SetObjectComponentsCollisionDetailsComputingEnabled(true); // which part of the tool it was
    settings.SetCollisionDetectionParameters(checks);
    settings.SetCollControlEnabled(true);
    vxRovanProximityDetectionParameters clearance;
    clearance.SetThreshold(ReadDistance(options.clearance));
    settings.SetToolPartsSafetyDistances(clearance);
    settings.SetProximityDetectionEnabled(clearance.GetThreshold() > 0);
    settings.SetShowStock(1, 0); // whatever a user has hidden before
    settings.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
    settings.SetBgColor({0.94F, 0.95F, 0.97F});
    return settings;
}

/// @returns whether nothing has gone wrong
bool WriteReport(vxRovanFacade& simulation, Report& listener, const Options& options)
{
    vxRovanFacade::ReportCreatorParametrization wanted{
        .reportPath = options.report, .stockPath = {}, .tolerance = GetTolerance(simulation)};
    if (options.part != nullptr)
        wanted.stockPath = options.part;
    simulation.SimulateAllAndWriteReport(wanted, nullptr);
    const auto report = simulation.GetLastSimulationReport();
    for (const misc::vxWarningMessage& warning : report->GetWarningsList())
        listener.Warn(warning.message);
    const vxRovanSimulationEventCounter events(report->GetEvents());
    const unsigned int faults =
        events.GetCollisionsCount() + events.GetOutOfRangeEventsCount() + events.GetVerifierGougesCount();
    std::printf("The report is in %s. Faults: %u, near misses: %u, warnings: %zu\n",
                options.report,
                faults,
                events.GetProximitiesCount(),
                listener.CountWarnings());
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

/// It runs while this thread handles its messages.
/// @param lastMove after which it pauses
void Run(vxRovanFacade& simulation, std::uint32_t lastMove = std::numeric_limits<std::uint32_t>::max())
{
    simulation.RunSimulation(false);
    while (simulation.GetSimulationStatus() == vxRovanSimulationStatus::Running)
    {
        platform::WaitForMessages();
        platform::HandleMessages();
        if (simulation.GetCurrentMove()->GetBlockNr() > lastMove)
            simulation.PauseSimulation();
    }
}

/// Begins anew, by time if moves have any, and with checks so near to each other that one sees where a contact begins
/// and ends.
/// @param seconds that the machine needs
/// @param longest that it may take here; the simulation is twice as fast then, or four times, and so on
void WatchClosely(vxRovanFacade& simulation, double seconds, double longest)
{
    vxRovanCollisionDetectionParameters checks = simulation.GetCollisionDetectionParameters();
    checks.SetMode(vxRovanCollisionDetectionParameters::Interpolated);
    simulation.SetCollisionDetectionParameters(checks);
    simulation.RestartSimulation();
    if (seconds > 0)
        simulation.SetSimulationMetrics(rovan::SimulationMetrics::TimeBased);
    simulation.SetSimulationSpeed(static_cast<short>(std::clamp(std::ceil(std::log2(seconds / longest)), 0.0, 20.0)));
}

/// Makes the move of the first crash again, for the run has told of it when the tool may have been free again.
void TakePicture(vxRovanFacade& simulation, Report& listener, const char* fileName)
{
    const std::optional<Report::Crash> crash = listener.GetCrash();
    if (!crash)
        return SavePicture(simulation, fileName, ShowPart);
    const auto& move = *crash->move;
    WatchClosely(simulation, move.GetTime(), 1);
    if (Report::Crash before = *crash; move.GetBlockNr() > 1)
    {
        simulation.GetOperations().GetMoveByBlockNumber(move.GetBlockNr() - 1, before.operation, before.move);
        simulation.SetCurrentMove(before.operation, before.move);
    }
    listener.AwaitCrash();
    Run(simulation, move.GetBlockNr());
    if (simulation.GetCurrentMove()->GetBlockNr() > move.GetBlockNr()) // which took no time
        simulation.SetCurrentMove(crash->operation, crash->move);
    SavePicture(simulation, fileName, ShowCollision);
}

/// Runs the programme again, and stays at the first crash for a while.
void Film(vxRovanFacade& simulation, Report& listener, const char* fileName)
{
    WatchClosely(simulation, GetMachiningTime(simulation.GetOperations()), 30);
    vxIRovanViewService& view = simulation.GetViewService();
    view.SetSceneSize(Width, Height);
    ShowWork(simulation);
    view.StartVideoCapture(fileName, 25, 0xFFFFFFFF);
    listener.AwaitCrash();
    Run(simulation);
    if (listener.GetCrash())
    {
        std::this_thread::sleep_for(std::chrono::seconds(3));
        Run(simulation);
    }
    if (view.CaptureInProgress()) // or it has failed, which was told
        view.EndVideoCapture();
}

/// @returns whether nothing has gone wrong
bool Simulate(const Options& options)
{
    vxRovanFacade& simulation = *vxRovanFacade::Create(0, ChooseSettings(options), 0);
    const auto report = misc::MakeAutoPointer<Report>(simulation);
    simulation.RegisterNotificationHandler(report);
    simulation.EnableVerification(true); // the stock is cut along, and what touches it is told
    simulation.LoadMachineDefinition(options.machine, nullptr);
    const vxRovanSimulation job = ReadJob(options.programme, options.machine);
    simulation.LoadSimulation(job, nullptr, {});
    if (options.toolpath != nullptr)
        ShowToolpath(simulation, options.toolpath);
    if (options.setup != nullptr)
        simulation.WriteJobSetupToFile(options.setup, options.programme, nullptr);
    if (options.save != nullptr)
        vxRovanSerializationServices::SaveSimulationObject(job, options.save);
    if (options.presentation != nullptr)
        simulation.SaveAsExe(options.presentation, false, {});

    if (options.report != nullptr)
        if (const bool isClean = WriteReport(simulation, *report, options);
            options.picture == nullptr && options.film == nullptr)
            return isClean;

    Run(simulation);
    const bool isClean = report->Finish();
    if (options.part != nullptr)
        simulation.GetVerificationService()->ExportStocks(options.part, GetTolerance(simulation));
    if (options.picture != nullptr)
        TakePicture(simulation, *report, options.picture);
    if (options.film != nullptr)
        Film(simulation, *report, options.film);
    return isClean;
}

} // namespace

int main(int argc, char** argv)
try
{
    const std::span arguments(argv + 1, argv + argc);
    if (arguments.size() == 1 && arguments[0] == std::string_view("--help"))
    {
        std::printf("%s", Help.data());
        return 0;
    }
    const bool isClean = Simulate(ReadOptions(arguments));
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
