/*
 * Looks up the command in force at a move, falling back on the operation's initialization block.
 */
#include <rovan/operations/input/rtcpcommands.h>

#include <rovan/clif/findrtcpcommand.h>

#include <iterator>

const vxCLIFRTCPCommand* FindRTCPCommand(const vxRovanCADCAMInputOperation& operation, std::uint64_t moveNumber)
{
    const vxRovanCADCAMInputOperation::RTCPCommands& commands = operation.GetIndexedRTCPCommands();
    // The entry before this one is the latest at or before the move: with commands at 3 and 8,
    // move 5 gets that of 3, and move 2 the initial one.
    const auto after = commands.upper_bound(moveNumber);
    return after != commands.begin() ? &std::prev(after)->second : FindRTCPCommand(operation.GetInitializationBlock());
}
