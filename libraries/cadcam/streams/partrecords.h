#pragma once

#include <cadcam/streams/exchange.h>
#include <cadcam/tools/base/vxToolPartDefinition.h>

/// The parts of tools in files: their units, the kind of their solid, and what that is made from.
namespace cadcam
{

/// Whichever part it is.
void Write(RecordWriter& writer, const vxToolPartDefinition& part);

/// @throws vxcadcamException UnknownSolid for an unknown kind, and what the solids do; for arbors and holders of files
/// up to version 364 also what ValidatePartProfile does
template <ToolParts::Part Part>
ToolPartOf<Part> ReadPart(RecordReader& reader);

extern template vxCuttingPartDefinition ReadPart(RecordReader&);
extern template vxNonCuttingPartDefinition ReadPart(RecordReader&);
extern template vxArborDefinition ReadPart(RecordReader&);
extern template vxHolderDefinition ReadPart(RecordReader&);

template <ToolParts::Part Part>
ToolPartOf<Part> Exchange(RecordWriter& writer, const ToolPartOf<Part>& part)
{
    Write(writer, part);
    return part;
}
template <ToolParts::Part Part>
ToolPartOf<Part> Exchange(RecordReader& reader, const ToolPartOf<Part>& /*part*/)
{
    return ReadPart<Part>(reader);
}

} // namespace cadcam
