/*
 * Keeps a list of entries, each a value as text with its colour, and adds, changes, finds and
 * sorts them. The draw mode decides what a value is: a whole number, a real number or a name.
 * Values are brought into one spelling before they are stored or looked up, since entries are
 * found by comparing text. The mode therefore has to be set before entries are added. Some modes
 * also replace a value that is taken or unfit by a free one, and hand it back to the caller.
 */
#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/names.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/toolpath/settings/DrawnMachine.h>
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxmiscException.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <atomic>
#include <functional>
#include <limits>
#include <optional>

namespace tpgraphic
{
namespace
{

constexpr unsigned int GeometryText = 15; // of the section "toolpath"

// For values from outside, where unreadable text has a replacement. ReadKey, in contrast, lets the
// exception out and is meant for values that are numbers already.
template <class Number>
std::optional<Number> ReadColourNumber(const misc::vxstring& text)
{
    try
    {
        return misc::FromString<Number>(text);
    }
    catch (const vxmiscException&)
    {
        return std::nullopt;
    }
}

template <class Number>
Number ReadKey(const misc::vxstring& value)
{
    return misc::FromString<Number>(value);
}

misc::vxstring ToText(double value)
{
    return misc::ToString(value, 6);
}

void SetColor(misc::vxColor& color, float red, float green, float blue)
{
    color.SetRed(red);
    color.SetGreen(green);
    color.SetBlue(blue);
}

/// Keeps the order of entries with equal keys, in both directions.
template <class GetKey>
void SortByKey(vxToolpathColorScheme::Entries& entries, bool ascending, const GetKey& getKey)
{
    using Keyed = std::pair<std::invoke_result_t<GetKey, const misc::vxstring&>, vxToolpathColorScheme::Entry>;
    // The keys are made once and before anything moves, so texts aren't converted at each
    // comparison and a failing conversion leaves the entries as they were.
    std::vector<Keyed> keyed;
    keyed.reserve(entries.size());
    for (const auto& entry : entries)
        keyed.emplace_back(getKey(entry.first), entry);

    // Descending order has its own comparison instead of a reversal, which would also turn round
    // entries with equal keys.
    if (ascending)
        std::ranges::stable_sort(keyed, std::less(), &Keyed::first);
    else
        std::ranges::stable_sort(keyed, std::greater(), &Keyed::first);
    std::ranges::transform(keyed, entries.begin(), [](Keyed& one) { return std::move(one.second); });
}

/// From the smallest value to the largest.
std::pair<double, double> GetAxisLimits(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    rovan::vxRovanMachDef::Object object;
    if (mode == vxToolpathColorScheme::FirstRotaryAxis || mode == vxToolpathColorScheme::SecondRotaryAxis)
    {
        // The limits come from the machine drawn most recently, not from anything the scheme
        // holds.
        const auto* const machine = DrawnMachine::newest != nullptr ? DrawnMachine::newest->GetMachine() : nullptr;
        if (machine == nullptr)
            misc::ThrowNullAccess();
        const std::uint32_t index = mode == vxToolpathColorScheme::FirstRotaryAxis ? 1 : 2;
        object = rovan::vxRovanMachDefHelper::GetRotationalAxis(*machine, index);
    }
    // The cast gives null for a missing axis as well as for an object of another kind, so one
    // check covers both.
    const auto* const axis = dynamic_cast<const rovan::mkdAxis*>(object.Get());
    if (axis == nullptr)
        throw vxRovanToolpathExceptionHandler(codes::AxisNotRetrieved, u"Could not retrieve the specified axis!");
    return {axis->GetMinValue(), axis->GetMaxValue()};
}

// Sort leaves the entries of these modes in the order in which they were added.
bool HasOrderOfItsOwn(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    return mode == vxToolpathColorScheme::FirstRotaryAxisReversal ||
           mode == vxToolpathColorScheme::SecondRotaryAxisReversal || mode == vxToolpathColorScheme::Height;
}

} // namespace

// An unknown mode is refused and the old one kept, as the methods that ask for the kind of the
// mode would throw for it. Entries that are already there keep the spelling of the former mode.
bool vxToolpathColorScheme::SetDrawMode(ToolpathDrawModes mode) noexcept
{
    if (!IsDrawMode(mode))
        return false;
    m_drawMode = mode;
    return true;
}

bool vxToolpathColorScheme::AddRGB(misc::vxstring& value, float red, float green, float blue)
{
    // Formatting comes first, so that "taken" is judged by the stored spelling. In the modes that
    // CheckProperty handles a taken number is moved on: with 1 and 3 present, another 3 is added
    // as 4. In the others the duplicate is refused below. Either way the caller's text is changed.
    FormatProperty(value);
    CheckProperty(value);
    if (Find(value) != m_entries.end())
        return false;
    m_entries.emplace_back(value, misc::vxColor(red, green, blue));
    return true;
}

bool vxToolpathColorScheme::EditRGB(const misc::vxstring& value, float red, float green, float blue)
{
    // Formatted like the stored values, so that another spelling of the same number finds its
    // entry.
    misc::vxstring formatted = value;
    FormatProperty(formatted);
    const auto entry = Find(formatted);
    if (entry == m_entries.end())
        return false;
    SetColor(entry->second, red, green, blue);
    return true;
}

// The caller's text comes back formatted even if nothing is removed. Later entries move up, so
// their indexes drop by one.
bool vxToolpathColorScheme::RemoveRGB(misc::vxstring& value)
{
    FormatProperty(value);
    const auto entry = Find(value);
    if (entry == m_entries.end())
        return false;
    m_entries.erase(entry);
    return true;
}

bool vxToolpathColorScheme::GetRGB(const misc::vxstring& value, float& red, float& green, float& blue) const
{
    misc::vxstring formatted = value;
    FormatProperty(formatted);
    // When nothing is found, the place equals the number of entries, which the other GetRGB
    // refuses as an index.
    const auto place = Find(formatted) - m_entries.begin();
    return GetRGB(static_cast<std::uint64_t>(place), formatted, red, green, blue);
}

bool vxToolpathColorScheme::GetRGB(std::uint64_t index, misc::vxstring& value, float& red, float& green,
                                   float& blue) const
{
    // On false, none of the output arguments has been touched.
    if (index >= m_entries.size())
        return false;
    const auto& [text, color] = m_entries[index];
    value = text;
    red = color.GetRed();
    green = color.GetGreen();
    blue = color.GetBlue();
    return true;
}

bool vxToolpathColorScheme::SetRGBProperty(const misc::vxstring& oldValue, misc::vxstring& newValue)
{
    misc::vxstring formatted = oldValue;
    FormatProperty(formatted);
    // The new value is formatted and checked before the old one is known to exist, so it may come
    // back changed even with false.
    FormatProperty(newValue);
    CheckProperty(newValue);
    const auto entry = Find(formatted);
    if (entry == m_entries.end())
        return false;
    // The entry stays where it is; the list is not sorted again.
    entry->first = newValue;
    return true;
}

// Gives each number a single spelling, on which Find relies. Unreadable text becomes 1 or 0 rather
// than an error, so a lookup with such text goes to the entry of that number. Names stay as they
// are.
void vxToolpathColorScheme::FormatProperty(misc::vxstring& value) const
{
    switch (tpgraphic::GetDrawMode(m_drawMode).kind)
    {
    case ValueKind::Integer:
        value = misc::ToString(ReadColourNumber<std::uint32_t>(value).value_or(1));
        break;
    case ValueKind::Real:
        value = ToText(ReadColourNumber<double>(value).value_or(0));
        break;
    case ValueKind::Name:
        break;
    }
}

void vxToolpathColorScheme::CheckProperty(misc::vxstring& value)
{
    if (m_drawMode == Toolnumber || m_drawMode == Operationnumber || m_drawMode == Toolpathsequence)
        CheckForInteger(value);
}

// A start for a new entry, which may be taken already: in the modes of CheckProperty, AddRGB then
// moves the 1 on to another number.
misc::vxstring vxToolpathColorScheme::NewProperty() const
{
    switch (tpgraphic::GetDrawMode(m_drawMode).kind)
    {
    case ValueKind::Integer:
        return u"1";
    case ValueKind::Real:
        return u"0.000";
    case ValueKind::Name:
        break;
    }
    return u"not defined";
}

// Only for values that are numbers. Other text throws, and the entries before it are then already
// multiplied. Nothing is sorted again, so a negative factor leaves an ascending list descending.
void vxToolpathColorScheme::MultiplyValues(double factor)
{
    for (auto& [value, color] : m_entries)
        value = ToText(misc::FromString<double>(value) * factor);
}

void vxToolpathColorScheme::Sort(bool ascending, bool keepColorOrder)
{
    // Comes before the check of the mode, so a scheme with fewer than two entries never throws
    // here.
    if (HasOrderOfItsOwn(m_drawMode) || m_entries.size() < 2)
        return;
    if (m_drawMode == RemovedMaterial)
        throw vxRovanToolpathExceptionHandler(0, u"Wrong toolpath mode passed to comparer!");

    // Sorting a copy keeps the old order at hand for the colours below, and leaves the scheme
    // unchanged if a value can't be read.
    Entries sorted = m_entries;
    switch (tpgraphic::GetDrawMode(m_drawMode).kind)
    {
    case ValueKind::Integer:
        // Sorted as numbers, so 9 comes before 10, which as text would be the other way round.
        SortByKey(sorted, ascending, &ReadKey<std::uint32_t>);
        break;
    case ValueKind::Real:
        SortByKey(sorted, ascending, &ReadKey<double>);
        break;
    case ValueKind::Name:
        SortByKey(sorted, ascending, [](const misc::vxstring& name) { return name; });
        break;
    }
    // The colours stay in their places and only the values move. 3 red, 1 blue becomes 1 red, 3
    // blue; without the flag it would be 1 blue, 3 red.
    if (keepColorOrder)
        for (std::size_t index = 0; index < sorted.size(); ++index)
        {
            const misc::vxColor& color = m_entries[index].second;
            SetColor(sorted[index].second, color.GetRed(), color.GetGreen(), color.GetBlue());
        }
    m_entries = std::move(sorted);
}

// Keeps a value that is a number and free. Any other is replaced by the one after the largest
// number, or by 1 when there is none.
void vxToolpathColorScheme::CheckForInteger(misc::vxstring& value) const
{
    if (ReadColourNumber<std::int32_t>(value) && Find(value) == m_entries.end())
        return;

    std::optional<std::int32_t> largest;
    // An empty optional is less than any number, so entries that are no numbers don't count.
    for (const auto& [text, color] : m_entries)
        largest = std::max(largest, ReadColourNumber<std::int32_t>(text));
    // Added as unsigned, since one more than the largest int32 would overflow. In that case the
    // search below starts at 1: with 1, 2 and 2147483647 taken it finds 3.
    std::uint32_t next = largest ? static_cast<std::uint32_t>(*largest) + 1 : 1;
    // Behind the largest number there may be none.
    if (largest == std::numeric_limits<std::int32_t>::max())
        for (next = 1; Find(misc::ToString(next)) != m_entries.end();)
            ++next;
    // The cast back makes negative numbers come out right: a largest of -5 leads to -4.
    value = misc::ToString(static_cast<std::int32_t>(next));
}

void vxToolpathColorScheme::CheckForGeometry(misc::vxstring& value) const
{
    if (Find(value) == m_entries.end())
        return;

    // One counter for all schemes, atomic so that threads working at the same time don't draw the
    // same number.
    static std::atomic<std::uint32_t> count = 0;
    const std::uint32_t number = count++;
    value =
        rovan::Messages::GetMsg(u"toolpath", GeometryText) + misc::ToString(number / 9) + misc::ToString(number % 9);
    CheckForInteger(value);
}

void vxToolpathColorScheme::CheckForAngle(misc::vxstring& value) const
{
    constexpr double Tolerance = 1e-12;
    // Throws when there is no machine or no such axis, before the value is touched.
    const auto [lowest, highest] = GetAxisLimits(m_drawMode);
    std::vector<double> numbers;
    for (const auto& [text, color] : m_entries)
        numbers.push_back(ReadKey<double>(text));
    const auto find = [&](auto from, double number)
    { return std::find_if(from, numbers.end(), [=](double other) { return std::abs(other - number) <= Tolerance; }); };

    // The limits are filled first. With -90 to 90 and no entries, 30 becomes 90; once 90 is there,
    // it becomes -90; with both there, 30 can stay.
    auto angle = ReadKey<double>(value);
    const auto top = find(numbers.begin(), highest);
    if (top == numbers.end() && angle >= lowest)
        value = ToText(highest);
    else if (angle <= highest && find(numbers.begin(), lowest) == numbers.end())
        value = ToText(lowest);
    else
    {
        // Towards 0 and past it. As many steps as there are entries lead to a free place, or beyond a limit.
        const double step = angle < 0 ? 1 : -1;
        for (std::size_t left = numbers.size();
             left > 0 && angle >= lowest && angle <= highest && find(top, angle) != numbers.end();
             --left)
            value = ToText(angle += step);
        // Looks at the angle as the steps have left it. Beyond a limit, the first entry beyond the
        // same limit lends its number: with 90 and 95 present and a limit of 90, 100 becomes 95.
        const auto isBeyondToo = [&](double number)
        {
            return (angle > highest && number > highest + Tolerance) || (angle < lowest && number < lowest - Tolerance);
        };
        if (const auto beyond = std::ranges::find_if(numbers, isBeyondToo); beyond != numbers.end())
            value = ToText(*beyond);
    }
}

// Compares the text exactly, so callers have to format numbers first. Gives the end of the list
// when there is no such entry.
vxToolpathColorScheme::Entries::const_iterator vxToolpathColorScheme::Find(const misc::vxstring& value) const noexcept
{
    return std::ranges::find(m_entries, value, &Entry::first);
}

vxToolpathColorScheme::Entries::iterator vxToolpathColorScheme::Find(const misc::vxstring& value) noexcept
{
    return std::ranges::find(m_entries, value, &Entry::first);
}

} // namespace tpgraphic
