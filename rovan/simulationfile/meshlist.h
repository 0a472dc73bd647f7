#pragma once

#include <rovan/operations/input/vxRovanSimulation.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// Meshes for named objects of the machine. Each mesh is in the file once, however many objects have it.
void ListMeshes(cadcam::RecordWriter& writer, const vxRovanSimulation::NamedMeshes& meshes);
void ListMeshes(cadcam::RecordReader& reader, vxRovanSimulation::NamedMeshes& meshes);
