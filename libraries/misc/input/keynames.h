#pragma once

#include <misc/core/vxstring.h>
#include <misc/input/vxVKey.h>

/// The names by which users and files speak of keys.
namespace misc
{

/// Capitals don't count: "uparrw" is the key of "UpArrw". An unknown name gives no key.
[[nodiscard]] vxVKey GetVKeyByName(const vxstring& name);

/// Empty for a key without a name. "=" and "+" are the same key, which is called "=".
[[nodiscard]] vxstring GetVKeyName(const vxVKey& key);

/// Shift is 1, Control 2 and Alt 4, so "SC" is 3. Only capitals count; 0 for "NONE" and for what is no such name.
[[nodiscard]] std::uint16_t GetModifierCode(const vxstring& name);

/// Empty for a mask above 7.
[[nodiscard]] vxstring GetModifierName(std::uint16_t mask);

} // namespace misc
