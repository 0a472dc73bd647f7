/*
 * Lists the fields of small records once for both directions: with a writer as the archive,
 * ListFields puts them into the stream, and with a reader it fills them from there. The order and
 * types of the fields are therefore the file format, and a field added later needs a version of
 * its own. Spindles and work coordinate points have separate functions for writing and reading
 * instead.
 */
#pragma once

#include <rovan/operations/input/vxRovanOperationDefines.h>
#include <rovan/operations/input/vxRovanToolParams.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

// The small records of an operation.

void ListFields(auto& archive, cadcam::Record<vxRovanToolParams> auto& params)
{
    using Params = vxRovanToolParams;
    archive(cadcam::Property(params, &Params::GetFluteColor, &Params::SetFluteColor),
            cadcam::Property(params, &Params::GetShaftColor, &Params::SetShaftColor),
            cadcam::Property(params, &Params::GetArborColor, &Params::SetArborColor),
            cadcam::Property(params, &Params::GetHolderColor, &Params::SetHolderColor));
}

void ListFields(auto& archive, cadcam::Record<vxRovanOperationDefines::Mounting> auto& mounting)
{
    archive(mounting.mountPoint, mounting.object);
    // Files before 403 hold neither this field nor the next one, and those of 403 and 404 hold
    // only this one.
    archive.Since(403, mounting.transfersStock);
    archive.Since(405, mounting.stockSource);
}

void ListFields(auto& archive, cadcam::Record<vxRovanOperationDefines::ToolJob> auto& job)
{
    archive(job.toolName, job.objectName);
}

void ListFields(auto& archive, cadcam::Record<vxRovanOperationDefines::PostConfig> auto& config)
{
    archive(config.configuration, config.toolName, config.workpieceName);
}

void Write(cadcam::RecordWriter& writer, const vxRovanOperationDefines::SpindleInformation& spindle);
/// @throws exceptions::vxRovanException 188 for a negative speed
void Read(cadcam::RecordReader& reader, vxRovanOperationDefines::SpindleInformation& spindle);

void Write(cadcam::RecordWriter& writer, const vxRovanOperationDefines::WorkCoordinatePoint& point);
void Read(cadcam::RecordReader& reader, vxRovanOperationDefines::WorkCoordinatePoint& point);
