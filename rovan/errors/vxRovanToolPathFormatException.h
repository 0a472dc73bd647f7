#pragma once

#include <rovan/errors/vxRovanException.h>

namespace exceptions
{

/// The text of a toolpath breaks off at this place.
class ROVAN_API vxRovanToolPathFormatException final : public misc::vxRaisable<vxRovanToolPathFormatException>
{
public:
    vxRovanToolPathFormatException(std::int32_t line, std::int32_t column);

    [[nodiscard]] std::int32_t GetLineNumber() const noexcept { return m_line; }
    [[nodiscard]] std::int32_t GetColumnNumber() const noexcept { return m_column; }

private:
    std::int32_t m_line;
    std::int32_t m_column;
};

/// A line of a simulation file can't be read.
class ROVAN_API vxRovanToolPathFormatSyntaxException final
    : public misc::vxRaisable<vxRovanToolPathFormatSyntaxException, vxRovanException>
{
public:
    /// @param parserCode 625001 to 625017, which say what could not be read, give the codes 71, 73 to 82 and 93 to 98
    vxRovanToolPathFormatSyntaxException(std::uint32_t line, std::uint32_t parserCode,
                                         const misc::vxException* previous = nullptr);

    [[nodiscard]] std::uint32_t GetLineNumber() const noexcept { return m_line; }

private:
    std::uint32_t m_line;
};

/// 72: a simulation file can be read, but makes no sense.
class ROVAN_API vxRovanToolPathFormatSemanticException final
    : public misc::vxRaisable<vxRovanToolPathFormatSemanticException, vxRovanException>
{
public:
    explicit vxRovanToolPathFormatSemanticException(const misc::vxstring& detail = u"Semantical error");
};

} // namespace exceptions
