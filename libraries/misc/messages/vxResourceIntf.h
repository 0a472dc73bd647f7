#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

namespace misc
{

/// A library of messages, each with a number in a section.
class ROVAN_API vxResourceIntf
{
public:
    [[nodiscard]] virtual vxstring GetMessage(std::uint32_t number, const vxstring& section) const = 0;

    /// The text of the library's default section.
    [[nodiscard]] virtual vxstring GetMessage(std::uint32_t number) const = 0;
    [[nodiscard]] virtual bool IsLoaded() const noexcept = 0;

protected:
    ~vxResourceIntf() = default; ///< its users own the concrete class
};

} // namespace misc
