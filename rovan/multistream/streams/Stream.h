#pragma once

#include <rovan/multistream/streams/StreamOperation.h>

#include <cstddef>
#include <cstdint>
#include <set>
#include <vector>

/// A place at which a stream waits for others.
struct StreamMarker
{
    std::uint64_t group = 0;
    std::size_t groupSize = 0; ///< so many streams meet there
    std::size_t operation = 0; ///< its place in the stream, counted from 0
    std::uint64_t move = 0;    ///< after which the stream waits, counted from 1 in the operation
};

/// A stream that is on its way through its operations: at which move it stands, and what is left of that.
class Stream
{
public:
    /// What is left where time doesn't matter, because the stream waits or is finished.
    static constexpr float Unlimited = 3e38F;

    /// Stands at the first move of the first operation. A marker there makes it wait.
    /// @param operations at least one, each with moves
    /// @param markers in the order of their places
    Stream(std::uint64_t id, std::vector<StreamOperation*> operations, std::vector<StreamMarker> markers);

    [[nodiscard]] std::uint64_t GetId() const noexcept { return m_id; }

    // Where it stands

    [[nodiscard]] StreamOperation& GetOperation() const noexcept { return *m_operations[m_operationIndex]; }
    [[nodiscard]] bool IsInFirstOperation() const noexcept { return m_operationIndex == 0; }
    [[nodiscard]] const StreamMove& GetMove() const noexcept { return m_move; }
    [[nodiscard]] const StreamMove& GetPreviousMove() const noexcept { return m_previousMove; }
    [[nodiscard]] bool IsAtLastMove() const noexcept { return m_move.number >= GetOperation().GetMoveCount(); }
    /// Whether the next move is one of the next operation.
    [[nodiscard]] bool IsBeforeNextOperation() const noexcept { return IsAtLastMove() && HasNextOperation(); }

    /// The operation on which the stream has worked last. On the first move of an operation that is the one before.
    [[nodiscard]] StreamOperation& GetSourceOperation() const noexcept;

    // What it does

    /// It waits at a marker until all streams of the group do.
    [[nodiscard]] bool IsWaiting() const noexcept { return m_isWaiting; }
    [[nodiscard]] bool IsFinished() const noexcept { return m_isFinished; }
    /// It waits at its very end.
    [[nodiscard]] bool IsStoppedForGood() const noexcept { return m_isWaiting && m_isFinished; }

    /// Whether it counts among those that move the machine. It doesn't before its first step, while it waits at the
    /// start of an operation, and some time after its end.
    [[nodiscard]] bool HasAdvanced() const noexcept { return m_hasAdvanced; }
    void ClearAdvanced() noexcept { m_hasAdvanced = false; }
    /// Whether it waits after the first move of an operation, but not of its first one.
    [[nodiscard]] bool IsWaitingAtStart() const noexcept
    {
        return m_isWaiting && m_move.number == 1 && !IsInFirstOperation();
    }
    /// It hasn't really begun a later operation.
    [[nodiscard]] bool IsHeldBack() const noexcept { return !m_hasAdvanced && !IsInFirstOperation(); }

    /// Whether steps take along the axes of the stream, or just its texts.
    [[nodiscard]] bool TakesSlices() const noexcept { return m_takesSlices; }
    void SetTakesSlices(bool takes) noexcept { m_takesSlices = takes; }

    // Time, in seconds

    [[nodiscard]] float GetMoveTime() const noexcept { return m_moveTime; }
    [[nodiscard]] double GetTimeLeft() const noexcept { return m_timeLeft; }
    /// What is done of the move, from 0 to 1.
    [[nodiscard]] double GetCompletedFraction() const noexcept;
    /// Makes the present move take time for which the host has given none.
    void SetMoveTime(float time) noexcept;
    /// Returns how much of the move is done then.
    double Consume(double time) noexcept;
    void ConsumeAll() noexcept { m_timeLeft = 0; }
    [[nodiscard]] bool IsMoveDone() const noexcept;

    // Places

    /// For the axis names of the operation.
    /// @param move of the present operation
    [[nodiscard]] std::span<const float> GetAxisValues(const StreamMove& move) const noexcept
    {
        return move.number == 1 && !m_startValues.empty() ? m_startValues : move.posted->GetAxisValues();
    }

    /// Lets an axis start the present operation elsewhere. The last move leaves it the time to come from there.
    void StartAxisAt(std::size_t axis, float value);

    // Going on

    /// Goes on to the next move unless a marker stops it.
    void Step();

    /// The groups for which it waits here.
    [[nodiscard]] std::span<const StreamMarker> GetMarkersHere() const noexcept;

    /// Goes on when none of the other groups meets here, too.
    void Release(const std::set<std::uint64_t>& groups);

private:
    [[nodiscard]] bool HasNextOperation() const noexcept { return m_operationIndex + 1 < m_operations.size(); }
    void Wait() noexcept;
    bool Advance();
    void Enter(const StreamMove& move);

    std::uint64_t m_id;
    std::vector<StreamOperation*> m_operations;
    std::size_t m_operationIndex = 0;
    StreamMove m_move;
    StreamMove m_previousMove; ///< of the same operation; says nothing at its first move
    float m_moveTime = 0;
    double m_timeLeft = 0;            ///< in which a float would lose the short slices of a long move
    std::vector<float> m_startValues; ///< of the present operation; empty while they are the host's
    float m_leastLastTime = 0;        ///< that the last move of the present operation takes
    bool m_isWaiting = false;
    bool m_isFinished = false;
    bool m_hasAdvanced = false;
    bool m_takesSlices = true;
    std::vector<StreamMarker> m_markers; ///< that it hasn't passed, the next one last
};
