/*
 * Gathers the gouges and excesses of the stocks into reports and takes the marks off the moves
 * once they no longer hold. ReportAll doesn't fill its reports itself: it sends them through the
 * dispatcher, and they come back to AppendTo, where m_isReportingAll tells this round from a
 * request by somebody else. AppendTo sets m_hasMarks, which spares Invalidate the walk over the
 * operations when there is nothing to take off.
 */
#include <rovan/verification/plugin/DeviationReporter.h>

#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <misc/core/ValueScope.h>

namespace rovan
{

void DeviationReporter::ReportAll()
{
    const vxRovanNotificationDispatcher& dispatcher = m_simulation.GetNotificationDispatcher();
    if (!dispatcher.HasActiveHandlers())
        return;
    const misc::ValueScope reporting(m_isReportingAll, true);
    vxRovanDeviationReport gouges;
    dispatcher.NotifyGougeReport(gouges);
    vxRovanDeviationReport excesses;
    dispatcher.NotifyExcessReport(excesses);
}

void DeviationReporter::AppendTo(vxRovanDeviationReport& report, Kind kind)
{
    m_hasMarks = true;
    // A request from outside asks each stock; in the round of ReportAll, only stocks with that
    // kind of report enabled are asked.
    const bool wantsAll = !m_isReportingAll;
    m_stocks.ForEach(
        [&](vxRovanVerification& stock)
        {
            if (kind == Kind::Gouges && (wantsAll || stock.IsGougeReportEnabled()))
                stock.AppendGougeReport(report);
            else if (kind == Kind::Excesses && (wantsAll || stock.IsExcessReportEnabled()))
                stock.AppendExcessReport(report);
        });
}

void DeviationReporter::Invalidate(const opCollection::vxRovanCoreOperation* last)
{
    using opCollection::vxRovanCoreMove;
    m_shown = {};
    if (!std::exchange(m_hasMarks, false) || last == nullptr)
        return;
    for (const auto& operation : m_simulation.GetProgramme()->GetOperations())
        if (operation->index <= last->index)
            for (vxRovanCoreMove& move : operation->moves)
                move.SetAdditionalInfo(move.GetAdditionalInfo() &
                                       ~(vxRovanCoreMove::GougeMark | vxRovanCoreMove::ExcessMark));
}

void DeviationReporter::SetShown(Kind kind, std::size_t stock, bool isShown)
{
    Shown& shown = m_shown[static_cast<std::size_t>(kind)];
    if (isShown)
        shown.insert(stock);
    else
        shown.erase(stock);
}

} // namespace rovan
