#include <misc/xml/xmltext.h>

#include <misc/core/vxException.h>
#include <platform/text.h>

#include <algorithm>
#include <tinyxml.h>

namespace misc
{
namespace
{

/// Value by value: there are files that hold both encodings.
std::string ToUtf8(std::string_view bytes)
{
    if (platform::IsWellFormedUtf8(bytes))
        return std::string(bytes);
    std::string text;
    while (!bytes.empty())
    {
        const std::string_view part = bytes.substr(0, bytes.find('"', 1));
        text += platform::EncodeUtf8(platform::DecodeText(part));
        bytes.remove_prefix(part.size());
    }
    return text;
}

bool IsCharacterReference(std::string_view text)
{
    const bool isHexadecimal = text.starts_with("&#x");
    const std::size_t start = isHexadecimal ? 3 : 2;
    const std::size_t end = text.find_first_not_of(isHexadecimal ? "0123456789abcdefABCDEF" : "0123456789", start);
    return end != std::string_view::npos && end > start && text[end] == ';';
}

// Damaged or hostile text must not look flatter here than to the parser. So what is markup and where it ends is decided
// just as there, also where the rules of XML are stricter.

std::size_t FindEnd(std::string_view text, std::string_view mark, std::size_t from)
{
    const std::size_t found = text.find(mark, from);
    return found != std::string_view::npos ? found + mark.size() : text.size();
}

bool IsDeclaration(std::string_view markup)
{
    constexpr std::string_view start = "<?xml";
    const auto toLower = [](char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter + 32) : letter; };
    return std::ranges::equal(markup.substr(0, start.size()), start, {}, toLower);
}

/// Its attributes may hold any character, and other text in it any quote: only the parser knows.
std::size_t GetDeclarationSize(std::string_view markup)
{
    const char* const end = TiXmlDeclaration().Parse(markup.data(), nullptr, TIXML_ENCODING_UTF8);
    return end != nullptr ? static_cast<std::size_t>(end - markup.data()) : markup.size();
}

bool IsElement(std::string_view markup)
{
    const unsigned char first = markup.size() > 1 ? static_cast<unsigned char>(markup[1]) : 0;
    return first == '_' || first >= 127 || (first >= 'A' && first <= 'Z') || (first >= 'a' && first <= 'z');
}

struct Tag
{
    std::size_t size = 0;
    std::size_t attributes = 0; ///< or more: each needs an equals sign
};

/// Up to the ">" that stands in no quotes.
Tag MeasureTag(std::string_view markup)
{
    constexpr std::string_view marks = "=>\"'";
    std::size_t attributes = 0;
    std::size_t position = markup.find_first_of(marks);
    while (position < markup.size() && markup[position] != '>')
    {
        const bool isAttribute = markup[position] == '=';
        attributes += isAttribute ? 1 : 0;
        const std::size_t next = position + 1;
        position = markup.find_first_of(marks, isAttribute ? next : FindEnd(markup, markup.substr(position, 1), next));
    }
    return {std::min(position, markup.size() - 1) + 1, attributes};
}

} // namespace

std::string PrepareXml(std::string_view bytes)
{
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (bytes.starts_with(byteOrderMark))
        bytes.remove_prefix(byteOrderMark.size());
    if (bytes.find('\0') != std::string_view::npos)
        throw vxException(0, u"The document holds a zero byte. Save it as UTF-8.");

    const std::string source = ToUtf8(bytes);
    std::string text;
    text.reserve(source.size());
    for (std::size_t index = 0; index < source.size(); ++index)
    {
        const std::string_view rest = std::string_view(source).substr(index);
        if (rest.starts_with("\r\n"))
            continue;
        text += rest[0] == '\r' ? '\n' : rest[0];
        // From here the parser would go on to the next semicolon, over all markup.
        if (rest.starts_with("&#") && !IsCharacterReference(rest))
            text += "amp;";
    }
    return text;
}

XmlExtent GetXmlExtent(const std::string& prepared)
{
    const std::string_view text = prepared;
    std::size_t depth = 0;
    XmlExtent extent;
    for (std::size_t start = text.find('<'); start < text.size(); start = text.find('<', start))
    {
        const std::string_view markup = text.substr(start);
        if (IsElement(markup))
        {
            const auto [size, attributes] = MeasureTag(markup);
            extent.attributes = std::max(extent.attributes, attributes);
            extent.depth = std::max(extent.depth, depth + 1);
            if (!markup.substr(0, size).ends_with("/>"))
                ++depth;
            start += size;
        }
        else if (IsDeclaration(markup))
            start += GetDeclarationSize(markup);
        else if (markup.starts_with("<!--"))
            start = FindEnd(text, "-->", start + 4);
        else if (markup.starts_with("<![CDATA["))
            start = FindEnd(text, "]]>", start + 9);
        else
        {
            if (markup.starts_with("</") && depth > 0)
                --depth;
            start = FindEnd(text, ">", start);
        }
    }
    return extent;
}

} // namespace misc
