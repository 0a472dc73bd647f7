/*
 * Lists the fields of position markers and spindle infos once for both directions, and declares
 * the pair of functions that store the data as a whole. No field here depends on a version, so one
 * that is added needs a version check, or the reader would look for it in older files too.
 */
#pragma once

#include <rovan/operations/input/vxRovanOperationsSynchronizationData.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

// How operations run side by side.

void ListFields(auto& archive,
                cadcam::Record<vxRovanOperationsSynchronizationData::OperationPositionMarker> auto& marker)
{
    archive(marker.operation, marker.move);
}

void ListFields(auto& archive, cadcam::Record<vxRovanOperationsSynchronizationData::StreamPositionMarker> auto& marker)
{
    archive(marker.stream, marker.position);
}

void ListFields(auto& archive, cadcam::Record<vxRovanOperationsSynchronizationData::SpindleSyncInfo> auto& info)
{
    // The two calls make one run of eleven values in the stream, and their order is that of the
    // file.
    archive(info.id, info.mode, info.masterAxis, info.slaveAxis, info.offset, info.isSuspended, info.isSwitching);
    archive(info.slaveObject, info.hasTwoStocks, info.hostValue, info.spindleMode);
}

/// An empty pointer stands for operations that run one after the other.
void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<vxRovanOperationsSynchronizationData>& data);
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxRovanOperationsSynchronizationData>& data);
