#include <engines/verifier/core/ArrivalMap.h>

#include <engines/verifier/core/ColumnCover.h>
#include <engines/verifier/core/Stock.h>
#include <engines/verifier/core/cutslabs.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace verifier
{
namespace
{

constexpr double FieldSize = 0.5;        ///< in cells
constexpr int FieldsAtATime = 1'000'000; ///< so that eight threads do with some 100 MB
constexpr double QuickFields = 2e6;      ///< when there are more, they are larger: up to a cell
constexpr double MostTurnedSteps = 200;  ///< since it takes long to follow a tool that turns; else fields are larger

constexpr int Never = std::numeric_limits<int>::max();

/// Fields of a column; the last isn't one of them.
struct Rows
{
    int from = 0;
    int to = 0;
};

} // namespace

/// Notes at which step a body first gets to each field of a window.
class ArrivalMap::Recorder
{
public:
    /// @param field the size of one
    Recorder(const Window& window, double field)
        : m_window(window),
          m_field(field),
          m_arrivals(window.Count(), Never),
          m_known(static_cast<std::size_t>(window.last - window.first + 1))
    {
    }

    [[nodiscard]] const Window& GetWindow() const noexcept { return m_window; }
    [[nodiscard]] Arrivals Take() noexcept { return std::move(m_arrivals); }

    /// Those whose middle lies between the distances.
    [[nodiscard]] Rows GetRows(const Distances& distances) const noexcept
    {
        return {GetRow(distances.low), GetRow(distances.high)};
    }

    /// Whether it is known that the body has been in all these rows before.
    [[nodiscard]] bool IsKnown(int column, const Rows& rows) const noexcept
    {
        const Rows& known = m_known[static_cast<std::size_t>(column - m_window.first)];
        return known.from <= rows.from && rows.to <= known.to;
    }

    /// @param met rows in which the body is now
    void Add(int column, std::span<const Rows> met, int step)
    {
        int* const steps = &m_arrivals[m_window.GetNumber(column, 0)];
        const auto mark = [&](int from, int to)
        {
            for (int row = from; row < to; ++row)
                steps[row] = std::min(steps[row], step);
        };
        Rows& known = m_known[static_cast<std::size_t>(column - m_window.first)];
        for (const Rows& rows : met)
        {
            if (rows.from > known.to || rows.to < known.from)
            {
                mark(rows.from, rows.to);
                known = rows;
                continue;
            }
            mark(rows.from, known.from);
            mark(known.to, rows.to);
            known = {std::min(rows.from, known.from), std::max(rows.to, known.to)};
        }
    }

private:
    /// The first whose middle isn't nearer.
    [[nodiscard]] int GetRow(double distance) const noexcept
    {
        const double place = std::clamp(distance / m_field - 0.5, 0.0, static_cast<double>(m_window.height));
        const int before = static_cast<int>(place); // quicker than std::ceil
        return before < place ? before + 1 : before;
    }

    Window m_window;
    double m_field;
    Arrivals m_arrivals;
    std::vector<Rows> m_known; ///< by column: where the body has been, but only what hangs together
};

ArrivalMap::ArrivalMap(const Skin& cutting, const Move& move, const Lattice& lattice)
    : m_cuttingSkin(cutting),
      m_motion(move.from, move.to),
      m_line(move.turningLine),
      m_field(FieldSize * lattice.GetCell())
{
    const cadcam::BoundingBox<Vector> room = lattice.GetBox();
    const auto along = cadcam::Axes<Vector>[static_cast<std::size_t>(m_line.axis)];
    double furthest = 0;
    for (const double x : {room.min.x, room.max.x})
        for (const double y : {room.min.y, room.max.y})
            for (const double z : {room.min.z, room.max.z})
                furthest = std::max(furthest, Fold({x, y, z}, m_line).y);
    const Box passed = FindPassed(cutting);
    const double first = std::max(passed.min.x, room.min.*along);
    const double last = std::min(passed.max.x, room.max.*along);
    if (first >= last)
        return;
    const double height =
        std::min(furthest, std::hypot(std::max(-passed.min.y, passed.max.y), std::max(-passed.min.z, passed.max.z)));
    const double turn = GetLength(m_motion.GetTurn()) * cutting.GetReach();
    const double way = GetLength(m_motion.GetShift()) + turn;
    m_field = std::max(std::clamp(std::sqrt((last - first) * height / QuickFields), m_field, lattice.GetCell()),
                       turn / MostTurnedSteps);
    m_stepCount = 1 + static_cast<int>(way / m_field);
    m_window = {static_cast<int>(std::floor(first / m_field)),
                static_cast<int>(std::floor(last / m_field)),
                1 + static_cast<int>(height / m_field)};
}

std::vector<Area> ArrivalMap::FindLeading(const Skin& part, double distance)
{
    const double reach = distance > 0 ? distance / m_field + 0.5 : 0; // the skin lies between two fields
    const int margin = static_cast<int>(reach);
    const Box passed = FindPassed(part);
    std::vector<Area> areas;
    const int width = std::max(FieldsAtATime / std::max(m_window.height, 1), 2);
    for (int first = m_window.first; first < m_window.last; first += width - 1) // areas end in a column's middle
    {
        const Window window = {first, std::min(first + width - 1, m_window.last), m_window.height};
        const Window wider = {window.first - margin, window.last + margin, window.height + margin};
        if (!IsNear(passed, wider))
            continue;
        Arrivals arrivals = Follow(part, wider);
        if (std::ranges::all_of(arrivals, [](int step) { return step == Never; }))
            continue;
        if (margin > 0)
            arrivals = Spread(arrivals, wider, window, reach);
        if (m_cuttingWindow != window)
        {
            m_cutting = Follow(m_cuttingSkin, window);
            m_cuttingWindow = window;
        }
        std::ranges::move(FindLeading(arrivals), std::back_inserter(areas));
    }
    return areas;
}

/// @param arrivals of the part, where those of the mill are known
std::vector<Area> ArrivalMap::FindLeading(const Arrivals& arrivals) const
{
    const Window& window = m_cuttingWindow;
    ColumnCover cover(m_field);
    std::vector<Distances> ahead;
    for (int column = window.first; column <= window.last; ++column)
    {
        const auto isAhead = [&](int row)
        {
            const std::size_t field = window.GetNumber(column, row);
            return m_cutting[field] != Never && arrivals[field] < m_cutting[field];
        };
        ahead.clear();
        for (int row = 0; row < window.height; ++row)
        {
            if (!isAhead(row))
                continue;
            const int first = row;
            while (row + 1 < window.height && isAhead(row + 1))
                ++row;
            ahead.push_back({first == 0 ? 0 : (first + 0.5) * m_field, (row + 0.5) * m_field});
        }
        cover.Add((column + 0.5) * m_field, ahead);
    }
    return cover.Finish();
}

/// The same vector with x along the line, y and z across it.
Vector ArrivalMap::TurnToLine(const Vector& vector) const
{
    const auto axis = static_cast<std::size_t>(m_line.axis);
    return {vector.*cadcam::Axes<Vector>[axis],
            vector.*cadcam::Axes<Vector>[(axis + 1) % 3],
            vector.*cadcam::Axes<Vector>[(axis + 2) % 3]};
}

/// The corners of a body: x along the line, y and z from there.
std::vector<Vector> ArrivalMap::Place(const Skin& skin, double time) const
{
    std::vector<Vector> points = skin.Place(m_motion, time);
    for (Vector& point : points)
        point = TurnToLine(point - m_line.GetFoot());
    return points;
}

/// Around all that a body passes, as Place sees it.
ArrivalMap::Box ArrivalMap::FindPassed(const Skin& skin) const
{
    Box passed;
    for (const double time : {0.0, 1.0})
        for (const Vector& point : Place(skin, time))
            passed.Extend(point);
    passed.Inflate(GetLength(m_motion.GetTurn()) * skin.GetReach() * Vector{1, 1, 1});
    return passed;
}

bool ArrivalMap::IsNear(const Box& box, const Window& window) const
{
    const double nearest = std::hypot(std::clamp(0.0, box.min.y, box.max.y), std::clamp(0.0, box.min.z, box.max.z));
    return box.min.x <= (window.last + 1) * m_field && box.max.x >= window.first * m_field &&
           nearest <= window.height * m_field;
}

ArrivalMap::Arrivals ArrivalMap::Follow(const Skin& skin, const Window& window) const
{
    Recorder recorder(window, m_field);
    for (int step = 0; step <= m_stepCount;)
        step = FollowSections(skin, step, recorder);
    return recorder.Take();
}

/// Cuts a body once, and follows it until it has turned by so much that its sections are others.
/// @returns the step at which it has
int ArrivalMap::FollowSections(const Skin& skin, int step, Recorder& recorder) const
{
    const Window& window = recorder.GetWindow();
    const auto getTime = [&](int at) { return static_cast<double>(at) / m_stepCount; };
    const auto getColumn = [&](double place) { return static_cast<int>(std::floor(place / m_field)); };
    const Vector way = TurnToLine(m_motion.GetShift());
    const bool isMovingAcross = way.y != 0 || way.z != 0;
    const double turn = GetLength(m_motion.GetTurn()) * skin.GetReach();
    const double start = getTime(step);
    const double end = start + m_field / 2 / std::max(turn, m_field / 4);

    const std::vector<Vector> points = Place(skin, start);
    Box box;
    for (const Vector& point : points)
        box.Extend(point);
    std::vector<Slab> slabs;            // none while the body is far away
    std::vector<std::vector<Rows>> met; // by each of them; none until somebody needs them
    int lastShift = 0;                  // of the slabs, in columns
    do
    {
        const Vector gone = (getTime(step) - start) * way;
        if (!IsNear({box.min + gone, box.max + gone}, window))
            continue;
        const bool isCut = slabs.empty();
        if (isCut)
        {
            const double last = (std::min(end, 1.0) - start) * way.x;
            slabs = CutSlabs(points,
                             skin.GetFaces(),
                             m_field,
                             std::max(getColumn(box.min.x), window.first - 1 - getColumn(std::max(last, 0.0))),
                             std::min(getColumn(box.max.x), window.last + 1 - getColumn(std::min(last, 0.0))));
            met.resize(slabs.size());
        }
        const auto shift = static_cast<int>(std::lround(gone.x / m_field));
        const Slab::Point across = {gone.y, gone.z};
        for (std::size_t i = 0; i < slabs.size(); ++i)
        {
            const Slab& slab = slabs[i];
            int first = slab.first + shift;
            int last = slab.last + shift;
            if (isMovingAcross)
                met[i].clear();
            else if (!isCut && shift > lastShift) // it has been in the others
                first = slab.last + lastShift + 1;
            else if (!isCut)
                last = slab.first + lastShift - 1;
            const Rows most = recorder.GetRows(FindLimits(slab, across));
            for (int column = std::max(first, window.first); column <= std::min(last, window.last); ++column)
            {
                if (recorder.IsKnown(column, most))
                    continue;
                if (met[i].empty())
                    for (const Distances& distances : FindDistances(slab, across))
                        met[i].push_back(recorder.GetRows(distances));
                recorder.Add(column, met[i], step);
            }
        }
        lastShift = shift;
    } while (++step <= m_stepCount && getTime(step) < end);
    return step;
}

/// When a body comes as near as that.
/// @param arrivals of the body itself, in a wider window
/// @param reach in fields
ArrivalMap::Arrivals ArrivalMap::Spread(const Arrivals& arrivals, const Window& wider, const Window& window,
                                        double reach)
{
    Arrivals spread(window.Count(), Never);
    const int margin = static_cast<int>(reach);
    Arrivals earliest; // in so many rows to both sides, too; begins beyond the line, where nothing is
    Arrivals next(static_cast<std::size_t>(margin + wider.height));
    for (int column = wider.first; column <= wider.last; ++column)
    {
        const int* const start = &arrivals[wider.GetNumber(column, 0)];
        if (std::all_of(start, start + wider.height, [](int step) { return step == Never; }))
            continue;
        earliest.assign(static_cast<std::size_t>(margin), Never);
        earliest.insert(earliest.end(), start, start + wider.height);
        int rows = 0;
        for (int aside = margin; aside >= 0; --aside)
        {
            for (const int wanted = static_cast<int>(std::sqrt(reach * reach - aside * aside)); rows < wanted;)
            {
                const int more = std::min(2 * rows + 1, wanted - rows);
                const int* const from = earliest.data();
                int* const to = next.data();
                for (int row = more; row < margin + wider.height - more; ++row) // those at the ends aren't needed
                    to[row] = std::min(std::min(from[row - more], from[row + more]), from[row]);
                earliest.swap(next);
                rows += more;
            }
            for (const int target : {column - aside, column + aside})
            {
                if (target < window.first || target > window.last)
                    continue;
                int* const met = &spread[window.GetNumber(target, 0)];
                for (int row = 0; row < window.height; ++row)
                    met[row] = std::min(met[row], earliest[static_cast<std::size_t>(margin + row)]);
            }
        }
    }
    return spread;
}

}
