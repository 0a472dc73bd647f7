#pragma once

#include <misc/messages/vxLocaleIntf.h>

#include <cstdint>

namespace rovan
{

/// The section of the message texts that describes errors.
inline constexpr char16_t ErrorMessages[] = u"ErrorMessages";

/// The text of an error from this locale, in English where it has none, and empty where there is none at all.
///
/// Never fails because of the locale, which may be the host's own: the error that is to be described matters more.
[[nodiscard]] misc::vxstring GetErrorText(interact::vxLocaleIntf& locale, std::uint32_t errorCode);

} // namespace rovan
