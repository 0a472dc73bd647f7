/*
 * Builds the errors for toolpath text and simulation files. The syntax error translates the
 * parser's own number through GetCode and uses the result twice, as the code of the exception and
 * as the last part of its message.
 */
#include <rovan/errors/vxRovanToolPathFormatException.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

namespace exceptions
{
namespace
{

std::uint32_t GetCode(std::uint32_t parserCode)
{
    if (parserCode == 625001)
        return 73;
    // Consecutive parser codes keep their order: 625003 gives 74 and 625011 gives 82.
    if (parserCode >= 625003 && parserCode <= 625011)
        return parserCode - 625003 + 74;
    // The second run starts at 93, so 625012 gives 93 and 625017 gives 98.
    if (parserCode >= 625012 && parserCode <= 625017)
        return parserCode - 625012 + 93;
    // Whatever is in neither range, such as 625002, is told as a general syntax error.
    return codes::SimulationFileSyntaxError;
}

} // namespace

vxRovanToolPathFormatException::vxRovanToolPathFormatException(std::int32_t line, std::int32_t column)
    : vxRaisable(0, u"Toolpath format error. Line: " + misc::ToString(line) + u", column: " + misc::ToString(column)),
      m_line(line),
      m_column(column)
{
}

vxRovanToolPathFormatSyntaxException::vxRovanToolPathFormatSyntaxException(std::uint32_t line, std::uint32_t parserCode,
                                                                           const misc::vxException* previous)
    : vxRaisable(GetCode(parserCode),
                 MessageBits{MakeBit(codes::SimulationFileSyntaxError),
                             MakeBit(codes::AtLine),
                             {0, misc::ToString(line)},
                             MakeBit(GetCode(parserCode))},
                 previous),
      m_line(line)
{
}

vxRovanToolPathFormatSemanticException::vxRovanToolPathFormatSemanticException(const misc::vxstring& detail)
    : vxRaisable(codes::SimulationFileSemanticError,
                 MessageBits{MakeBit(codes::SimulationFileSemanticError), {0, detail}})
{
}

} // namespace exceptions
