#pragma once

#include <post/builders/PostingSetup.h>
#include <post/machines/vxMachDef.h>

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

/// What is posted for, and how, in binary files of all versions. cadcam/streams/fields.h tells how records are
/// described.
namespace post
{

/// What old files lack has its usual value.
/// @throws vxPostException PoleAngleToleranceOutOfLimits for a tolerance that can't be
void Write(cadcam::RecordWriter& writer, const vxQDLParam& parameters);
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxQDLParam>& parameters);

void Write(cadcam::RecordWriter& writer, const vxMachDynamics& dynamics);
void Read(cadcam::RecordReader& reader, vxMachDynamics& dynamics);

/// The file doesn't tell which rotary axes carry linear ones.
void Write(cadcam::RecordWriter& writer, const vxMachDef& machine);
/// The machine isn't validated. In old files the spindle may lie along the second rotary axis, which is put right:
/// GetLostData tells.
/// @throws vxPostException UnknownMachineType for a machine that can't be
void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<vxMachDef>& machine);

/// May be empty.
using Transform = misc::vxAutoPointer<const vxMachDef::Matrix>;

} // namespace post

namespace cadcam
{

void Write(RecordWriter& writer, const post::Transform& transform);
void Read(RecordReader& reader, post::Transform& transform);

} // namespace cadcam
