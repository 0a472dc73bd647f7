#pragma once

#include <rovan/settings/SimulationMetrics.h>

#include <cstdint>

namespace tpgraphic
{

/// The picture that toolpaths are a part of, and what it shows beside them. There may be none: then nothing is shown.
class ToolpathScene
{
public:
    [[nodiscard]] virtual bool AreToolpathsShown() const = 0;
    /// All in green.
    [[nodiscard]] virtual bool AreToolpathsHighlighted() const = 0;
    /// Whether stocks are cut, so that one sees what tools do.
    [[nodiscard]] virtual bool HasStocks() const = 0;
    [[nodiscard]] virtual rovan::SimulationMetrics::vxSimulationMetrics GetMetrics() const = 0;

    /// They look otherwise, or reach further.
    virtual void RedrawToolpaths() = 0;

    /// Takes the simulation there. A run goes on from there.
    /// @throws misc::vxException for a number that no move has
    virtual void GoToMove(std::uint32_t nciNr) = 0;

protected:
    ~ToolpathScene() = default;
};

} // namespace tpgraphic
