#pragma once

#include <rovan/operations/moves/vxRovanComplexMoveDefs.h>
#include <rovan/operations/moves/vxRovanSimpleMove.h>

#include <cadcam/posted/vxExtendedMoveAttribute.h>

#include <cstdint>
#include <list>
#include <optional>

namespace opCollection
{

class LoadedProgramme;
struct ReferenceStreamLocation;
class vxRovanCoreMove;

/// Shows a move of the loaded programme. Copies show the same move.
///
/// Once the programme is unloaded, all that asks for the move throws misc::vxException "Accessing VX_NULL pointer", as
/// it does for a handle that shows none. What was returned by reference goes with the programme.
class ROVAN_API vxRovanComplexMove
{
public:
    using Types = vxRovanComplexMoveDefs::Types;
    using SimpleMoves = std::list<vxRovanSimpleMove>;

    /// Shows no move.
    vxRovanComplexMove() = default;

    /// Shows a move that stays in its list.
    vxRovanComplexMove(vxRovanCoreMove& move, const misc::vxAutoPointer<const LoadedProgramme>& programme) noexcept;

    /// Holds a copy of its own, which outlives the programme. Only where streams stand is lost with that.
    [[nodiscard]] static vxRovanComplexMove MakeCopy(const vxRovanCoreMove& move,
                                                     const misc::vxAutoPointer<const LoadedProgramme>& programme);

    /// In seconds from the start of the programme to the end of the move; 0 when the moves have no usable times.
    /// @throws misc::vxException "DynamicMoveInfoService instance has not been built yet." while nobody knows the times
    [[nodiscard]] float GetAbsoluteTime() const;
    /// Always false.
    [[nodiscard]] bool HasValidTimeInfo() const noexcept { return false; }

    /// Marks of the simulation. All handles of the move see a change.
    [[nodiscard]] int GetAdditionalInfo() const;
    void SetAdditionalInfo(int info);

    [[nodiscard]] std::uint16_t GetAxisCount() const;
    /// @throws vxcadcamException 2052 unless the index is below the count
    [[nodiscard]] float GetAxisValue(std::size_t index) const;

    /// Counts what users see as one move, over all operations, from 1.
    [[nodiscard]] std::uint32_t GetBlockNr() const;
    /// The same from 0.
    [[nodiscard]] std::uint32_t GetMoveIndex() const { return GetBlockNr() - 1; }
    /// Counts all moves, also the sub-moves, from 1.
    [[nodiscard]] std::uint32_t GetNciNr() const;

    [[nodiscard]] const misc::vxstring& GetComment() const;
    [[nodiscard]] const misc::vxstring& GetMoveId() const;

    /// The comment or, without one, the id, split at the separator: the first piece, a blank, then all others in a row.
    /// What stands between double quotes stays whole. Only the first call looks at its arguments.
    /// @param isWhole the separator counts as a whole, as "<EOC>" always does; otherwise each of its characters
    /// separates
    [[nodiscard]] misc::vxstring GetCommentWithoutSeparators(const misc::vxstring& separator, bool isWhole) const;

    [[nodiscard]] const MoveAttributes& GetExtendedAttributes() const;
    [[nodiscard]] MoveAttributes::const_iterator GetExtendedAttributesBegin() const;
    [[nodiscard]] MoveAttributes::const_iterator GetExtendedAttributesEnd() const;

    [[nodiscard]] float GetFeedRate() const;
    [[nodiscard]] float GetSpindleSpeed() const;
    /// What the move takes, in seconds.
    [[nodiscard]] float GetTime() const;
    [[nodiscard]] Types GetMoveType() const;
    [[nodiscard]] bool IsRapid() const;
    [[nodiscard]] bool IsPhantom() const;
    [[nodiscard]] bool IsSubMove() const;

    /// Empty unless several streams make the move together.
    [[nodiscard]] misc::vxAutoPointer<const std::vector<ReferenceStreamLocation>> GetReferenceStreamLocations() const;

    /// What stands at the position, which mustn't be the end of its list.
    [[nodiscard]] const vxRovanSimpleMove& GetSimpleMove(SimpleMoves::const_iterator position) const noexcept
    {
        return *position;
    }

private:
    [[nodiscard]] vxRovanCoreMove& GetCoreMove() const;

    misc::vxAutoPointer<vxRovanCoreMove> m_coreMove;
    misc::vxAutoPointer<const LoadedProgramme> m_programme;
    bool m_isCopy = false;                                 ///< then the move stays when the programme goes
    mutable std::optional<float> m_absoluteTime;           ///< unknown until somebody asks
    mutable misc::vxAutoPointer<misc::vxstring> m_comment; ///< without separators
};

} // namespace opCollection
