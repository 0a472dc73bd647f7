#pragma once

#include <rovan/shell/motion/vxRovanRTCPProcessor.h>

namespace shell
{

/// Keeps the tip of the tool where the programme asks for that (RTCP): the moves only say where they end, and on the
/// way the tip goes straight.
class ToolPoint
{
public:
    using Setting = misc::vxAutoPointer<RTCPSetting>;

    explicit ToolPoint(Core& core) : m_core(core) {}

    /// The one in force at the current move; may be null.
    [[nodiscard]] Setting GetCurrentRTCPModeSetting() const;
    /// The one in force at this move can't be kept.
    /// @throws misc::vxException where there is none
    void DisableRTCPSetting(const opCollection::CoreMoves::Position& move);
    /// All can be kept, until the simulation finds otherwise.
    void ResetRTCPStatus();

    /// To be called when the operation or its setting is another one.
    void SynchronizeRTCP();

    /// See SteppedSimulation::KeepToolPoint.
    void Keep(const opCollection::MovePlace& previous, const opCollection::MovePlace& next, Core::Move& partialMove);

    /// The programme has gone.
    void Forget() noexcept { m_processor.reset(); }

private:
    [[nodiscard]] Setting FindSetting(const Core::Operation& operation, std::uint32_t nciNr) const;

    Core& m_core;
    std::unique_ptr<vxRovanRTCPProcessor> m_processor; ///< null while nothing is to be kept
};

} // namespace shell
