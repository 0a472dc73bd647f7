#pragma once

#include <platform/export.h>

#include <array>
#include <cstddef>
#include <cstdint>

namespace post
{

/// Whether a rotary axis may stand anywhere, because the tool lies along it. Of three axes the first and the third turn
/// about the same line then, and are free together.
enum class AngleState : std::uint32_t
{
    Determined,
    FirstAngleFree,
    SecondAngleFree
};

/// The two ways in which the rotary axes of a machine give the tool its direction. Where there is only one, both are
/// the same. Angles are in degrees.
template <std::size_t Count>
struct ROVAN_API RotarySolutions
{
    using Angles = std::array<double, Count>;

    Angles first{};
    Angles second{};
    AngleState state = AngleState::Determined;

    bool operator==(const RotarySolutions&) const = default;
};

} // namespace post
