#include <rovan/clif/vxCLIFCommandsBinaryDeserializer.h>

#include <rovan/clif/vxCLIFChuckJawsClampDirectionCommand.h>
#include <rovan/clif/vxCLIFCloneCommand.h>
#include <rovan/clif/vxCLIFRTCPCommand.h>

namespace
{

/// From the next version on, an RTCP command tells whether it holds beyond the operation's end.
constexpr std::uint32_t LastVersionWithoutMaintaining = 774;

} // namespace

template <class T>
T vxCLIFCommandsBinaryDeserializer::Read()
{
    T value{};
    m_reader >> value;
    return value;
}

misc::vxAutoPointer<vxCLIFCommand> vxCLIFCommandsBinaryDeserializer::Read()
{
    // Into named values first: the order in which arguments are evaluated is open.
    const auto kind = static_cast<vxCLIFCommandKind>(Read<int>());
    if (kind == vxCLIFCommandKind::RTCP)
    {
        const auto mode = static_cast<vxCLIFRTCPCommand::Mode>(Read<int>());
        const bool maintainAcrossOperations = m_fileVersion > LastVersionWithoutMaintaining && Read<bool>();
        return misc::MakeAutoPointer<vxCLIFRTCPCommand>(mode, maintainAcrossOperations);
    }
    if (kind == vxCLIFCommandKind::Clone)
    {
        const auto sourceObject = Read<misc::vxstring>();
        const auto destinationObject = Read<misc::vxstring>();
        return misc::MakeAutoPointer<vxCLIFCloneCommand>(sourceObject, destinationObject);
    }
    if (kind == vxCLIFCommandKind::ChuckJawsClampDirection)
    {
        using Command = vxCLIFChuckJawsClampDirectionCommand;
        const auto revolvingSetId = Read<misc::vxstring>();
        const auto direction = static_cast<Command::ClampDirection>(Read<unsigned int>());
        return misc::MakeAutoPointer<Command>(revolvingSetId, direction);
    }
    throw misc::vxException(0, u"Unsupported vxCLIFCommand found in the binary file");
}
