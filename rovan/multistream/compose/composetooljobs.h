#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/multistream/streams/StreamPart.h>

/// The tool jobs of an operation that several streams make together. Those of the tool whose tip is kept come first.
/// Jobs on what isn't there, or only stands around a workpiece, get that workpiece. Where there are no jobs at all,
/// each tool works on the workpiece.
/// @param operation with its tools and mountings
[[nodiscard]] vxRovanCADCAMInputOperation::ToolJobs ComposeToolJobs(StreamParts parts,
                                                                    const vxRovanCADCAMInputOperation& operation,
                                                                    const rovan::vxRovanMachDef& definition);
