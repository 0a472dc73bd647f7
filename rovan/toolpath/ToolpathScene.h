#pragma once

#include <rovan/settings/SimulationMetrics.h>
#include <rovan/toolpath/settings/DrawnMachine.h>

#include <cstdint>

namespace rovan
{
class mkdKinematicObject;
}

namespace tpgraphic
{

/// The machine on which toolpaths are drawn, and its picture, if there is one.
class ToolpathScene : public DrawnMachine
{
public:
    [[nodiscard]] virtual bool HasPicture() const = 0;
    [[nodiscard]] virtual bool AreToolpathsShown() const = 0;
    /// All in green.
    [[nodiscard]] virtual bool AreToolpathsHighlighted() const = 0;
    /// Whether stocks are cut, so that one sees what tools do.
    [[nodiscard]] virtual bool HasStocks() const = 0;
    [[nodiscard]] virtual rovan::SimulationMetrics::vxSimulationMetrics GetMetrics() const = 0;

    /// A toolpath geometry of the machine has got somebody who draws it.
    virtual void UpdateObject(const rovan::mkdKinematicObject& object) = 0;
    /// Toolpaths look otherwise.
    virtual void RedrawToolpaths() = 0;

    /// Takes the simulation there. A run goes on from there.
    /// @throws misc::vxException for a number that no move has
    virtual void GoToMove(std::uint32_t nciNr) = 0;

protected:
    ~ToolpathScene() = default;
};

} // namespace tpgraphic
