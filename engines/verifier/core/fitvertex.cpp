#include <engines/verifier/core/fitvertex.h>

#include <algorithm>
#include <cmath>

namespace verifier
{
namespace
{

/// The part of the greatest curvature of the error from which on a direction counts as fixed by the planes.
constexpr double SharpEdge = 0.005;

constexpr double FlatCosine = 0.9999; ///< from which on the surface is as good as plane
constexpr double SmoothCosine = 0.99; ///< from which on there is no edge

/// From which on planes can't fix a second direction: its curvature is below the squared tangent times the greatest.
constexpr double OneDirectionCosine = 0.9976;
static_assert(1 - OneDirectionCosine * OneDirectionCosine < SharpEdge * OneDirectionCosine * OneDirectionCosine);

constexpr std::array Coordinates = {&Vector::x, &Vector::y, &Vector::z};

/// The squared distance to all planes, as a function of the place: x * A * x - 2 b * x, both about the origin.
struct Error
{
    std::array<std::array<double, 3>, 3> a{};
    std::array<double, 3> b{};
};

/// Turns the matrix until nothing is left beside its diagonal.
/// @returns the directions that become the axes, one in each column
std::array<std::array<double, 3>, 3> Diagonalize(std::array<std::array<double, 3>, 3>& a)
{
    std::array<std::array<double, 3>, 3> axes = {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
    const double tiny = 1e-9 * (a[0][0] + a[1][1] + a[2][2]);
    for (int round = 0; round < 8; ++round)
        for (std::size_t p = 0; p < 2; ++p)
            for (std::size_t q = p + 1; q < 3; ++q)
            {
                if (std::abs(a[p][q]) <= tiny)
                    continue;
                const double theta = (a[q][q] - a[p][p]) / (2 * a[p][q]);
                const double tangent = (theta < 0 ? -1 : 1) / (std::abs(theta) + std::sqrt(theta * theta + 1));
                const double cosine = 1 / std::sqrt(tangent * tangent + 1);
                const double sine = tangent * cosine;
                const auto turn = [&](double& first, double& second)
                {
                    const double old = first;
                    first = cosine * old - sine * second;
                    second = sine * old + cosine * second;
                };
                for (std::size_t k = 0; k < 3; ++k)
                    turn(a[k][p], a[k][q]);
                for (std::size_t k = 0; k < 3; ++k)
                    turn(a[p][k], a[q][k]);
                for (std::size_t k = 0; k < 3; ++k)
                    turn(axes[k][p], axes[k][q]);
            }
    return axes;
}

/// The place with the least error that is nearest to the origin. Where a coordinate is fixed, the others make the best
/// of it.
std::array<double, 3> Minimize(const Error& error, const std::array<bool, 3>& isFixed,
                               const std::array<double, 3>& place)
{
    Error free = error;
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t k = 0; k < 3; ++k)
        {
            if (!isFixed[k])
                continue;
            if (!isFixed[i])
                free.b[i] -= error.a[i][k] * place[k];
            free.a[i][k] = 0;
            free.a[k][i] = 0;
        }
    const auto axes = Diagonalize(free.a);
    const double greatest = std::max({free.a[0][0], free.a[1][1], free.a[2][2]});
    std::array<double, 3> best = place;
    for (std::size_t i = 0; i < 3; ++i)
        if (!isFixed[i])
            best[i] = 0;
    for (std::size_t axis = 0; axis < 3; ++axis)
    {
        if (free.a[axis][axis] <= SharpEdge * greatest)
            continue;
        double share = 0;
        for (std::size_t i = 0; i < 3; ++i)
            share += isFixed[i] ? 0 : axes[i][axis] * free.b[i];
        share /= free.a[axis][axis];
        for (std::size_t i = 0; i < 3; ++i)
            best[i] += isFixed[i] ? 0 : share * axes[i][axis];
    }
    return best;
}

/// Planes that face nearly the same way fix one direction only: the one between theirs.
Vector MinimizeAlong(const Vector& normal, std::span<const Crossing> crossings, const Vector& centre)
{
    double slope = 0;
    double curvature = 0;
    for (const Crossing& crossing : crossings)
    {
        const double cosine = Dot(crossing.normal, normal);
        slope += cosine * Dot(crossing.normal, crossing.place - centre);
        curvature += cosine * cosine;
    }
    return centre + slope / curvature * normal;
}

/// Where the best place lies outside the cube, the best one on the wall that it is furthest beyond is taken.
std::array<double, 3> MinimizeWithin(const Error& error, const std::array<double, 3>& low,
                                     const std::array<double, 3>& high)
{
    std::array<bool, 3> isFixed{};
    std::array<double, 3> place{};
    for (int round = 0; round < 3; ++round)
    {
        place = Minimize(error, isFixed, place);
        std::size_t worst = 3;
        double greatest = 0;
        for (std::size_t i = 0; i < 3; ++i)
            if (const double beyond = std::max(place[i] - high[i], low[i] - place[i]); beyond > greatest)
            {
                greatest = beyond;
                worst = i;
            }
        if (worst == 3)
            return place;
        isFixed[worst] = true;
        place[worst] = std::clamp(place[worst], low[worst], high[worst]);
    }
    for (std::size_t i = 0; i < 3; ++i)
        place[i] = std::clamp(place[i], low[i], high[i]);
    return place;
}

} // namespace

FittedVertex FitVertex(std::span<const Crossing> crossings, const Vector& middle, double half)
{
    Vector centre;
    Vector normal;
    for (const Crossing& crossing : crossings)
    {
        centre = centre + crossing.place;
        normal = normal + crossing.normal;
    }
    centre = 1.0 / static_cast<double>(crossings.size()) * centre;
    normal = 1 / std::max(GetLength(normal), 1e-12) * normal;
    double leastCosine = 1;
    for (const Crossing& crossing : crossings)
        leastCosine = std::min(leastCosine, Dot(crossing.normal, normal));
    if (leastCosine > FlatCosine)
        return {centre, normal, true, true};
    if (leastCosine > OneDirectionCosine)
    {
        const Vector place = MinimizeAlong(normal, crossings, centre);
        const auto isWithin = [&](const auto axis) { return std::abs(place.*axis - middle.*axis) <= half; };
        if (std::ranges::all_of(Coordinates, isWithin))
            return {place, normal, false, true};
    }

    Error error;
    for (const Crossing& crossing : crossings)
    {
        const std::array<double, 3> n = {crossing.normal.x, crossing.normal.y, crossing.normal.z};
        const double offset = Dot(crossing.normal, crossing.place - centre);
        for (std::size_t i = 0; i < 3; ++i)
        {
            error.b[i] += n[i] * offset;
            for (std::size_t k = 0; k < 3; ++k)
                error.a[i][k] += n[i] * n[k];
        }
    }
    std::array<double, 3> low{};
    std::array<double, 3> high{};
    for (std::size_t i = 0; i < 3; ++i)
    {
        low[i] = middle.*Coordinates[i] - half - centre.*Coordinates[i];
        high[i] = middle.*Coordinates[i] + half - centre.*Coordinates[i];
    }
    const std::array<double, 3> best = MinimizeWithin(error, low, high);
    return {centre + Vector{best[0], best[1], best[2]}, normal, false, leastCosine > SmoothCosine};
}

}
