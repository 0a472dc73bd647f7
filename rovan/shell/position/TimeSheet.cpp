/*
 * Fills a one-column table with two texts, that of the operation above that of the programme.
 * GetSheet takes the time at the current move and its completion, and TimeStatus makes both texts
 * of it. It dereferences the current move, so IsSheetVisible must have returned true before.
 */
#include <rovan/shell/position/TimeSheet.h>

#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/modes/TimeStatus.h>

namespace shell
{

TimeSheet::TimeSheet(const Core& core, const View& view) : m_core(core), m_view(view)
{
    m_sheet.position = mmedia::vxScreenPosition::TopRight;
    m_sheet.columnCount = 1;
}

bool TimeSheet::IsSheetVisible()
{
    return m_core.settings.metrics == rovan::SimulationMetrics::TimeBased && m_core.GetCurrentMove() != nullptr &&
           m_view.IsShowSimulationModeDisplay();
}

const mmedia::SheetTable& TimeSheet::GetSheet()
{
    const auto times = m_core.simulation.GetMeasures().GetTimeInfoPointer();
    const double time = times->At(m_core.GetCurrentMove()->GetNciNr(), m_core.position.completion);
    const TimeStatus status = TimeStatus::Build(m_core.simulation, time);
    m_sheet.rows = {{{.text = status.operation, .image = {}, .color = {}}},
                    {{.text = status.programme, .image = {}, .color = {}}}};
    return m_sheet;
}

} // namespace shell
