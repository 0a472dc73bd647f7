#pragma once

#include <misc/core/vxMeasurable.h>

#include <cmath>
#include <concepts>
#include <tuple>
#include <type_traits>

/// The values of a tool, told once: how they follow a change of units, and when two tools agree in them.
namespace cadcam::toolfields
{

enum class Meaning
{
    Length,
    Number, ///< angles, ratios, codes
    Part    ///< something with units of its own
};

template <class Tool, class Value>
struct Field
{
    Value Tool::* member;
    Meaning meaning;
    double tolerance; ///< up to which two values count as equal; 0 compares exactly
};

template <class Tool, class Value>
constexpr Field<Tool, Value> Length(Value Tool::* member, double tolerance = 0)
{
    return {member, Meaning::Length, tolerance};
}
template <class Tool, class Value>
constexpr Field<Tool, Value> Number(Value Tool::* member, double tolerance = 0)
{
    return {member, Meaning::Number, tolerance};
}
template <class Value>
concept HasUnits = requires(Value& value, measures::vxMeasurable::Units units) { value.SetUnits(units, true); };
template <class Tool, HasUnits Value>
constexpr Field<Tool, Value> Part(Value Tool::* member)
{
    return {member, Meaning::Part, 0};
}

// The tool may be of a kind derived from the one that has the field.

template <class Tool, class Value>
void Scale(std::type_identity_t<Tool>& tool, const Field<Tool, Value>& field, measures::vxMeasurable::Units newUnits,
           double factor)
{
    if constexpr (HasUnits<Value>)
        (tool.*field.member).SetUnits(newUnits, factor == 1.0);
    else if constexpr (requires(const Value& value) { value* factor; })
    {
        if (field.meaning == Meaning::Length)
            tool.*field.member = static_cast<Value>(tool.*field.member * factor);
    }
}

template <class Tool, class Value>
[[nodiscard]] bool IsEqual(const std::type_identity_t<Tool>& a, const std::type_identity_t<Tool>& b,
                           const Field<Tool, Value>& field)
{
    if constexpr (std::same_as<Value, double>)
        return a.*field.member == b.*field.member || std::abs(a.*field.member - b.*field.member) <= field.tolerance;
    else
        return a.*field.member == b.*field.member;
}

} // namespace cadcam::toolfields
