/*
 * Writes and reads curves of the plane as a kind number followed by the values of that kind.
 * Writing goes from VisitGeometry to the WriteCurve overload for the concrete type; reading takes
 * the number in ReadCurve and switches on it. Lines and arcs have one ExchangeCurve for both
 * directions, so that the order of their values can't differ between them. Contours hold further
 * curves, so ReadCurve and ReadContour call each other and count the depth as they go.
 */
#include <cadcam/streams/curverecords.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/streams/exchange.h>

namespace cadcam
{
namespace
{

/// The numbers that files have.
enum class CurveKind : std::int32_t
{
    // These numbers stand in files, so none may change. 7 has no name here and is read as an
    // unknown geometric type.
    Point = 0,
    Line = 1,
    Arc = 2,
    Spline = 3,
    Contour = 4,
    PolyLine = 5,
    ClosedContour = 6,
    Ellipse = 8,
    Bezier = 9
};

// Kinds without a message of their own get the general one. This includes Point, which is what an
// empty pair of braces stands for, so callers pass {} when no particular kind is to blame.
[[noreturn]] void ThrowUnreadable(CurveKind kind)
{
    const auto getMessage = [&]
    {
        switch (kind)
        {
        case CurveKind::Spline:
            return u"Please define >> operator for spline.";
        case CurveKind::ClosedContour:
            return u"Please define >> operator for closed contour.";
        case CurveKind::Ellipse:
            return u"Please define >> operator for ellipse.";
        case CurveKind::Bezier:
            return u"Please setup a valid Bezier object.";
        default:
            return u"Unknown geometric type";
        }
    };
    throw misc::vxException(0, getMessage());
}

void CheckKind(CurveKind kind, CurveKind expected)
{
    if (kind != expected)
        throw misc::vxException(0, u"Geometry type is differs from expected geometry type");
}

/// A point as curves have it, with the number of its kind, too.
template <class T>
vxTPoint2d<T> ExchangePoint(auto& archive, const vxTPoint2d<T>& point)
{
    // When writing, Exchange returns what it was given, so the comparison can only fail when
    // reading.
    if (Exchange(archive, CurveKind::Point) != CurveKind::Point)
        ThrowUnreadable({});
    return Exchange(archive, point);
}

template <class T>
vx2dLine<T> ExchangeCurve(auto& archive, const vx2dLine<T>& line)
{
    const auto start = ExchangePoint(archive, line.GetStartPoint());
    const auto end = ExchangePoint(archive, line.GetEndPoint());
    return {start, end};
}

// The end points follow from the angles, but newer files have them as well, behind the sweep
// angle. Without them the arc is made from its four values alone.
template <class T>
vx2dArc<T> ExchangeCurve(auto& archive, const vx2dArc<T>& arc)
{
    const auto centre = ExchangePoint(archive, arc.GetCenter());
    const T radius = Exchange(archive, arc.GetRadius());
    const T startAngle = Exchange(archive, arc.GetStartAngle());
    const T sweepAngle = Exchange(archive, arc.GetSweepAngle());
    if (!archive.IsSinceButNot921(914))
        return {centre, radius, startAngle, sweepAngle};
    const auto start = ExchangePoint(archive, arc.GetStartPoint());
    const auto end = ExchangePoint(archive, arc.GetEndPoint());
    return {centre, radius, startAngle, sweepAngle, start, end};
}

template <class T>
void WriteCurve(RecordWriter& writer, const vx2dPoint<T>& point)
{
    // Writes no kind of its own, since ExchangePoint already puts the number before the
    // coordinates.
    ExchangePoint(writer, point.GetPoint());
}

template <class T>
void WriteCurve(RecordWriter& writer, const vx2dLine<T>& line)
{
    // Stands outside ExchangeCurve because ReadCurve has to take the number before it knows which
    // values follow.
    writer(CurveKind::Line);
    ExchangeCurve(writer, line);
}

template <class T>
void WriteCurve(RecordWriter& writer, const vx2dArc<T>& arc)
{
    writer(CurveKind::Arc);
    ExchangeCurve(writer, arc);
}

template <class T>
void WriteCurve(RecordWriter& writer, const vx2dPolyLine<T>& polyLine)
{
    writer(CurveKind::PolyLine, polyLine.GetPoints().size());
    for (const auto& point : polyLine.GetPoints())
        ExchangePoint(writer, point);
}

template <class T>
void WriteCurve(RecordWriter& writer, const vx2dContour<T>& contour)
{
    writer(CurveKind::Contour, contour.GetElements());
}

template <class T>
vx2dPolyLine<T> ReadPolyLine(RecordReader& reader)
{
    // Before version 392 the count is one less than the points: 4 lines have 5 points. A count of
    // 0 stays 0, as an empty polyline has no first point either.
    auto missing = reader.Take<std::size_t>();
    if (!reader.IsSince(392) && missing > 0) // which counted its lines
        ++missing;
    // Grows with the points that are really read, so a wrong count in a damaged file reserves no
    // memory beforehand.
    std::vector<vxTPoint2d<T>> points;
    for (; missing > 0; --missing)
        AppendDistinct(points, ExchangePoint(reader, vxTPoint2d<T>()));
    return vx2dPolyLine<T>(std::move(points));
}

/// @param depth how many contours hold this one
template <class T>
misc::vxAutoPointer<vx2dGeometry<T>> ReadCurve(RecordReader& reader, int depth);

template <class T>
vx2dContour<T> ReadContour(RecordReader& reader, int depth)
{
    // The outermost contour has depth 0, so 1001 levels are read and the next one throws. Each
    // level is a further recursion, and the limit keeps a damaged file from using up the stack.
    constexpr int DeepestOutline = 1000;
    if (depth > DeepestOutline)
        ThrowUnreadable({});
    vx2dContour<T> contour;
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
        contour.PushBack(ReadCurve<T>(reader, depth + 1));
    return contour;
}

template <class T>
misc::vxAutoPointer<vx2dGeometry<T>> ReadCurve(RecordReader& reader, int depth)
{
    const auto kind = reader.Take<CurveKind>();
    switch (kind)
    {
    case CurveKind::Point:
        // The kind has been taken above, so only the coordinates are left. ExchangePoint would
        // expect a second number here.
        return misc::MakeAutoPointer<vx2dPoint<T>>(reader.Take<vxTPoint2d<T>>());
    case CurveKind::Line:
        // The empty line only selects the overload; the reader ignores its values.
        return misc::MakeAutoPointer<vx2dLine<T>>(ExchangeCurve(reader, vx2dLine<T>()));
    case CurveKind::Arc:
        return misc::MakeAutoPointer<vx2dArc<T>>(ExchangeCurve(reader, vx2dArc<T>()));
    case CurveKind::Contour:
        return misc::MakeAutoPointer<vx2dContour<T>>(ReadContour<T>(reader, depth));
    case CurveKind::PolyLine:
        return misc::MakeAutoPointer<vx2dPolyLine<T>>(ReadPolyLine<T>(reader));
    default:
        ThrowUnreadable(kind);
    }
}

} // namespace

template <class T>
void Write(RecordWriter& writer, const misc::vxAutoPointer<vx2dGeometry<T>>& curve)
{
    // There is no number for a missing curve, so the pointer has to hold one.
    VisitGeometry(std::as_const(*curve), [&](const auto& known) { WriteCurve(writer, known); });
}

template <class T>
void Write(RecordWriter& writer, const vx2dContour<T>& contour)
{
    WriteCurve(writer, contour);
}

template <class T>
void Write(RecordWriter& writer, const vx2dPolyLine<T>& polyLine)
{
    WriteCurve(writer, polyLine);
}

template <class T>
void Read(RecordReader& reader, misc::vxAutoPointer<vx2dGeometry<T>>& curve)
{
    curve = ReadCurve<T>(reader, 0);
}

template <class T>
void Read(RecordReader& reader, vx2dContour<T>& contour)
{
    // Only number 4 passes; a closed contour, number 6, is refused here with the message about the
    // expected type.
    CheckKind(reader.Take<CurveKind>(), CurveKind::Contour);
    // Assigned once everything is read, so the contour keeps its old content when reading throws.
    contour = ReadContour<T>(reader, 0);
}

template <class T>
void Read(RecordReader& reader, vx2dPolyLine<T>& polyLine)
{
    // Before version 49 a polyline has no kind number, its count is an unsigned and its points
    // come without their kind. That count is of points, so nothing is added to it as in
    // ReadPolyLine.
    if (reader.IsSince(49))
    {
        CheckKind(reader.Take<CurveKind>(), CurveKind::PolyLine);
        polyLine = ReadPolyLine<T>(reader);
        return;
    }
    std::vector<vxTPoint2d<T>> points;
    for (auto missing = reader.Take<unsigned>(); missing > 0; --missing)
        AppendDistinct(points, reader.Take<vxTPoint2d<T>>());
    polyLine = vx2dPolyLine<T>(std::move(points));
}

// The templates are defined only here, so these instantiations, which the header declares as
// extern, are what other sources link to. Another coordinate type needs its lines in both places.
template void Write(RecordWriter&, const misc::vxAutoPointer<vx2dGeometry<float>>&);
template void Write(RecordWriter&, const misc::vxAutoPointer<vx2dGeometry<double>>&);
template void Write(RecordWriter&, const vx2dContour<float>&);
template void Write(RecordWriter&, const vx2dContour<double>&);
template void Write(RecordWriter&, const vx2dPolyLine<float>&);
template void Write(RecordWriter&, const vx2dPolyLine<double>&);
template void Read(RecordReader&, misc::vxAutoPointer<vx2dGeometry<float>>&);
template void Read(RecordReader&, misc::vxAutoPointer<vx2dGeometry<double>>&);
template void Read(RecordReader&, vx2dContour<float>&);
template void Read(RecordReader&, vx2dContour<double>&);
template void Read(RecordReader&, vx2dPolyLine<float>&);
template void Read(RecordReader&, vx2dPolyLine<double>&);

} // namespace cadcam
