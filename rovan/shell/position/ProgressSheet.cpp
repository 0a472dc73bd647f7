/*
 * Feeds the picture with a one-row table: an icon, then the amount done and the total as
 * "done/total" in the unit that the simulation is stepped by. The row is built anew from the core
 * at each GetSheet, so nothing here has to be told of a move. Describe dereferences the current
 * move, so GetSheet may only follow an IsSheetVisible that returned true.
 */
#include <rovan/shell/position/ProgressSheet.h>

#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/settings/progressimages.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <string>

namespace shell
{
namespace
{

std::string Write(double value, int decimals)
{
    // The largest double has 309 digits before the point; with sign and point, that leaves room
    // for 89 decimals.
    std::array<char, 400> text{}; // room for the largest number
    // std::to_chars ignores the locale, so the separator is the '.' that FormatGrouped searches
    // for.
    const auto end = std::to_chars(text.begin(), text.end(), value, std::chars_format::fixed, decimals).ptr;
    return {text.begin(), end};
}

/// With at least two digits before the point.
std::string WriteClockPart(double value, int decimals)
{
    // The zero is chosen before rounding: 9.96 with one decimal would give "010.0". Callers must
    // pass values that are already rounded, as FormatClock does.
    return (value < 10 ? "0" : "") + Write(value, decimals);
}

} // namespace

misc::vxstring FormatGrouped(double value, int decimals)
{
    std::string text = Write(value, decimals);
    // Skips the minus sign, or -123456 would become "- 123 456".
    const std::size_t first = value < 0 ? 1 : 0;
    // Goes from the point, or the end if there is none, to the left, so that inserted blanks don't
    // shift places still to come. 12530.25 has its point at 5, gets a blank at 2, and stops there.
    for (std::size_t place = std::min(text.find('.'), text.size()); place > first + 3;)
        text.insert(place -= 3, 1, ' ');
    return misc::vxstring(text);
}

/// Rounded before it is taken apart, or there would be minutes of 60 seconds.
misc::vxstring FormatClock(double seconds)
{
    // 59.96 s become 600 tenths, hence one minute and 0.0 seconds.
    const double tenths = std::round(seconds * 10);
    const double minutes = std::floor(tenths / 600);
    const double hours = std::floor(minutes / 60);
    return misc::vxstring(WriteClockPart(hours, 0) + ":" + WriteClockPart(minutes - hours * 60, 0) + ":" +
                          WriteClockPart((tenths - minutes * 600) / 10, 1));
}

ProgressSheet::ProgressSheet(const Core& core, Metrics& metrics) : m_core(core), m_metrics(metrics)
{
    m_sheet.position = mmedia::vxScreenPosition::TopRight;
    m_sheet.isFramed = false;
    m_sheet.kind = mmedia::SheetTable::Kind::LargeTable;
    m_sheet.columnCount = 2;
}

void ProgressSheet::SetEnabled(bool isEnabled) noexcept
{
    m_hasBeenEnabled |= isEnabled;
    // A weak pointer doesn't keep the programme alive, and once that is gone it can't be mistaken
    // for a later one at the same address.
    m_hiddenFor = isEnabled ? nullptr : m_core.programme;
}

bool ProgressSheet::IsSheetVisible()
{
    // Without a programme both sides are null, which also hides the sheet.
    return m_hasBeenEnabled && m_hiddenFor.lock() != m_core.programme && m_core.GetCurrentMove() != nullptr;
}

const mmedia::SheetTable& ProgressSheet::GetSheet()
{
    const auto icon = misc::MakeAutoPointer<mmedia::vxAppearanceTexture>();
    icon->SetName(m_core.settings.resourceFileName);
    icon->SetBitmapFileName(misc::vxFileName(rovan::GetProgressImage(m_core.settings.metrics), false));
    m_sheet.rows = {{{.text = {}, .image = icon, .color = {}}, {.text = Describe(), .image = {}, .color = m_color}}};
    return m_sheet;
}

misc::vxstring ProgressSheet::Describe() const
{
    const Core::Move& move = *m_core.GetCurrentMove();
    const double completion = m_core.position.completion;
    switch (m_core.settings.metrics)
    {
    case Metrics::Kind::TimeBased:
    {
        const auto times = m_metrics.GetTimeInfoPointer();
        return FormatClock(times->At(move.GetNciNr(), completion)) + u"/" + FormatClock(times->GetTotalTime());
    }
    case Metrics::Kind::LengthBased:
    {
        const auto lengths = m_metrics.GetSimulationMovesCache();
        return FormatGrouped(lengths->At(move.GetNciNr(), completion), 2) + u"/" +
               FormatGrouped(lengths->GetTotalLength(), 2);
    }
    default:
        return FormatGrouped(move.GetBlockNr(), 0) + u"/" +
               FormatGrouped(static_cast<double>(m_core.programme->operations->GetOverallMoveCount()), 0);
    }
}

} // namespace shell
