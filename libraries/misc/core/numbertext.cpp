#include <misc/core/numbertext.h>

#include <misc/core/vxmiscException.h>

#include <platform/text.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <locale>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace misc
{
namespace
{

constexpr unsigned short DefaultPrecision = 6;
constexpr std::size_t LongestNumber = 1023;

vxstring Format(double value, std::chars_format format, unsigned short precision)
{
    char digits[LongestNumber];
    const auto result = std::to_chars(digits, digits + sizeof digits, value, format, precision);
    if (result.ec != std::errc())
        throw vxmiscException(codes::CantMakeText);
    return std::u16string(digits, result.ptr);
}

constexpr bool IsSpace(char16_t unit) noexcept
{
    return unit == u' ' || (unit >= u'\t' && unit <= u'\r');
}

/// The characters from the first one that is no blank up to the first that no number can hold.
std::string NumberCharacters(std::u16string_view text)
{
    while (!text.empty() && IsSpace(text.front()))
        text.remove_prefix(1);
    std::string characters;
    for (const char16_t unit : text)
    {
        if (unit <= u' ' || unit > u'z')
            break;
        characters.push_back(static_cast<char>(unit));
    }
    return characters;
}

bool TakeSign(std::string_view& text) noexcept
{
    const bool signedText = !text.empty() && (text.front() == '-' || text.front() == '+');
    const bool negative = signedText && text.front() == '-';
    text.remove_prefix(signedText ? 1 : 0);
    return negative;
}

template <std::integral T>
std::optional<T> Parse(std::string_view text)
{
    using Bits = std::make_unsigned_t<T>;
    constexpr Bits LowestMagnitude = Bits{1} << (std::numeric_limits<Bits>::digits - 1);
    const bool negative = TakeSign(text);
    Bits magnitude = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), magnitude).ec != std::errc())
        return std::nullopt;
    if (negative && magnitude > LowestMagnitude)
        return std::nullopt;
    return static_cast<T>(negative ? Bits{0} - magnitude : magnitude);
}

/// Whether a number that its type cannot hold is too large, not too small: the place of its first digit tells.
bool IsHuge(std::string_view text, std::chars_format format)
{
    const bool hexadecimal = format == std::chars_format::hex;
    const std::size_t mantissaEnd = std::min(text.find_first_of(hexadecimal ? "pP" : "eE"), text.size());
    const auto point = static_cast<std::ptrdiff_t>(std::min(text.find('.'), mantissaEnd));
    const auto first = static_cast<std::ptrdiff_t>(text.find_first_not_of("0."));
    std::string_view exponentText = text.substr(std::min(mantissaEnd + 1, text.size()));
    const bool negative = TakeSign(exponentText);
    std::int32_t exponent = 0;
    const auto result = std::from_chars(exponentText.data(), exponentText.data() + exponentText.size(), exponent);
    if (result.ec == std::errc::result_out_of_range)
        return !negative;
    return (point - first) * (hexadecimal ? 4 : 1) + (negative ? -exponent : exponent) > 0;
}

template <std::floating_point T>
std::optional<T> Parse(std::string_view text)
{
    const bool negative = TakeSign(text);
    const bool hexadecimal = text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X');
    if (hexadecimal)
        text.remove_prefix(2);
    if (text.empty() || text.front() == '-' || text.front() == '+')
        return std::nullopt;
    T magnitude = 0;
    const auto format = hexadecimal ? std::chars_format::hex : std::chars_format::general;
    const char* const end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, magnitude, format);
    if (result.ec == std::errc::invalid_argument || std::isnan(magnitude))
        return std::nullopt;
    const bool isInsideWord = result.ptr != end && *result.ptr >= 'A';
    if (std::isinf(magnitude) && isInsideWord) // such as "Infeed"
        return std::nullopt;
    if (result.ec == std::errc::result_out_of_range)
        magnitude = IsHuge({text.data(), result.ptr}, format) ? std::numeric_limits<T>::infinity() : T{0};
    return negative ? -magnitude : magnitude;
}

} // namespace

vxstring ToString(const double& value, unsigned short precision)
{
    return Format(value, std::chars_format::fixed, precision == 0 ? DefaultPrecision : precision);
}

vxstring ToString(const float& value, unsigned short precision)
{
    return ToString(static_cast<double>(value), precision);
}

vxstring ToStringTrimmed(double value, unsigned short precision)
{
    vxstring text = ToString(value, precision);
    if (precision != 0)
        StripTrailingZeros(text);
    return text;
}

vxstring ToStringSafe(float value, unsigned short precision, bool trim)
{
    vxstring text;
    try
    {
        text = ToString(value, precision);
    }
    catch (const vxException&)
    {
        text = u"0.0";
    }
    if (trim)
        StripTrailingZeros(text);
    return text;
}

void StripTrailingZeros(vxstring& text)
{
    const std::size_t last = text.View().find_last_not_of(u'0');
    if (last == vxstring::npos)
        throw std::out_of_range("nothing but zeros");
    text.erase(last + 1);
    if (text[last] == u'.')
        text.erase(text.View().find_last_not_of(u'.') + 1);
}

vxstring ToScientificString(double value, unsigned short precision)
{
    return Format(value, std::chars_format::scientific, precision);
}

vxstring ToStringInLocale(double value, const vxstring& localeName, std::streamsize precision,
                          std::ios_base::fmtflags flags, std::ios_base::fmtflags mask)
{
    std::locale locale;
    try
    {
        locale = std::locale(localeName.ToAscii().c_str());
    }
    catch (const std::runtime_error&)
    {
        throw std::runtime_error("bad locale name");
    }
    std::wostringstream stream;
    stream.imbue(locale);
    stream.precision(precision);
    stream.setf(flags, mask);
    stream << value;
    const std::wstring text = stream.str();
    return std::u16string(text.begin(), text.end()); // digits and separators all lie in the first plane
}

unsigned short GetDistinguishingPrecision(double left, double right)
{
    constexpr unsigned short MostDecimals = 1000; // two different doubles differ earlier
    double a = std::abs(left);
    double b = std::abs(right);
    unsigned short precision = 2;
    while (precision < MostDecimals && std::trunc(a) == std::trunc(b))
    {
        a = (a - 10 * std::floor(std::trunc(a) / 10)) * 10;
        b = (b - 10 * std::floor(std::trunc(b) / 10)) * 10;
        ++precision;
    }
    return precision;
}

template <class T>
void FromString(const vxstring& text, T& value)
{
    const std::optional<T> number = Parse<T>(NumberCharacters(text));
    if (!number)
        throw vxmiscException(codes::NoNumberInText);
    value = *number;
}

template void FromString(const vxstring&, std::int32_t&);
template void FromString(const vxstring&, std::uint32_t&);
template void FromString(const vxstring&, std::int64_t&);
template void FromString(const vxstring&, std::uint64_t&);
template void FromString(const vxstring&, float&);
template void FromString(const vxstring&, double&);

} // namespace misc
