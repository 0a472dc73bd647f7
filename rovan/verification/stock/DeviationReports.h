#pragma once

#include <rovan/notify/vxRovanDeviationReport.h>
#include <rovan/verification/TargetGroup.h>
#include <rovan/verification/VerifiedSimulation.h>

#include <engines/verifier/vxRovanVerifier.h>

namespace rovan
{

/// Tells where a stock has been cut too deep, and where too much is left. What counts is set here.
class DeviationReports
{
public:
    struct Kind
    {
        bool isEnabled = true;
        std::int32_t maxCount = 0; ///< 0 for all
    };

    /// @param index of the stock
    DeviationReports(VerifiedSimulation& simulation, const TargetGroup& group, std::uint32_t index,
                     vxRovanVerifier& verifier)
        : m_simulation(simulation), m_group(group), m_index(index), m_verifier(verifier)
    {
    }

    // For a stock with a target; what waits has been cut.

    void AppendGouges(vxRovanDeviationReport& report) const;
    void AppendExcesses(vxRovanDeviationReport& report) const;

    Kind gouges;
    Kind excesses;
    float threshold = 0;       ///< how large a deviation must be at least
    float offset = 0;          ///< by which the surface that counts lies outside the part
    bool tellsOfUncut = false; ///< also of places that no move has left

private:
    void TellThresholds() const;
    void Append(const std::vector<DeviationRecord>& records, const Kind& kind, vxRovanDeviationReport& report) const;
    [[nodiscard]] vxRovanDeviation Describe(const DeviationRecord& record) const;

    VerifiedSimulation& m_simulation;
    const TargetGroup& m_group;
    const std::uint32_t m_index;
    vxRovanVerifier& m_verifier;
};

} // namespace rovan
