#include <cadcam/toolprofiles/vxtoolapproximationException.h>

#include <misc/core/CodeTable.h>

namespace
{

constexpr misc::CodeText Texts[] = {
    {2145, u"Invalid Arbor Profile"},
    {2176, u"Couldn't handle vxGenericExtrudedTool object"},
};
constexpr misc::CodeTable Table(Texts);

} // namespace

vxtoolapproximationException::vxtoolapproximationException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(errorCode, Table.GetText(errorCode), previous)
{
}
