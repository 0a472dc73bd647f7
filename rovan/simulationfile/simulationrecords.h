#pragma once

#include <rovan/operations/input/vxRovanSimulation.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

// A whole simulation: what a file holds behind its header.

void Write(cadcam::RecordWriter& writer, const vxRovanSimulation& simulation);
/// What of an old file couldn't be kept becomes a warning of the programme, which its handlers hear when it is loaded.
void Read(cadcam::RecordReader& reader, vxRovanSimulation& simulation);
