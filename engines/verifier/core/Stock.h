#pragma once

#include <engines/verifier/core/ChunkMap.h>
#include <engines/verifier/core/RoundSide.h>
#include <engines/verifier/core/WaitingTiles.h>

#include <atomic>
#include <functional>
#include <optional>

namespace verifier
{

/// One move of one tool, as it is remembered for as long as the stock lives: the surface that it left is worked out
/// from it when somebody asks for the mesh.
struct Move
{
    vxRigidFrame from;
    vxRigidFrame to;
    const Bodies* bodies; ///< what removes material; may have none. Lasts as long as the stock
    TurningLine turningLine = {};
    bool isAdding = false; ///< material, instead of removing it
    bool isBlunt = false;  ///< doesn't cut, and only removes what it has touched so deep that it is told
};

/// A part of a tool that must not touch the stock.
struct CheckedPart
{
    const Bodies* bodies;
    float distance;                            ///< by which it must miss the stock; below 0, it may enter it so far
    bool isCutting;                            ///< it removes the material that it touches
    std::optional<vxRigidFrame> standing = {}; ///< where it stands throughout, whatever the move
    std::span<const Move> leading = {};        ///< of what may touch material that the cut then removes
};

struct Cut
{
    Move move;
    std::span<const CheckedPart> checkedParts; ///< up to 32
};

struct CutResults
{
    bool hasChanged = false;             ///< the shape of the stock
    std::vector<std::uint32_t> contacts; ///< for each cut a bit for each of its checked parts that came too near
};

class SweptTiles;

/// A stock with all that was cut off it.
class Stock
{
public:
    /// @param threadCount how many threads may work at a time. The results don't depend on it.
    Stock(const cadcam::vxTMesh<float>& mesh, const cadcam::BoundingBox<Vector>& room, double cell,
          unsigned threadCount);

    /// @param tellsCentres of turning lines, as Save does; in old files, all lead through the origin
    /// @throws misc::vxException for a damaged file
    Stock(BinaryReader& file, unsigned threadCount, bool tellsCentres = true);
    ~Stock();
    void Save(BinaryWriter& file) const;

    [[nodiscard]] const Field& GetField() const noexcept { return m_field; }
    /// Goes up with each change to the field.
    [[nodiscard]] std::uint32_t GetChangeCount() const noexcept { return m_changeCount; }
    [[nodiscard]] unsigned GetThreadCount() const noexcept { return m_threadCount; }

    [[nodiscard]] std::size_t GetMoveCount() const noexcept { return m_moves.size(); }

    /// Whether it remembers every move that has cut it. What was taken out of another stock only has those that can
    /// still be seen at its own cells.
    [[nodiscard]] bool HasAllMoves() const noexcept { return m_hasAllMoves; }
    /// For one from a file, which doesn't tell.
    void SetHasAllMoves(bool hasAllMoves) noexcept { m_hasAllMoves = hasAllMoves; }

    /// @param cause of a depth
    [[nodiscard]] const Move& GetMove(std::uint32_t cause) const noexcept { return m_moves[cause - 1]; }

    /// The stock about a place before anything was cut, in cells of another size. It can repeat the moves of this one.
    [[nodiscard]] std::unique_ptr<Stock> MakeUncut(const cadcam::BoundingBox<Vector>& room, double cell) const;

    /// Makes the bodies last until the stock goes.
    void Keep(const std::shared_ptr<const Bodies>& bodies);

    using ChunkChoice = std::function<bool(std::uint32_t)>;

    /// Takes away all chunks for which the function says so.
    void RemoveChunks(const ChunkMap& chunks, const ChunkChoice& isRemoved);

    /// Makes a stock of its own from these chunks, which are gone here.
    /// @returns with the stock the numbers that its moves have here
    struct TakenChunks;
    [[nodiscard]] TakenChunks TakeChunks(const ChunkMap& chunks, const ChunkChoice& isTaken);

    /// Adds what is left of such a stock. Its moves are the last ones afterwards.
    /// @throws misc::vxException for a stock that was made from another one
    void PutBack(const Stock& taken);

    /// The same for cuts one by one and for all at once.
    CutResults Execute(std::span<const Cut> cuts) { return ExecuteRuns(cuts, false); }

    /// Whether the solid, which is the checked part of these cuts, would come too near. Nothing is cut.
    [[nodiscard]] bool IsTouched(const Solid& solid, std::span<const Cut> cuts) const;

    /// As Execute, but what isn't needed for the results is only cut when Finish is called: many cuts at a time take
    /// less time than one after the other. Before, nobody may look at the stock or change it in other ways.
    CutResults ExecuteForNow(std::span<const Cut> cuts) { return ExecuteRuns(cuts, true); }
    void Finish();

    /// What is cut from now on can be taken back, as long as nothing else changes the stock.
    void BeginTrial();
    void KeepTrial() noexcept { m_field.KeepTrial(); }
    [[nodiscard]] bool IsOnTrial() const noexcept { return m_field.IsOnTrial(); }
    /// Its moves stay known, but have left no trace, and count as if the tool had stood where they ended.
    void TakeBackTrial();

private:
    using CarveTiles = bool (Stock::*)(std::span<TileWork> tiles, std::vector<std::atomic<bool>>& answers);
    Stock(const Stock& origin, Field field);
    CutResults ExecuteRuns(std::span<const Cut> cuts, bool mayWait);
    void ExecuteRun(std::span<const Cut> cuts, bool mayWait, CutResults& results);
    void FinishSides();
    void FinishTiles();
    [[nodiscard]] std::uint32_t NoteMoves(std::span<const Cut> cuts);
    void RemoveAndAsk(std::span<const Cut> cuts, const TileRange& range, CarveTiles carve, CutResults& results);
    void ForEachTile(std::span<const TileWork> tiles, const auto& makeWorker);
    bool Carve(std::span<TileWork> tiles, std::vector<std::atomic<bool>>& answers);
    bool CarveNeeded(std::span<TileWork> tiles, std::vector<std::atomic<bool>>& answers);
    void Add(std::span<const Cut> cuts, CutResults& results);
    [[nodiscard]] bool IsAsTakenFrom(const Stock& other) const;

    Field m_field;
    unsigned m_threadCount;
    std::vector<std::shared_ptr<const Bodies>> m_bodies; ///< that moves name
    LongList<Move> m_moves;
    std::size_t m_firstOnTrial = 0;      ///< of them
    std::unique_ptr<SweptTiles> m_swept; ///< by the last cuts; the next ones go on with its memory
    WaitingTiles m_waiting;
    RoundSide m_roundSide;
    std::size_t m_oneSidedCount = 0; ///< of the last moves: they have only cut that side
    std::uint32_t m_changeCount = 0;
    bool m_hasAllMoves = true;

    /// How many moves there were when this was taken out of another stock.
    struct Taking
    {
        std::size_t inOther = 0;
        std::size_t here = 0;
    };
    Taking m_taking;
};

struct Stock::TakenChunks
{
    std::unique_ptr<Stock> stock;
    std::vector<std::uint32_t> moves;
};

}
