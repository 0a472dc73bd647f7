#include <engines/verifier/core/Field.h>

#include <algorithm>
#include <optional>

namespace verifier
{
Field::Field(const cadcam::vxTMesh<float>& stock, const cadcam::BoundingBox<Vector>& room, double cell)
    : m_lattice(room, cell),
      m_shape(stock, m_lattice),
      m_band(static_cast<float>(Band * cell)),
      m_tiles(m_lattice.GetTileCount())
{
    m_regions.reserve(m_tiles.size());
    for (std::size_t tile = 0; tile < m_tiles.size(); ++tile)
        m_regions.push_back(m_shape.GetRegion(tile));
}

Region Field::GetRegion(std::size_t tile) const noexcept
{
    return m_tiles[tile] ? Region::Surface : m_regions[tile];
}

Tile& Field::Open(std::size_t tile)
{
    if (!m_tiles[tile])
        m_tiles[tile] = std::make_unique<Tile>(m_shape, m_lattice.GetTile(tile), m_regions[tile]);
    return *m_tiles[tile];
}

void Field::Close(std::size_t tile) noexcept
{
    if (!m_tiles[tile] || !m_tiles[tile]->IsAir())
        return;
    m_tiles[tile].reset();
    m_regions[tile] = Region::Air;
}

void Field::Read(const Index& tile, const Index& first, const Index& last, std::span<float> depths,
                 std::span<std::uint32_t> causes) const
{
    const std::size_t number = m_lattice.GetNumber(tile);
    if (!m_tiles[number] && m_regions[number] != Region::Surface)
    {
        std::ranges::fill(depths, m_regions[number] == Region::Air ? -m_band : m_band);
        std::ranges::fill(causes, NoCause);
        return;
    }
    const std::optional<Tile> uncut =
        m_tiles[number] ? std::nullopt : std::optional<Tile>(std::in_place, m_shape, tile, Region::Surface);
    const Tile& source = uncut ? *uncut : *m_tiles[number];

    const std::array<int, 2> lineSize = {last[0] - first[0] + 1, (last[0] - first[0] + 1) * (last[1] - first[1] + 1)};
    constexpr int size = Block::Size;
    Block block;
    const auto copy = [&](const Index& place)
    {
        source.Read(place, m_band, block);
        Index from{};
        Index to{};
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            from[axis] = std::max(first[axis], place[axis] * size);
            to[axis] = std::min(last[axis], place[axis] * size + size - 1);
        }
        const auto copyVertex = [&](const Index& vertex)
        {
            const auto target = static_cast<std::size_t>((vertex[2] - first[2]) * lineSize[1] +
                                                         (vertex[1] - first[1]) * lineSize[0] + vertex[0] - first[0]);
            const auto origin =
                static_cast<std::size_t>((vertex[2] % size * size + vertex[1] % size) * size + vertex[0] % size);
            depths[target] = block.depths[origin];
            causes[target] = block.causes[origin];
        };
        ForEachIndex(from, to, copyVertex);
    };
    ForEachIndex(
        {first[0] / size, first[1] / size, first[2] / size}, {last[0] / size, last[1] / size, last[2] / size}, copy);
}

}
