#pragma once

#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <optional>
#include <span>
#include <vector>

/// What the list of moves asks of the simulation.
class MoveListSource
{
public:
    virtual ~MoveListSource() = default;

    /// Whether the moves have times that can be relied on.
    [[nodiscard]] virtual bool HasValidTimes() const = 0;

    /// Where an axis of the machine stands; 0 for another object of that name, nothing when there is none.
    [[nodiscard]] virtual std::optional<double> GetMachineAxisValue(const misc::vxstring& name) const = 0;
};

/// Writes the list of moves that users see: the titles of its columns, and a row of texts for each move.
///
/// An operation has columns for its comments, then columns for its axes. Before these, a row has the number of the move
/// and, where moves have ids, the id. A full row always has the id, and six cells after it: kind, feed, time, length,
/// and what the tool spindle and the stock spindle do.
class vxRovanMoveListInformation
{
public:
    using Texts = std::vector<misc::vxstring>;
    using Operation = opCollection::vxRovanCoreOperation;

    /// @param source lives longer than this object
    explicit vxRovanMoveListInformation(const MoveListSource& source) : m_source(source) {}

    /// Good until another operation is asked about.
    [[nodiscard]] const Texts& GetColumns(const Operation& operation);

    /// How many of the first columns of a short row aren't axes, as hosts lay them out.
    /// @param machineAxes the names of the axes that users can set
    [[nodiscard]] static std::size_t GetCommentColumnCount(const Operation& operation,
                                                           std::span<const misc::vxstring> machineAxes);

    /// @param move of the operation, and no end
    [[nodiscard]] Texts GetTextRow(const Operation& operation, const opCollection::CoreMoves::Position& move,
                                   bool isFull);

    /// How many decimals numbers have. With 0, decimals are cut off. Feed and time keep theirs.
    void SetPrecision(std::uint16_t precision) noexcept { m_precision = precision; }

    /// To be called when operations have been loaded.
    void InvalidateColumns() noexcept { m_operation.reset(); }

private:
    void EnsureColumns(const Operation& operation);
    void AddDetails(Texts& row, const Operation& operation, const opCollection::CoreMoves::Position& move) const;
    [[nodiscard]] bool AddComments(Texts& row, const opCollection::vxRovanCoreMove& move, bool isFull) const;
    void AddAxisValues(Texts& row, const Operation& operation, const opCollection::vxRovanCoreMove& move,
                       bool isFull) const;
    [[nodiscard]] misc::vxstring WriteNumber(double value) const;

    const MoveListSource& m_source;
    std::uint16_t m_precision = 4;
    std::optional<std::int32_t> m_operation; ///< the unique number of the one whose columns these are
    Texts m_columns;
    std::size_t m_commentColumnCount = 0;
};
