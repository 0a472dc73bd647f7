#include <rovan/clif/vxCLIFCommandsBinarySerializer.h>

#include <rovan/clif/vxCLIFChuckJawsClampDirectionCommand.h>
#include <rovan/clif/vxCLIFCloneCommand.h>
#include <rovan/clif/vxCLIFRTCPCommand.h>

namespace
{

const char16_t* GetClassName(vxCLIFCommandKind kind)
{
    static constexpr const char16_t* Names[] = {
        u"vxCLIFToolPathMoveCommand",
        u"vxCLIFToolPathArcMoveCommand",
        u"vxCLIFPartCoordinatesMoveCommand",
        u"vxCLIFPartCoordinatesArcMoveCommand",
        u"vxCLIFPostedMoveCommand",
        u"vxCLIFRetractToMachineLimitsCommand",
        u"vxCLIFCutterCompensationStartCommand",
        u"vxCLIFCutterCompensationEndCommand",
        u"vxCLIFSimulationStartCommand",
        u"vxCLIFStopCommand",
        u"vxCLIFKeepPartsCommand",
        u"vxCLIFChuckJawsStateChangeCommand",
        u"vxCLIFAliasCommand",
        u"vxCLIFRegisterMachinePositionCommand",
        u"vxCLIFDwellCommand",
        u"vxCLIFToolpathTransformCommand",
        u"vxCLIFRTCPCommand",
        u"vxCLIFCloneCommand",
        u"vxCLIFChuckJawsClampDirectionCommand",
    };
    return Names[static_cast<int>(kind) - 1];
}

} // namespace

misc::vxBinOutputStream& vxCLIFCommandsBinarySerializer::Write(const vxCLIFCommand& command)
{
    const vxCLIFCommandKind kind = command.GetKind();
    if (kind == vxCLIFCommandKind::RTCP)
        return Write(static_cast<const vxCLIFRTCPCommand&>(command));
    if (kind == vxCLIFCommandKind::Clone)
    {
        const auto& clone = static_cast<const vxCLIFCloneCommand&>(command);
        m_writer << kind << clone.GetSourceObject() << clone.GetDestinationObject();
    }
    else if (kind == vxCLIFCommandKind::ChuckJawsClampDirection)
    {
        const auto& direction = static_cast<const vxCLIFChuckJawsClampDirectionCommand&>(command);
        m_writer << kind << direction.GetRevolvingSetId() << direction.GetClampDirection();
    }
    else
        throw misc::vxException(0,
                                misc::vxstring(u"Binary write of following command is not yet implemented: ") +
                                    GetClassName(kind) + u" class");
    return m_writer.GetStream();
}

misc::vxBinOutputStream& vxCLIFCommandsBinarySerializer::Write(const vxCLIFRTCPCommand& command)
{
    m_writer << command.GetKind() << command.GetMode() << command.IsMaintainAcrossOperationsActive();
    return m_writer.GetStream();
}
