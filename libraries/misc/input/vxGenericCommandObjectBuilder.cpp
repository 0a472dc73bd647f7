/*
 * Keeps one command for each action and hands out the stored pointer; an action must be registered
 * before it is asked for.
 */
#include <misc/input/vxGenericCommandObjectBuilder.h>

#include <misc/core/vxmiscException.h>

namespace misc
{

void vxGenericCommandObjectBuilder::RegisterCommand(std::pair<vxstring, vxAutoPointer<vxCommand>> entry)
{
    // insert doesn't overwrite, so a second command for an action is refused.
    if (!m_commands.insert(std::move(entry)).second)
        throw vxmiscException(codes::ActionHasCommand);
}

vxAutoPointer<vxCommand> vxGenericCommandObjectBuilder::GetCommand(const vxstring& action) const
{
    const auto found = m_commands.find(action);
    if (found == m_commands.end())
        throw vxmiscException(codes::UnknownAction);
    return found->second;
}

} // namespace misc
