#pragma once

#include <cadcam/stl/ParseSTLStream.h>

#include <optional>
#include <string>
#include <string_view>

namespace cadcam
{

/// Reads the facets of an ASCII STL file one by one:
///
///     # a comment
///     solid name
///     color 0.5 0.5 0.5
///       facet normal 0 0 1
///         outer loop
///           vertex 0 0 0
///           vertex 1 0 0
///           vertex 0 1 0
///         endloop
///       endfacet
///     endsolid name
///
/// Comments may stand before each solid, and any number of colours, which nobody uses, before its first facet. A
/// keyword has small letters only or capitals only. Between the words of a facet any white space will do, but one blank
/// after "outer" and nothing but blanks after "end". The text may end anywhere between two facets, but not in one.
class vxASTLParser
{
public:
    /// The text ends at its first zero byte, if it has one. It must live as long as the parser.
    explicit vxASTLParser(const std::string& text) noexcept : m_start(text.c_str()), m_next(m_start) {}

    /// Nothing at the end of the text.
    /// @throws misc::vxException which shows the first character that can't stand where it does
    /// @throws vxSTLParserException UnexpectedEndOfStream when the text ends inside the facet
    [[nodiscard]] std::optional<STLFacet> ReadFacet();

private:
    /// False at the end of the text. Otherwise the word "facet" has been read.
    bool FindFacet();
    void ReadSolidStart();
    void ReadSolidEnd();

    // At the end of the text these read nothing, unless it ends inside a facet.
    bool ReadKeyword(std::string_view capitals);
    void ReadEndOf(std::string_view capitals);
    void ReadWhitespace();
    void ReadRestOfLine();
    [[nodiscard]] float ReadNumber();
    [[nodiscard]] float ReadNormalComponent();
    bool Read(bool isAllowed);

    void SkipWhitespace() noexcept;
    [[noreturn]] void ThrowUnexpectedSymbol() const;

    const char* m_start;
    const char* m_next; ///< the first character that hasn't been read; a zero at the end of the text
    bool m_isInFacet = false;
    bool m_isInSolid = false;
    bool m_hasFacets = false;   ///< the solid
    bool m_isFirstLine = false; ///< where the solid began
};

} // namespace cadcam
