#include <rovan/clif/findrtcpcommand.h>

const vxCLIFRTCPCommand* FindRTCPCommand(const vxCLIFCommands& commands)
{
    const vxCLIFRTCPCommand* found = nullptr;
    for (const auto& command : commands)
        if (command->GetKind() == vxCLIFCommandKind::RTCP)
            found = &dynamic_cast<const vxCLIFRTCPCommand&>(*command);
    return found;
}
