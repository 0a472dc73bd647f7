#pragma once

#include <misc/messages/vxLocaleIntf.h>

#include <cstdint>

namespace rovan
{

/// The section of the message texts that describes errors.
inline constexpr char16_t ErrorMessages[] = u"ErrorMessages";

/// A text from this locale, in English where it has none, and empty where there is none at all.
///
/// Never fails because of the locale, which may be the host's own: what is to be described matters more.
[[nodiscard]] misc::vxstring FindText(interact::vxLocaleIntf& locale, const misc::vxstring& section,
                                      std::uint32_t number);
[[nodiscard]] misc::vxstring GetErrorText(interact::vxLocaleIntf& locale, std::uint32_t errorCode);

} // namespace rovan
