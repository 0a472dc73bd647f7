/*
 * Maps the parts of a tool to their display names, and finds the part again from a longer name.
 */
#include <rovan/machine/query/toolparts.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>

#include <misc/messages/codes.h>

namespace rovan::vxRovanMachDefHelper
{

misc::vxstring GetToolPartId(ToolPartDisplays::Part part)
{
    // The order must follow the values of Part, which serve as the index. A part without a text
    // here would get an empty one, which GetToolComponent would find in any name.
    constexpr std::array<std::u16string_view, ToolPartDisplays::AllParts.size()> Ids = {
        u"Flute Part", u"Shaft Part", u"Arbor Part", u"Holder Part"};
    return misc::vxstring(Ids.at(part));
}

ToolPartDisplays::Part GetToolComponent(const misc::vxstring& name)
{
    for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
        if (name.View().find(GetToolPartId(part).View()) != std::u16string_view::npos)
            return part;
    throw vxRovanMachDefSemanticException(codes::UnknownToolComponent, name);
}

} // namespace rovan::vxRovanMachDefHelper
