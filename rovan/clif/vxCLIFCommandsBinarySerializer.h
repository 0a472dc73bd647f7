#pragma once

#include <rovan/clif/vxCLIFCommand.h>

#include <misc/core/vxException.h>
#include <misc/files/vxBOBasicTypes.h>

class vxCLIFRTCPCommand;

/// Writes commands into a simulation file: RTCP, clone and clamp-direction commands. A list that holds others can't be
/// saved, so whoever replaces a file keeps the old one until all is written.
class vxCLIFCommandsBinarySerializer
{
public:
    /// The stream must live longer.
    explicit vxCLIFCommandsBinarySerializer(misc::vxBinOutputStream& stream) noexcept : m_writer(stream) {}

    /// @throws misc::vxException "Binary write of following command is not yet implemented: ..." before it writes a
    /// byte
    misc::vxBinOutputStream& Write(const vxCLIFCommand& command);
    misc::vxBinOutputStream& Write(const vxCLIFRTCPCommand& command);

private:
    misc::vxBOBasicTypes m_writer;
};
