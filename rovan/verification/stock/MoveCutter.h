#pragma once

#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/VerifiedStock.h>
#include <rovan/verification/stock/StockTools.h>
#include <rovan/verification/stock/arcs.h>

#include <optional>
#include <vector>

class vxArcAttribute;
class vxThreadAttribute;

namespace rovan
{

/// Tells the verifier of a stock what the tools do in the moves of the simulation.
class MoveCutter
{
public:
    /// What the machine has just done.
    struct Step
    {
        const opCollection::vxRovanCoreMove& move; ///< or the part of it up to where the simulation has come
        double position = 0;                       ///< the same place; see vxRovanVerifier::SetCutTag
        double done = 0;                           ///< how much of the move stays cut
        bool staysCut = false;                     ///< also when the move goes on
        /// Where the axes stood before a move of the host; nothing for one of the programme.
        std::optional<opCollection::vxRovanCoreMove> hostStart = {};
    };

    MoveCutter(VerifiedSimulation& simulation, vxRovanVerifier& verifier)
        : m_simulation(simulation), m_verifier(verifier)
    {
    }

    /// With all tools, from where they were before.
    void Cut(const Step& step, const mkdStockGeometry& stock, const StockTools& tools);

    /// See VerifiedStock.
    [[nodiscard]] const VerifiedStock::Box& GetAdditions() const noexcept { return m_additions; }
    void ForgetAdditions() noexcept { m_additions = {}; }

    /// See vxIRovanVerification.
    void SetFindsGougesAfterFastForward(bool finds) noexcept { m_findsGougesAfterFastForward = finds; }

    /// Whether the last step has cut a thread.
    [[nodiscard]] bool HasCutThread() const noexcept { return m_hasCutThread; }

private:
    /// The place of the stream that moves a tool; null unless several work side by side.
    using StreamLocation = opCollection::ReferenceStreamLocation;

    void Cut(const Step& step, const mkdStockGeometry& stock, const StockTool& tool);
    void CutStraight(const StockTool& tool);
    void CutThread(const StockTool& tool, const vxThreadAttribute& thread);
    void CutArc(const Step& step, const mkdStockGeometry& stock, const StockTool& tool, const vxArcAttribute& attribute,
                const StreamLocation* stream);
    [[nodiscard]] bool IsOnTheWay(const Step& step, const StreamLocation* stream) const;
    [[nodiscard]] ClosedArc GetClosure(const Step& step, const StreamLocation* stream) const;

    void NoteAddition(const StockTool& tool, const vxRigidFrame& from, const vxRigidFrame& to, bool isArc);

    VerifiedSimulation& m_simulation;
    vxRovanVerifier& m_verifier;
    VerifiedStock::Box m_additions;
    bool m_hasCutThread = false;
    bool m_isWithinArc = false;     ///< the last whole move was a piece of an arc that goes on
    bool m_isWithinHostArc = false; ///< the same for moves of the host, which may come in between
    bool m_hasToldOfArc = false;
    bool m_findsGougesAfterFastForward = true;
};

} // namespace rovan
