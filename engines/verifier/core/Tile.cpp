/*
 * Keeps one number per block of a tile: air, material, uncut, or FirstStored plus the block's
 * place in the pool. Reading turns that number back into depths and causes, taking uncut blocks
 * from the shape. Writing goes the other way and stores a block only if some of its surface lies
 * within the band. SetPlace keeps the count of air blocks in step with the numbers, so asking
 * whether the whole tile is air needs no loop.
 */
#include <engines/verifier/core/Tile.h>

#include <algorithm>

namespace verifier
{

Tile::Tile(const StockShape& shape, const Index& place, Region region, BlockPool& pool)
    : m_shape(shape), m_place(place), m_blocks(pool)
{
    const auto getState = [](Region part) -> std::uint16_t
    {
        return part == Region::Air ? Air : part == Region::Material ? Material : Uncut;
    };
    // Only a tile near the surface has to ask the shape about its blocks one by one; in any other,
    // all blocks share the tile's own state.
    if (region == Region::Surface)
        std::ranges::transform(shape.GetBlockRegions(place), m_places.begin(), getState);
    else
        m_places.fill(getState(region));
    // SetPlace only adds differences to this count, so it has to be right from the start.
    m_airCount = static_cast<std::size_t>(std::ranges::count(m_places, Air));
}

// Both ends are included. A range whose last lies before its first along an axis counts as air.
bool Tile::IsAir(const Index& first, const Index& last) const noexcept
{
    for (int z = first[2]; z <= last[2]; ++z)
        for (int y = first[1]; y <= last[1]; ++y)
            for (int x = first[0]; x <= last[0]; ++x)
                if (!IsAir(Lattice::GetBlockNumber({x, y, z})))
                    return false;
    return true;
}

void Tile::Read(const Index& block, float band, Block& copy) const
{
    const std::uint32_t place = m_places[Lattice::GetBlockNumber(block)];
    if (place >= FirstStored)
        m_blocks.Read(place - FirstStored, band, copy);
    else if (place == Uncut)
        m_shape.Fill(m_place, block, copy);
    else
    {
        // Vertices of whole blocks get the depth at which the band cuts off, which is what Write
        // recognises when it turns such a block back into a single number.
        copy.depths.fill(place == Material ? band : -band);
        copy.causes.fill(NoCause);
    }
}

std::uint64_t Tile::GetMaterial(const Index& block) const
{
    const std::uint32_t place = m_places[Lattice::GetBlockNumber(block)];
    if (place < FirstStored)
        return place == Uncut ? m_shape.FindMaterial(m_place, block) : place == Material ? ~std::uint64_t{0} : 0;
    return m_blocks.GetMaterial(place - FirstStored);
}

// A block whose depths all reach -band becomes air, one whose depths all reach band becomes
// material. With a band of 2, a single depth of 1.5 among depths of 2 makes both counts positive,
// so the block is stored. The causes of a block that becomes whole are dropped.
void Tile::Write(const Index& block, float band, const Block& changed)
{
    const std::size_t number = Lattice::GetBlockNumber(block);
    int inside = 0; // counted, not searched for: that is done for many at a time
    int outside = 0;
    for (const float depth : changed.depths)
    {
        inside += depth > -band ? 1 : 0;
        outside += depth < band ? 1 : 0;
    }
    // Has to be fetched before SetPlace overwrites it, or the old block in the pool could no
    // longer be found and removed.
    const std::uint32_t before = m_places[number];
    SetPlace(number, inside == 0 ? Air : outside == 0 ? Material : FirstStored + m_blocks.Add(changed, band));
    if (before >= FirstStored) // only now: when there is no memory, the block stays as it was
        m_blocks.Remove(before - FirstStored);
}

void Tile::SetPlace(std::size_t block, std::uint32_t place) noexcept
{
    // The difference is unsigned and may wrap, which still comes out right: when one of 10 air
    // blocks stops being air, 0 - 1 wraps and the sum is 9. It must be taken before the old place
    // is overwritten.
    m_airCount += std::size_t{place == Air} - std::size_t{m_places[block] == Air};
    m_places[block] = static_cast<std::uint16_t>(place); // no store has more blocks than the tile
}

void Tile::CopyTo(Tile& copy, float band, const std::function<void(Block&)>& change) const
{
    const auto copyBlock = [&](const Index& place)
    {
        const std::size_t number = Lattice::GetBlockNumber(place);
        if (m_places[number] < FirstStored)
        {
            // Uncut is copied as a mere number, so it means the same only if the copy has the same
            // shape and place.
            copy.SetPlace(number, m_places[number]);
            return;
        }
        Block block;
        m_blocks.Read(m_places[number] - FirstStored, band, block);
        change(block);
        // Write looks at the depths afresh, so a block that the change has made all air or all
        // material takes no memory in the copy.
        copy.Write(place, band, block);
    };
    ForEachIndex({0, 0, 0}, {Size - 1, Size - 1, Size - 1}, copyBlock);
}

void Tile::AppendCauses(std::vector<std::uint32_t>& causes) const
{
    // Carried on from block to block. Causes 5, 5, 7, 5 append 5, 7, 5: only repeats in a row are
    // left out.
    std::uint32_t last = NoCause; // neighbours mostly have the same
    for (const std::uint32_t place : m_places)
    {
        if (place < FirstStored)
            continue;
        Block block;
        m_blocks.Read(place - FirstStored, 0, block); // whatever its depths
        for (const std::uint32_t cause : block.causes)
            if (cause != last && cause != NoCause && (cause & StockCause) == 0)
                causes.push_back(last = cause);
    }
}

void Tile::Save(BinaryWriter& file, float band) const
{
    const auto save = [&](const Index& block)
    {
        const std::uint32_t place = m_places[Lattice::GetBlockNumber(block)];
        // The place in the pool means nothing outside this run, so every stored block is marked by
        // FirstStored alone: place 57 is written as 3, followed by its depths and causes.
        file.Write(static_cast<std::uint8_t>(std::min(place, FirstStored)));
        if (place < FirstStored)
            return;
        Block stored;
        Read(block, band, stored);
        file.Write(stored.depths);
        file.Write(stored.causes);
    };
    ForEachIndex({0, 0, 0}, {Size - 1, Size - 1, Size - 1}, save);
}

// Must visit the blocks in the order in which Save wrote them, since the file holds no block
// numbers.
void Tile::Load(BinaryReader& file, float band, const std::function<bool(std::uint32_t)>& isKnown)
{
    const auto load = [&](const Index& place)
    {
        const std::size_t number = Lattice::GetBlockNumber(place);
        const auto state = file.Read<std::uint8_t>();
        if (state < FirstStored)
        {
            SetPlace(number, state);
            return;
        }
        BinaryReader::Require(state == FirstStored);
        Block block;
        block.depths = file.Read<Block::Depths>();
        block.causes = file.Read<Block::Causes>();
        // Checked before the block is put in place. A depth that is not a number fails the
        // comparison too. NoCause is passed to isKnown like any other cause.
        BinaryReader::Require(std::ranges::all_of(block.depths, [&](float depth) { return std::abs(depth) <= band; }) &&
                              std::ranges::all_of(block.causes, isKnown));
        Write(place, band, block);
    };
    ForEachIndex({0, 0, 0}, {Size - 1, Size - 1, Size - 1}, load);
}

}
