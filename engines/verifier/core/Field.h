#pragma once

#include <engines/verifier/core/StockShape.h>
#include <engines/verifier/core/Tile.h>

#include <misc/core/vxAutoPointer.h>

#include <map>
#include <mutex>
#include <optional>

namespace verifier
{

/// What is left of the stock: how deep each vertex of the lattice lies in it, near its surface.
class Field
{
public:
    /// @throws what Lattice and StockShape raise
    Field(const cadcam::vxTMesh<float>& stock, const cadcam::BoundingBox<Vector>& room, double cell);

    /// @throws misc::vxException for a damaged file
    explicit Field(BinaryReader& file);

    Field(Field&&) noexcept = default;
    ~Field() = default;
    void Save(BinaryWriter& file) const;

    /// What the file tells about the tiles that have been cut.
    /// @param moveCount how many moves the stock remembers
    void LoadTiles(BinaryReader& file, std::uint32_t moveCount);
    void SaveTiles(BinaryWriter& file) const;

    [[nodiscard]] const Lattice& GetLattice() const noexcept { return m_lattice; }
    [[nodiscard]] const StockShape& GetShape() const noexcept { return *m_shape; }

    /// At which depths are cut off, as a length.
    [[nodiscard]] float GetBand() const noexcept { return m_band; }

    /// What has been cut takes so many bytes.
    [[nodiscard]] std::size_t GetMemorySize() const
    {
        return std::apply([](const auto&... pools) { return (pools.GetSize() + ...); }, *m_pool);
    }

    /// What the tile is as a whole. One with a surface may have got it from a cut.
    [[nodiscard]] Region GetRegion(std::size_t tile) const noexcept;

    /// Makes the tile ready to be cut. Different threads may open different tiles.
    [[nodiscard]] Tile& Open(std::size_t tile);

    /// The tile, if it has been opened.
    [[nodiscard]] Tile* Find(std::size_t tile) const noexcept { return m_tiles[tile].Get(); }

    /// What the tile is when it is first opened. The field must outlive it.
    [[nodiscard]] misc::vxAutoPointer<Tile> MakeUnopened(std::size_t tile) const
    {
        return misc::MakeAutoPointer<Tile>(*m_shape, m_lattice.GetTile(tile), m_regions[tile], *m_pool);
    }

    /// Gives back the memory of a tile in which nothing is left.
    /// @param change the number of the change that was made to it; none for 0
    void Close(std::size_t tile, std::uint32_t change) noexcept;

    /// Remembers what the tiles are like, until the trial is kept or taken back.
    void BeginTrial() { m_trial = std::make_unique<Trial>(); }
    void KeepTrial() noexcept { m_trial.reset(); }
    [[nodiscard]] bool IsOnTrial() const noexcept { return m_trial != nullptr; }
    /// @param change the number of this one
    void TakeBackTrial(std::uint32_t change);

    /// The number of the last change; 0 for a tile that has never been changed.
    [[nodiscard]] std::uint32_t GetLastChange(std::size_t tile) const noexcept { return m_lastChanges[tile]; }

    /// What there was about a place before anything was cut, in cells of another size.
    [[nodiscard]] Field MakeUncut(const cadcam::BoundingBox<Vector>& room, double cell) const;

    /// The same, with other numbers for the moves.
    /// @param numbers the new one of each move
    [[nodiscard]] Field Copy(std::span<const std::uint32_t> numbers) const;

    /// Whether one is a copy of the other, or both are copies of the same.
    [[nodiscard]] bool IsSimilar(const Field& other) const noexcept { return m_shape == other.m_shape; }

    /// The moves that are still needed: by now, others may have removed all that they had come near to. Some may come
    /// more than once.
    [[nodiscard]] std::vector<std::uint32_t> FindCauses() const;

    /// Takes over all material of a similar field.
    /// @param firstMove is added to the numbers of its moves
    void AddMaterial(const Field& other, std::uint32_t firstMove, std::uint32_t change);

    /// Reads the blocks of one tile.
    class Reader
    {
    public:
        Reader(const Field& field, const Index& tile);

        /// @param block within the tile
        void Read(const Index& block, Block& copy) const;

        /// What the block is as a whole.
        [[nodiscard]] Region GetRegion(const Index& block) const noexcept { return m_tile->GetRegion(block); }

        /// A bit for each vertex that lies in the material.
        [[nodiscard]] std::uint64_t GetMaterial(const Index& block) const { return m_tile->GetMaterial(block); }

    private:
        float m_band;
        std::optional<Tile> m_uncut;
        const Tile* m_tile;
    };

private:
    struct Room
    {
        cadcam::BoundingBox<Vector> box;
        double cell;
    };

    /// A tile as it was before it was opened.
    struct OldTile
    {
        misc::vxAutoPointer<Tile> tile; ///< null for one that had never been opened, or is air
        Region region;
        std::uint32_t lastChange;
    };

    struct Trial
    {
        std::mutex mutex;
        std::map<std::size_t, OldTile> tiles; ///< that were opened since it began
    };

    [[nodiscard]] static Room ReadRoom(BinaryReader& file);

    Field(const Room& room, const std::vector<StockShape::Corners>& triangles);
    Field(const Field& origin, const std::shared_ptr<const StockShape>& shape);
    void FindRegions();
    void Remember(std::size_t tile);

    Room m_room;
    Lattice m_lattice;
    std::shared_ptr<const StockShape> m_shape; ///< that of copies, too
    float m_band;
    std::shared_ptr<BlockPool> m_pool = std::make_shared<BlockPool>(); ///< that of copies, too
    std::vector<misc::vxAutoPointer<Tile>> m_tiles;                    ///< those that have been opened
    std::vector<Region> m_regions;                                     ///< of the others
    std::vector<std::uint32_t> m_lastChanges;
    std::unique_ptr<Trial> m_trial; ///< null for none
};

}
