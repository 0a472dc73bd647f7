#pragma once

#include <rovan/multistream/streams/StreamOperation.h>

#include <cstddef>
#include <cstdint>
#include <limits>
#include <set>
#include <span>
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

    // What it does

    /// It waits at a marker until all streams of the group do.
    [[nodiscard]] bool IsWaiting() const noexcept { return m_isWaiting; }
    [[nodiscard]] bool IsFinished() const noexcept { return m_isFinished; }
    /// Whether steps take it further.
    [[nodiscard]] bool IsMoving() const noexcept { return !m_isWaiting && !m_isFinished; }
    /// Whether others must leave the axes of its operation alone. They may have them while it waits before the
    /// operation or behind it.
    [[nodiscard]] bool HoldsAxes() const noexcept
    {
        return IsMoving() || (!m_isFinished && m_move.number > 1 && !IsAtLastMove());
    }
    /// Whether it comes from a wait, in which others may have moved its axes.
    [[nodiscard]] bool HasJustWaited() const noexcept { return m_hasJustWaited; }

    // What it has done for the merged operation that is being made

    /// Notes where it stands before each step.
    void BeginStep() noexcept;
    /// The operation on which it has worked in the last step.
    [[nodiscard]] const vxRovanCADCAMInputOperation& GetSource() const noexcept;
    /// Those that come after that.
    [[nodiscard]] std::span<StreamOperation* const> GetComing() const noexcept;
    /// Whether it had come to its end before.
    [[nodiscard]] bool HadEnded() const noexcept { return m_hadEnded; }
    [[nodiscard]] bool HasWaitedAtStart() const noexcept { return m_source.isWaiting && m_source.isAtStart; }
    /// Whether it has waited before the real work: at the start of the operation, or on the way there.
    [[nodiscard]] bool IsHeldBack() const noexcept;
    /// Whether the parts of the operation are still to come onto the machine.
    [[nodiscard]] bool HasToMount() const noexcept { return !m_hadEnded && m_mounted != m_source.operation; }
    /// The merged operation is complete.
    /// @param hasMounted whether the parts of the operation have come onto the machine
    void EndMergedOperation(bool hasMounted) noexcept;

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

    /// The values belong to the axis names of the operation.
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
    /// What it works on in a step.
    struct Source
    {
        std::size_t operation = 0;
        bool isAtStart = false;
        bool isWaiting = false; ///< but not behind the last move
    };
    static constexpr std::size_t Nothing = std::numeric_limits<std::size_t>::max();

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
    bool m_hasJustWaited = false;
    Source m_source;
    std::size_t m_mounted = Nothing; ///< the operation whose parts have come last
    bool m_hadEnded = false;
    std::vector<StreamMarker> m_markers; ///< that it hasn't passed, the next one last
};
