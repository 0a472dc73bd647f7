/*
 * Carries the commands that precede moves over into the programme and the material. Clone commands
 * go to the material, clamp directions into a map by revolving set, and the RTCP commands of
 * operations into the programme's settings, under the number that GetNciNr gives for their move.
 */
#include <rovan/shell/loading/initializationblocks.h>

#include <rovan/clif/vxCLIFChuckJawsClampDirectionCommand.h>
#include <rovan/clif/vxCLIFCloneCommand.h>

namespace shell
{
namespace
{

void SetClampDirection(const vxCLIFChuckJawsClampDirectionCommand& command, Programme& programme)
{
    const auto direction = static_cast<std::int32_t>(command.GetClampDirection());
    // The emplace leaves an existing entry alone, so a second direction for a set throws even if
    // it equals the first.
    if (!programme.revolvingSetDirections.emplace(command.GetRevolvingSetId(), direction).second)
        throw misc::vxException(0, u"Direction already set for given revolving set");
}

} // namespace

void AddIndexedRTCPSettings(Programme& programme)
{
    for (const auto& operation : programme.operations->GetOperations())
        for (const auto& [number, command] : operation->indexedRTCPCommands)
            if (number >= 1 && number <= operation->moves.size())
                programme.rtcpSettings[operation->moves[number - 1].GetNciNr()] =
                    misc::MakeAutoPointer<RTCPSetting>(command, vxCLIFRTCPCommandStatus());
}

void CarryOutInitializationBlock(Programme& programme, JobMaterial& material)
{
    // Otherwise carrying out the block a second time would find its own directions and throw.
    programme.revolvingSetDirections.clear();
    for (const auto& command : programme.initializationBlock)
        if (command->GetKind() == vxCLIFCommandKind::Clone)
            material.ApplyCloneCommand(dynamic_cast<const vxCLIFCloneCommand&>(*command));
        else if (command->GetKind() == vxCLIFCommandKind::ChuckJawsClampDirection)
            SetClampDirection(dynamic_cast<const vxCLIFChuckJawsClampDirectionCommand&>(*command), programme);
}

} // namespace shell
