#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>
#include <misc/input/vxCommand.h>

#include <map>
#include <utility>

namespace misc
{

/// The commands that carry out the actions of the user. A derived class makes them and registers them.
class vxGenericCommandObjectBuilder
{
public:
    vxGenericCommandObjectBuilder() = default;
    vxGenericCommandObjectBuilder(const vxGenericCommandObjectBuilder&) = delete;
    vxGenericCommandObjectBuilder& operator=(const vxGenericCommandObjectBuilder&) = delete;
    virtual ~vxGenericCommandObjectBuilder() = default;

    /// Registers all commands, once.
    virtual void InitCommands() = 0;

    /// @param entry the action and its command
    /// @throws vxmiscException ActionHasCommand when the action has a command already, which it keeps
    void RegisterCommand(std::pair<vxstring, vxAutoPointer<vxCommand>> entry);

    /// The same object at every call.
    /// @throws vxmiscException UnknownAction for an action without a command
    [[nodiscard]] vxAutoPointer<vxCommand> GetCommand(const vxstring& action) const;

private:
    std::map<vxstring, vxAutoPointer<vxCommand>> m_commands; ///< by action
};

} // namespace misc
