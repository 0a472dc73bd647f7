#pragma once

#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <cstddef>
#include <cstdint>
#include <optional>
#include <set>
#include <vector>

/// A move of a StreamOperation.
struct StreamMove
{
    cadcam::vxEnrichedPostedTP::const_iterator posted; ///< as the host has handed it in
    std::uint64_t number = 0;                          ///< counted from 1
};

/// An operation of the host while streams are merged. The host may use it again, so its moves are only read. Streams
/// may come to it several times: what one of them changes on its way is kept in Stream.
class StreamOperation
{
public:
    using Input = vxRovanOperationsProgramme::Operations::const_iterator;
    using SpindleSyncInfo = vxRovanOperationsSynchronizationData::SpindleSyncInfo;

    /// Seconds up to which a time counts as none.
    static constexpr float TimeTolerance = 1e-6F;
    /// What a move takes that mustn't be instantaneous, in seconds.
    static constexpr float LeastTime = 1e-5F;

    /// @param movesBefore so many moves of the programme stand before it
    /// @throws misc::vxException "Accessing VX_NULL pointer" when it has no toolpath
    StreamOperation(Input input, std::uint64_t movesBefore);

    [[nodiscard]] Input GetPosition() const noexcept { return m_input; }
    [[nodiscard]] const vxRovanCADCAMInputOperation& GetInput() const noexcept { return *m_input; }
    [[nodiscard]] std::uint64_t GetMoveCount() const noexcept { return m_moveCount; }

    /// How its spindles follow each other; null when it doesn't say.
    [[nodiscard]] const SpindleSyncInfo* GetSpindleSyncInfo() const noexcept { return m_spindles; }
    void SetSpindleSyncInfo(const SpindleSyncInfo* info) noexcept { m_spindles = info; }

    /// Where the axes stand in the moves that all streams make together, in the order of the operation's axis names.
    [[nodiscard]] const std::vector<std::size_t>& GetMergedAxes() const noexcept { return m_mergedAxes; }
    void SetMergedAxes(std::vector<std::size_t> axes) noexcept { m_mergedAxes = std::move(axes); }

    /// A single move counts as two from now on, of which the second takes time: streams meet between moves.
    void SplitSingleMove() noexcept;

    /// The operation has to have moves.
    [[nodiscard]] StreamMove GetFirstMove() const { return {m_input->GetEnrichedPostedTP()->begin(), 1}; }
    /// There has to be one.
    [[nodiscard]] StreamMove GetNextMove(StreamMove move) const;
    /// The number that the host has given to the move.
    [[nodiscard]] std::uint64_t GetPostedNumber(const StreamMove& move) const;

    /// The time in seconds; 0 for what can't be one.
    [[nodiscard]] float GetTime(const StreamMove& move) const noexcept;

    /// Whether the programme stops after the move.
    [[nodiscard]] bool StopsAfter(const StreamMove& move) const { return m_stops.contains(move.number); }

    /// Whether the axis has another value than in the first move anywhere.
    [[nodiscard]] bool MovesAxis(std::size_t axis) const;

    /// Whether GetTime has met what can't be a time.
    [[nodiscard]] bool HasInvalidTime() const noexcept { return m_hasInvalidTime; }

private:
    Input m_input;
    std::uint64_t m_moveCount;
    const SpindleSyncInfo* m_spindles = nullptr;
    std::set<std::uint64_t> m_stops; ///< by the number of the move
    std::vector<std::size_t> m_mergedAxes;
    std::optional<float> m_lastTime;                     ///< of a single move that was split
    mutable std::vector<std::optional<bool>> m_areMoved; ///< by axis; looking at all moves takes long
    mutable bool m_hasInvalidTime = false;
};
