#include <rovan/machine/query/toolparts.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>

namespace rovan::vxRovanMachDefHelper
{

misc::vxstring GetToolPartId(ToolPartDisplays::Part part)
{
    constexpr std::array<std::u16string_view, ToolPartDisplays::AllParts.size()> Ids = {
        u"Flute Part", u"Shaft Part", u"Arbor Part", u"Holder Part"};
    return misc::vxstring(Ids.at(part));
}

ToolPartDisplays::Part GetToolComponent(const misc::vxstring& name)
{
    constexpr std::uint32_t NoToolPart = 200;
    for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
        if (name.View().find(GetToolPartId(part).View()) != std::u16string_view::npos)
            return part;
    throw vxRovanMachDefSemanticException(NoToolPart, name);
}

} // namespace rovan::vxRovanMachDefHelper
