/*
 * Stores the drawn toolpath and reads it back in the forms that older versions used. ListOperation
 * names the fields once for both directions, so their order can't differ between reading and
 * writing. Points are widened to doubles in the file and narrowed again, block by block.
 * TakeGraphic picks the form by the version of the stream.
 */
#include <rovan/simulationfile/graphicrecords.h>

#include <algorithm>

namespace rovan
{
namespace
{

using cadcam::Record;
using cadcam::RecordReader;
using cadcam::RecordWriter;
using Graphic = vxToolPathGraphic<float>;
using OpKeeper = vxToolpathGraphicOpKeeper<float>;
using Point = OpKeeper::Point;
using WidePoint = cadcam::vxTPoint3d<double>;

constexpr std::size_t PointBlock = 1024;

void ListOperation(auto& archive, Record<OpKeeper> auto& operation)
{
    ListPoints(archive, *operation.GetPointsPtr());
    archive(*operation.GetColorMapPtr(),
            *operation.GetFeedMapPtr(),
            *operation.GetMoveMapPtr(),
            *operation.GetExtraSegmentMapPtr(),
            *operation.GetExtraPointMapPtr(),
            *operation.GetObjectInterferenceMapPtr());
    ListPoints(archive, *operation.GetToolAxVecPtr());
    const auto setNumber = [](OpKeeper& keeper, std::size_t number)
    { keeper.SetOperationNumber(static_cast<std::uint32_t>(number)); };
    archive(cadcam::Property(
        operation, [](const OpKeeper& keeper) { return std::size_t{keeper.GetOperationNumber()}; }, setNumber));
    // Streams of versions 387 to 496 have one more number here; it has to be skipped, or all that
    // follows would be read from the wrong place.
    archive.template Drop<std::size_t>(387, 496);
}

Graphic TakeLines(RecordReader& reader)
{
    return Graphic(reader.Take<std::list<coloredPolyLine>>(), measures::vxUnitsFactory::Metric);
}

Graphic TakeOneOperation(RecordReader& reader, Graphic::Units units)
{
    const auto points = misc::MakeAutoPointer<std::vector<Point>>();
    ListPoints(reader, *points);
    const auto colors = misc::MakeAutoPointer<std::map<std::size_t, OpKeeper::vxColor>>();
    reader(*colors);
    return Graphic(points, colors, units);
}

Graphic TakeGraphic(RecordReader& reader)
{
    // Version 100 has lines and no flag. Version 150 has a flag first: true means lines, false an
    // empty graphic. Version 200 has units and one operation, and from 387 on a count precedes the
    // operations. The order of the conditions matters, because taking the flag moves the reader
    // and may happen only for versions 121 to 166.
    if (!reader.IsSince(121) || (!reader.IsSince(167) && reader.Take<bool>()))
        return TakeLines(reader);
    if (!reader.IsSince(167))
        return Graphic(measures::vxUnitsFactory::Metric);
    const auto units = reader.Take<Graphic::Units>();
    if (!reader.IsSince(387))
        return TakeOneOperation(reader, units);
    Graphic graphic(units);
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
        graphic.AddOperation(reader.Take<OpKeeper>());
    return graphic;
}

} // namespace

void ListPoints(RecordWriter& writer, const std::vector<Point>& points)
{
    writer(std::uint64_t{points.size()});
    std::vector<WidePoint> block;
    for (std::size_t first = 0; first < points.size(); first += PointBlock)
    {
        // 2500 points go out as blocks of 1024, 1024 and 452, so the widened copy never needs room
        // for more than one block.
        const auto part = std::span(points).subspan(first, std::min(PointBlock, points.size() - first));
        block.resize(part.size());
        std::ranges::transform(part, block.begin(), [](const Point& point) { return WidePoint(point); });
        writer.WritePlain(std::span<const WidePoint>(block));
    }
}

void ListPoints(RecordReader& reader, std::vector<Point>& points)
{
    points.clear();
    std::vector<WidePoint> block;
    for (auto missing = reader.Take<std::size_t>(); missing > 0; missing -= block.size())
    {
        // Memory grows with the blocks that were read, not with the count in the file, so a wrong
        // count doesn't reserve room for all its points in advance.
        block.resize(std::min(PointBlock, missing));
        reader.ReadPlain(std::span(block));
        for (const WidePoint& point : block)
            points.push_back(static_cast<Point>(point));
    }
}

void Write(RecordWriter& writer, const coloredPolyLine& line)
{
    writer(line.polyLine.GetPoints(), line.color);
}

void Read(RecordReader& reader, coloredPolyLine& line)
{
    constexpr float SamePlace = 1e-12F; // squared
    auto& points = line.polyLine.GetPoints();
    points.clear();
    // The limit is a squared length, so it stands for a distance of 1e-6. After a point at x = 0,
    // one at 0.0000005 is dropped and one at 0.000002 is kept. Each is compared with the last
    // point kept, so many tiny steps still add up to a new point.
    for (const Point& point : reader.Take<std::vector<Point>>())
        if (points.empty() || GetSquaredLength(point - points.back()) > SamePlace)
            points.push_back(point);
    reader(line.color);
}

void Write(RecordWriter& writer, const OpKeeper& operation)
{
    ListOperation(writer, operation);
}

void Read(RecordReader& reader, OpKeeper& operation)
{
    // Starts from a fresh keeper, so that nothing it held before mixes with what is read.
    operation = OpKeeper();
    ListOperation(reader, operation);
    // The flags are cleared whatever the file says about them.
    for (auto& [index, color] : *operation.GetColorMapPtr())
        color.colorFlag = false;
}

void Write(RecordWriter& writer, const misc::vxAutoPointer<Graphic>& graphic)
{
    // TakeGraphic expects the units before the operations.
    writer(graphic->GetUnits(), *graphic->GetOperationsVectorPtr());
}

void Read(RecordReader& reader, misc::vxAutoPointer<Graphic>& graphic)
{
    graphic = misc::MakeAutoPointer<Graphic>(TakeGraphic(reader));
}

} // namespace rovan
