#pragma once

#include <rovan/verification/stock/MoveCutter.h>

namespace rovan
{

/// Finds what the tools touch on the way to where an operation begins. Nothing is cut there.
///
/// The machine goes on from where the operation before has left its axes. A tool that was changed there may be longer,
/// so its tip is taken to come from where that of the last one was. Where it has no room, nobody knows its way, and
/// only the end counts; so it is when the stock was clamped elsewhere.
class WayToOperation
{
public:
    using Step = MoveCutter::Step;

    struct Findings
    {
        std::vector<CutRecord> contacts;
        bool lacksCut = false; ///< an edge has gone through the stock at feed
    };

    /// Both live longer.
    WayToOperation(vxRovanVerifier& verifier, MoveCutter& cutter) : m_verifier(verifier), m_cutter(cutter) {}

    // In this order

    /// The operation before is over, and nothing has moved since.
    void Begin(const StockTools& tools);
    /// The axes stand there once more, and all else as the operation wants it. The verifier knows its tools.
    void FindStart(const Step& step, const StockTools& tools);
    /// The machine has come to the first move.
    [[nodiscard]] Findings Find(const Step& step, const StockTools& tools);

private:
    using Point = cadcam::vxTPoint3d<float>;

    struct Before
    {
        mkdHeldTool::Tool shape;
        std::optional<vxRigidFrame> frame;
        Point tip; ///< in the machine
    };

    struct Start
    {
        Point shift; ///< from the tip to where the last one was, as the tool sees it
        bool isPossible = true;
    };

    void ShiftWays(StockTools& tools) const;
    [[nodiscard]] std::vector<CutRecord> Try(const Step& step, bool isRapid, const StockTools& tools);

    vxRovanVerifier& m_verifier;
    MoveCutter& m_cutter;
    std::map<const mkdHeldTool*, Before> m_before; ///< by what holds the tool
    std::vector<Start> m_starts;                   ///< for each tool
};

} // namespace rovan
