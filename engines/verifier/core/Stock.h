#pragma once

#include <engines/verifier/core/ChunkMap.h>
#include <engines/verifier/core/SharedList.h>
#include <engines/verifier/core/Sweep.h>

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
};

/// A part of a tool that must not touch the stock.
struct CheckedPart
{
    const Bodies* bodies;
    float distance;                            ///< by which it must miss the stock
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

/// The way of a cut's tool, as far as somebody knows: its poses at the start of that cut, or of a longer one of which
/// it is a piece, at its end and at the ends of the next ones. So many at most.
using WayAhead = std::function<std::vector<vxRigidFrame>(std::size_t count)>;

class FreeRoom;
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

    /// Adds what is left of such a stock, which is then gone there. Its moves are the last ones afterwards.
    /// @throws misc::vxException for a stock that was made from another one
    void PutBack(Stock& taken);

    /// False when the cut surely has no contacts, now and after others have removed more. What adds material, which
    /// the next cut may touch, counts like one that has.
    /// @param ahead is only asked where it saves time; it may be wrong
    [[nodiscard]] bool MayTouch(const Cut& cut, const WayAhead& ahead);

    /// The same for cuts one by one and for all at once.
    CutResults Execute(std::span<const Cut> cuts);

    /// Whether the cut can be executed on the side: it only removes material, and the stock doesn't turn.
    [[nodiscard]] static bool CanExecuteAside(const Cut& cut) noexcept
    {
        return !cut.move.isAdding && !cut.move.turningLine.Exists();
    }

    /// Is called within ExecuteAside when nobody changes the stock.
    /// @param change the number of the last one
    using Pause = std::function<void(std::uint32_t change)>;

    /// Begins to execute such cuts, whose parts nobody has to check, while no trial is under way. They stay where they
    /// are until that is done.
    /// @param pause is called now and then, and at the end
    /// @returns the work that is left, for any thread; it tells whether the shape has changed. Until it is done, all
    /// that can be called here are MayTouch, Keep, IsOnTrial and GetChangeCount, and the lattice can be asked
    [[nodiscard]] std::function<bool()> ExecuteAside(std::span<const Cut> cuts, const Pause& pause);

    /// How many of them take some hundredths of a second, as far as is known by now.
    [[nodiscard]] std::size_t GetCountAside() const noexcept { return m_countAside; }

    /// What there is to be seen of the stock, which stays as it is now while this one is cut. It must not be changed,
    /// nor outlive this one.
    /// @param change see Pause
    /// @param threadCount how many threads may work at a time with the copy
    [[nodiscard]] std::unique_ptr<const Stock> Freeze(std::uint32_t change, unsigned threadCount) const;

    /// What is cut from now on can be taken back, as long as nothing else changes the stock.
    void BeginTrial() { m_field.BeginTrial(); }
    void KeepTrial() noexcept { m_field.KeepTrial(); }
    [[nodiscard]] bool IsOnTrial() const noexcept { return m_field.IsOnTrial(); }
    /// Its moves stay known, but have left no trace.
    void TakeBackTrial()
    {
        m_lastGrowth = ++m_changeCount;
        m_field.TakeBackTrial(m_changeCount);
    }

private:
    static constexpr std::size_t FewestAside = 2000; ///< at a time; fewer take more time each

    Stock(const Stock& origin, Field field);
    Stock(const Stock& frozen, std::uint32_t change, unsigned threadCount);
    void MakeRoomForMoves(std::size_t count, unsigned threadCount);
    [[nodiscard]] std::uint32_t NoteMoves(std::span<const Cut> cuts);
    void ExecuteSome(std::span<const Cut> cuts, SweptTiles& swept, CutResults& results);
    [[nodiscard]] bool Carve(const SweptTiles& swept, std::vector<std::atomic<bool>>& answers, std::uint32_t change,
                             unsigned threadCount);
    void AddSome(std::span<const Cut> cuts, SweptTiles& swept, CutResults& results);
    [[nodiscard]] bool IsAsTakenFrom(const Stock& other) const;

    Field m_field;
    unsigned m_threadCount;
    std::vector<std::shared_ptr<const Bodies>> m_bodies; ///< that moves name
    SharedList<Move> m_moves;
    std::uint32_t m_changeCount = 0;
    std::uint32_t m_lastGrowth = 0; ///< the last change that has brought material
    bool m_hasAllMoves = true;
    std::atomic<std::size_t> m_countAside = FewestAside;

    /// How many moves there were when this was taken out of another stock.
    struct Taking
    {
        std::size_t inOther = 0;
        std::size_t here = 0;
    };
    Taking m_taking;
    std::unique_ptr<FreeRoom> m_freeRoom; ///< once somebody asks for it
};

struct Stock::TakenChunks
{
    std::unique_ptr<Stock> stock;
    std::vector<std::uint32_t> moves;
};

}
