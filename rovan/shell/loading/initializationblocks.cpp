#include <rovan/shell/loading/initializationblocks.h>

#include <rovan/clif/vxCLIFChuckJawsClampDirectionCommand.h>
#include <rovan/clif/vxCLIFCloneCommand.h>

#include <algorithm>

namespace shell
{
namespace
{

void SetClampDirection(const vxCLIFChuckJawsClampDirectionCommand& command, Programme& programme)
{
    const auto direction = static_cast<std::int32_t>(command.GetClampDirection());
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

void AddClampDirections(const vxRovanOperationsProgramme::Operations& operations, vxCLIFCommands& block)
{
    using Command = vxCLIFChuckJawsClampDirectionCommand;
    const auto findChuck = [](const vxCLIFCommands::value_type& command)
    {
        const auto* const direction = dynamic_cast<const Command*>(command.Get());
        return direction != nullptr ? direction->GetRevolvingSetId() : misc::vxstring();
    };
    for (const vxRovanCADCAMInputOperation& operation : operations)
        for (const auto& command : operation.GetInitializationBlock())
            if (const misc::vxstring chuck = findChuck(command);
                !chuck.empty() && std::ranges::find(block, chuck, findChuck) == block.end())
                block.push_back(command);
}

void CarryOutInitializationBlock(Programme& programme, JobMaterial& material)
{
    programme.revolvingSetDirections.clear();
    for (const auto& command : programme.initializationBlock)
        if (command->GetKind() == vxCLIFCommandKind::Clone)
            material.ApplyCloneCommand(dynamic_cast<const vxCLIFCloneCommand&>(*command));
        else if (command->GetKind() == vxCLIFCommandKind::ChuckJawsClampDirection)
            SetClampDirection(dynamic_cast<const vxCLIFChuckJawsClampDirectionCommand&>(*command), programme);
}

} // namespace shell
