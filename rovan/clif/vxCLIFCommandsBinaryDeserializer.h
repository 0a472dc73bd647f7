#pragma once

#include <rovan/clif/vxCLIFCommand.h>

#include <misc/core/vxException.h>
#include <misc/files/vxBIBasicTypes.h>

/// Reads the commands that vxCLIFCommandsBinarySerializer has written, also those in older simulation files.
class vxCLIFCommandsBinaryDeserializer
{
public:
    /// The stream must live longer.
    /// @param fileVersion and format, as the head of the file tells them
    vxCLIFCommandsBinaryDeserializer(misc::vxBinInputStream& stream, std::uint32_t fileVersion,
                                     misc::BinaryFormat format = {}) noexcept
        : m_reader(stream, format), m_fileVersion(fileVersion)
    {
    }

    /// @throws misc::vxException "Unsupported vxCLIFCommand found in the binary file", and what the reader of basic
    /// values raises when the file ends too early
    [[nodiscard]] misc::vxAutoPointer<vxCLIFCommand> Read();

private:
    template <class T>
    [[nodiscard]] T Read();

    misc::vxBIBasicTypes m_reader;
    std::uint32_t m_fileVersion;
};
