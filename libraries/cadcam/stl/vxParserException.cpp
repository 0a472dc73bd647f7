/*
 * Builds the message for a parser error from its code and hands it to the base class.
 */
#include <cadcam/stl/vxParserException.h>

namespace misc
{
namespace
{

vxstring GetText(std::uint32_t errorCode, const vxstring& keyword)
{
    switch (errorCode)
    {
    case 0:
        return u"Unknown exception";
    case cadcam::codes::ParserNotImplemented:
        return u"Parser not implemented";
    case cadcam::codes::UnknownKeyword:
        // Keyword "foo" gives "foo - Unknown keyword!"; an empty one leaves out the dash too.
        return (keyword.empty() ? keyword : keyword + u" - ") + u"Unknown keyword!";
    default:
        return u"Unknown exception.";
    }
}

} // namespace

vxParserException::vxParserException(std::uint32_t errorCode, const vxException* previous, const vxstring& keyword)
    : vxRaisable(errorCode, GetText(errorCode, keyword), previous)
{
}

} // namespace misc
