#pragma once

#include <rovan/host/vxRovanFacade.h>

/// Reads a programme from a text file such as samples/machines/mill3/clean.txt:
///
///     operation 10 Face the block
///     tool   endmill  20 40 80  50 60     diameter, flutes, reach; diameter and length of the holder
///     axes          X    Y    Z
///     rapid  0.0    0    0    0           seconds for the move, then where the axes go
///     feed   2.5   50    0 -150
///
/// Lengths are in the unit of the machine's file, and angles in degrees. The reach is how far a tool sticks out of its
/// holder. Other tools are drill and ballmill, with the same sizes; wire, with its diameter and length; and insert,
/// which has none. A tool may be turned in its holder: `turn 180`. On lathes, `turning` says that the work turns. What
/// isn't said again holds for the next operation, too. "#" begins a comment.
///
/// @param machineFile tells where its tools are mounted
vxRovanOperationsProgramme ReadProgramme(const char* fileName, const char* machineFile);

/// The same, or a job that vxRovanSerializationServices has saved, in a file whose name ends in ".sim".
vxRovanSimulation ReadJob(const char* fileName, const char* machineFile);
