/*
 * Reads polylines in space and the knots of surfaces. Both take their values into vectors first
 * and change the target at the end, so a record that breaks off leaves it as it was.
 */
#include <cadcam/streams/gridrecords.h>

#include <cadcam/curves/appenddistinct.h>

namespace cadcam
{

void Read(RecordReader& reader, vx3dPolyLine<double>& polyLine)
{
    std::vector<vxTPoint3d<double>> points;
    for (auto missing = reader.Take<std::size_t>(); missing > 0; --missing)
        AppendDistinct(points, reader.Take<vxTPoint3d<double>>());
    polyLine = vx3dPolyLine<double>(std::move(points));
}

void Read(RecordReader& reader, vxUVKnotVectors& knots)
{
    const auto uCount = reader.Take<std::size_t>();
    const auto vCount = reader.Take<std::size_t>();
    // SetKnotCounts raises the error for a direction without knots, so no values are taken before
    // it.
    if (uCount == 0 || vCount == 0)
        return knots.SetKnotCounts(uCount, vCount);
    const auto take = [&reader](std::size_t count)
    {
        std::vector<double> values;
        for (; count > 0; --count)
            values.push_back(reader.Take<double>());
        return values;
    };
    // All knots of u stand before those of v.
    const std::vector<double> u = take(uCount);
    const std::vector<double> v = take(vCount);
    knots.SetKnotCounts(uCount, vCount);
    for (std::size_t index = 0; index < uCount; ++index)
        knots.SetUKnot(index, u[index]);
    for (std::size_t index = 0; index < vCount; ++index)
        knots.SetVKnot(index, v[index]);
}

} // namespace cadcam
