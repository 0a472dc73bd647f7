#pragma once

#include <cadcam/toolpath/FitIterator.h>
#include <cadcam/toolpath/vxCNCMove.h>

#include <vector>

namespace cadcam
{

/// Moves in a row that lie on one kind of curve: the lowest level of a toolpath.
class ROVAN_API vxTPSectionFit
{
public:
    using Move = misc::vxAutoPointer<vxCNCMove>;
    using Moves = std::vector<Move>;
    using Iterator = FitIterator<Move>;
    using ConstIterator = FitIterator<const Move>;

    virtual ~vxTPSectionFit();

    /// Otherwise it is a vxTPHelixFit.
    [[nodiscard]] virtual bool IsPolyLineFit() const noexcept = 0;

    [[nodiscard]] const Moves& GetMoves() const noexcept { return m_moves; }
    [[nodiscard]] std::size_t GetMoveCount() const noexcept { return m_moves.size(); }

    /// Another move may be put in the place of each.
    [[nodiscard]] Iterator begin() noexcept { return {m_moves.data(), m_moves.data() + m_moves.size()}; }
    [[nodiscard]] ConstIterator begin() const noexcept { return {m_moves.data(), m_moves.data() + m_moves.size()}; }
    [[nodiscard]] static std::default_sentinel_t end() noexcept { return {}; }

    virtual void AddMove(const Move& move) { m_moves.push_back(move); }
    virtual void AddMoveAtBegin(const Move& move) { m_moves.insert(m_moves.begin(), move); }

    /// Puts it before the position, whether or not it lies on the curve.
    /// @returns where it stands
    Iterator Insert(const Iterator& position, const Move& move);

    /// @returns the move behind them
    Iterator Erase(const Iterator& first, const Iterator& last);

    /// Whether a section may put its new moves here, which lie on no curve that is known.
    [[nodiscard]] bool TakesMoves() const noexcept { return IsPolyLineFit(); }

    /// The kind that sections make for such moves.
    [[nodiscard]] static misc::vxAutoPointer<vxTPSectionFit> MakeUsual();

protected:
    vxTPSectionFit() = default;
    explicit vxTPSectionFit(Moves moves) noexcept : m_moves(std::move(moves)) {}
    vxTPSectionFit(const vxTPSectionFit&) = default;
    vxTPSectionFit& operator=(const vxTPSectionFit&) = default;

private:
    [[nodiscard]] Moves::iterator ToPlace(const Iterator& position) noexcept;

    Moves m_moves;
};

} // namespace cadcam
