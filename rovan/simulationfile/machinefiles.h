#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

#include <misc/core/vxstring.h>

// The machine in the file of a simulation: its definition with all files beside it. They stand behind the simulation,
// where software that doesn't know of them has stopped reading.

/// @param definition the full path of the definition; all else in its folder goes along
void WriteMachineFiles(cadcam::RecordWriter& writer, const misc::vxstring& definition);

enum class FollowingFiles
{
    None,
    WithoutChecksum, ///< as they were written at first
    WithChecksum     ///< of the whole file, at its end
};

/// Whether the file goes on with them. Then comes ReadMachineFiles.
/// @throws misc::vxException for something else
[[nodiscard]] FollowingFiles FindMachineFiles(cadcam::RecordReader& reader);

/// Puts them into the folder.
/// @param folder ends in a backslash
/// @returns the full path of the definition
/// @throws misc::vxException for a damaged file
[[nodiscard]] misc::vxstring ReadMachineFiles(cadcam::RecordReader& reader, const misc::vxstring& folder);

/// What is raised for a file whose checksum is wrong, too.
[[noreturn]] void ThrowDamagedSimulation();
