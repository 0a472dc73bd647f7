#pragma once

#include <engines/verifier/core/Stock.h>

#include <deque>
#include <map>

namespace verifier
{

/// Cuts in which no solid meets a stock that turns: flat shapes that stand still do the same in its place.
class FoldedCuts
{
public:
    /// @param cuts must outlive this
    /// @param cell of the stock's lattice
    FoldedCuts(std::span<const Cut> cuts, double cell, unsigned threadCount);

    [[nodiscard]] std::span<const Cut> GetCuts() const noexcept { return m_cuts; }

    /// What moves name that weren't among the given ones.
    [[nodiscard]] const std::vector<std::shared_ptr<const Bodies>>& GetMoved() const noexcept { return m_moved; }

private:
    std::span<const Cut> m_cuts;
    std::vector<Cut> m_changed;
    std::deque<std::vector<CheckedPart>> m_parts;
    std::vector<std::shared_ptr<const Bodies>> m_moved;
    std::vector<std::shared_ptr<const Bodies>> m_checked;
    std::map<const Bodies*, Bodies> m_following; ///< by what they lie within
};

}
