/*
 * Gathers the operations of a job and keeps their number of points and the box around them in
 * step. The constructors that take points end in AddOperation, which refuses unsound keepers and
 * updates count and box. The fetching methods run through the operations in order and hand points
 * to AddPoint, which drops repeats. Keepers may share their points, so scaling first finds out
 * which lists are distinct.
 */
#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <misc/numbers/comparison.h>

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>
#include <utility>

namespace rovan
{
namespace
{

template <class Point>
bool AreApart(const Point& a, const Point& b)
{
    constexpr double Tolerance = 1e-6;
    return std::ranges::any_of(cadcam::Axes<Point>,
                               [&](auto axis) { return std::abs(double(a.*axis) - double(b.*axis)) > Tolerance; });
}

template <class Point>
bool AreClose(const Point& a, const Point& b)
{
    using Number = decltype(Point::x);
    constexpr Number Tolerance = static_cast<Number>(0.001);
    return std::ranges::all_of(cadcam::Axes<Point>,
                               [&](auto axis) { return misc::IsClose(a.*axis, b.*axis, Tolerance); });
}

template <class T>
void AddPoint(cadcam::vx3dPolyLine<T>& line, const cadcam::vxTPoint3d<T>& point)
{
    constexpr T SamePlace = static_cast<T>(1e-12); // squared
    auto& points = line.GetPoints();
    // Compares with the last point kept, not the last one seen, so small steps add up: of points
    // at 0, 0.4, 0.8 and 1.2 millionths the first and the last stay. A distance that is not a
    // number counts as another place.
    if (points.empty() || !(GetSquaredLength(point - points.back()) <= SamePlace))
        points.push_back(point);
}

} // namespace

template <class T>
vxToolPathGraphic<T>::vxToolPathGraphic(Units units, bool creationFlag)
    : vxMeasurable(units), m_creationFlag(creationFlag)
{
    Init();
}

template <class T>
vxToolPathGraphic<T>::vxToolPathGraphic(const std::list<coloredPolyLine>& lines, Units units, bool creationFlag)
    : vxToolPathGraphic(units, creationFlag)
{
    using Point = typename OpKeeper::Point;
    OpKeeper operation;
    std::vector<Point>& points = *operation.GetPointsPtr();
    auto& colors = *operation.GetColorMapPtr();
    std::optional<Point> previousEnd;
    for (const auto& [line, color] : lines)
    {
        const auto& linePoints = line.GetPoints();
        colors.insert_or_assign(points.size(), typename OpKeeper::vxColor{color});
        const bool isLine = linePoints.size() >= 2;
        // The colour of a point also holds for the way that leaves it, so a gap is coloured at the
        // last point before it. A red line of three points and a blue one of two that lie apart
        // give red at 0, grey at 2 and blue at 3. An earlier line has put in at least two points,
        // so the index can't fall below 0.
        if (isLine && previousEnd && AreApart(static_cast<Point>(linePoints.front()), *previousEnd))
            colors.insert_or_assign(points.size() - 1, typename OpKeeper::vxColor{CM_PHANTOM_COLOR()});
        for (const auto& point : linePoints)
            points.push_back(static_cast<Point>(point));
        if (isLine)
            previousEnd = points.back();
    }
    // A last line without points has left a colour behind the last point, for which AddOperation
    // would refuse the whole operation. Index 0 may stay even without points, as IsOperationOK
    // accepts it.
    colors.erase(colors.lower_bound(std::max<std::size_t>(points.size(), 1)), colors.end());
    AddOperation(operation);
}

template <class T>
vxToolPathGraphic<T>::vxToolPathGraphic(const typename OpKeeper::Points& points,
                                        const typename OpKeeper::ColorMap& colors, Units units, bool creationFlag)
    : vxToolPathGraphic(units, creationFlag)
{
    OpKeeper operation;
    operation.SetPoints(points);
    operation.AddColorMap(colors);
    AddOperation(operation);
}

template <class T>
vxToolPathGraphic<T>::vxToolPathGraphic(const vxToolPathGraphic& other) : vxMeasurable(other), m_creationFlag(false)
{
    // Assignment writes into the box and the operations, so both have to exist first.
    Init();
    *this = other;
}

template <class T>
vxToolPathGraphic<T>& vxToolPathGraphic<T>::operator=(const vxToolPathGraphic& other)
{
    if (this == &other)
        return *this;
    *m_operations = *other.m_operations;
    m_pointsCounter = other.m_pointsCounter;
    *m_boundingBox = *other.m_boundingBox;
    m_creationFlag = other.m_creationFlag;
    return *this;
}

template <class T>
void vxToolPathGraphic<T>::Init()
{
    m_pointsCounter = 0;
    m_boundingBox = misc::MakeAutoPointer<Box>();
    m_operations = misc::MakeAutoPointer<Operations>();
}

template <class T>
bool vxToolPathGraphic<T>::AddOperation(const OpKeeper& operation)
{
    if (!operation.IsOperationOK())
        return false;
    // The vector may move when it grows, so references and iterators to operations from before are
    // no longer valid. The keeper is copied, but the copy has the same list of points.
    m_operations->push_back(operation);
    const auto& points = *m_operations->back().GetPointsPtr();
    m_pointsCounter += points.size();
    for (const auto& point : points)
        m_boundingBox->Extend(point);
    return true;
}

template <class T>
auto vxToolPathGraphic<T>::FetchPolyLinesArray() const -> misc::vxAutoPointer<PolyLine>
{
    const auto line = misc::MakeAutoPointer<PolyLine>();
    FetchPolyLinesArray(*line);
    return line;
}

template <class T>
void vxToolPathGraphic<T>::FetchPolyLinesArray(PolyLine& line) const
{
    for (const OpKeeper& operation : *m_operations)
        for (const auto& point : *operation.GetPointsPtr())
            AddPoint(line, point);
}

template <class T>
void vxToolPathGraphic<T>::FetchPolyLinesArray(PolyLine& line, unsigned int operationNumber) const
{
    for (const OpKeeper& operation : *m_operations)
        if (operation.GetOperationNumber() == operationNumber)
            for (const auto& point : *operation.GetPointsPtr())
                AddPoint(line, point);
}

template <class T>
void vxToolPathGraphic<T>::FetchPolyLinesArray(PolyLine& line, unsigned int first, unsigned int last) const
{
    // Counts on through the operations, also the points that AddPoint drops: with 3 and 4 points,
    // 3 to 5 means the last of the first operation and two of the second. It has 64 bits so that
    // it can pass the greatest possible last.
    std::uint64_t number = 0;
    for (const OpKeeper& operation : *m_operations)
        for (const auto& point : *operation.GetPointsPtr())
        {
            if (++number > last)
                return;
            if (number >= first)
                AddPoint(line, point);
        }
}

template <class T>
void vxToolPathGraphic<T>::Scale(Units, const double& factor)
{
    const T exact = static_cast<T>(factor);
    // Two keepers with one list would turn a factor of 25.4 into 645.16 if they were scaled one by
    // one.
    std::set<typename OpKeeper::Points> lists;
    for (const OpKeeper& operation : *m_operations)
        if (operation.GetPointsPtr())
            lists.insert({operation.GetPointsPtr(), operation.GetToolAxVecPtr()});
    for (const auto& list : lists)
        if (list)
            for (auto& point : *list)
                point = exact * point;
    if (!m_boundingBox->IsInitialized())
        return;
    // The corners are enough, without another look at the points. A negative factor swaps least
    // and greatest, which extending an empty box by both puts right.
    const Box old = std::exchange(*m_boundingBox, Box());
    m_boundingBox->Extend(exact * old.min);
    m_boundingBox->Extend(exact * old.max);
}

template <class T>
bool vxToolPathGraphic<T>::operator==(const vxToolPathGraphic& other) const
{
    if (this == &other)
        return true;
    if (m_pointsCounter != other.m_pointsCounter)
        return false;
    // Without points there are no corners worth comparing. The box is a quick test before the
    // operations are compared point by point.
    const bool haveSameBox = m_pointsCounter == 0 || (AreClose(m_boundingBox->min, other.m_boundingBox->min) &&
                                                      AreClose(m_boundingBox->max, other.m_boundingBox->max));
    return haveSameBox && *m_operations == *other.m_operations;
}

template <class T>
const misc::vxColor& vxToolPathGraphic<T>::CM_PHANTOM_COLOR()
{
    static constexpr misc::vxColor Grey(0.5F, 0.5F, 0.5F);
    return Grey;
}

template class vxToolPathGraphic<float>;
template class vxToolPathGraphic<double>;

} // namespace rovan
