/*
 * Keeps what is left of the stock in tiles that are made when they are first opened; until then, a
 * region tells what the tile is as a whole. To change a tile, a caller opens it, writes to it and
 * closes it with the number of the change, and Close frees it if nothing but air is left. During a
 * trial, Open first sets the old state aside, so that TakeBackTrial can restore it. Save writes
 * the uncut stock and SaveTiles the changed tiles, so LoadTiles needs a field built from what Save
 * wrote.
 */
#include <engines/verifier/core/Field.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

constexpr double FarAway = 1e9; ///< no coordinate lies there

/// In files.
enum class TileState : std::uint8_t
{
    // Both values are written to files, so they have to stay as they are. LoadTiles takes Stored
    // for the highest.
    Air,
    Stored
};

std::vector<StockShape::Corners> ReadTriangles(BinaryReader& file)
{
    std::vector<StockShape::Corners> triangles = file.ReadList<StockShape::Corners>();
    // The comparison is false for NaN and infinity, too, so only finite corners pass.
    for (const StockShape::Corners& corners : triangles)
        for (const Vector& corner : corners)
            for (const auto axis : cadcam::Axes<Vector>)
                BinaryReader::Require(std::abs(corner.*axis) < FarAway);
    return triangles;
}

} // namespace

Field::Room Field::ReadRoom(BinaryReader& file)
{
    const auto room = file.Read<Room>();
    for (const auto axis : cadcam::Axes<Vector>)
        BinaryReader::Require(std::abs(room.box.min.*axis) < FarAway && std::abs(room.box.max.*axis) < FarAway);
    return room;
}

// Members are set up in the order of the class: the shape needs the lattice, and m_lastChanges the
// size of m_tiles. Tiles start out null and unchanged.
Field::Field(const cadcam::vxTMesh<float>& stock, const cadcam::BoundingBox<Vector>& room, double cell)
    : m_room{room, cell},
      m_lattice(room, cell),
      m_shape(std::make_shared<const StockShape>(stock, m_lattice)),
      m_band(static_cast<float>(Band * cell)),
      m_tiles(m_lattice.GetTileCount()),
      m_lastChanges(m_tiles.size())
{
    FindRegions();
}

Field::Field(const Room& room, const std::vector<StockShape::Corners>& triangles)
    : m_room(room),
      m_lattice(room.box, room.cell),
      m_shape(std::make_shared<const StockShape>(triangles, m_lattice)),
      m_band(static_cast<float>(Band * room.cell)),
      m_tiles(m_lattice.GetTileCount()),
      m_lastChanges(m_tiles.size())
{
    FindRegions();
}

// Shares the shape but has no tiles yet; Copy adds them. The regions are taken over, not found
// again, because Close and LoadTiles turn some of them to air.
Field::Field(const Field& origin, const std::shared_ptr<const StockShape>& shape)
    : m_room(origin.m_room),
      m_lattice(origin.m_lattice),
      m_shape(shape),
      m_band(origin.m_band),
      m_tiles(origin.m_tiles.size()),
      m_regions(origin.m_regions)
{
    m_lastChanges.reserve(m_tiles.size());
    // Here it only matters whether a tile was changed: 0 stays 0, while 7 becomes 1, so that
    // SaveTiles still writes the tile.
    for (const std::uint32_t change : origin.m_lastChanges)
        m_lastChanges.push_back(change == 0 ? 0 : 1);
}

Field::Field(BinaryReader& file) : Field{ReadRoom(file), ReadTriangles(file)} {} // braces keep the order

void Field::Save(BinaryWriter& file) const
{
    file.Write(m_room);
    std::vector<StockShape::Corners> triangles;
    for (const Facet& facet : m_shape->GetFacets())
        triangles.push_back(facet.GetCorners());
    file.WriteList(triangles);
}

void Field::FindRegions()
{
    // This appends, so it may run only once, when m_tiles has its size.
    m_regions.reserve(m_tiles.size());
    for (std::size_t tile = 0; tile < m_tiles.size(); ++tile)
        m_regions.push_back(m_shape->GetRegion(tile));
}

void Field::SaveTiles(BinaryWriter& file) const
{
    file.Write(
        static_cast<std::uint64_t>(std::ranges::count_if(m_lastChanges, [](auto change) { return change != 0; })));
    for (std::size_t number = 0; number < m_tiles.size(); ++number)
    {
        if (m_lastChanges[number] == 0)
            continue;
        file.Write(std::uint64_t{number});
        // A changed tile that is null is written as air, whatever its region says.
        file.Write(m_tiles[number] ? TileState::Stored : TileState::Air);
        if (m_tiles[number])
            m_tiles[number]->Save(file, m_band);
    }
}

void Field::LoadTiles(BinaryReader& file, std::uint32_t moveCount)
{
    const std::size_t facetCount = m_shape->GetFacets().size();
    // A cause from the stock must name an existing facet, any other a known move: with a moveCount
    // of 5, move 5 passes and 6 fails.
    const auto isKnown = [&](std::uint32_t cause)
    { return (cause & StockCause) != 0 ? (cause & ~StockCause) < facetCount : cause <= moveCount; };
    for (auto left = file.Read<std::uint64_t>(); left > 0; --left)
    {
        const auto number = file.Read<std::uint64_t>();
        // A tile may come only once: the 1 set below makes a second entry fail.
        BinaryReader::Require(number < m_tiles.size() && m_lastChanges[number] == 0);
        m_lastChanges[number] = 1;
        const auto state = file.Read<std::uint8_t>();
        BinaryReader::Require(state <= static_cast<std::uint8_t>(TileState::Stored));
        if (static_cast<TileState>(state) == TileState::Air)
            m_regions[number] = Region::Air;
        else
            Open(number).Load(file, m_band, isKnown);
    }
}

Region Field::GetRegion(std::size_t tile) const noexcept
{
    // An opened tile counts as surface even if nothing has been cut from it.
    return m_tiles[tile] ? Region::Surface : m_regions[tile];
}

Tile& Field::Open(std::size_t tile)
{
    // This must come first: the trial then shares the old tile, so the copy below is what gets
    // changed. Opening it again in the same trial makes no further copy.
    if (m_trial)
        Remember(tile);
    if (!m_tiles[tile])
        m_tiles[tile] = MakeUnopened(tile);
    else if (m_tiles[tile].IsShared())
        m_tiles[tile] = misc::MakeAutoPointer<Tile>(*m_tiles[tile]);
    return *m_tiles[tile];
}

void Field::Close(std::size_t tile, std::uint32_t change) noexcept
{
    // With 0 the old number stays, but an empty tile is still freed.
    if (change != 0)
        m_lastChanges[tile] = change;
    if (!m_tiles[tile] || !m_tiles[tile]->IsAir())
        return;
    m_tiles[tile] = nullptr;
    m_regions[tile] = Region::Air;
}

void Field::Remember(std::size_t tile)
{
    // The lock guards only the insertion. Entries of a map stay in place when others are added, so
    // this one can be filled without it.
    std::unique_lock lock(m_trial->mutex);
    const auto [entry, isNew] = m_trial->tiles.try_emplace(tile);
    lock.unlock(); // nobody else opens this tile
    if (!isNew)
        return;
    OldTile& old = entry->second;
    old.region = m_regions[tile];
    old.lastChange = m_lastChanges[tile];
    old.tile = m_tiles[tile]; // so that Open makes another one
}

void Field::TakeBackTrial(std::uint32_t change)
{
    // Leaves m_trial null, so that Open below doesn't remember anything.
    const std::unique_ptr<Trial> trial = std::move(m_trial);
    for (auto& [number, old] : trial->tiles)
    {
        // Opened but not changed, so there is nothing to restore. This relies on each change
        // having a number that the tile didn't have before.
        if (m_lastChanges[number] == old.lastChange)
            continue;
        m_tiles[number] = std::move(old.tile);
        m_regions[number] = old.region;
        if (m_regions[number] != Region::Air)
            static_cast<void>(Open(number)); // one that has been changed but isn't there counts as air
        // Not the old number, since the content has changed once more.
        m_lastChanges[number] = change;
    }
}

Field Field::MakeUncut(const cadcam::BoundingBox<Vector>& room, double cell) const
{
    cadcam::BoundingBox<Vector> column = room; // sides are found by looking up and down
    column.Inflate(Lattice::TileSize * cell * Vector{1, 1, 1});
    std::vector<StockShape::Corners> triangles;
    for (const Facet& facet : m_shape->GetFacets())
    {
        // Height is left out on purpose: a facet far above or below the room still counts. Facets
        // are kept whole, even if they only touch the column.
        const cadcam::BoundingBox<Vector>& box = facet.GetBox();
        if (box.min.x <= column.max.x && box.max.x >= column.min.x && box.min.y <= column.max.y &&
            box.max.y >= column.min.y)
            triangles.push_back(facet.GetCorners());
    }
    return {Room{room, cell}, triangles};
}

Field Field::Copy(std::span<const std::uint32_t> numbers) const
{
    Field copy(*this, m_shape);
    const auto renumber = [&](Block& block)
    {
        // A move 3 becomes numbers[3], so the list must reach up to the highest move in use. Facet
        // numbers stay valid because the shape is shared.
        for (std::uint32_t& cause : block.causes)
            if (cause != NoCause && (cause & StockCause) == 0)
                cause = numbers[cause];
    };
    for (std::size_t number = 0; number < m_tiles.size(); ++number)
        if (m_tiles[number])
            m_tiles[number]->CopyTo(copy.Open(number), m_band, renumber);
    return copy;
}

std::vector<std::uint32_t> Field::FindCauses() const
{
    std::vector<std::uint32_t> causes;
    for (const misc::vxAutoPointer<Tile>& tile : m_tiles)
        if (tile)
            tile->AppendCauses(causes);
    return causes;
}

void Field::AddMaterial(const Field& other, std::uint32_t firstMove, std::uint32_t change)
{
    for (std::size_t number = 0; number < m_tiles.size(); ++number)
    {
        if (other.GetRegion(number) == Region::Air)
            continue;
        // Both fields must have the same lattice, as one number stands for the same tile in both.
        const Reader reader(other, m_lattice.GetTile(number));
        Tile& tile = Open(number);
        bool hasChanged = false;
        const auto add = [&](const Index& place)
        {
            Block added;
            reader.Read(place, added);
            if (std::ranges::none_of(added.depths, [](float depth) { return depth > 0; }))
                return;
            Block block;
            // Blocks are written as a whole, so vertices that gain nothing need their old values.
            tile.Read(place, m_band, block);
            for (std::size_t i = 0; i < Block::VertexCount; ++i)
            {
                if (added.depths[i] <= 0)
                    continue;
                // An added depth of 0.3 replaces -0.2, and also a greater one; an added -0.1
                // changes nothing.
                block.depths[i] = added.depths[i];
                const std::uint32_t cause = added.causes[i];
                // With a firstMove of 10, move 3 becomes 13.
                block.causes[i] = cause == NoCause || (cause & StockCause) != 0 ? cause : cause + firstMove;
            }
            tile.Write(place, m_band, block);
            hasChanged = true;
        };
        constexpr int last = Lattice::TileBlocks - 1;
        ForEachIndex({0, 0, 0}, {last, last, last}, add);
        Close(number, hasChanged ? change : 0);
    }
}

Field::Reader::Reader(const Field& field, const Index& tile) : m_band(field.m_band)
{
    // A tile that isn't open is built within the reader, and the field keeps none. As m_tile may
    // then point into m_uncut, a reader has to stay where it was made.
    const std::size_t number = field.m_lattice.GetNumber(tile);
    m_tile = field.m_tiles[number].Get();
    if (m_tile == nullptr)
        m_tile = &m_uncut.emplace(*field.m_shape, tile, field.m_regions[number], *field.m_pool);
}

void Field::Reader::Read(const Index& block, Block& copy) const
{
    m_tile->Read(block, m_band, copy);
}

}
