/*
 * Writes and reads one operation as a fixed sequence of fields, with one list for both directions.
 * Write and Read hand their archive to ListAll, which goes through moves, equipment and stops,
 * while version checks leave out what an older file lacks. Where the directions differ, two
 * overloads share a name, and the type of the archive picks one. After reading, separate comment
 * columns are joined into the header of the axes.
 */
#include <rovan/simulationfile/operationrecords.h>

#include <rovan/operations/input/columns.h>
#include <rovan/simulationfile/commandrecords.h>
#include <rovan/simulationfile/meshlist.h>
#include <rovan/simulationfile/operationparts.h>

#include <cadcam/streams/postedrecords.h>

namespace
{

using cadcam::Property;
using cadcam::Record;
using cadcam::RecordReader;
using cadcam::RecordWriter;
using Operation = vxRovanCADCAMInputOperation;
using Defines = vxRovanOperationDefines;

void ListToolpath(RecordWriter& writer, const Operation& operation)
{
    // An operation without a toolpath is stored as a 64-bit zero where the toolpath would begin.
    // The reader has no case of its own for it: it reads into a new toolpath, so a null pointer
    // comes back as an object.
    if (const auto& toolpath = operation.GetEnrichedPostedTP())
        writer(*toolpath);
    else
        writer(std::uint64_t{0});
}

void ListToolpath(RecordReader& reader, Operation& operation)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    reader(*toolpath);
    operation.SetEnrichedPostedTP(toolpath);
}

void ListToolJobs(RecordWriter& writer, const Operation& operation)
{
    writer(operation.GetToolJobs());
}

void ListToolJobs(RecordReader& reader, Operation& operation)
{
    Operation::ToolJobs jobs;
    reader.Since(345, jobs);
    // Files before 750 can hold jobs that lack a tool name or an object name. These are dropped
    // here, before the operation gets the list.
    if (!reader.IsSince(750))
        std::erase_if(jobs, [](const Defines::ToolJob& job) { return job.toolName.empty() || job.objectName.empty(); });
    operation.SetToolJobs(jobs);
}

// Nothing to write: these modes are only in files from 465 to 642, and spindle information takes
// their place from 643 on. The empty overload lets ListEquipment be the same for both archives.
void ListOldSpindleModes(RecordWriter& /*writer*/, const Operation& /*operation*/) {}

void ListOldSpindleModes(RecordReader& reader, Operation& operation)
{
    if (!reader.IsSince(465) || reader.IsSince(643))
        return;
    Operation::SpindleModes modes;
    // A 32-bit count precedes the pairs. The name is taken in a statement of its own, so that it
    // is surely read before the mode. If a name occurs twice, its last mode stands.
    for (auto missing = reader.Take<std::uint32_t>(); missing > 0; --missing)
    {
        const auto name = reader.Take<misc::vxstring>();
        modes[name] = reader.Take<Defines::TurningSpindleMode>();
    }
    operation.SetStockTurningSpindleMode(modes);
}

void ListMeshReplacements(RecordWriter& writer, const Operation& operation)
{
    ListMeshes(writer, operation.GetMeshReplacements());
}

void ListMeshReplacements(RecordReader& reader, Operation& operation)
{
    // Besides 820 and later, version 811 alone holds replacements: a file of 811 or 820 goes on,
    // while one of 812 or 819 returns here without taking anything from the stream.
    if (!reader.IsSince(820) && reader.GetVersion() != 811)
        return;
    Operation::MeshReplacements meshes;
    ListMeshes(reader, meshes);
    operation.SetMeshReplacements(meshes);
}

using IndexedCommands = std::vector<misc::vxAutoPointer<IndexedRTCPCommand>>;

// Turns the commands, which the operation keeps by move, into a list of pointers to pairs, the
// form in which they are stored. SetIndexedRTCPCommands turns the list back, and ListStops joins
// the two as getter and setter of one property.
IndexedCommands GetIndexedRTCPCommands(const Operation& operation)
{
    IndexedCommands commands;
    for (const auto& [move, command] : operation.GetIndexedRTCPCommands())
        commands.push_back(misc::MakeAutoPointer<IndexedRTCPCommand>(move, command));
    return commands;
}

void SetIndexedRTCPCommands(Operation& operation, const IndexedCommands& commands)
{
    Operation::RTCPCommands rtcpCommands;
    // When two entries have the same move, the later one replaces the earlier.
    for (const auto& command : commands)
        rtcpCommands.insert_or_assign(command->first, command->second);
    operation.SetIndexedRTCPCommands(rtcpCommands);
}

void ListMoves(auto& archive, Record<Operation> auto& operation)
{
    archive(Property(operation, &Operation::GetHeaderAxisNames, &Operation::SetHeaderAxisNames));
    // A field of version 1003 stands between older ones: the place of a call, not its version,
    // tells where its bytes are. Moving a call would make the reader misread what follows.
    archive.Since(1003,
                  Property(operation, &Operation::GetMovePresentationFormat, &Operation::SetMovePresentationFormat));
    archive(Property(operation, &Operation::GetAxisNames, &Operation::SetAxisNames));
    archive.Since(951, Property(operation, &Operation::GetCommentColumns, &Operation::SetCommentColumns));
    archive(Property(operation, &Operation::GetTools, &Operation::SetTools));
    ListToolpath(archive, operation);
    archive(Property(operation, &Operation::GetNumber, &Operation::SetNumber),
            Property(operation, &Operation::GetComment, &Operation::SetComment));
}

void ListEquipment(auto& archive, Record<Operation> auto& operation)
{
    archive(Property(operation, &Operation::GetTransforms, &Operation::SetTransforms));
    archive.Since(261, Property(operation, &Operation::GetToolParams, &Operation::SetToolParams));
    archive.Since(281, Property(operation, &Operation::GetMountings, &Operation::SetMountings));
    ListToolJobs(archive, operation);
    archive.Since(746, Property(operation, &Operation::GetPostConfig, &Operation::SetPostConfig));
    // No file has both this and the older spindle modes, which are read at the end of the
    // equipment for versions 465 to 642.
    archive.Since(643, Property(operation, &Operation::GetSpindleInformation, &Operation::SetSpindleInformation));
    archive.Since(775, Property(operation, &Operation::GetInitializationBlock, &Operation::SetInitializationBlock));
    archive.Since(404,
                  Property(operation, &Operation::GetUniqueNumber, &Operation::SetUniqueNumber),
                  Property(operation, &Operation::GetParentNumber, &Operation::SetParentNumber));
    archive.Since(787, Property(operation, &Operation::GetShowHeaderExtraInfo, &Operation::SetShowHeaderExtraInfo));
    ListOldSpindleModes(archive, operation);
}

void ListStops(auto& archive, Record<Operation> auto& operation)
{
    archive.Since(468, Property(operation, &Operation::GetStopPositions, &Operation::SetStopPositions));
    archive.Since(1036, Property(operation, &Operation::GetIndexedStopCommands, &Operation::SetIndexedStopCommands));
    ListMeshReplacements(archive, operation);
    archive.Since(761,
                  Property(operation,
                           &Operation::GetToolsAndCustomToolPointsForToolpathRendering,
                           &Operation::SetToolsAndCustomToolPointsForToolpathRendering));
    archive.Since(925, Property(operation, &Operation::GetWarningMessages, &Operation::SetWarningMessages));
    archive.Since(1035, Property(operation, &GetIndexedRTCPCommands, &SetIndexedRTCPCommands));
    archive.Since(2003, Property(operation, &Operation::GetWorkCoordinatePoint, &Operation::SetWorkCoordinatePoint));
}

void ListAll(auto& archive, Record<Operation> auto& operation)
{
    ListMoves(archive, operation);
    ListEquipment(archive, operation);
    ListStops(archive, operation);
}

/// The titles of comments stand before those of the axes, which blanks may separate.
void PutCommentColumnsIntoHeader(Operation& operation)
{
    const misc::vxstring& header = operation.GetHeaderAxisNames();
    const misc::vxstring& columns = operation.GetCommentColumns();
    // With either text empty there is nothing to join, and both stay as they are.
    if (header.empty() || columns.empty())
        return;
    const misc::vxstring separator = u"<EOC>";
    misc::vxstring joined = columns;
    // A header that already has separators is appended as a whole, and one without them is split
    // into titles first. If the columns contain the header, it isn't added again. With columns N
    // and T, and a header that splits into X and Y, the result is N, T, X and Y with a separator
    // between neighbours.
    if (header.find(separator) != misc::vxstring::npos && columns.find(header) == misc::vxstring::npos)
        joined += separator + header;
    else if (columns.find(header) == misc::vxstring::npos)
        for (const misc::vxstring& title : SplitAxisTitles(header))
            joined += separator + title;
    operation.SetHeaderAxisNames(joined);
    // Emptied so that the titles aren't joined a second time when the operation is saved and read
    // again.
    operation.SetCommentColumns({});
}

} // namespace

void Write(RecordWriter& writer, const Operation& operation)
{
    ListAll(writer, operation);
}

void Read(RecordReader& reader, Operation& operation)
{
    // Starts from a fresh operation, so that what an older file lacks gets its default and not a
    // value that the caller's object had before.
    operation = Operation();
    ListAll(reader, operation);
    PutCommentColumnsIntoHeader(operation);
}
