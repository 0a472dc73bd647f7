#include <engines/verifier/core/Field.h>

namespace verifier
{
Field::Field(const cadcam::vxTMesh<float>& stock, const cadcam::BoundingBox<Vector>& room, double cell)
    : m_lattice(room, cell),
      m_shape(stock, m_lattice),
      m_band(static_cast<float>(Band * cell)),
      m_tiles(m_lattice.GetTileCount()),
      m_lastChanges(m_tiles.size())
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

void Field::Close(std::size_t tile, std::uint32_t change) noexcept
{
    if (change != 0)
        m_lastChanges[tile] = change;
    if (!m_tiles[tile] || !m_tiles[tile]->IsAir())
        return;
    m_tiles[tile].reset();
    m_regions[tile] = Region::Air;
}

Field::Reader::Reader(const Field& field, const Index& tile) : m_band(field.m_band)
{
    const std::size_t number = field.m_lattice.GetNumber(tile);
    m_tile = field.m_tiles[number].get();
    if (m_tile == nullptr)
        m_tile = &m_uncut.emplace(field.m_shape, tile, field.m_regions[number]);
}

void Field::Reader::Read(const Index& block, Block& copy) const
{
    m_tile->Read(block, m_band, copy);
}

}
