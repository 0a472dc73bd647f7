#pragma once

#include <platform/export.h>

#include <cstdint>

namespace misc
{

/// A key, a mouse button or an event of a 3D mouse, as the views react to it.
///
/// Codes below 256 are virtual-key codes. Two keys may share one, such as the arrows of the number pad and those beside
/// it: then the extended flag tells them apart. The key without a code is none.
class ROVAN_API vxVKey
{
public:
    constexpr vxVKey() noexcept = default;
    constexpr vxVKey(std::uint32_t code, bool extended) noexcept : m_code(code), m_extended(extended) {}

    [[nodiscard]] constexpr std::uint32_t GetCode() const noexcept { return m_code; }
    [[nodiscard]] constexpr bool GetExtended() const noexcept { return m_extended; }
    [[nodiscard]] constexpr bool IsValid() const noexcept { return m_code != 0; }

    constexpr bool operator==(const vxVKey&) const noexcept = default;

private:
    std::uint32_t m_code = 0;
    bool m_extended = false;
};

} // namespace misc
