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

void ToolPoint::DisableRTCPSetting(const opCollection::CoreMoves::Position& move)
{
    m_processor.reset();
    const Core::Operation* const operation = m_core.programme->operations->GetParentOperation(move);
    const Setting setting = operation != nullptr ? FindSetting(*operation, move->GetNciNr()) : Setting();
    if (!setting)
        throw misc::vxException(0, u"RTCP parametrization not available for given operation");
    if (setting->command.GetMode() != Mode::Off)
        setting->status.isValid = false;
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
    if (!setting || setting->command.GetMode() == Mode::Off)
        return;
    const std::vector<misc::vxstring>& axes = m_core.machine.GetPostingAxisNames();
    if (setting->command.GetMode() == Mode::Invalid || !m_core.machine.GetPostingMachine() || axes.size() < 3)
    {
        DisableRTCPSetting(m_core.position.move);
        return;
    }
    if (!setting->status.isValid)
        return;
    const auto job = vxRovanToolAssociation::GetToolJob(m_core.GetCurrentOperation(),
                                                        m_core.programme->operations->GetOperations(),
                                                        *m_core.machine.GetMachineDefinition());
    if (job.toolName.empty())
        return;
    m_processor = std::make_unique<vxRovanRTCPProcessor>(
        m_core.machine.GetMachineDefinition(),
        m_core.processor,
        vxRovanRTCPProcessor::Ends{job.toolName, job.workpieceName.empty() ? job.objectName : job.workpieceName},
        vxRovanRTCPProcessor::LinearAxes{axes[0], axes[1], axes[2]});
}

void ToolPoint::Keep(const opCollection::MovePlace& previous, const opCollection::MovePlace& next,
                     Core::Move& partialMove)
{
    if (!m_processor || (partialMove.IsRapid() && !m_core.settings.respectsRTCPOnDuringRapidMoves))
        return;
    if (!m_processor->ComputeIntermediatePosition(
            *next.operation, *previous.move, *next.move, partialMove, m_core.settings.targetTolerance))
        DisableRTCPSetting(next.move);
}

} // namespace shell
