#pragma once

#include <engines/verifier/core/LeadFinder.h>
#include <engines/verifier/core/Skin.h>

#include <deque>
#include <map>
#include <mutex>
#include <tuple>

namespace verifier
{

/// Cuts in which no solid meets a stock that turns: flat shapes that stand still do the same in its place. And they
/// know which parts of holders go ahead of what cuts.
class FoldedCuts
{
public:
    /// @param cuts must outlive this
    FoldedCuts(std::span<const Cut> cuts, const Lattice& lattice, unsigned threadCount);

    [[nodiscard]] std::span<const Cut> GetCuts() const noexcept { return m_cuts; }

    /// What moves name that weren't among the given ones.
    [[nodiscard]] const std::vector<std::shared_ptr<const Bodies>>& GetMoved() const noexcept { return m_moved; }

private:
    struct Task;

    enum class Slices : std::uint8_t
    {
        One, ///< which stands for all, as is enough for what cuts
        Many
    };

    [[nodiscard]] std::vector<Task> FindTasks() const;
    void Fold(std::vector<Task>& tasks, unsigned threadCount);
    void FindLeadingParts(unsigned threadCount);
    [[nodiscard]] std::vector<Area> FindLeading(const Move& move, const CheckedPart& part);
    [[nodiscard]] const std::vector<Plate>& GetPlates(const Bodies& bodies, double height, Slices slices);
    [[nodiscard]] std::vector<Plate> CutAt(const Skin& skin, double height) const;
    void AppendLayers(const Skin& skin, std::vector<Plate>& plates) const;
    [[nodiscard]] const Skin& GetSkin(const Bodies& bodies);
    [[nodiscard]] Cut& Change(std::size_t cut);
    [[nodiscard]] CheckedPart& Change(std::size_t cut, std::size_t part);

    std::span<const Cut> m_given;
    const Lattice& m_lattice;
    double m_cell;
    std::map<const Bodies*, Skin> m_skins;
    std::map<std::tuple<const Bodies*, double, Slices>, std::vector<Plate>> m_plates;
    std::mutex m_mutex; ///< of both

    std::vector<Cut> m_changed;                              ///< as many as were given, or none
    std::map<std::size_t, std::vector<CheckedPart>> m_parts; ///< of those cuts whose parts have changed
    std::vector<std::shared_ptr<const Bodies>> m_moved;
    std::vector<std::shared_ptr<const Bodies>> m_checked;
    std::deque<Bodies> m_leadingBodies;
    std::deque<Move> m_leading;
    std::span<const Cut> m_cuts;
};

}
