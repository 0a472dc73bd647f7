#pragma once

#include <rovan/verification/plugin/CutStocks.h>

#include <array>
#include <set>

namespace rovan
{

/// Has the stocks tell where too much or too little was cut.
class DeviationReporter
{
public:
    enum class Kind
    {
        Gouges,
        Excesses
    };

    /// Both live longer.
    DeviationReporter(VerifiedSimulation& simulation, CutStocks& stocks) : m_simulation(simulation), m_stocks(stocks) {}

    /// The programme has come to its end: reports what the stocks have been told to report.
    void ReportAll();
    /// Somebody makes a report.
    void AppendTo(vxRovanDeviationReport& report, Kind kind);
    /// Whether there is anything to invalidate.
    [[nodiscard]] bool HasReported() const noexcept
    {
        return m_hasMarks || !GetShown(Kind::Gouges).empty() || !GetShown(Kind::Excesses).empty();
    }
    /// What was reported no longer holds: takes its marks off the moves.
    /// @param last up to which the programme was cut; null for nothing
    void Invalidate(const opCollection::vxRovanCoreOperation* last);

    // Whether the deviations of a stock are to be shown, until they no longer hold.

    [[nodiscard]] bool IsShown(Kind kind, std::size_t stock) const { return GetShown(kind).contains(stock); }
    void SetShown(Kind kind, std::size_t stock, bool isShown);

private:
    using Shown = std::set<std::size_t>;

    [[nodiscard]] const Shown& GetShown(Kind kind) const { return m_shown[static_cast<std::size_t>(kind)]; }

    VerifiedSimulation& m_simulation;
    CutStocks& m_stocks;
    std::array<Shown, 2> m_shown;
    bool m_isReportingAll = false;
    bool m_hasMarks = false;
};

} // namespace rovan
