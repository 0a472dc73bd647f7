#pragma once

#include <rovan/report/vxRovanSimulationEvent.h>
#include <rovan/settings/SimulationMetrics.h>

#include <misc/core/Given.h>
#include <misc/core/Kept.h>
#include <misc/core/units.h>
#include <misc/core/vxAutoPointer.h>

#include <list>
#include <map>
#include <vector>

/// What came of a whole run: the tools and operations of the programme, how long all took, and each collision, near
/// miss, axis beyond its limits and warning, with its move.
///
/// Copies share the events. A report that was moved from keeps its texts and numbers.
class ROVAN_API vxRovanSimulationReport
{
public:
    using Event = misc::vxAutoPointer<vxRovanSimulationEvent>;

    struct ROVAN_API toolInfo
    {
        bool operator==(const toolInfo&) const = default;

        misc::vxstring name;
        misc::vxstring type;
        float diameter = 0; ///< 0 for tools that don't revolve
        misc::vxstring description;
    };

    /// Times are in seconds, and start with the programme.
    struct ROVAN_API operationInfo
    {
        bool operator==(const operationInfo&) const = default;

        misc::vxstring description;
        unsigned int toolId = 0; ///< 0 for none
        unsigned int firstNci = 0;
        unsigned int lastNci = 0;
        unsigned int firstBlk = 0;
        unsigned int lastBlk = 0;
        unsigned int no_blocks = 0;
        unsigned int no_nci = 0;
        unsigned int no_simulated_moves = 0;
        double tpLength = 0;
        double feedLength = 0;
        double rapidLength = 0;
        misc::vxstring cuttingTime; ///< as a text
        float startTime = 0;
        float endTime = 0;
        float dwellTime = 0;
        float toolChangingTime = 0;
        float workingTime = 0;
        float movingTime = 0;
    };

    /// How a stock was cut.
    struct ROVAN_API verifierConfigurationParams
    {
        /// What of the tools is simulated: bits of the flags.
        enum Flags : std::uint32_t
        {
            Edge = 1,
            NCEdge = 2,
            Arbor = 4,
            Holder = 8
        };

        bool operator==(const verifierConfigurationParams&) const = default;

        std::uint32_t workpieceModel = 0; ///< 1 for three axes, else for five
        std::uint32_t simulationFlags = 0;
        float minX = 0; ///< of the stock, as all below
        float minY = 0;
        float minZ = 0;
        float maxX = 0;
        float maxY = 0;
        float maxZ = 0;
    };

    vxRovanSimulationReport() = default;
    vxRovanSimulationReport(const misc::vxstring& time, const misc::vxstring& date,
                            measures::vxUnitsFactory::Units units, const std::map<unsigned int, toolInfo>& tools,
                            const std::map<unsigned int, operationInfo>& operations, bool collisionCheckingEnabled,
                            float collisionTolerance, bool betweenMovesCollisionCheckingEnabled,
                            const std::vector<misc::vxAutoPointer<verifierConfigurationParams>>& verifierParams);

    // What has happened

    /// Unless an equal one is there already.
    /// @throws misc::vxException "Accessing VX_NULL pointer" for null
    void AddEvent(const Event& event);
    /// Numbered from 0 as they came.
    [[nodiscard]] const std::map<unsigned int, Event>& GetEvents() const noexcept { return m_events; }
    [[nodiscard]] std::map<unsigned int, Event>& GetEvents() noexcept { return m_events; }
    [[nodiscard]] std::uint64_t GetEventsCount() const noexcept { return m_events.size(); }
    /// The numbers of the events at each move, in the order of the way. Under 0 stands what belongs to no move.
    [[nodiscard]] const std::map<unsigned int, std::list<unsigned int>>& GetBlocksMap() const noexcept
    {
        return m_blocks;
    }

    /// What holds for the whole run, each only once.
    void AddWarning(const misc::vxWarningMessage& warning);
    [[nodiscard]] const std::vector<misc::vxWarningMessage>& GetWarningsList() const noexcept { return m_warnings; }

    // When it ran, and what it took

    /// Local, "%H:%M:%S".
    [[nodiscard]] const misc::vxstring& GetTime() const noexcept { return m_time; }
    void SetTime(const misc::vxstring& value) { m_time = value; }
    /// Local, "%Y-%m-%d".
    [[nodiscard]] const misc::vxstring& GetDate() const noexcept { return m_date; }
    void SetDate(const misc::vxstring& value) { m_date = value; }
    /// In seconds, until the last step; 0 for a run that was stopped before.
    [[nodiscard]] float GetRunningTime() const noexcept { return m_runningTime; }
    void SetRunningTime(float value) noexcept { m_runningTime = value; }
    /// The most memory that the process had, in megabytes of 1,000,000 bytes.
    [[nodiscard]] float GetPeakWorkingSetSize() const noexcept { return m_peakWorkingSetSize; }
    void SetPeakWorkingSetSize(float value) noexcept { m_peakWorkingSetSize = value; }
    [[nodiscard]] measures::vxUnitsFactory::Units GetUnitSystem() const noexcept { return m_unitSystem; }
    void SetUnitSystem(measures::vxUnitsFactory::Units value) noexcept { m_unitSystem = value; }

    // What was looked for

    [[nodiscard]] bool IsCollCheckingEnabled() const noexcept { return m_collCheckingEnabled; }
    void SetCollCheckingEnabled(bool value) noexcept { m_collCheckingEnabled = value; }
    [[nodiscard]] float GetCollTolerance() const noexcept { return m_collTolerance; }
    void SetCollTolerance(float value) noexcept { m_collTolerance = value; }
    /// On the whole way of each move, not only where it ends.
    [[nodiscard]] bool IsBetweenMovesCollCheckingEnabled() const noexcept { return m_betweenMovesCollCheckingEnabled; }
    void SetBetweenMovesCollCheckingEnabled(bool value) noexcept { m_betweenMovesCollCheckingEnabled = value; }
    /// Tells by what the simulation stepped.
    [[nodiscard]] rovan::SimulationMetrics::vxSimulationMetrics GetSimulationMetrics() const noexcept
    {
        return m_simulationMetrics;
    }
    void SetSimulationMetrics(const rovan::SimulationMetrics::vxSimulationMetrics& value) noexcept
    {
        m_simulationMetrics = value;
    }

    // The programme

    /// By their numbers, which are the report's own.
    [[nodiscard]] const std::map<unsigned int, toolInfo>& GetTools() const noexcept { return m_tools; }
    void SetTools(const std::map<unsigned int, toolInfo>& value) { m_tools = value; }
    /// By their numbers in the programme, from 1.
    [[nodiscard]] const std::map<unsigned int, operationInfo>& GetOperations() const noexcept { return m_operations; }
    [[nodiscard]] std::map<unsigned int, operationInfo>& GetOperations() noexcept { return m_operations; }
    void SetOperations(const std::map<unsigned int, operationInfo>& value) { m_operations = value; }
    /// One for each stock that was cut.
    [[nodiscard]] const std::vector<misc::vxAutoPointer<verifierConfigurationParams>>&
    GetVerifierParams() const noexcept
    {
        return m_verifierParams;
    }
    void SetVerifierParams(const std::vector<misc::vxAutoPointer<verifierConfigurationParams>>& value)
    {
        m_verifierParams = value;
    }
    /// Moves as users count them.
    [[nodiscard]] unsigned int GetNumberOfBlocks() const noexcept { return m_numberOfBlocks; }
    void SetNumberOfBlocks(unsigned int value) noexcept { m_numberOfBlocks = value; }
    /// All moves.
    [[nodiscard]] unsigned int GetNumberOfNciMoves() const noexcept { return m_numberOfNciMoves; }
    void SetNumberOfNciMoves(unsigned int value) noexcept { m_numberOfNciMoves = value; }
    /// The positions that the run went through.
    [[nodiscard]] unsigned int GetNumberOfSimulatedMoves() const noexcept { return m_numberOfSimulatedMoves; }
    void SetNumberOfSimulatedMoves(unsigned int value) noexcept { m_numberOfSimulatedMoves = value; }
    [[nodiscard]] unsigned int GetNumberOfSimulatedCuts() const noexcept { return m_numberOfSimulatedCuts; }
    void SetNumberOfSimulatedCuts(unsigned int value) noexcept { m_numberOfSimulatedCuts = value; }

    // All operations together. Times are texts, such as 1h:02m:05,3s

    [[nodiscard]] double GetOverallToolPathLength() const noexcept { return m_overallToolPathLength; }
    void SetOverallToolPathLength(double value) noexcept { m_overallToolPathLength = value; }
    [[nodiscard]] double GetOverallToolPathFeedLength() const noexcept { return m_overallToolPathFeedLength; }
    void SetOverallToolPathFeedLength(double value) noexcept { m_overallToolPathFeedLength = value; }
    [[nodiscard]] double GetOverallToolPathRapidLength() const noexcept { return m_overallToolPathRapidLength; }
    void SetOverallToolPathRapidLength(double value) noexcept { m_overallToolPathRapidLength = value; }
    [[nodiscard]] const misc::vxstring& GetOverallCuttingTime() const noexcept { return m_overallCuttingTime; }
    void SetOverallCuttingTime(const misc::vxstring& value) { m_overallCuttingTime = value; }
    [[nodiscard]] const misc::vxstring& GetOverallDwellTime() const noexcept { return m_overallDwellTime; }
    void SetOverallDwellTime(const misc::vxstring& value) { m_overallDwellTime = value; }
    [[nodiscard]] const misc::vxstring& GetOverallToolChangingTime() const noexcept
    {
        return m_overallToolChangingTime;
    }
    void SetOverallToolChangingTime(const misc::vxstring& value) { m_overallToolChangingTime = value; }
    [[nodiscard]] const misc::vxstring& GetOverallWorkingTime() const noexcept { return m_overallWorkingTime; }
    void SetOverallWorkingTime(const misc::vxstring& value) { m_overallWorkingTime = value; }
    [[nodiscard]] const misc::vxstring& GetOverallMovingTime() const noexcept { return m_overallMovingTime; }
    void SetOverallMovingTime(const misc::vxstring& value) { m_overallMovingTime = value; }
    [[nodiscard]] const misc::vxstring& GetOverallStartTime() const noexcept { return m_overallStartTime; }
    void SetOverallStartTime(const misc::vxstring& value) { m_overallStartTime = value; }
    [[nodiscard]] const misc::vxstring& GetOverallEndTime() const noexcept { return m_overallEndTime; }
    void SetOverallEndTime(const misc::vxstring& value) { m_overallEndTime = value; }

    // What the simulation did how often, and how long that took in milliseconds

    [[nodiscard]] std::uint32_t GetXMLLoadTime() const noexcept { return m_xmlLoadTime; }
    void SetXMLLoadTime(std::uint32_t value) noexcept { m_xmlLoadTime = value; }
    [[nodiscard]] std::uint32_t GetSimLoadTime() const noexcept { return m_simLoadTime; }
    void SetSimLoadTime(std::uint32_t value) noexcept { m_simLoadTime = value; }
    [[nodiscard]] std::uint32_t GetGUIStartUpTime() const noexcept { return m_guiStartUpTime; }
    void SetGUIStartUpTime(std::uint32_t value) noexcept { m_guiStartUpTime = value; }
    [[nodiscard]] std::uint32_t GetVerifierStartupTime() const noexcept { return m_verifierStartupTime; }
    void SetVerifierStartupTime(std::uint32_t value) noexcept { m_verifierStartupTime = value; }
    [[nodiscard]] std::uint32_t GetCuttingCallCount() const noexcept { return m_cuttingCallCount; }
    void SetCuttingCallCount(std::uint32_t value) noexcept { m_cuttingCallCount = value; }
    [[nodiscard]] std::uint32_t GetCuttingTime() const noexcept { return m_cuttingTime; }
    void SetCuttingTime(std::uint32_t value) noexcept { m_cuttingTime = value; }
    [[nodiscard]] std::uint32_t GetCollCheckCallCount() const noexcept { return m_collCheckCallCount; }
    void SetCollCheckCallCount(std::uint32_t value) noexcept { m_collCheckCallCount = value; }
    [[nodiscard]] std::uint32_t GetCollCheckTime() const noexcept { return m_collCheckTime; }
    void SetCollCheckTime(std::uint32_t value) noexcept { m_collCheckTime = value; }
    [[nodiscard]] std::uint32_t GetRenderCallCount() const noexcept { return m_renderCallCount; }
    void SetRenderCallCount(std::uint32_t value) noexcept { m_renderCallCount = value; }
    [[nodiscard]] std::uint32_t GetOpChangeCallCount() const noexcept { return m_opChangeCallCount; }
    void SetOpChangeCallCount(std::uint32_t value) noexcept { m_opChangeCallCount = value; }
    [[nodiscard]] std::uint32_t GetOpChangeTime() const noexcept { return m_opChangeTime; }
    void SetOpChangeTime(std::uint32_t value) noexcept { m_opChangeTime = value; }

private:
    [[nodiscard]] bool HasEvent(const std::list<unsigned int>& eventNumbers, const vxRovanSimulationEvent& event) const;
    void InsertSortingByCompletionFactor(std::list<unsigned int>& eventNumbers, unsigned int eventNumber,
                                         const Event& event);

    misc::Kept<misc::vxstring> m_time;
    misc::Kept<misc::vxstring> m_date;
    float m_runningTime = 0;
    float m_peakWorkingSetSize = 0;
    measures::vxUnitsFactory::Units m_unitSystem = measures::vxUnitsFactory::Metric;
    bool m_collCheckingEnabled = false;
    float m_collTolerance = 0.72F;
    bool m_betweenMovesCollCheckingEnabled = false;
    rovan::SimulationMetrics::vxSimulationMetrics m_simulationMetrics = rovan::SimulationMetrics::MoveBased;
    misc::Given<std::map<unsigned int, toolInfo>> m_tools;
    misc::Given<std::map<unsigned int, operationInfo>> m_operations;
    misc::Given<std::vector<misc::vxAutoPointer<verifierConfigurationParams>>> m_verifierParams;
    unsigned int m_numberOfBlocks = 0;
    unsigned int m_numberOfNciMoves = 0;
    unsigned int m_numberOfSimulatedMoves = 0;
    unsigned int m_numberOfSimulatedCuts = 0;
    double m_overallToolPathLength = 0;
    double m_overallToolPathFeedLength = 0;
    double m_overallToolPathRapidLength = 0;
    misc::Kept<misc::vxstring> m_overallCuttingTime;
    misc::Kept<misc::vxstring> m_overallDwellTime;
    misc::Kept<misc::vxstring> m_overallToolChangingTime;
    misc::Kept<misc::vxstring> m_overallWorkingTime;
    misc::Kept<misc::vxstring> m_overallMovingTime;
    misc::Kept<misc::vxstring> m_overallStartTime;
    misc::Kept<misc::vxstring> m_overallEndTime;
    std::uint32_t m_xmlLoadTime = 0;
    std::uint32_t m_simLoadTime = 0;
    std::uint32_t m_guiStartUpTime = 0;
    std::uint32_t m_verifierStartupTime = 0;
    std::uint32_t m_cuttingCallCount = 0;
    std::uint32_t m_cuttingTime = 0;
    std::uint32_t m_collCheckCallCount = 0;
    std::uint32_t m_collCheckTime = 0;
    std::uint32_t m_renderCallCount = 0;
    std::uint32_t m_opChangeCallCount = 0;
    std::uint32_t m_opChangeTime = 0;

    misc::Given<std::map<unsigned int, Event>> m_events;
    misc::Given<std::map<unsigned int, std::list<unsigned int>>> m_blocks;
    misc::Given<std::vector<misc::vxWarningMessage>> m_warnings;
};
