#pragma once

#include <rovan/operations/moves/LoadedProgramme.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <map>
#include <memory>
#include <vector>

namespace opCollection
{

/// A move of the list, with its operation; null stands for the end of the list.
struct MovePlace
{
    bool operator==(const MovePlace&) const noexcept = default;

    vxRovanCoreOperation* operation = nullptr;
    CoreMoves::Position move;
};

enum class Direction
{
    Backward,
    Forward
};

/// All that is loaded to be simulated, one operation after the other.
///
///     vxRovanCoreOperation& operation = list.AppendOperation();
///     operation.axisNames = ...;
///     operation.moves = numbering.CreateMoves(*toolpath, true);
///     list.Build(); // when all operations are there
///
/// Operations and moves stay where they are until Clear. What asks for moves works from Build on, for every operation
/// then has one.
class vxRovanOperationListImpl
{
public:
    using Operations = std::vector<std::unique_ptr<vxRovanCoreOperation>>;
    using AxisUsers = std::map<misc::vxstring, std::vector<std::size_t>>;

    /// @param times tells handles when moves end; may be null, and must live longer than the list
    explicit vxRovanOperationListImpl(const MoveTimes* times = nullptr);
    vxRovanOperationListImpl(const vxRovanOperationListImpl&) = delete;
    vxRovanOperationListImpl& operator=(const vxRovanOperationListImpl&) = delete;
    ~vxRovanOperationListImpl();

    vxRovanCoreOperation& AppendOperation();

    /// Numbers operations and moves, marks the stops, and gives a move to every operation that has none. Call it when
    /// all operations are there.
    void Build();

    /// Unloads everything. Handles notice it.
    void Clear();

    [[nodiscard]] bool Empty() const noexcept { return m_operations.empty(); }
    [[nodiscard]] std::size_t size() const noexcept { return m_operations.size(); }
    [[nodiscard]] const Operations& GetOperations() const noexcept { return m_operations; }

    /// Null from size() on.
    [[nodiscard]] vxRovanCoreOperation* GetOperationAt(std::size_t index) const noexcept;

    // These two throw misc::vxException "Error in finding move!" while no moves are numbered.

    /// Always the move that users see, never one of its sub-moves.
    /// @throws misc::vxException "Wrong block value passed to GetMoveBy..!" for 0 and above the last number
    [[nodiscard]] MovePlace GetMoveByBlockNumber(std::uint32_t number) const;
    /// @throws misc::vxException "Wrong nci value passed to GetMoveBy..!" for 0 and above the last number
    [[nodiscard]] MovePlace GetMoveByNciNumber(std::uint32_t number) const;

    /// Null for 0 and above the last number.
    [[nodiscard]] vxRovanCoreOperation* GetOperationByNci(std::uint32_t number) const noexcept;
    /// @throws misc::vxException "Parent operation not found for the given move! NCI out of bounds"
    [[nodiscard]] std::size_t GetOperationIndexByNci(std::uint32_t number) const;
    /// Null for a move whose number no operation holds.
    /// @throws misc::vxException "Parent operation not found for the given move!" for an end
    [[nodiscard]] vxRovanCoreOperation* GetParentOperation(const CoreMoves::Position& move) const;

    /// Goes one move on, or back, also into the next operation. False, and nothing changes, where there is none.
    /// @throws misc::vxException going forward from the end of an operation
    bool StepMove(MovePlace& place, Direction direction) const;
    /// Stays there in a list of one move.
    /// @throws exceptions::vxRovanException 143 where there is no further move
    void StepMoveOrThrow(MovePlace& place, Direction direction) const;

    /// The very first move gives itself.
    [[nodiscard]] CoreMoves::Position GetPreviousMove(const CoreMoves::Position& move) const;

    /// The list mustn't be empty.
    [[nodiscard]] CoreMoves::Position GetLastMove() const;
    [[nodiscard]] static bool IsFirstMoveOfOperation(const vxRovanCoreOperation& operation,
                                                     const CoreMoves::Position& move) noexcept;
    [[nodiscard]] bool IsLastMove(const CoreMoves::Position& move) const noexcept;

    /// Moves as users count them.
    [[nodiscard]] std::uint32_t GetOverallMoveCount() const;
    /// Sub-moves included.
    [[nodiscard]] std::uint32_t GetTotalMoveEntryCount() const noexcept;
    /// Moves that take no time although an axis moves.
    [[nodiscard]] std::uint32_t GetZeroTimeMoveCount() const noexcept { return m_zeroTimeMoveCount; }

    /// By the name of the axis: the indices of all operations that have it, in ascending order.
    [[nodiscard]] const AxisUsers& GetAxisUsers() const noexcept { return m_axisUsers; }

    // Null when there is none.
    [[nodiscard]] const vxRovanCoreOperation* GetFirstWithTools() const noexcept { return m_firstWithTools; }
    [[nodiscard]] const vxRovanCoreOperation* GetFirstWithToolJobs() const noexcept { return m_firstWithToolJobs; }

    /// The link is for handles of what is loaded now.
    [[nodiscard]] ProgrammeLink GetProgramme() const noexcept { return m_programme; }

private:
    void RepairUniqueNumbers();
    void AddPlaceholders();
    void NumberMoves();
    static void MarkStops(vxRovanCoreOperation& operation);
    [[noreturn]] void ThrowNotFound(std::uint32_t number, const char16_t* wrongNumber) const;

    Operations m_operations;
    misc::vxAutoPointer<LoadedProgramme> m_programme;
    const MoveTimes* m_times;
    std::uint32_t m_largestNciNr = 0; ///< 0 until the moves are numbered, so that nobody finds any before
    std::uint32_t m_largestBlockNr = 0;
    std::uint32_t m_zeroTimeMoveCount = 0;
    AxisUsers m_axisUsers;
    const vxRovanCoreOperation* m_firstWithTools = nullptr;
    const vxRovanCoreOperation* m_firstWithToolJobs = nullptr;
};

} // namespace opCollection
