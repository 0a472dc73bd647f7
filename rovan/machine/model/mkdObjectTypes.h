#pragma once

#include <rovan/machine/model/mkdObjectType.h>

namespace rovan
{

/// A set of kinds of objects: `mkdObjectType::Fixture | mkdObjectType::WorkPiece`.
class mkdObjectTypes
{
public:
    constexpr mkdObjectTypes() noexcept = default;
    constexpr mkdObjectTypes(mkdObjectType type) noexcept : m_bits(static_cast<std::uint32_t>(type)) {}

    [[nodiscard]] static constexpr mkdObjectTypes All() noexcept { return mkdObjectTypes(~0U); }

    [[nodiscard]] constexpr bool IsEmpty() const noexcept { return m_bits == 0; }
    [[nodiscard]] constexpr bool Contains(mkdObjectType type) const noexcept
    {
        return (m_bits & static_cast<std::uint32_t>(type)) != 0;
    }

    friend constexpr bool operator==(mkdObjectTypes, mkdObjectTypes) noexcept = default;

private:
    friend constexpr mkdObjectTypes operator|(mkdObjectTypes left, mkdObjectTypes right) noexcept;
    friend constexpr mkdObjectTypes operator-(mkdObjectTypes left, mkdObjectTypes right) noexcept;

    constexpr explicit mkdObjectTypes(std::uint32_t bits) noexcept : m_bits(bits) {}

    std::uint32_t m_bits = 0;
};

[[nodiscard]] constexpr mkdObjectTypes operator|(mkdObjectTypes left, mkdObjectTypes right) noexcept
{
    return mkdObjectTypes(left.m_bits | right.m_bits);
}

/// Without this one, the compiler wouldn't make sets of two kinds.
[[nodiscard]] constexpr mkdObjectTypes operator|(mkdObjectType left, mkdObjectType right) noexcept
{
    return mkdObjectTypes(left) | mkdObjectTypes(right);
}

/// What is in the left set and not in the right one.
[[nodiscard]] constexpr mkdObjectTypes operator-(mkdObjectTypes left, mkdObjectTypes right) noexcept
{
    return mkdObjectTypes(left.m_bits & ~right.m_bits);
}

} // namespace rovan
