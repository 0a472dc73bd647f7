#pragma once

#include <misc/core/vxstring.h>

#include <memory>
#include <string>

namespace misc
{

/// The text of UTF-8 bytes, up to its first zero.
///
/// Bytes that are no UTF-8 end the text there; with the flag they raise an exception instead.
/// @throws vxException
[[nodiscard]] vxstring from_utf8(const std::string& bytes, bool throwOnFailure = false);

/// True when all bytes were well-formed UTF-8. Otherwise the text holds what came before the first that wasn't.
bool Utf8ToWide(const std::string& bytes, vxstring& text);

/// The two steps of Utf8ToWide, with the same kind of result.
bool Utf8ToUtf32(const std::string& bytes, std::u32string& points);
bool Utf32ToUtf16(const std::u32string& points, std::u16string& text);

/// A zero-terminated copy up to the first zero byte.
[[nodiscard]] std::unique_ptr<char[]> CopyToCharArray(const std::string& text);

} // namespace misc
