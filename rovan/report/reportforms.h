#pragma once

#include <rovan/settings/SimulationMetrics.h>

#include <misc/core/numbertext.h>
#include <misc/core/units.h>

/// How the values of a report are written as texts, and read again.
namespace rovan::report
{

/// Such as 1h:02m:05,3s. Cut, not rounded.
[[nodiscard]] misc::vxstring FormatDuration(double seconds);

// Numbers that have a form of their own in the file

struct Seconds
{
    float value = 0;
};
struct Milliseconds
{
    std::uint32_t value = 0;
};
/// What is wrong with an axis: one of vxRovanPluginNotificationHandler::oorType.
struct AxisFault
{
    std::uint32_t value = 0;
};
struct WorkpieceModel
{
    std::uint32_t value = 0;
};

/// What XML has no characters for is left out.
[[nodiscard]] misc::vxstring ToReportText(const misc::vxstring& value);
[[nodiscard]] misc::vxstring ToReportText(bool value);
[[nodiscard]] misc::vxstring ToReportText(double value);
[[nodiscard]] misc::vxstring ToReportText(Seconds value);
[[nodiscard]] misc::vxstring ToReportText(Milliseconds value);
[[nodiscard]] misc::vxstring ToReportText(AxisFault value);
[[nodiscard]] misc::vxstring ToReportText(WorkpieceModel value);
[[nodiscard]] misc::vxstring ToReportText(measures::vxUnitsFactory::Units value);
[[nodiscard]] misc::vxstring ToReportText(SimulationMetrics::vxSimulationMetrics value);
template <misc::Integer Number>
[[nodiscard]] misc::vxstring ToReportText(Number value)
{
    return misc::ToString(value);
}

// An empty text leaves a number as it is. All throw misc::vxmiscException NoNumberInText, or what is said there.

void FromReportText(const misc::vxstring& text, misc::vxstring& value);
void FromReportText(const misc::vxstring& text, bool& value);
/// Also from plain seconds, as older files have them.
void FromReportText(const misc::vxstring& text, Seconds& value);
void FromReportText(const misc::vxstring& text, Milliseconds& value);
/// @throws exceptions::vxRovanException "Invalid simulator_out_of_range type string"
void FromReportText(const misc::vxstring& text, AxisFault& value);
/// @throws exceptions::vxRovanException "Invalid workpiece model string"
void FromReportText(const misc::vxstring& text, WorkpieceModel& value);
/// @throws exceptions::vxRovanException UnknownUnitsOfTool, also for an empty text
void FromReportText(const misc::vxstring& text, measures::vxUnitsFactory::Units& value);
void FromReportText(const misc::vxstring& text, SimulationMetrics::vxSimulationMetrics& value);
template <class Number>
    requires misc::Integer<Number> || std::floating_point<Number>
void FromReportText(const misc::vxstring& text, Number& value)
{
    if (!text.empty())
        misc::FromString(text, value);
}

} // namespace rovan::report
