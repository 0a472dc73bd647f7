/*
 * Lets the error code alone decide the message, through the base class and the thread's locale,
 * and puts the particulars into the history. They are added in the constructor bodies, after the
 * base has taken over the inner exception.
 */
#include <rovan/errors/vxRovanMachDefSemanticException.h>

#include <misc/messages/codes.h>

namespace rovan
{
namespace
{

std::vector<misc::vxException::HistoryEntry> DescribeNode(const misc::vxstring& name, const misc::vxstring& id)
{
    // Name "Axis" and id "X" read as <Axis>, ID - " X " : with a space at either end.
    return {{0, u" <"}, {0, name}, {0, u">, ID - \" "}, {0, id}, {0, u" \" : "}};
}

} // namespace

vxRovanMachDefSemanticException::vxRovanMachDefSemanticException(const misc::vxstring& nodeName,
                                                                 const misc::vxstring& id, std::uint32_t errorCode,
                                                                 const misc::vxstring& message,
                                                                 const misc::vxException* inner)
    : vxRaisable(codes::SemanticErrorUnderNode, inner)
{
    auto entries = DescribeNode(nodeName, id);
    entries.emplace_back(errorCode, message);
    // One call with all six entries keeps the reason right behind the id.
    AddToHistory(entries);
}

vxRovanMachDefSemanticException::vxRovanMachDefSemanticException(const misc::vxstring& nodeName,
                                                                 const misc::vxstring& id,
                                                                 const misc::vxException* inner)
    : vxRaisable(codes::SemanticErrorUnderNode, inner)
{
    // The last entry ends in a colon, which leads over to what the inner exception tells.
    AddToHistory(DescribeNode(nodeName, id));
}

vxRovanMachDefSemanticException::vxRovanMachDefSemanticException(std::uint32_t errorCode, const misc::vxstring& text,
                                                                 const misc::vxException* inner)
    : vxRaisable(errorCode, inner)
{
    AddToHistory({{0, text}});
}

} // namespace rovan
