/*
 * Writes the elapsed and the full machining time as text, once for the current operation and once
 * for the programme. Build takes the numbers from the time measure, and FormatDuration turns each
 * into days, hours, minutes and seconds.
 */
#include <rovan/control/modes/TimeStatus.h>

#include <rovan/control/SteppedSimulation.h>
#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

namespace
{

constexpr std::uint64_t MinuteLength = 60;
constexpr std::uint64_t HourLength = 60 * MinuteLength;
constexpr std::uint64_t DayLength = 24 * HourLength;

misc::vxstring GetWord(std::uint32_t number)
{
    return rovan::Messages::GetMsg(u"TimeBased", number);
}

misc::vxstring FormatTwoDigits(std::uint64_t number)
{
    return (number < 10 ? u"0" : u"") + misc::ToString(number);
}

} // namespace

TimeStatus TimeStatus::Build(SteppedSimulation& simulation, double time)
{
    const opCollection::vxRovanCoreOperation* const operation = simulation.GetPosition().operation;
    if (operation == nullptr)
        return {};
    const auto times = simulation.GetMeasures().GetTimeInfoPointer();
    // The index starts at 0, but operations are shown from 1. The operation's times leave out its
    // first move, so they needn't add up to those of the programme.
    return {u" " + GetWord(codes::TimeBased::Operation) + u" " + misc::ToString(operation->index + 1) + u": " +
                FormatDuration(times->GetTimeInOperation(*operation, time)) + u" / " +
                FormatDuration(times->GetOperationTime(*operation)) + u" ",
            u" " + GetWord(codes::TimeBased::Total) + u": " + FormatDuration(time) + u" / " +
                FormatDuration(times->GetTotalTime()) + u" "};
}

misc::vxstring FormatDuration(double seconds)
{
    // The fraction is cut off, so 59.9 gives 0:00:59. Negative values have no place in the
    // unsigned type and mustn't come here.
    const auto total = static_cast<std::uint64_t>(seconds);
    const std::uint64_t days = total / DayLength;
    // Each remainder drops the larger units: 90061 seconds are 1 day and 3661 seconds, which
    // leaves 1 hour, 1 minute and 1 second.
    const std::uint64_t hours = total % DayLength / HourLength;
    misc::vxstring text;
    if (days > 0)
        text =
            misc::ToString(days) + u" " + GetWord(days == 1 ? codes::TimeBased::Day : codes::TimeBased::Days) + u", ";
    // Hours get a leading zero only after days, where they no longer start the text.
    text += days > 0 ? FormatTwoDigits(hours) : misc::ToString(hours);
    return text + u":" + FormatTwoDigits(total % HourLength / MinuteLength) + u":" +
           FormatTwoDigits(total % MinuteLength);
}
