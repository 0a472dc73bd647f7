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
    /// All can be kept, until the simulation finds otherwise.
    void ResetRTCPStatus();

    /// To be called when the machine stands at the beginning of another operation, or has other parts.
    void SynchronizeRTCP();

    /// See SteppedSimulation::KeepToolPoint. Leaves moves of other operations as they are, since the machine has other
    /// tools now.
    void Keep(const opCollection::MovePlace& previous, const opCollection::MovePlace& next, Core::Move& partialMove);

    /// The programme has gone.
    void Forget() noexcept { m_processor.reset(); }

private:
    [[nodiscard]] Setting FindSetting(const Core::Operation& operation, std::uint32_t nciNr) const;
    [[nodiscard]] bool CanKeep(const RTCPSetting& setting) const;
    [[nodiscard]] vxRovanRTCPProcessor* GetProcessor();

    Core& m_core;
    std::unique_ptr<vxRovanRTCPProcessor> m_processor; ///< of the current operation; null until something is to be kept
};

} // namespace shell
