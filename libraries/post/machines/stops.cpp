/*
 * Finds the stop of an indexing axis that is nearest to an angle. FindStop sends a visitor to the
 * axis's stops, FindStopInAnyTurn calls it for several turns of the angle, and HasStopAt measures
 * how far the result is from the angle.
 */
#include <post/machines/stops.h>

#include <algorithm>
#include <array>
#include <cmath>

namespace post
{
namespace
{

class StopFinder final : public misc::vxValueValidatorVisitor
{
public:
    // The stop starts out as the angle itself, which remains the result when a visit finds nothing
    // to choose from.
    explicit StopFinder(double angle) noexcept : m_angle(angle), m_stop(angle) {}

    [[nodiscard]] double GetStop() const noexcept { return m_stop; }

    void Visit(const misc::vxSteppingBasedDiscreteValueValidator& steps) override
    {
        constexpr double Rounding = 1e-9;
        const double step = std::abs(steps.GetStep());
        // Written this way round, the test also catches a step that is no number.
        if (!(step > 0))
            return;
        // The small addition saves the last stop from rounding: 0.3 / 0.1 gives slightly less than
        // 3, and floor alone would make it 2.
        const double last = std::floor((steps.GetMaximum() - steps.GetMinimum()) / step + Rounding);
        const double count = std::round((m_angle - steps.GetMinimum()) / step);
        // From 0 to 90 in steps of 15 the last count is 6; an angle of 100 rounds to count 7 and
        // is clamped to 6, so the stop is 90. The inner max keeps the bounds of clamp in order
        // when the maximum lies below the minimum.
        m_stop = steps.GetMinimum() + step * std::clamp(count, 0.0, std::max(last, 0.0));
    }

    void Visit(const misc::vxListBasedDiscreteValueValidator& list) override
    {
        const auto getDistance = [this](double stop) { return std::abs(stop - m_angle); };
        if (!list.GetValues().empty())
            m_stop = std::ranges::min(list.GetValues(), {}, getDistance);
    }

private:
    double m_angle;
    double m_stop;
};

} // namespace

double FindStop(const RotaryAxis& axis, double angle)
{
    if (!axis.stops)
        return angle;
    StopFinder finder(angle);
    axis.stops->AcceptVisitor(finder);
    return finder.GetStop();
}

double FindStopInAnyTurn(const RotaryAxis& axis, double angle)
{
    const double inTurn = std::remainder(angle, 360);
    // Finds the stop for a turned angle, then takes the turns back. With stops from 0 to 270 by
    // 90, an angle of -90 gives 0 as it is, but turned to 270 it hits a stop and gives -90, which
    // wins.
    const auto find = [&](double turned) { return angle + FindStop(axis, turned) - turned; };
    return std::ranges::min(std::array{find(angle), find(inTurn), find(inTurn + 360), find(inTurn - 360)},
                            {},
                            [angle](double stop) { return std::abs(stop - angle); });
}

bool HasStopAt(const RotaryAxis& axis, double angle)
{
    return std::abs(FindStopInAnyTurn(axis, angle) - angle) <= StopTolerance;
}

} // namespace post
