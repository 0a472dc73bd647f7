#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/v2xml/vxIMachineStream.h>

namespace rovan
{

/// Saves a machine, with all files that it needs beside its document, so that the folder can go anywhere.
///
/// Each file is replaced whole, the document last. Until then the old one stays as it was.
class ROVAN_API vxV2XMLWriter
{
public:
    /// Both must live as long as this object.
    vxV2XMLWriter(vxIMachineStream& stream, const vxRovanMachDef& definition) noexcept
        : m_stream(stream), m_definition(definition)
    {
    }

    enum class Format
    {
        Newest, ///< has no place for what the mount adapters of old machines carry
        Own     ///< that of the definition, so that a copy of an old machine is the same machine
    };

    /// An old document whose mount adapters may carry something is kept under another name when a new one replaces it.
    /// @throws vxRovanMachDefException 62 for a file that may not be written
    /// @throws misc::vxException for what else can't be saved
    void Write(Format format = Format::Newest) const;

private:
    vxIMachineStream& m_stream;
    const vxRovanMachDef& m_definition;
};

} // namespace rovan
