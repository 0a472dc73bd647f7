/*
 * Writes and reads the moves and tools of an operation. One ListFields for each record gives its
 * fields in the order of the file and serves the writer and the reader alike. Where old files
 * differ too much for that, as with axis values and meshes, it calls overloads for RecordWriter
 * and RecordReader. The writer has one layout, while the reader goes by the version of the file.
 * Moves follow their count; a tool passes through ToolFields and is built again from them.
 */
#include <cadcam/streams/postedrecords.h>

#include <cadcam/streams/attributerecords.h>
#include <cadcam/streams/meshrecords.h>
#include <cadcam/streams/toolrecords.h>
#include <cadcam/tools/special/vxGenericTool.h>

#include <array>

namespace cadcam
{
namespace
{

using Move = opCollection::vxRovanComplexMoveData;

void ListAxisValues(RecordWriter& writer, const Move& move)
{
    writer(std::uint64_t{move.GetAxisCount()});
    writer.WritePlain(move.GetAxisValues());
}

// Goes through a buffer of 16 values, as T, the type in the file, can differ from the float that
// SetAxisValue is given. With 20 axes the first round takes 16 values and the second the remaining
// 4; with none nothing is read.
template <class T>
void ReadAxisValues(RecordReader& reader, Move& move)
{
    std::array<T, 16> values;
    for (std::size_t first = 0; first < move.GetAxisCount(); first += values.size())
    {
        const std::size_t count = std::min(values.size(), move.GetAxisCount() - first);
        reader.ReadPlain(std::span(values).first(count));
        for (std::size_t index = 0; index < count; ++index)
            move.SetAxisValue(first + index, static_cast<float>(values[index]));
    }
}

void ListAxisValues(RecordReader& reader, Move& move)
{
    // The count has to be set first, since ReadAxisValues takes its number of rounds from the
    // move. Files before version 133 hold the values as double.
    move.SetAxisCount(reader.Take<std::size_t>());
    reader.IsSince(133) ? ReadAxisValues<float>(reader, move) : ReadAxisValues<double>(reader, move);
}

void ListFields(auto& archive, Record<Move> auto& move)
{
    ListAxisValues(archive, move);
    archive(Property(move, &Move::GetComment, &Move::SetComment));
    archive.Since(787, Property(move, &Move::GetMoveId, &Move::SetMoveId));
    archive(Property(move, &Move::IsRapid, &Move::SetRapid),
            Property(move, &Move::GetFeedRate, &Move::SetFeedRate),
            Property(move, &Move::GetSpindleSpeed, &Move::SetSpindleSpeed),
            Property(move, &Move::GetTime, &Move::SetTime));
    archive.Since(204, Property(move, &Move::GetMoveType, &Move::SetMoveType));
    archive.Since(366, Property(move, &Move::GetExtendedAttributes, &Move::SetAttributes));
    archive.Since(417, Property(move, &Move::IsPhantom, &Move::SetPhantom));
    archive.Since(856, Property(move, &Move::IsSubMove, &Move::SetSubMove));
}

// The defaults stand for what older files lack, such as isAdditive before version 1061.
struct ToolFields
{
    misc::vxAutoPointer<vxTool> tool;
    misc::vxstring name;
    std::uint32_t number = 0;
    double tolerance = 0;
    misc::vxstring comment;
    vxEnrichedTool::Meshes meshes;
    bool isAdditive = false;
};

void ListMeshes(RecordWriter& writer, const vxEnrichedTool::Meshes& meshes)
{
    writer(meshes);
}

void ListMeshes(RecordReader& reader, vxEnrichedTool::Meshes& meshes)
{
    // There are three layouts: since 789 the one that is written now, from 266 on a list of meshes
    // in double, and before that nothing, which leaves the meshes as they are.
    if (reader.IsSince(789))
        reader(meshes);
    else if (reader.IsSince(266))
        for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
        {
            const auto part = reader.Take<std::uint32_t>();
            static_cast<void>(reader.Take<std::int32_t>()); // the units, which the mesh tells once more
            meshes[part] = ReadDoubleMeshAsFloat(reader);
        }
}

void ListFields(auto& archive, Record<ToolFields> auto& fields)
{
    archive(fields.tool);
    archive.Since(151, fields.name);
    archive(fields.number, fields.tolerance, fields.comment);
    ListMeshes(archive, fields.meshes);
    archive.Since(1061, fields.isAdditive);
}

} // namespace

void Write(RecordWriter& writer, const vxEnrichedPostedTP& toolpath)
{
    writer(std::uint64_t{toolpath.size()});
    for (const Move& move : toolpath)
        ListFields(writer, move);
}

void Read(RecordReader& reader, vxEnrichedPostedTP& toolpath)
{
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
    {
        Move move;
        // Files before version 204 have no move type, so their moves keep this value; in later
        // ones ListFields replaces it.
        move.SetMoveType(vxEnrichedPostedMoveN::KEEP_THIS_LAST_TYPES);
        ListFields(reader, move);
        toolpath.push_back(move);
    }
}

void Write(RecordWriter& writer, const vxEnrichedTool& tool)
{
    writer(ToolFields{tool.GetTool(),
                      tool.GetName(),
                      tool.GetNumber(),
                      tool.GetTolerance(),
                      tool.GetComment(),
                      tool.GetMeshes(),
                      tool.IsAdditive()});
}

void Read(RecordReader& reader, vxEnrichedTool& tool)
{
    auto fields = reader.Take<ToolFields>();
    if (!fields.tool) // in old files, whose jobs go on with an empty holder
        fields.tool = misc::MakeAutoPointer<vxGenericTool>();
    tool = vxEnrichedTool(
        fields.tool, fields.name, fields.number, fields.tolerance, fields.comment, fields.meshes, fields.isAdditive);
}

} // namespace cadcam
