#include <rovan/shell/position/ProgressSheet.h>

#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <cmath>

namespace shell
{

namespace
{

misc::vxstring GroupDigits(std::u16string_view number)
{
    const std::size_t end = std::min(number.find(u'.'), number.size());
    std::u16string text;
    for (std::size_t index = 0; index < end; ++index)
    {
        if (index > 0 && (end - index) % 3 == 0)
            text += u' ';
        text += number[index];
    }
    return text + std::u16string(number.substr(end));
}

misc::vxstring FormatTwoDigits(std::int64_t number)
{
    return (number < 10 ? u"0" : u"") + misc::ToString(number);
}

} // namespace

misc::vxstring FormatGrouped(std::uint32_t value)
{
    return GroupDigits(misc::ToString(value));
}

misc::vxstring FormatGrouped(double value, unsigned short precision)
{
    return GroupDigits(misc::ToString(value, precision));
}

misc::vxstring FormatClock(double time)
{
    const auto tenths = static_cast<std::int64_t>(std::round(time * 10)); // so that no part reads 60
    return FormatTwoDigits(tenths / 36000) + u":" + FormatTwoDigits(tenths / 600 % 60) + u":" +
           FormatTwoDigits(tenths / 10 % 60) + u"." + misc::ToString(tenths % 10);
}

ProgressSheet ProgressSheet::Build(Core& core, Metrics& metrics)
{
    const Core::Move* const move = core.GetCurrentMove();
    if (move == nullptr)
        return {};
    switch (core.settings.metrics)
    {
    case Metrics::Kind::MoveBased:
        return {u"IDB_NC_PROGRESS_PNG",
                FormatGrouped(move->GetBlockNr()) + u"/" +
                    FormatGrouped(core.programme->operations->GetOverallMoveCount())};
    case Metrics::Kind::TimeBased:
    {
        const auto times = metrics.GetTimeInfoPointer();
        return {u"IDB_TIMEBASE_PROGRESS_PNG",
                FormatClock(times->At(move->GetNciNr(), core.position.completion)) + u"/" +
                    FormatClock(times->GetTotalTime())};
    }
    case Metrics::Kind::LengthBased:
    {
        const auto lengths = metrics.GetSimulationMovesCache();
        return {u"IDB_LENGTHBASE_PROGRESS_PNG",
                FormatGrouped(lengths->At(move->GetNciNr(), core.position.completion), 2) + u"/" +
                    FormatGrouped(lengths->GetTotalLength(), 2)};
    }
    default:
        return {};
    }
}

} // namespace shell
