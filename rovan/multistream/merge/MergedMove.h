#pragma once

#include <rovan/multistream/merge/AxisUsage.h>
#include <rovan/multistream/streams/SpindleSynchronization.h>

/// The move that all streams make together in one step: each brings the part of its own move for which there is time.
///
/// An axis that no stream moves stays where the last step has left it.
class MergedMove
{
public:
    /// @param layout has the axes of the move
    /// @param spindles as they stand in each step
    MergedMove(const vxRovanCADCAMInputOperation& layout, std::span<const float> startValues,
               const rovan::vxRovanMachDef& definition, const SpindleSynchronization& spindles);

    [[nodiscard]] std::span<const float> GetAxisValues() const noexcept { return m_move.GetAxisValues(); }
    [[nodiscard]] float GetTime() const noexcept { return m_move.GetTime(); }
    void SetTime(float time) noexcept { m_move.SetTime(time); }

    /// Returns the move in the toolpath.
    vxEnrichedPostedMove& AppendTo(cadcam::vxEnrichedPostedTP& moves) const;

    /// Begins a step, in which the spindles follow each other or don't.
    void Reset(bool isSpindleFollowing);

    /// Takes as much of the stream's move as fits into the time. One that waits or has ended only gives its texts: its
    /// axes are free for others.
    /// @param index of the stream among all
    void Merge(Stream& stream, std::size_t index, double time, const AxisUsage& usage);

    /// Lets a spindle follow the one that leads, when all streams have been merged.
    /// @throws std::out_of_range when no operation has the axis of the spindle that follows
    void EndStep();

    /// Takes over only the comment and the id of the stream's move.
    void JoinTexts(const Stream& stream);

private:
    enum class Piece
    {
        Whole,     ///< a move without time, or the one that says where the stream starts
        Slice,     ///< on the way from the move before
        Transition ///< the same from where the machine stands, since the operation has just begun
    };

    [[nodiscard]] static Piece ChoosePiece(const Stream& stream) noexcept;
    double TakeValues(Stream& stream, Piece piece, double time);
    void PlaceJaws(const Stream& stream);
    void WriteValues(const Stream& stream, std::size_t index, Piece piece, const AxisUsage& usage);
    void AdoptSpindles(Stream& stream);
    void MergeProperties(const vxEnrichedPostedMove& move, Piece piece);
    [[nodiscard]] std::vector<misc::vxstring> FindRotaryAxes(const Stream& stream) const;
    void MergeShortestPaths(const Stream& stream);
    void JoinId(const misc::vxstring& moveId);
    void JoinComment(const misc::vxstring& comment, const Stream& stream);
    [[nodiscard]] std::size_t FindAxis(const misc::vxstring& name) const;

    const vxRovanCADCAMInputOperation& m_layout;
    const rovan::vxRovanMachDef& m_definition;
    const std::vector<misc::vxstring> m_rotaryAxes; ///< of the machine
    const SpindleSynchronization& m_spindles;
    vxEnrichedPostedMove m_move; ///< without what has members of its own: few moves need memory for that
    misc::vxstring m_comment;
    std::vector<misc::vxstring> m_commentTitles; ///< of the streams that have given their texts, each once
    misc::vxstring m_moveId;
    std::vector<misc::vxstring> m_shortestPathAxes;
    std::vector<float> m_values; ///< of the piece that is being merged, for the axes of its operation
    bool m_isSpindleFollowing = false;
    bool m_hasMovedMaster = false;
    bool m_hasJoinedComments = false; ///< in any step so far
};
