/*
 * Exchanges the turning inserts with files, with the same functions for writing and reading.
 * ListInsert first asks whether the version has any values for the kind, then VisitTool finds the
 * concrete type and its ListKind goes through the values in file order, the common ones from
 * ExchangeHead or ExchangeBody mostly first. When reading, Make builds the new insert from them;
 * when writing, it gives an empty pointer.
 */
#include <cadcam/streams/curverecords.h>
#include <cadcam/streams/partrecords.h>
#include <cadcam/streams/toolkindrecords.h>
#include <cadcam/tools/queries/visittool.h>

namespace cadcam
{
namespace
{

using ToolPointer = misc::vxAutoPointer<vxTool>;

/// What all typed inserts have before what is particular to their kind.
InsertBody ExchangeHead(auto& archive, const vxTypedExtrudedTool& insert)
{
    // The dropped values keep their types and places among the others, because the reader has to
    // step over them to reach what follows.
    archive.template Drop<int>(0, 746); // the units, which are the holder's
    const double thickness = Exchange(archive, insert.GetThickness());
    archive.template Drop<double>(0, 716);
    archive.template Drop<bool>(0, 716);
    archive.template Drop<int>(0, 716);
    archive.template Drop<int>(0, 716);
    // Where the file has no holder, the one of the given insert is used.
    const auto holder = archive.IsSinceButNot921(648) ? Exchange(archive, insert.GetHolder()) : insert.GetHolder();
    return {holder, thickness};
}

// Grooving and contour inserts lack this further value, so they don't come through here.
InsertBody ExchangeBody(auto& archive, const vxTypedExtrudedTool& insert)
{
    const InsertBody body = ExchangeHead(archive, insert);
    archive.template Drop<double>(0, 915);
    return body;
}

template <OneOf<vxTriangleTurningTool, vxSquareTurningTool, vxPentagonalTurningTool, vxOctagonalTurningTool,
                vxHexagonalTurningTool>
              Kind>
ToolPointer ListKind(auto& archive, const Kind& insert)
{
    const InsertBody body = ExchangeBody(archive, insert);
    vxRegularTurningTool::Sizes sizes{};
    sizes.cornerRadius = Exchange(archive, insert.GetCornerRadius());
    sizes.inscribedCircleDiameter = Exchange(archive, insert.GetInscribedCircleDiameter());
    return Make<Kind>(archive, body, sizes);
}

ToolPointer ListKind(auto& archive, const vxDiamondTurningTool& insert)
{
    const InsertBody body = ExchangeBody(archive, insert);
    vxDiamondTurningTool::Sizes sizes{};
    sizes.cornerRadius = Exchange(archive, insert.GetCornerRadius());
    sizes.inscribedCircleDiameter = Exchange(archive, insert.GetInscribedCircleDiameter());
    sizes.formAngle = Exchange(archive, insert.GetFormAngle());
    return Make<vxDiamondTurningTool>(archive, body, sizes);
}

// The form angle comes before the width here, while the diamond has its angle last.
ToolPointer ListKind(auto& archive, const vxParallelogramTurningTool& insert)
{
    const InsertBody body = ExchangeBody(archive, insert);
    vxParallelogramTurningTool::Sizes sizes{};
    sizes.cornerRadius = Exchange(archive, insert.GetCornerRadius());
    sizes.formAngle = Exchange(archive, insert.GetFormAngle());
    sizes.width = Exchange(archive, insert.GetWidth());
    sizes.cuttingEdgeLength = Exchange(archive, insert.GetCuttingEdgeLength());
    return Make<vxParallelogramTurningTool>(archive, body, sizes);
}

ToolPointer ListKind(auto& archive, const vxRoundTurningTool& insert)
{
    // A statement of its own, since the order in which arguments are evaluated isn't fixed and the
    // diameter could otherwise be taken before the body.
    const InsertBody body = ExchangeBody(archive, insert);
    return Make<vxRoundTurningTool>(archive, body, Exchange(archive, insert.GetDiameter()));
}

ToolPointer ListKind(auto& archive, const vxGrooveTurningTool& tool)
{
    const InsertBody body = ExchangeHead(archive, tool);
    // A copy that the reader fills and the writer only reads from. Fields that aren't listed keep
    // the values of the given tool.
    GrooveInsert insert = tool.GetInsert();
    archive(insert.grooveType, insert.cornerRadius, insert.A, insert.B, insert.C, insert.D, insert.E);
    return Make<vxGrooveTurningTool>(archive, body, insert);
}

ToolPointer ListKind(auto& archive, const vxContourTurningTool& insert)
{
    // Starts with the outline and has none of the dropped values. Versions 915 to 918 have no
    // holder, so it comes from the given insert.
    const auto outline = Exchange(archive, insert.GetContour());
    const double thickness = Exchange(archive, insert.GetThickness());
    const auto holder = archive.IsSinceButNot921(919) ? Exchange(archive, insert.GetHolder()) : insert.GetHolder();
    return Make<vxContourTurningTool>(archive, InsertBody{holder, thickness}, outline);
}

/// From which version on files have more of an insert than its kind.
std::uint32_t GetFirstVersion(const vxTypedExtrudedTool& insert)
{
    // Version 600, for example, has the values of a triangle but not yet those of a square.
    const std::size_t kind = insert.GetKindIndex();
    if (kind == ToolKinds::IndexOf<vxTriangleTurningTool>)
        return 595;
    return kind == ToolKinds::IndexOf<vxContourTurningTool> ? 915 : 601;
}

} // namespace

template <class Archive>
ToolPointer ListInsert(Archive& archive, const vxTypedExtrudedTool& insert)
{
    // Nothing is taken or written here, so the record ends with its kind and the given insert
    // stands for the values.
    if (!archive.IsSinceButNot921(GetFirstVersion(insert)))
        return insert.Copy();
    return VisitTool(
        insert,
        [&]<std::derived_from<vxTypedExtrudedTool> Kind>(const Kind& known) { return ListKind(archive, known); },
        [](const vxTool&) { return ToolPointer(); }); // which are none of them
}

template ToolPointer ListInsert(RecordWriter&, const vxTypedExtrudedTool&);
template ToolPointer ListInsert(RecordReader&, const vxTypedExtrudedTool&);

} // namespace cadcam
