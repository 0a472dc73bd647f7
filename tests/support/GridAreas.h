#pragma once

#include <cadcam/curves/vx2dPolyLine.h>

#include <cmath>
#include <cstdint>
#include <map>
#include <random>
#include <utility>
#include <vector>

namespace tests
{

/// Outlines with holes, islands in them, and so on, none of which touch.
struct GridArea
{
    std::vector<cadcam::vx2dPolyLine<double>> outlines;
    double area;
};

namespace gridarea
{

using Cells = std::vector<std::vector<int>>;
using Corner = std::pair<int, int>;

/// Filled at random, within an empty margin. No two filled cells, nor two empty ones, touch only at a corner.
inline Cells MakeCells(std::mt19937& random)
{
    const std::size_t size = 4 + random() % 12;
    const std::size_t share = 40 + random() % 55;
    Cells cells(size + 2, std::vector<int>(size + 2));
    for (std::size_t x = 1; x <= size; ++x)
        for (std::size_t y = 1; y <= size; ++y)
            cells[x][y] = random() % 100 < share;
    for (bool isChanged = true; isChanged;)
    {
        isChanged = false;
        for (std::size_t x = 1; x < size; ++x)
            for (std::size_t y = 1; y < size; ++y)
                if (cells[x][y] == cells[x + 1][y + 1] && cells[x + 1][y] == cells[x][y + 1] &&
                    cells[x][y] != cells[x + 1][y])
                    cells[x][y] = cells[x + 1][y] = cells[x][y + 1] = cells[x + 1][y + 1] = isChanged = true;
    }
    return cells;
}

/// Where the sides between filled and empty cells lead, with the filled ones on their left.
inline std::map<Corner, Corner> GetSides(const Cells& cells)
{
    std::map<Corner, Corner> sides;
    for (std::size_t column = 1; column + 1 < cells.size(); ++column)
        for (std::size_t row = 1; row + 1 < cells.size(); ++row)
        {
            if (!cells[column][row])
                continue;
            const int x = static_cast<int>(column);
            const int y = static_cast<int>(row);
            if (!cells[column][row - 1])
                sides[{x, y}] = {x + 1, y};
            if (!cells[column + 1][row])
                sides[{x + 1, y}] = {x + 1, y + 1};
            if (!cells[column][row + 1])
                sides[{x + 1, y + 1}] = {x, y + 1};
            if (!cells[column - 1][row])
                sides[{x, y + 1}] = {x, y};
        }
    return sides;
}

} // namespace gridarea

/// Outlines along the sides of random cells, so that many points lie in line. The same ones for the same seed.
/// @param angle by which they are turned, in radians. Rounding then puts most points a trace beside their lines.
inline GridArea MakeGridArea(std::uint32_t seed, double angle)
{
    std::mt19937 random(seed);
    const gridarea::Cells cells = gridarea::MakeCells(random);
    GridArea result{{}, 0};
    for (const std::vector<int>& column : cells)
        for (const int isFilled : column)
            result.area += isFilled;

    const auto place = [&](const gridarea::Corner& corner) -> cadcam::vxTPoint2d<double>
    {
        return {std::cos(angle) * corner.first - std::sin(angle) * corner.second,
                std::sin(angle) * corner.first + std::cos(angle) * corner.second};
    };
    for (auto sides = gridarea::GetSides(cells); !sides.empty();)
    {
        std::vector<cadcam::vxTPoint2d<double>> points = {place(sides.begin()->first)};
        for (auto side = sides.begin(); side != sides.end();)
        {
            const gridarea::Corner end = side->second;
            points.push_back(place(end));
            sides.erase(side);
            side = sides.find(end);
        }
        result.outlines.emplace_back(std::move(points));
    }
    return result;
}

} // namespace tests
