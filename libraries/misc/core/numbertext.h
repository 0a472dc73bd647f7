#pragma once

#include <misc/core/vxstring.h>

#include <charconv>
#include <concepts>
#include <cstdint>
#include <ios>

/// Numbers as text and back, with "." as decimal point whatever locale the host has set.
namespace misc
{

template <class T>
concept Integer = std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char> && !std::same_as<T, char16_t>;

template <Integer T>
[[nodiscard]] vxstring ToString(const T& value)
{
    char digits[24];
    char* const end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    return std::u16string(static_cast<char*>(digits), end);
}

/// Fixed notation with that many decimals; a precision of 0 gives six.
/// @throws vxmiscException CantMakeText when the text would have more than 1023 characters
[[nodiscard]] vxstring ToString(const double& value, unsigned short precision);
[[nodiscard]] vxstring ToString(const float& value, unsigned short precision);

/// Without the zeros at the end of the decimals; a precision of 0 gives all six.
[[nodiscard]] vxstring ToStringTrimmed(double value, unsigned short precision);

/// Never throws: what has no text of its own reads 0.0.
[[nodiscard]] vxstring ToStringSafe(float value, unsigned short precision, bool trim);

/// Cuts the zeros at the end, then a "." that is left there.
/// @throws std::out_of_range when nothing but zeros was there
void StripTrailingZeros(vxstring& text);

/// One digit, "." and as many decimals as the precision says, then the exponent: 1.50e+02.
[[nodiscard]] vxstring ToScientificString(double value, unsigned short precision);

/// The text is as a user of that locale writes the number. The flags are set under the mask.
/// @throws std::runtime_error "bad locale name"
[[nodiscard]] vxstring ToStringInLocale(double value, const vxstring& localeName, std::streamsize precision,
                                        std::ios_base::fmtflags flags, std::ios_base::fmtflags mask);

/// The number of decimals with which two different values, of magnitudes below 2^31, print differently.
[[nodiscard]] unsigned short GetDistinguishingPrecision(double left, double right);

/// Reads the number at the start of the text, after blanks; what follows it is ignored.
///
/// Whole numbers may come in either writing of their bits: -1 and 4294967295 are the same 32 bits. Infinity is a
/// number where it stands as a word of its own, "nan" is none. A magnitude beyond the type is infinity, one below it
/// is 0.
/// @throws vxmiscException NoNumberInText when there is no number; the value then keeps what it held
template <class T>
void FromString(const vxstring& text, T& value);

template <class T>
[[nodiscard]] T FromString(const vxstring& text)
{
    T value = 0;
    FromString(text, value);
    return value;
}

extern template void FromString(const vxstring&, std::int32_t&);
extern template void FromString(const vxstring&, std::uint32_t&);
extern template void FromString(const vxstring&, std::int64_t&);
extern template void FromString(const vxstring&, std::uint64_t&);
extern template void FromString(const vxstring&, float&);
extern template void FromString(const vxstring&, double&);

} // namespace misc
