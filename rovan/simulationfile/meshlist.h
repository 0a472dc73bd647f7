#pragma once

#include <rovan/operations/input/vxRovanSimulation.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// A mesh for a named object of the machine, as it stands in the lists below.
using NamedMesh = vxRovanSimulation::NamedMeshes::value_type;
void ListMesh(cadcam::RecordWriter& writer, const NamedMesh& mesh);
void ListMesh(cadcam::RecordReader& reader, NamedMesh& mesh);

/// Meshes for named objects of the machine. Each mesh is in the file once, however many objects have it.
void ListMeshes(cadcam::RecordWriter& writer, const vxRovanSimulation::NamedMeshes& meshes);
void ListMeshes(cadcam::RecordReader& reader, vxRovanSimulation::NamedMeshes& meshes);
