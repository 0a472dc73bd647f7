/*
 * Walks once through zero-terminated text and gives out one facet per call of ReadFacet. FindFacet
 * passes over what lies between facets, the starts and ends of solids, until it has read the word
 * "facet"; ReadFacet then reads the rest in fixed order. What must match goes through Read, one
 * character at a time, which moves on, throws, or stands still at the end of the text. m_isInFacet
 * decides whether that end is an error, while m_isInSolid, m_hasFacets and m_isFirstLine carry the
 * state of the solid from one call to the next.
 */
#include <cadcam/stl/vxASTLParser.h>

#include <cadcam/stl/vxSTLParserException.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <charconv>
#include <limits>

namespace cadcam
{
namespace
{

constexpr bool IsLineEnd(char character) noexcept
{
    return character == '\n' || character == '\r';
}

constexpr bool IsWhitespace(char character) noexcept
{
    return character == ' ' || character == '\t' || IsLineEnd(character);
}

constexpr bool IsPrintable(char character) noexcept
{
    return character >= ' ' && character <= '~';
}

constexpr bool IsPartOfNumber(char character) noexcept
{
    return (character >= '0' && character <= '9') || character == '.' || character == '-' || character == '+' ||
           character == 'e' || character == 'E';
}

constexpr char ToCapital(char letter) noexcept
{
    // Clears the bit that sets small letters apart in ASCII: 'e' (0x65) becomes 'E' (0x45).
    return static_cast<char>(letter & ~0x20);
}

/// As far as the text is a number; 0 when it doesn't begin with one.
float ToNumber(std::string_view text)
{
    // from_chars takes no plus sign. "+-5" keeps its plus and so counts as 0, not as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    float number = 0;
    const std::from_chars_result result = std::from_chars(text.data(), text.data() + text.size(), number);
    if (result.ec == std::errc::result_out_of_range) // which doesn't tell whether it is too large or too small
        return misc::FromString<float>(std::string(text.data(), result.ptr));
    return number;
}

/// A file without line feeds is one line of perhaps hundreds of megabytes, which no message can show.
misc::vxstring ToReadableEnd(std::string_view line)
{
    constexpr std::size_t Longest = 1000;
    return misc::vxstring(std::string(line.substr(line.size() - std::min(line.size(), Longest))));
}

} // namespace

std::optional<STLFacet> vxASTLParser::ReadFacet()
{
    if (!FindFacet())
        return std::nullopt;

    // From here to "endloop" the end of the text is an error.
    m_isInFacet = true;
    STLFacet facet;
    ReadWhitespace();
    ReadKeyword("NORMAL");
    ReadWhitespace();
    for (const auto axis : Axes<vxTPoint3d<float>>)
    {
        facet.normal.*axis = ReadNormalComponent();
        ReadWhitespace();
    }
    ReadKeyword("OUTER");
    Read(*m_next == ' ');
    ReadKeyword("LOOP");
    ReadWhitespace();
    for (vxTPoint3d<float>& vertex : facet.vertices)
    {
        ReadKeyword("VERTEX");
        ReadWhitespace();
        for (const auto axis : Axes<vxTPoint3d<float>>)
        {
            vertex.*axis = ReadNumber();
            ReadWhitespace();
        }
    }
    ReadEndOf("LOOP");
    // All numbers are there, so the text may end here and the facet still counts.
    m_isInFacet = false;

    ReadWhitespace();
    ReadEndOf("FACET");
    ReadRestOfLine();
    SkipWhitespace();
    m_hasFacets = true;
    return facet;
}

bool vxASTLParser::FindFacet()
{
    // Each turn reads at least one character or throws, so the loop comes to an end, even when the
    // text breaks off within a word.
    while (*m_next != '\0')
    {
        if (!m_isInSolid)
            ReadSolidStart();
        else if (ToCapital(*m_next) == 'E')
            ReadSolidEnd();
        else if (ReadKeyword("FACET"))
            return true;
    }
    return false;
}

void vxASTLParser::ReadSolidStart()
{
    m_isFirstLine = m_next == m_start;
    while (*m_next == '#')
    {
        ++m_next;
        Read(IsPrintable(*m_next));
        ReadRestOfLine();
        SkipWhitespace();
        m_isFirstLine = false;
    }
    ReadKeyword("SOLID");
    ReadRestOfLine();
    SkipWhitespace();
    while (ToCapital(*m_next) == 'C')
    {
        ReadKeyword("COLOR");
        for (int component = 0; component < 3; ++component)
        {
            ReadWhitespace();
            (void)ReadNumber();
        }
        SkipWhitespace();
    }
    m_isInSolid = true;
    m_hasFacets = false;
}

void vxASTLParser::ReadSolidEnd()
{
    // Only a solid in the first line may be empty, and only when "end" has small letters.
    if (!m_hasFacets && !(m_isFirstLine && *m_next == 'e'))
        ThrowUnexpectedSymbol();
    ReadEndOf("SOLID");
    ReadRestOfLine();
    SkipWhitespace();
    m_isInSolid = false;
}

bool vxASTLParser::ReadKeyword(std::string_view capitals)
{
    // 'f' has the bit 0x20, so "facet" is expected; 'F' hasn't, so "FACET" is. "Facet" fails at
    // its second letter.
    const int smallness = *m_next & 0x20; // the first letter decides for all
    return std::ranges::all_of(capitals, [&](char capital) { return Read(*m_next == (capital | smallness)); });
}

void vxASTLParser::ReadEndOf(std::string_view capitals)
{
    ReadKeyword("END");
    while (*m_next == ' ')
        ++m_next;
    ReadKeyword(capitals);
}

void vxASTLParser::ReadWhitespace()
{
    Read(IsWhitespace(*m_next));
    SkipWhitespace();
}

void vxASTLParser::ReadRestOfLine()
{
    while (IsPrintable(*m_next))
        ++m_next;
    // Of CR and LF only the first is read here; callers skip the other as white space.
    Read(IsLineEnd(*m_next));
}

float vxASTLParser::ReadNumber()
{
    const char* const start = m_next;
    Read(IsPartOfNumber(*m_next));
    while (IsPartOfNumber(*m_next))
        ++m_next;
    return ToNumber({start, m_next});
}

/// Some programs divide by the length of a normal that has none, and write what comes of it: "nan" or "-1.#IND", for
/// example.
float vxASTLParser::ReadNormalComponent()
{
    const char* end = m_next;
    while (IsPrintable(*end) && *end != ' ')
        ++end;
    // Both spellings contain an n, as does "inf"; the result isn't finite, so ParseSTLStream
    // computes the normal from the corners. Vertices don't come here: "nan" there is an unexpected
    // symbol.
    if (std::string_view(m_next, end).find_first_of("nN") == std::string_view::npos)
        return ReadNumber();
    m_next = end;
    return std::numeric_limits<float>::quiet_NaN();
}

// The caller works out isAllowed from *m_next; it must be false for the zero at the end, or m_next
// would leave the text.
bool vxASTLParser::Read(bool isAllowed)
{
    if (isAllowed)
        ++m_next;
    else if (*m_next != '\0')
        ThrowUnexpectedSymbol();
    else if (m_isInFacet)
        throw vxSTLParserException(codes::UnexpectedEndOfStream);
    return isAllowed;
}

void vxASTLParser::SkipWhitespace() noexcept
{
    while (IsWhitespace(*m_next))
        ++m_next;
}

void vxASTLParser::ThrowUnexpectedSymbol() const
{
    // Includes the unexpected character, so the length of the current line is its column. With
    // "foo" on the second line instead of "facet", the message says 1:2, since lines count from 0.
    const std::string_view read(m_start, m_next + 1);
    const std::size_t lineStart = read.rfind('\n') + 1; // 0 in the first line
    const std::string_view line = read.substr(lineStart);
    std::string_view previousLine = read.substr(0, std::max<std::size_t>(lineStart, 1) - 1);
    previousLine.remove_prefix(previousLine.rfind('\n') + 1);

    const auto lineNumber = std::ranges::count(read, '\n');
    throw misc::vxException(0,
                            u"\tUnexpected symbol at: " + misc::ToString(lineNumber) + u":" +
                                misc::ToString(line.size()) + u"\n Previous line: '" + ToReadableEnd(previousLine) +
                                u"'\n Current line: \"" + ToReadableEnd(line) + u"\"\n");
}

} // namespace cadcam
