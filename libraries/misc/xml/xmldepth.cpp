#include <misc/xml/xmldepth.h>

#include <algorithm>
#include <tinyxml.h>

// Damaged or hostile text must not look flatter here than to the parser. So what is markup and where it ends is decided
// just as there, also where the rules of XML are stricter.

namespace misc
{
namespace
{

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

/// Behind the ">" that stands in no quotes.
std::size_t GetTagSize(std::string_view markup)
{
    std::size_t position = markup.find_first_of(">\"'");
    while (position < markup.size() && markup[position] != '>')
        position = markup.find_first_of(">\"'", FindEnd(markup, markup.substr(position, 1), position + 1));
    return std::min(position, markup.size() - 1) + 1;
}

} // namespace

std::size_t GetXmlDepth(std::string_view text)
{
    std::size_t depth = 0;
    std::size_t deepest = 0;
    for (std::size_t start = text.find('<'); start < text.size(); start = text.find('<', start))
    {
        const std::string_view markup = text.substr(start);
        if (IsElement(markup))
        {
            const std::size_t size = GetTagSize(markup);
            deepest = std::max(deepest, depth + 1);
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
    return deepest;
}

} // namespace misc
