#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

#include <misc/core/vxstring.h>

#include <optional>

// The machine in the file of a simulation: its definition with all files beside it. They stand behind the simulation,
// where software that doesn't know of them has stopped reading.

/// @param definition the full path of the definition; all else in its folder goes along
void WriteMachineFiles(cadcam::RecordWriter& writer, const misc::vxstring& definition);

/// Puts them into the folder.
/// @param folder ends in a backslash
/// @returns the full path of the definition; nothing when the file ends here
/// @throws misc::vxException for damaged files, wherever the damage lies
[[nodiscard]] std::optional<misc::vxstring> ReadMachineFiles(cadcam::RecordReader& reader,
                                                             const misc::vxstring& folder);
