/*
 * Turns the values of a report into texts and back through overloads of ToReportText and
 * FromReportText. Values with names go through small tables, searched by value for writing and by
 * text for reading. Writing a number outside its table falls back to a fixed word, while reading
 * an unknown name throws, except for the metrics. Durations are cut to tenths when written, so
 * reading them makes up for what a float loses.
 */
#include <rovan/report/reportforms.h>

#include <rovan/errors/vxRovanException.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>

namespace rovan::report
{

namespace
{

using Units = measures::vxUnitsFactory::Units;
using Metrics = SimulationMetrics::vxSimulationMetrics;

template <class Value>
struct Name
{
    Value value;
    std::u16string_view text;
};

// The texts in these tables are matched exactly, capitals included, when a report is read, so
// changing one also changes which existing reports can be read.
constexpr Name<std::uint32_t> AxisFaults[] = {{0, u"underflow"}, {1, u"overflow"}, {2, u"mismatch"}, {3, u"unknown"}};
constexpr Name<std::uint32_t> WorkpieceModels[] = {{1, u"3axis"}, {3, u"5axis"}};
constexpr Name<Units> UnitNames[] = {{Units::Metric, u"millimeters"}, {Units::Inch, u"inches"}};
constexpr Name<Metrics> MetricsNames[] = {{SimulationMetrics::MoveBased, u"MoveBased"},
                                          {SimulationMetrics::TimeBased, u"TimeBased"},
                                          {SimulationMetrics::LengthBased, u"LengthBased"}};

// Value can't be deduced when an array is passed for a span, so callers have to name it.
template <class Value>
misc::vxstring FindName(std::span<const Name<Value>> names, Value value, std::u16string_view otherwise)
{
    const auto found = std::ranges::find(names, value, &Name<Value>::value);
    return found != names.end() ? found->text : otherwise;
}

/// Null when nothing has that name.
template <class Value, std::size_t Count>
const Name<Value>* FindValue(const Name<Value> (&names)[Count], const misc::vxstring& text)
{
    const auto* const found = std::ranges::find(names, text.View(), &Name<Value>::text);
    return found != std::end(names) ? found : nullptr;
}

misc::vxstring WithTwoDigits(int number)
{
    return (number < 10 ? u"0" : u"") + misc::ToString(number);
}

// Tests UTF-16 units, not whole characters: surrogates lie between the blank and 0xFFFE, so both
// halves of a pair pass.
bool IsXmlCharacter(char16_t unit)
{
    return unit >= u' ' ? unit < 0xFFFE : unit == u'\t' || unit == u'\n' || unit == u'\r';
}

} // namespace

// 3725.38 gives whole 3725 and tenths 3: 3725 / 3600 is 1, 62 % 60 is 2 and 3725 % 60 is 5, hence
// 1h:02m:05,3s.
misc::vxstring FormatDuration(double seconds)
{
    constexpr double Longest = std::numeric_limits<int>::max();
    // The cast to int below is undefined for what doesn't fit, so such values, minus infinity
    // included, become the largest int: 596523h:14m:07,0s.
    if (!(std::abs(seconds) < Longest)) // nor is it a time when it isn't a number
        seconds = Longest;
    const int whole = static_cast<int>(seconds);
    const int tenths = static_cast<int>((seconds - std::floor(seconds)) * 10);
    return misc::ToString(whole / 3600) + u"h:" + WithTwoDigits(whole / 60 % 60) + u"m:" + WithTwoDigits(whole % 60) +
           u"," + misc::ToString(tenths) + u"s";
}

misc::vxstring ToReportText(const misc::vxstring& value)
{
    if (std::ranges::all_of(value, IsXmlCharacter))
        return value;
    std::u16string text;
    std::ranges::copy_if(value, std::back_inserter(text), IsXmlCharacter);
    return text;
}

misc::vxstring ToReportText(bool value)
{
    return value ? u"true" : u"false";
}

misc::vxstring ToReportText(double value)
{
    return misc::ToString(value, 6);
}

misc::vxstring ToReportText(Seconds value)
{
    return FormatDuration(value.value);
}

// Written as seconds: 1500 becomes 1.5. Dividing by 1000.0 keeps the fraction and picks the
// overload for double.
misc::vxstring ToReportText(Milliseconds value)
{
    return ToReportText(value.value / 1000.0);
}

// A number outside the table, such as 7, gets the word for 3 and is therefore read back as 3.
misc::vxstring ToReportText(AxisFault value)
{
    return FindName<std::uint32_t>(AxisFaults, value.value, u"unknown");
}

// Every model but 1 is written as 5axis, so 0 comes back as 3.
misc::vxstring ToReportText(WorkpieceModel value)
{
    return FindName<std::uint32_t>(WorkpieceModels, value.value, u"5axis");
}

misc::vxstring ToReportText(Units value)
{
    return FindName<Units>(UnitNames, value, u"millimeters");
}

// NotSet has no entry in the table, so reading it again gives MoveBased.
misc::vxstring ToReportText(Metrics value)
{
    return FindName<Metrics>(MetricsNames, value, u"NotSet");
}

void FromReportText(const misc::vxstring& text, misc::vxstring& value)
{
    value = text;
}

void FromReportText(const misc::vxstring& text, bool& value)
{
    value = text == u"true";
}

void FromReportText(const misc::vxstring& text, Seconds& value)
{
    const std::size_t hours = text.find(u"h:");
    const std::size_t minutes = text.find(u"m:");
    if (hours == misc::vxstring::npos || minutes == misc::vxstring::npos)
    {
        FromReportText(text, value.value);
        return;
    }
    misc::vxstring seconds = text.Mid(minutes + 2);
    if (const std::size_t comma = seconds.find(u","); comma != misc::vxstring::npos)
        seconds = seconds.Mid(0, comma) + u"." + seconds.Mid(comma + 1);
    // For 1h:02m:05,3s this is 3600 + 120 + 5.3, or 3725.3. Each piece still has letters behind
    // its number, so this counts on FromString stopping there.
    const double exact = misc::FromString<int>(text) * 3600.0 + misc::FromString<int>(text.Mid(hours + 2)) * 60.0 +
                         misc::FromString<double>(seconds);
    value.value = static_cast<float>(exact);
    // 0.7 as a float is about 0.69999999, which FormatDuration would cut to 6 tenths; the next
    // float up, about 0.70000005, gives 7.
    if (value.value < exact) // written again it would lose a tenth
        value.value = std::nextafter(value.value, std::numeric_limits<float>::infinity());
}

void FromReportText(const misc::vxstring& text, Milliseconds& value)
{
    constexpr double Rounding = 1e-4; // 1.001 seconds are a little less than 1001 milliseconds
    double seconds = 0;
    FromReportText(text, seconds);
    const double milliseconds = seconds * 1000 + Rounding;
    // The bound keeps the cast to 64 bits defined; NaN fails the comparison and gives 0. An empty
    // text leaves seconds at 0, so it gives 0 too.
    value.value =
        std::abs(milliseconds) < 9e18 ? static_cast<std::uint32_t>(static_cast<std::int64_t>(milliseconds)) : 0;
}

void FromReportText(const misc::vxstring& text, AxisFault& value)
{
    const auto* const found = FindValue(AxisFaults, text);
    if (found == nullptr)
        throw exceptions::vxRovanException(0, u"Invalid simulator_out_of_range type string");
    // Set only after the lookup has succeeded, so a throw leaves the old value in place.
    value.value = found->value;
}

void FromReportText(const misc::vxstring& text, WorkpieceModel& value)
{
    const auto* const found = FindValue(WorkpieceModels, text);
    if (found == nullptr)
        throw exceptions::vxRovanException(0, u"Invalid workpiece model string");
    value.value = found->value;
}

void FromReportText(const misc::vxstring& text, Units& value)
{
    const auto* const found = FindValue(UnitNames, text);
    if (found == nullptr)
        throw exceptions::vxRovanException(codes::UnknownUnitsOfTool, u"Unknown Units");
    value = found->value;
}

void FromReportText(const misc::vxstring& text, Metrics& value)
{
    const auto* const found = FindValue(MetricsNames, text);
    value = found != nullptr ? found->value : SimulationMetrics::MoveBased;
}

} // namespace rovan::report
