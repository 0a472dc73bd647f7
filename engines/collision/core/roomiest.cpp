#include <engines/collision/core/roomiest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

/// Linear programming in a few dimensions, after Seidel: as long as the best place so far keeps to the next limit, it
/// stays. Else the new one lies on that limit, which leaves a dimension less.
namespace collision
{
namespace
{

constexpr double Rounding = 1e-12;

/// The sum of the products with the factors may not exceed the bound.
template <std::size_t Size>
struct Limit
{
    std::array<double, Size> factors{};
    double bound = 0;

    [[nodiscard]] double GetExcess(const std::array<double, Size>& place) const noexcept
    {
        double sum = -bound;
        for (std::size_t i = 0; i < Size; ++i)
            sum += factors[i] * place[i];
        return sum;
    }

    /// The same on another limit, without the number on which that one depends the most.
    [[nodiscard]] Limit<Size - 1> Reduce(const Limit& on, std::size_t left) const noexcept
    {
        const double share = factors[left] / on.factors[left];
        Limit<Size - 1> reduced;
        for (std::size_t i = 0, j = 0; i < Size; ++i)
            if (i != left)
                reduced.factors[j++] = factors[i] - share * on.factors[i];
        reduced.bound = bound - share * on.bound;
        return reduced;
    }
};

/// @param goal the sum of the products with these is to become as large as it can
/// @param reach of each number, upwards and downwards
template <std::size_t Size>
std::optional<std::array<double, Size>> FindBest(const std::array<double, Size>& goal,
                                                 std::span<const Limit<Size>> limits,
                                                 const std::array<double, Size>& reach)
{
    std::array<double, Size> best;
    for (std::size_t i = 0; i < Size; ++i)
        best[i] = goal[i] >= 0 ? reach[i] : -reach[i];
    for (std::size_t next = 0; next < limits.size(); ++next)
    {
        const Limit<Size>& limit = limits[next];
        if (limit.GetExcess(best) <= Rounding * reach[0])
            continue;
        const auto isLess = [](double a, double b) { return std::abs(a) < std::abs(b); };
        const auto left =
            static_cast<std::size_t>(std::ranges::max_element(limit.factors, isLess) - limit.factors.begin());
        if (std::abs(limit.factors[left]) <= Rounding)
            return std::nullopt;
        if constexpr (Size == 1)
        {
            best[0] = limit.bound / limit.factors[0];
            if (std::abs(best[0]) > reach[0] * (1 + Rounding) ||
                std::ranges::any_of(limits.first(next),
                                    [&](const Limit<1>& other) { return other.GetExcess(best) > Rounding * reach[0]; }))
                return std::nullopt;
        }
        else
        {
            std::vector<Limit<Size - 1>> others;
            others.reserve(next + 2);
            for (const double way : {1.0, -1.0})
            {
                Limit<Size> end{.factors = {}, .bound = reach[left]};
                end.factors[left] = way;
                others.push_back(end.Reduce(limit, left));
            }
            for (const Limit<Size>& other : limits.first(next))
                others.push_back(other.Reduce(limit, left));
            const auto reduce = [left](const std::array<double, Size>& numbers)
            {
                std::array<double, Size - 1> reduced;
                std::ranges::copy(std::span(numbers).first(left), reduced.begin());
                std::ranges::copy(std::span(numbers).subspan(left + 1),
                                  reduced.begin() + static_cast<std::ptrdiff_t>(left));
                return reduced;
            };
            const auto goalThere = Limit<Size>{.factors = goal, .bound = 0}.Reduce(limit, left).factors;
            const auto found = FindBest<Size - 1>(goalThere, others, reduce(reach));
            if (!found)
                return std::nullopt;
            best[left] = 0;
            for (std::size_t i = 0, j = 0; i < Size; ++i)
                if (i != left)
                    best[i] = (*found)[j++];
            best[left] = -limit.GetExcess(best) / limit.factors[left];
        }
    }
    return best;
}

} // namespace

std::optional<Ball> FindRoomiest(std::span<const HalfSpace> spaces, const Ball& within, double radius)
{
    std::vector<Limit<4>> limits; // of the centre, counted from that of the ball, and the radius
    limits.reserve(spaces.size());
    for (const auto& [inwards, offset] : spaces)
        limits.push_back({{-inwards.x, -inwards.y, -inwards.z, 1}, Dot(inwards, within.centre) - offset});
    const auto best = FindBest<4>({0, 0, 0, 1}, limits, {within.radius, within.radius, within.radius, radius});
    if (!best)
        return std::nullopt;
    return Ball{within.centre + Vector{(*best)[0], (*best)[1], (*best)[2]}, (*best)[3]};
}

} // namespace collision
