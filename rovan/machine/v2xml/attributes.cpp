/*
 * Reads and writes attributes as texts, truth values, numbers, lists and colours. All reading goes
 * through GetText, and numbers then pass ToNumber, which puts the attribute into the history of an
 * error. On the way back, numbers become text with a given count of decimals and go through
 * SetText. Nothing is kept between calls, so the functions can be used in any order.
 */
#include <rovan/machine/v2xml/attributes.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/core/vxmiscException.h>
#include <misc/xml/vxTiXMLReadWriteHelper.h>

#include <cmath>
#include <tinyxml.h>

namespace rovan
{
namespace
{

template <class T>
T ToNumber(const misc::vxstring& text, const char* attribute, bool mayBeInfinite = false)
{
    constexpr std::uint32_t NoNumber = misc::codes::NoNumberInText;
    try
    {
        const T number = misc::FromString<T>(text);
        // NaN is refused along with infinity, and under the same code as a text without a number,
        // so callers have one error to deal with.
        if (!mayBeInfinite && !std::isfinite(number))
            throw vxmiscException(NoNumber);
        return number;
    }
    catch (misc::vxException& error)
    {
        // The exception is caught by reference and passed on by a bare throw, so it keeps its type
        // and code. Its history gains an entry such as minvalue="abc".
        error.AddToHistory({{0, misc::vxstring(attribute) + u"=\"" + text + u"\""}});
        throw;
    }
}

} // namespace

misc::vxstring GetText(const TiXmlElement& element, const char* attribute)
{
    return misc::vxTiXMLReadWriteHelper::FromDocumentText(element.Attribute(attribute));
}

bool IsTrue(const TiXmlElement& element, const char* attribute)
{
    return GetText(element, attribute) == u"true";
}

template <std::floating_point T>
T GetNumber(const TiXmlElement& element, const char* attribute)
{
    return ToNumber<T>(GetText(element, attribute), attribute);
}

double GetLimit(const TiXmlElement& element, const char* attribute)
{
    return ToNumber<double>(GetText(element, attribute), attribute, true);
}

std::vector<misc::vxstring> GetPieces(const TiXmlElement& element, const char* attribute)
{
    misc::vxTokenizer pieces(u",", u"\"", true);
    pieces.Tokenize(GetText(element, attribute));
    return pieces.GetTokens();
}

template <std::floating_point T>
std::vector<T> GetNumbers(const TiXmlElement& element, const char* attribute)
{
    // One bad piece spoils the whole list. For "1,x,3" the error quotes only the piece, as in
    // values="x".
    std::vector<T> numbers;
    for (const misc::vxstring& piece : GetPieces(element, attribute))
        numbers.push_back(ToNumber<T>(piece, attribute));
    return numbers;
}

misc::vxColor GetColor(const TiXmlElement& element, const std::string& name)
{
    const auto red = GetNumber<float>(element, (name + "r").c_str());
    const auto green = GetNumber<float>(element, (name + "g").c_str());
    const auto blue = GetNumber<float>(element, (name + "b").c_str());
    return {red, green, blue};
}

misc::vxColor GetColor(const TiXmlElement& element, const std::string& name, const misc::vxColor& otherwise)
{
    // One missing component is enough for the whole substitute, so that no mixture of two colours
    // arises. A component that is there but can't be read still raises an error in the call below.
    for (const char component : {'r', 'g', 'b'})
        if (GetText(element, (name + component).c_str()).empty())
            return otherwise;
    return GetColor(element, name);
}

void SetText(TiXmlElement& element, const char* attribute, const misc::vxstring& text)
{
    misc::vxTiXMLReadWriteHelper::SetAttribute(element, attribute, text);
}

void SetBool(TiXmlElement& element, const char* attribute, bool value)
{
    // These are the words that IsTrue tells apart.
    element.SetAttribute(attribute, value ? "true" : "false");
}

template <std::floating_point T>
void SetNumber(TiXmlElement& element, const char* attribute, T number, unsigned short decimals)
{
    SetText(element, attribute, misc::ToString(number, decimals));
}

template <std::floating_point T>
void SetNumbers(TiXmlElement& element, const char* attribute, std::span<const T> numbers)
{
    misc::vxstring text;
    // The comma goes before each number but the first, which is known by the text still being
    // empty. An empty list leaves an empty attribute, and GetNumbers reads that as an empty list
    // again.
    for (const T& number : numbers)
        text += (text.empty() ? misc::vxstring() : u",") + misc::ToString(number, PlaceDecimals);
    SetText(element, attribute, text);
}

void SetColor(TiXmlElement& element, const std::string& name, const misc::vxColor& color)
{
    SetNumber(element, (name + "r").c_str(), color.GetRed(), PlaceDecimals);
    SetNumber(element, (name + "g").c_str(), color.GetGreen(), PlaceDecimals);
    SetNumber(element, (name + "b").c_str(), color.GetBlue(), PlaceDecimals);
}

// The templates are defined in this source file, so other files can link only to the instances
// listed here. Another type needs its own line.
template float GetNumber(const TiXmlElement&, const char*);
template double GetNumber(const TiXmlElement&, const char*);
template std::vector<float> GetNumbers(const TiXmlElement&, const char*);
template std::vector<double> GetNumbers(const TiXmlElement&, const char*);
template void SetNumber(TiXmlElement&, const char*, float, unsigned short);
template void SetNumber(TiXmlElement&, const char*, double, unsigned short);
template void SetNumbers(TiXmlElement&, const char*, std::span<const float>);
template void SetNumbers(TiXmlElement&, const char*, std::span<const double>);

} // namespace rovan
