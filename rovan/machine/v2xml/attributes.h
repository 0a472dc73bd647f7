#pragma once

#include <misc/core/vxColor.h>
#include <misc/core/vxstring.h>

#include <concepts>
#include <span>
#include <string>
#include <vector>

class TiXmlElement;

/// Everything that a machine definition says stands in attributes. An absent one reads as an empty text.
namespace rovan
{

[[nodiscard]] misc::vxstring GetText(const TiXmlElement& element, const char* attribute);

/// Only "true" in small letters is true.
[[nodiscard]] bool IsTrue(const TiXmlElement& element, const char* attribute);

/// Infinity is no number here: what stands there can't be placed, and nothing would ever collide with it.
/// @throws misc::vxmiscException NoNumberInText for a text that doesn't begin with a number, also for an empty one. The
/// history
///         names the attribute.
template <std::floating_point T>
[[nodiscard]] T GetNumber(const TiXmlElement& element, const char* attribute);

/// The same for what may be infinite.
[[nodiscard]] double GetLimit(const TiXmlElement& element, const char* attribute);

/// What stands between commas. Empty pieces are left out.
[[nodiscard]] std::vector<misc::vxstring> GetPieces(const TiXmlElement& element, const char* attribute);

/// The same as numbers.
/// @throws misc::vxmiscException NoNumberInText as GetNumber
template <std::floating_point T>
[[nodiscard]] std::vector<T> GetNumbers(const TiXmlElement& element, const char* attribute);

/// Colours have three attributes: that of "clr" stands in "clrr", "clrg" and "clrb".
/// @throws misc::vxmiscException NoNumberInText as GetNumber
[[nodiscard]] misc::vxColor GetColor(const TiXmlElement& element, const std::string& name);

/// The same for what may be left out.
[[nodiscard]] misc::vxColor GetColor(const TiXmlElement& element, const std::string& name,
                                     const misc::vxColor& otherwise);

void SetText(TiXmlElement& element, const char* attribute, const misc::vxstring& text);
void SetBool(TiXmlElement& element, const char* attribute, bool value);

/// How many decimals numbers are written with.
inline constexpr unsigned short ShareDecimals = 2; ///< of what lies between 0 and 1
inline constexpr unsigned short LimitDecimals = 6; ///< of limits and values of axes
inline constexpr unsigned short PlaceDecimals = 8; ///< of points, directions, matrices, lists and colours

template <std::floating_point T>
void SetNumber(TiXmlElement& element, const char* attribute, T number, unsigned short decimals);

/// With PlaceDecimals, and commas between them.
template <std::floating_point T>
void SetNumbers(TiXmlElement& element, const char* attribute, std::span<const T> numbers);

void SetColor(TiXmlElement& element, const std::string& name, const misc::vxColor& color);

} // namespace rovan
