#include <rovan/shell/motion/ToolPoint.h>

#include <rovan/operations/tooljobs/operationjobs.h>

#include <algorithm>

namespace shell
{

using Mode = vxCLIFRTCPCommand::Mode;

ToolPoint::Setting ToolPoint::FindSetting(const Core::Operation& operation, std::uint32_t nciNr) const
{
    const Programme::RTCPSettings& settings = m_core.programme->rtcpSettings;
    auto after = settings.upper_bound(nciNr);
    if (after == settings.begin())
        return {};
    const auto& [firstMove, setting] = *--after;
    return firstMove >= operation.moves.front().GetNciNr() ? setting : Setting();
}

ToolPoint::Setting ToolPoint::GetCurrentRTCPModeSetting() const
{
    return m_core.GetCurrentMove() != nullptr ? FindSetting(m_core.GetCurrentOperation(), m_core.GetCurrentNciNr())
                                              : Setting();
}

void ToolPoint::ResetRTCPStatus()
{
    for (const auto& [firstMove, setting] : m_core.programme->rtcpSettings)
        if (setting)
            setting->status.isValid = true;
}

void ToolPoint::SynchronizeRTCP()
{
    m_processor.reset();
    const Setting setting = GetCurrentRTCPModeSetting();
    if (setting && setting->command.GetMode() != Mode::Off && !CanKeep(*setting))
        setting->status.isValid = false;
}

/// Whether the simulation can follow the setting, and knows which axes go straight.
bool ToolPoint::CanKeep(const RTCPSetting& setting) const
{
    return setting.command.GetMode() == Mode::On && m_core.machine.GetPostingMachine() &&
           m_core.machine.GetPostingAxisNames().size() >= 3;
}

/// @returns null when the operation has no tool, or nothing that it works on
vxRovanRTCPProcessor* ToolPoint::GetProcessor()
{
    if (m_processor)
        return m_processor.get();
    const auto job = vxRovanToolAssociation::GetToolJob(m_core.GetCurrentOperation(),
                                                        m_core.programme->operations->GetOperations(),
                                                        *m_core.machine.GetMachineDefinition());
    if (job.toolName.empty())
        return nullptr;
    const std::vector<misc::vxstring>& axes = m_core.machine.GetPostingAxisNames();
    m_processor = std::make_unique<vxRovanRTCPProcessor>(
        m_core.machine.GetMachineDefinition(),
        m_core.processor,
        vxRovanRTCPProcessor::Ends{job.toolName, job.workpieceName.empty() ? job.objectName : job.workpieceName},
        vxRovanRTCPProcessor::LinearAxes{axes[0], axes[1], axes[2]});
    return m_processor.get();
}

/// A setting that has failed before is tried again: places on the way don't depend on where the simulation has been.
void ToolPoint::Keep(const opCollection::MovePlace& previous, const opCollection::MovePlace& next,
                     Core::Move& partialMove)
{
    if (next.operation != m_core.position.operation || previous.operation != next.operation ||
        (partialMove.IsRapid() && !m_core.settings.respectsRTCPOnDuringRapidMoves))
        return;
    const Setting setting = FindSetting(*next.operation, next.move->GetNciNr());
    if (!setting || setting->command.GetMode() == Mode::Off)
        return;
    vxRovanRTCPProcessor* const processor = CanKeep(*setting) ? GetProcessor() : nullptr;
    if (processor == nullptr ||
        !processor->ComputeIntermediatePosition(
            *next.operation, *previous.move, *next.move, partialMove, m_core.settings.targetTolerance))
        setting->status.isValid = false;
}

} // namespace shell
