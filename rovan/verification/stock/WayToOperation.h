#pragma once

#include <rovan/verification/stock/MoveCutter.h>

namespace rovan
{

/// Finds what the tools touch on the way to where an operation begins. Nothing is cut there.
///
/// With the same tool and set-up, a machine goes there straight from where the operation before has ended, as in the
/// middle of an operation. So does a changed tool when it has room there, clear of all the stock: operations often end
/// where tools are changed. Else the machine withdraws first, as it does to turn the part, and programmes don't say
/// how. Then only the place where the operation begins counts.
class WayToOperation
{
public:
    using Step = MoveCutter::Step;
    using Place = opCollection::MovePlace;
    using Box = cadcam::vx3dBoundingBox<float>;

    struct Findings
    {
        std::vector<CutRecord> contacts;
        bool lacksCut = false; ///< something stays that a tool would have cut at feed
    };

    /// All live longer.
    WayToOperation(VerifiedSimulation& simulation, vxRovanVerifier& verifier, MoveCutter& cutter)
        : m_simulation(simulation), m_verifier(verifier), m_cutter(cutter)
    {
    }

    /// The machine has come to the first move, and the verifier knows the tools.
    /// @param last where the operation before has ended
    /// @param uncut the room of the stock before all cuts
    [[nodiscard]] Findings Find(const Place& last, const Step& step, const mkdStockGeometry& stock, const Box& uncut,
                                StockTools tools);

private:
    [[nodiscard]] bool IsFree(const StockTool& tool) const;
    [[nodiscard]] bool GoesStraight(const Place& last, const mkdStockGeometry& stock, const StockTool& tool) const;
    [[nodiscard]] std::optional<vxRigidFrame> FindStartOfChanged(const Place& last, const mkdStockGeometry& stock,
                                                                 const Box& uncut, const StockTool& tool) const;
    [[nodiscard]] bool LacksCut(const Step& step, const std::vector<std::uint32_t>& straight, const StockTools& tools);
    template <class Function>
    [[nodiscard]] std::vector<CutRecord> Try(const Function& cut);

    VerifiedSimulation& m_simulation;
    vxRovanVerifier& m_verifier;
    MoveCutter& m_cutter;
};

} // namespace rovan
