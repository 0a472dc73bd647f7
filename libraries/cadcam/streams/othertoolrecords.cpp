/*
 * Writes and reads the tools that are neither typed revolved nor typed extruded ones.
 * ListOtherTool finds the actual kind of the tool and calls the ListKind overload for it, which is
 * usually one template for both directions. The tool passed in supplies the values to write; when
 * reading, it serves as a pattern that tells the kind and fills in what an old file doesn't have.
 * The order of the exchanges is the file format, so values go into locals first and then to the
 * constructor, whose parameters often have another order.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/partrecords.h>
#include <cadcam/streams/toolkindrecords.h>
#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/tools/queries/visittool.h>

namespace cadcam
{
namespace
{

using ToolPointer = misc::vxAutoPointer<vxTool>;
using Units = measures::vxMeasurable::Units;
using ToolPartList = std::vector<vxToolPartDefinition>;

/// The numbers that files have for the parts of a shaft.
constexpr std::int32_t CuttingPartNumber = 0;
constexpr std::int32_t NonCuttingPartNumber = 1;

// The parts are in the file by the end, so the list returned is empty; it only gives both
// overloads the same shape for ListKind.
ToolPartList ExchangeShaft(RecordWriter& writer, const ToolPartList& parts)
{
    writer(parts.size());
    for (const vxToolPartDefinition& part : parts)
    {
        // Any part that isn't a cutting part gets the number of the non-cutting ones.
        writer(part.GetPart() == ToolParts::CuttingPart ? CuttingPartNumber : NonCuttingPartNumber);
        Write(writer, part);
    }
    return {};
}

ToolPartList ExchangeShaft(RecordReader& reader, const ToolPartList& /*parts*/)
{
    if (!reader.IsSince(260)) // which had always two parts
    {
        // The cutting part stands first in these files, without a count or part numbers.
        const auto cuttingPart = ReadPart<ToolParts::CuttingPart>(reader);
        return {cuttingPart, ReadPart<ToolParts::NonCuttingPart>(reader)};
    }
    ToolPartList parts;
    // The list grows with the parts that are really read, so a huge count reserves no memory in
    // advance. A count of 0 gives a shaft without parts.
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
    {
        const auto number = reader.Take<std::int32_t>();
        if (number == CuttingPartNumber)
            parts.push_back(ReadPart<ToolParts::CuttingPart>(reader));
        else if (number == NonCuttingPartNumber)
            parts.push_back(ReadPart<ToolParts::NonCuttingPart>(reader));
        else
            throw vxcadcamException(codes::UnknownToolPart);
    }
    return parts;
}

ToolPointer ListKind(auto& archive, const vxGenericRevolvedTool& tool)
{
    const Units units = ExchangeUnits(archive, tool.GetUnits());
    const ToolPartList parts = ExchangeShaft(archive, tool.GetShaftParts());
    const auto arbor = Exchange(archive, tool.GetArbor());
    const auto holder = Exchange(archive, tool.GetHolder());
    const misc::vxstring name = archive.IsSince(1031) ? Exchange(archive, tool.GetName()) : misc::vxstring();
    const auto made = Make<vxGenericRevolvedTool>(archive, holder, arbor, vxToolShaft(parts), units);
    // The pointer can be empty, as it is for overloads that only write, so the name is set only if
    // a tool was made.
    if (made)
        made->SetName(name);
    return made;
}

// ---------------------------------------------------------------------------------------------------------------------

/// Huge parts are no finer than a millionth of their size, or few bytes would become a mesh of gigabytes.
vxTMesh<double> CreateMesh(const vxSolidDefinition& solid)
{
    // The size matters only above a diagonal of 10000, where both bounds are 0.01. A solid of
    // 1000000 gets a tolerance of 1.
    const double size = GetBoundingBoxDiagonal(solid.GetBoundingBox());
    return CreatePartMesh(solid, {.chordTolerance = std::max(0.01, 1e-6 * size), .inset = 0.01});
}

/// The holder together with an arbor that the tool can't have any more.
vxHolderDefinition MergeArbor(const vxHolderDefinition& holder, const vxArborDefinition& arbor)
{
    vxTMesh<double> mesh = CreateMesh(arbor.GetSolid());
    // If only one of the two has triangles, its own solid is kept as it is; a mesh replaces the
    // solids only when there are two to join.
    if (mesh.GetNumberOfTriangles() == 0)
        return holder;
    const vxTMesh<double> holderMesh = CreateMesh(holder.GetSolid());
    if (holderMesh.GetNumberOfTriangles() == 0)
        return vxHolderDefinition(arbor.GetSolid());
    // Both meshes must have the same units before their triangles are joined.
    mesh.SetUnits(holderMesh.GetUnits());
    mesh.Append(holderMesh);
    return vxHolderDefinition(vxMeshSolidDefinition(mesh));
}

vxGenericTool MakeGenericTool(const vxCuttingPartDefinition& cuttingPart, const vxArborDefinition& arbor,
                              const vxHolderDefinition& holder, Units units)
{
    return vxGenericTool({{arbor, {}}, {holder, {}}, {cuttingPart, {}}}, units);
}

ToolPointer ListKind(auto& archive, const vxGenericExtrudedTool& tool)
{
    // This version has the same number for tools of any number of parts, which are those with an arbor.
    const bool mayBeGeneric = archive.GetVersion() == 921;
    // A file of version 800 or 921 has an arbor here, one of version 910 or 922 has none.
    const bool hasArbor = mayBeGeneric || (archive.GetVersion() >= 745 && archive.GetVersion() <= 899);

    const Units units = ExchangeUnits(archive, tool.GetUnits());
    const auto cuttingPart = Exchange(archive, tool.GetCuttingPart());
    // Without an arbor in the file this one only fills the variable, and neither of the returns
    // below uses it.
    const auto arbor = hasArbor ? Exchange(archive, tool.GetArbor()) : tool.GetArbor();
    const auto holder = Exchange(archive, tool.GetHolder());
    // In version 921 an arbor with an extent is the sign of a generic tool. Otherwise the tool is
    // an extruded one, and its arbor goes into the holder.
    if (mayBeGeneric && arbor.GetSolid().GetBoundingBox().IsInitialized())
        return Make<vxGenericTool>(archive, MakeGenericTool(cuttingPart, arbor, holder, units));
    return Make<vxGenericExtrudedTool>(archive, cuttingPart, hasArbor ? MergeArbor(holder, arbor) : holder, units);
}

// ---------------------------------------------------------------------------------------------------------------------

ToolPointer ListKind(RecordWriter& writer, const vxGenericTool& tool)
{
    // This order is part of the file format and must match the calls of ReadParts in the reading
    // overload. All four counts come before the first part.
    const std::array parts = {tool.GetArbors(), tool.GetHolders(), tool.GetCuttingParts(), tool.GetNonCuttingParts()};
    writer(tool.GetUnits());
    for (const vxGenericTool::Parts some : parts)
        writer(some.size());
    for (const vxGenericTool::Parts some : parts)
        for (const auto& [part, placement] : some)
        {
            Write(writer, part);
            writer(placement);
        }
    return {};
}

// The file doesn't say which role a part has; that follows from the group it stands in, so each
// group is read with its own Part. All groups are appended to the same list.
template <ToolParts::Part Part>
void ReadParts(RecordReader& reader, std::size_t count, std::vector<PlacedToolPart>& parts)
{
    for (; count > 0; --count)
    {
        const auto part = ReadPart<Part>(reader);
        parts.push_back({part, reader.Take<vxMatrix<double, 4, 4>>()});
    }
}

ToolPointer ListKind(RecordReader& reader, const vxGenericTool& /*tool*/)
{
    const Units units = ExchangeUnits(reader, measures::vxUnitsFactory::Metric);
    // Each count gets a statement of its own, because C++ doesn't fix the order in which the
    // arguments of a call are evaluated.
    const auto arbors = reader.Take<std::size_t>();
    const auto holders = reader.Take<std::size_t>();
    const auto cuttingParts = reader.Take<std::size_t>();
    const auto nonCuttingParts = reader.Take<std::size_t>();
    std::vector<PlacedToolPart> parts;
    ReadParts<ToolParts::Arbor>(reader, arbors, parts);
    ReadParts<ToolParts::Holder>(reader, holders, parts);
    ReadParts<ToolParts::CuttingPart>(reader, cuttingParts, parts);
    ReadParts<ToolParts::NonCuttingPart>(reader, nonCuttingParts, parts);
    return misc::MakeAutoPointer<vxGenericTool>(std::move(parts), units);
}

// ---------------------------------------------------------------------------------------------------------------------

ToolPointer ListKind(auto& archive, const vxWireTool& wire)
{
    // The type of the argument decides how many bytes are exchanged. Before version 1026 lengths
    // are floats, so 0.1 comes back as about 0.1000000015.
    const auto exchangeLength = [&](double length)
    { return archive.IsSince(1026) ? Exchange(archive, length) : Exchange(archive, static_cast<float>(length)); };
    const Units units = ExchangeUnits(archive, wire.GetUnits());
    const double diameter = exchangeLength(wire.GetDiameter());
    const double length = exchangeLength(wire.GetLength());
    // If the version has no flag, the left side is already true: nothing is exchanged and the flag
    // counts as set.
    const bool flag = !archive.IsSinceButNot921(599) || Exchange(archive, wire.GetFlag());
    return Make<vxWireTool>(archive, diameter, length, units, flag);
}

ToolPointer ListKind(auto& archive, const vxGenericSawingTool& saw)
{
    // Older files have nothing about such a saw, not even units, so nothing may be read and the
    // pattern itself is the result.
    if (!archive.IsSince(424))
        return saw.Copy();
    const Units units = ExchangeUnits(archive, saw.GetUnits());
    const double thickness = Exchange(archive, saw.GetBladeThickness());
    // The holder follows the thickness in the file. As this is the only exchange in the
    // expression, the order of evaluation can't disturb that.
    return Make<vxGenericSawingTool>(archive, SawBody{Exchange(archive, saw.GetHolder()), thickness, units});
}

ToolPointer ListKind(auto& archive, const vxChainSawTool& saw)
{
    const Units units = ExchangeUnits(archive, saw.GetUnits());
    if (!archive.IsSince(423))
        return saw.Copy();
    vxChainSawTool::Blade blade{};
    blade.cornerRadius = Exchange(archive, saw.GetCornerRadius());
    blade.noseMode = Exchange(archive, saw.GetNoseMode());
    blade.straightMode = Exchange(archive, saw.GetStraightMode());
    blade.width = Exchange(archive, saw.GetBladeWidth());
    // The thickness belongs to the body and not to the blade, but the file has it between the
    // width and the length of the blade.
    const double thickness = Exchange(archive, saw.GetBladeThickness());
    blade.length = Exchange(archive, saw.GetBladeLength());
    blade.straightLength = Exchange(archive, saw.GetStraightBladeLength());
    blade.upperWidth = Exchange(archive, saw.GetBladeUpperWidth());
    return Make<vxChainSawTool>(archive, SawBody{Exchange(archive, saw.GetHolder()), thickness, units}, blade);
}

ToolPointer ListKind(auto& archive, const vxOpticDiamondTool& diamond)
{
    if (!archive.IsSinceButNot921(877))
        return diamond.Copy();
    const Units units = ExchangeUnits(archive, diamond.GetUnits());
    // The fields are exchanged in place, so the copy must hold the tool's values beforehand: a
    // writer takes them from it and a reader overwrites them.
    vxOpticDiamondTool::Shape shape = diamond.GetShape();
    archive(shape.radius,
            shape.includedAngle,
            shape.clearanceType,
            shape.clearanceAngle,
            shape.rakeAngle,
            shape.tiltMode,
            shape.length,
            shape.width,
            shape.thickness);
    // Here the holder comes before the arbor, the reverse of vxGenericRevolvedTool.
    const auto holder = Exchange(archive, diamond.GetHolder());
    const auto arbor = Exchange(archive, diamond.GetArbor());
    return Make<vxOpticDiamondTool>(archive, holder, arbor, shape, units);
}

ToolPointer ListKind(auto& archive, const vxSpeedShapeTool& tool)
{
    if (!archive.IsSinceButNot921(877))
        return tool.Copy();
    const Units units = ExchangeUnits(archive, tool.GetUnits());
    vxSpeedShapeTool::Dimensions sizes = tool.GetDimensions();
    archive(sizes.A, sizes.B, sizes.C, sizes.D, sizes.E, sizes.F, sizes.G);
    // Tools from files before version 1073 get 2.2, whatever the pattern has.
    sizes.H = archive.IsSince(1073) ? Exchange(archive, sizes.H) : 2.2;
    const auto holder = Exchange(archive, tool.GetHolder());
    const auto arbor = Exchange(archive, tool.GetArbor());
    return Make<vxSpeedShapeTool>(archive, holder, arbor, sizes, units);
}

} // namespace

// An empty pointer means when reading that the tool is none of the kinds handled here. When
// writing it tells nothing, since the overload for vxGenericTool returns one after success too.
template <class Archive>
ToolPointer ListOtherTool(Archive& archive, const vxTool& tool)
{
    // The constraint sends typed tools to the second function. A new kind that passes it needs a
    // ListKind above.
    return VisitTool(
        tool,
        [&]<class Kind>(const Kind& known)
            requires(!std::derived_from<Kind, vxTypedRevolvedTool> && !std::derived_from<Kind, vxTypedExtrudedTool>)
        { return ListKind(archive, known); },
        [](const vxTool&) { return ToolPointer(); }); // which are none of them
}

// The body of the template is only here, so both archives need their instantiation for other files
// to link.
template ToolPointer ListOtherTool(RecordWriter&, const vxTool&);
template ToolPointer ListOtherTool(RecordReader&, const vxTool&);

} // namespace cadcam
