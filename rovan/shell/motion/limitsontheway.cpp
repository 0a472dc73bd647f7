#include <rovan/shell/motion/limitsontheway.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/kinds.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <span>

namespace shell
{
namespace
{

using rovan::vxAxisLimitViolation;

// A full circle is divided in eighths. Between these, an axis goes beyond both neighbours by an eighth of how much the
// way bends there at most; twice that is safe also where the bend changes.
constexpr double PiecesOfTurn = 8;
constexpr double MostOvershoot = 0.25;

constexpr double FullTurn = 360;
constexpr double MostTurns = 100;

/// The first place of a way, which has none at 0.
constexpr double Start = 1e-6;

/// Of arcs whose ends come as floats, in mm.
constexpr double Rounding = 1e-3;

/// How far a slide is beyond its limits; below 0 within them.
struct Excess
{
    const rovan::mkdAxis* axis = nullptr;
    std::size_t index = 0; ///< in the moves

    [[nodiscard]] double operator()(const Core::Move& place) const
    {
        const double value = place.GetAxisValue(index);
        return std::max(value - axis->GetMaxValue(), axis->GetMinValue() - value);
    }
};

class LimitsOnTheWay
{
public:
    LimitsOnTheWay(const Core& core, const AxisWay& way)
        : m_way(way),
          m_tolerance(Rounding * measures::GetScaleFactor(measures::vxUnitsFactory::Metric, core.machine.GetUnits())),
          m_middle(way(0.5)),
          m_end(way(1))
    {
        const auto& names = core.position.operation->axisNames.GetList();
        if (m_middle.GetAxisCount() != names.size() || m_end.GetAxisCount() != names.size())
            return;
        for (std::size_t index = 0; const auto& name : names)
        {
            const auto found = core.processor.GetObjectMap().find(*name);
            if (found != core.processor.GetObjectMap().end())
                Add(found->second, index);
            ++index;
        }
    }

    [[nodiscard]] std::vector<PassedLimit> Find()
    {
        std::vector<PassedLimit> passed;
        if (IsFarFromLimits())
            return passed;
        const double pieces = PiecesOfTurn * std::clamp(std::ceil(m_turn / FullTurn), 1.0, MostTurns);
        for (double piece = 0; piece <= pieces; ++piece)
        {
            m_places.push_back(m_way(std::max(Start, piece / pieces)));
            if (m_places.back().GetAxisCount() != m_end.GetAxisCount())
                return passed;
        }
        for (const Excess& slide : m_slides)
            if (const auto kind = FindViolation(slide); kind != vxAxisLimitViolation::None)
                passed.push_back({slide.axis->GetName(), kind});
        return passed;
    }

private:
    /// Rotary axes go evenly, or by whole turns.
    void Add(const rovan::vxMapValue& object, std::size_t index)
    {
        const double half = m_end.GetAxisValue(index) - m_middle.GetAxisValue(index);
        if (object.type == rovan::mkdObjectType::RotationalAxis)
            m_turn = std::max(m_turn, 2 * std::abs(half));
        if (object.type != rovan::mkdObjectType::TranslationalAxis)
            return;
        m_slides.push_back({static_cast<const rovan::mkdAxis*>(object.position->GetValue().Get()), index});
        m_halfWay = std::hypot(m_halfWay, half);
    }

    /// No place of an arc is farther from its middle than its ends. Slides that turns move, too, get twice the room.
    [[nodiscard]] bool IsFarFromLimits() const
    {
        return m_turn < FullTurn &&
               std::ranges::all_of(m_slides, [&](const Excess& slide) { return slide(m_middle) < -2 * m_halfWay; });
    }

    [[nodiscard]] vxAxisLimitViolation Judge(const Excess& slide, const Core::Move& place) const
    {
        if (place.GetAxisCount() <= slide.index || slide(place) <= m_tolerance)
            return vxAxisLimitViolation::None;
        return place.GetAxisValue(slide.index) > slide.axis->GetMaxValue() ? vxAxisLimitViolation::AboveMaximum
                                                                           : vxAxisLimitViolation::BelowMinimum;
    }

    [[nodiscard]] vxAxisLimitViolation FindViolation(const Excess& slide) const
    {
        std::vector<double> excesses;
        for (const Core::Move& place : m_places)
            excesses.push_back(slide(place));
        const std::size_t last = excesses.size() - 1;
        if (excesses.front() > m_tolerance || excesses.back() > m_tolerance)
            return vxAxisLimitViolation::None; // which is told by itself
        double bend = 0;
        for (std::size_t index = 1; index < last; ++index)
            bend = std::max(bend, std::abs(excesses[index - 1] - 2 * excesses[index] + excesses[index + 1]));

        auto violation = vxAxisLimitViolation::None;
        for (std::size_t index = 0; index <= last && violation == vxAxisLimitViolation::None; ++index)
        {
            const std::size_t before = index == 0 ? 0 : index - 1;
            const std::size_t after = std::min(index + 1, last);
            if (excesses[index] > m_tolerance)
                violation = Judge(slide, m_places[index]);
            else if (excesses[index] >= std::max(excesses[before], excesses[after]) &&
                     excesses[index] + MostOvershoot * bend > m_tolerance)
                violation =
                    Judge(slide, FindFarthest(slide, double(before) / double(last), double(after) / double(last)));
        }
        return violation;
    }

    /// @returns the place between these shares where the slide goes farthest, or one where it is beyond its limit
    [[nodiscard]] Core::Move FindFarthest(const Excess& slide, double from, double to) const
    {
        constexpr int Rounds = 16; // each leaves two thirds of the way: in the end less than a sixth of a degree
        Core::Move farthest;
        for (int round = 0; round < Rounds; ++round)
        {
            const double third = (to - from) / 3;
            const Core::Move first = m_way(from + third);
            const Core::Move second = m_way(to - third);
            if (first.GetAxisCount() <= slide.index || second.GetAxisCount() <= slide.index)
                return {};
            const bool isSecond = slide(first) < slide(second);
            farthest = isSecond ? second : first;
            if (slide(farthest) > m_tolerance)
                break;
            (isSecond ? from : to) = isSecond ? from + third : to - third;
        }
        return farthest;
    }

    const AxisWay& m_way;
    double m_tolerance;
    Core::Move m_middle;
    Core::Move m_end;
    std::vector<Excess> m_slides;
    double m_halfWay = 0;             ///< of all slides together
    double m_turn = 0;                ///< the largest, in degrees
    std::vector<Core::Move> m_places; ///< from the start to the end, evenly
};

/// Nearly all moves with the tip on a line turn a little and are far from all limits. Then there is no need to look for
/// places on the way: from an even one, slides differ by an eighth of how much their way bends at most.
/// @returns false also for arcs
bool KeepsLimitsForSure(const Core& core)
{
    constexpr double LargestReach = 1e5; // from a rotary axis to the tip, in any units
    if (core.hostWay || !core.programme->streamMoves.empty() || !core.position.move->GetExtendedAttributes().empty())
        return false;
    const auto& names = core.position.operation->axisNames.GetList();
    const std::span<const float> starts = std::prev(core.position.move)->GetAxisValues();
    const std::span<const float> ends = core.position.move->GetAxisValues();
    if (starts.size() != names.size() || ends.size() != names.size())
        return false;
    double turn = 0;
    double way = 0;
    double room = std::numeric_limits<double>::infinity();
    for (std::size_t index = 0; const auto& name : names)
    {
        const double start = starts[index];
        const double end = ends[index++];
        const auto found = core.processor.GetObjectMap().find(*name);
        if (found == core.processor.GetObjectMap().end() ||
            !rovan::vxRovanMachDefHelper::AxisKinds.Contains(found->second.type))
            continue;
        const auto* const axis = static_cast<const rovan::mkdAxis*>(found->second.position->GetValue().Get());
        const double distance = std::abs(end - start);
        if (found->second.type == rovan::mkdObjectType::RotationalAxis)
        {
            turn += misc::RadiansPerDegree * distance;
            continue;
        }
        way += distance;
        room = std::min({room, axis->GetMaxValue() - std::max(start, end), std::min(start, end) - axis->GetMinValue()});
    }
    return room > turn * (3 * turn * LargestReach + 2 * way) / 8;
}

} // namespace

std::vector<PassedLimit> FindLimitsOnTheWay(const Core& core, const AxisWay& way)
{
    if (KeepsLimitsForSure(core))
        return {};
    return LimitsOnTheWay(core, way).Find();
}

} // namespace shell
