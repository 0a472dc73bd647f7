// Runs a programme on a machine, and tells of each collision, of each near miss, and of each axis that leaves its
// limits. Programmes for the sample machines lie beside them.

#include "Programme.h"

#include <rovan/host/vxRovanFacade.h>

#include <platform/messages.h>

#include <cstdio>
#include <stdexcept>

namespace
{

/// Hears what happens. All of it comes while the program handles its messages.
class Report final : public vxRovanPluginNotificationHandler
{
public:
    explicit Report(vxRovanFacade& simulation) : m_simulation(simulation) {}

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& /*fraction*/) override
    {
        Write(operation, move, Name(event.GetFirstObjectId()) + " hits " + Name(event.GetSecondObjectId()));
    }

    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& /*fraction*/) override
    {
        Write(operation, move, Name(event.GetFirstObjectId()) + " comes close to " + Name(event.GetSecondObjectId()));
    }

    void OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& /*kind*/) override
    {
        Write(m_simulation.GetCurrentOperation(),
              m_simulation.GetCurrentMove(),
              "axis " + Name(axis) + " can't go there");
    }

    void OnSimulationError(misc::vxException error) override
    {
        std::printf("error: %s\n", Name(error.GetMessageWithHistory()).c_str());
        ++m_faults;
        m_simulation.StopSimulation(false);
    }

    void OnLastSimulationStepCompleted() override { m_hasEnded = true; }

    /// @returns whether nothing has gone wrong
    [[nodiscard]] bool Finish() const
    {
        std::printf(
            "The programme has %s. Faults: %d\n", m_hasEnded ? "run to its end" : "stopped before its end", m_faults);
        return m_hasEnded && m_faults == 0;
    }

private:
    static std::string Name(const misc::vxstring& text) { return text.ToAscii(); }

    /// With the move, and where it leads.
    void Write(OperationIterator operation, MoveIterator move, const std::string& what)
    {
        ++m_faults;
        std::printf("operation %u, move %u, to", operation->GetOperationNumber(), move->GetBlockNr());
        for (std::size_t axis = 0; const auto& name : operation->GetAxisNames())
            std::printf(" %s %g", Name(*name).c_str(), move->GetAxisValue(axis++));
        std::printf(": %s\n", what.c_str());
    }

    vxRovanFacade& m_simulation;
    bool m_hasEnded = false;
    int m_faults = 0;
};

/// Looks for collisions all the way of each move, and for what comes nearer than 5 mm.
vxRovanStartUpParams ChooseSettings()
{
    vxRovanStartUpParams settings;
    vxRovanCollisionDetectionParameters checks;
    checks.SetMode(vxRovanCollisionDetectionParameters::Dynamic);
    settings.SetCollisionDetectionParameters(checks);
    settings.SetCollControlEnabled(true);
    settings.SetProximityDetectionEnabled(true);
    return settings;
}

bool Simulate(const char* machineFile, const char* programmeFile)
{
    const auto operations = ReadProgramme(programmeFile, machineFile);
    vxRovanFacade& simulation = *vxRovanFacade::Create(0, ChooseSettings(), 0);
    const auto report = misc::MakeAutoPointer<Report>(simulation);
    simulation.RegisterNotificationHandler(report);
    simulation.LoadMachineDefinition(machineFile, nullptr);
    simulation.LoadOperations(operations, measures::vxUnitsFactory::Metric, nullptr, nullptr);

    // It runs while this thread handles its messages.
    simulation.RunSimulation(false);
    while (simulation.GetSimulationStatus() == vxRovanSimulationStatus::Running)
    {
        platform::WaitForMessages();
        platform::HandleMessages();
    }
    return report->Finish();
}

} // namespace

int main(int argc, char** argv)
try
{
    if (argc != 3)
        throw std::invalid_argument("usage: simulate machine.xml programme.txt");
    const bool isClean = Simulate(argv[1], argv[2]);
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
