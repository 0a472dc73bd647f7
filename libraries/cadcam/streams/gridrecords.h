#pragma once

#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/streams/RecordReader.h>
#include <cadcam/values/vxGridMatrix.h>
#include <cadcam/values/vxUVKnotVectors.h>

#include <misc/numbers/vxTVector3.h>

/// Grids and knots of surfaces in binary files, and small records beside them. All but coordinate systems are only
/// read.
namespace cadcam
{

/// Four values that belong together.
struct GridRecord
{
    double first = 0;
    double second = 0;
    double third = 0;
    double fourth = 0;

    bool operator==(const GridRecord&) const = default;
};

void ListFields(auto& archive, Record<GridRecord> auto& record)
{
    archive(record.first, record.second, record.third, record.fourth);
}

/// Files have them in another order.
struct FlagsRecord
{
    bool first = false;
    bool second = false;
    bool third = false;
    bool fourth = false;

    bool operator==(const FlagsRecord&) const = default;
};

void ListFields(auto& archive, Record<FlagsRecord> auto& flags)
{
    archive(flags.third, flags.first, flags.fourth, flags.second);
}

struct CoordSystemRecord
{
    using Vector = mathdef::vxTVector3<double>;

    Vector origin;
    Vector i;
    Vector j;
    Vector k;
};

void ListFields(auto& archive, Record<CoordSystemRecord> auto& system)
{
    for (auto* vector : {&system.origin, &system.i, &system.j, &system.k})
        archive(vector->x, vector->y, vector->z);
}

/// Points in the place of the one before are dropped.
void Read(RecordReader& reader, vx3dPolyLine<double>& polyLine);

/// @throws vxcadcamException NoSize for a grid without rows or columns
template <class T>
void Read(RecordReader& reader, vxGridMatrix<T>& grid)
{
    const auto rows = reader.Take<std::size_t>();
    const auto columns = reader.Take<std::size_t>();
    if (rows == 0 || columns == 0)
        return grid.SetSize(rows, columns);
    std::vector<T> values; // so many as there are, whatever a damaged file says
    for (std::size_t row = 0; row < rows; ++row)
        for (std::size_t column = 0; column < columns; ++column)
            values.push_back(reader.Take<T>());
    grid.SetSize(rows, columns);
    for (std::size_t row = 0; row < rows; ++row)
        std::copy_n(values.begin() + static_cast<std::ptrdiff_t>(row * columns), columns, grid.GetRow(row).begin());
}

/// @throws vxcadcamException 2252 when there are no knots in a direction
void Read(RecordReader& reader, vxUVKnotVectors& knots);

} // namespace cadcam
