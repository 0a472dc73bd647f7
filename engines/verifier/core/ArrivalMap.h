#pragma once

#include <engines/verifier/core/Lattice.h>
#include <engines/verifier/core/Skin.h>
#include <engines/verifier/core/foldplate.h>

#include <cstdint>
#include <vector>

namespace verifier
{

struct Move;

/// When a mill gets to the places of a turning stock, and which of them another part of the tool gets to before.
/// LeadFinder does the same for inserts, which are flat.
///
/// The half-plane beside the line is divided into fields, and the way into steps, both half as long as a cell, or up to
/// a whole one when there are very many. At each step, sections of the tool across the line tell which fields it has
/// got to (CutSlabs). Those to which the other part has got before are covered with areas (ColumnCover).
class ArrivalMap
{
public:
    /// @param cutting what removes material; closed solids, as all parts. Must outlive the map
    ArrivalMap(const Skin& cutting, const Move& move, const Lattice& lattice);

    /// @param distance by which the part must miss the stock
    /// @returns areas along the line and away from it, which nothing may touch before the move
    [[nodiscard]] std::vector<Area> FindLeading(const Skin& part, double distance);

private:
    using Box = cadcam::BoundingBox<Vector>;
    using Arrivals = std::vector<int>; ///< steps, column by column

    /// Columns of fields across the line, from there outwards.
    struct Window
    {
        int first = 0;
        int last = -1;
        int height = 0;

        [[nodiscard]] std::size_t GetNumber(int column, int row) const noexcept
        {
            return static_cast<std::size_t>(column - first) * static_cast<std::size_t>(height) +
                   static_cast<std::size_t>(row);
        }
        [[nodiscard]] std::size_t Count() const noexcept { return GetNumber(last + 1, 0); }
        bool operator==(const Window&) const = default;
    };

    class Recorder;

    [[nodiscard]] Vector TurnToLine(const Vector& vector) const;
    [[nodiscard]] std::vector<Vector> Place(const Skin& skin, double time) const;
    [[nodiscard]] Box FindPassed(const Skin& skin) const;
    [[nodiscard]] bool IsNear(const Box& box, const Window& window) const;
    [[nodiscard]] Arrivals Follow(const Skin& skin, const Window& window) const;
    int FollowSections(const Skin& skin, int step, Recorder& recorder) const;
    [[nodiscard]] static Arrivals Spread(const Arrivals& arrivals, const Window& wider, const Window& window,
                                         double reach);
    [[nodiscard]] std::vector<Area> FindLeading(const Arrivals& arrivals) const;

    const Skin& m_cuttingSkin;
    Motion m_motion;
    TurningLine m_line;
    double m_field; ///< the size of one
    int m_stepCount = 0;
    Window m_window;        ///< where there can be a stock and the mill comes
    Window m_cuttingWindow; ///< a part of it: all at once would take too much memory
    Arrivals m_cutting;     ///< of the mill, there
};

}
