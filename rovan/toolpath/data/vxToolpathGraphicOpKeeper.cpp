/*
 * Keeps the points and tool axes of one operation and, in six maps, what holds along them. A key
 * is the point where a value begins, so the getters for such values look for a stretch through the
 * runs functions, not for an exact key. GetMaps binds the maps together for copying, clearing,
 * checking and comparing. SetPoints, SetToolAx and the Add methods don't look whether everything
 * fits together; IsOperationOK does, so it is to be asked once points and maps are complete.
 */
#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>

#include <rovan/toolpath/data/runs.h>

#include <cadcam/values/BoundingBox.h>

#include <misc/numbers/comparison.h>

#include <algorithm>
#include <tuple>

namespace rovan
{
namespace
{

constexpr double DefaultTolerance = 0.0001;

template <class Map>
bool AddMap(const Map& target, const Map& source, std::size_t offset)
{
    // A map that is added to itself must not grow while it is read.
    const auto added = *source;
    // Entries of the target between the new ones stay: 0 and 4 with offset 10 go to 10 and 14, and
    // an old one at 12 still cuts in. One at the same point is overwritten.
    for (const auto& [index, value] : added)
        target->insert_or_assign(index + offset, value);
    return true;
}

template <class Map>
const auto& GetExtraObject(const Map& map, std::size_t index, const typename Map::mapped_type& otherwise,
                           const char16_t* error)
{
    // No entries at all means that the operation has no such objects, while entries that begin
    // only later are an error. The result is a reference, so the object passed as otherwise must
    // outlive its use.
    if (map.empty())
        return otherwise;
    const auto run = runs::Find(map, index);
    if (run == map.end())
        throw misc::vxException(0, error);
    return run->second;
}

template <class List>
const auto& GetEntry(const List& list, std::size_t index, const typename List::value_type& otherwise)
{
    return index < list.size() ? list[index] : otherwise;
}

} // namespace

template <class T>
bool vxToolpathGraphicOpKeeper<T>::ExtraObject::operator==(const ExtraObject& other) const noexcept
{
    return misc::IsClose(size, other.size, static_cast<float>(DefaultTolerance)) && flag == other.flag &&
           visible == other.visible;
}

template <class T>
vxToolpathGraphicOpKeeper<T>::vxToolpathGraphicOpKeeper(bool dummy)
    : m_nullPoint(cadcam::BoundingBox<Point>().max), m_isDummy(dummy)
{
}

// Starts with new maps and fills them, since copying the pointers would let two keepers change one
// map.
template <class T>
vxToolpathGraphicOpKeeper<T>::vxToolpathGraphicOpKeeper(const vxToolpathGraphicOpKeeper& other)
    : vxToolpathGraphicOpKeeper()
{
    *this = other;
}

template <class T>
vxToolpathGraphicOpKeeper<T>& vxToolpathGraphicOpKeeper<T>::operator=(const vxToolpathGraphicOpKeeper& other)
{
    // Both tuples come from GetMaps in the same order, so each map meets its counterpart. Contents
    // are copied into the maps that are there, so whoever holds one of them sees the change, while
    // points and axes only change pointers.
    const auto assign = [&](const auto&... maps)
    { std::apply([&](const auto&... others) { ((*maps = *others), ...); }, other.GetMaps()); };
    std::apply(assign, GetMaps());
    m_points = other.m_points;
    m_toolAxes = other.m_toolAxes;
    m_operationNumber = other.m_operationNumber;
    m_nullPoint = other.m_nullPoint;
    m_nullExtraObject = other.m_nullExtraObject;
    m_isDummy = other.m_isDummy;
    return *this;
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetMaps() const
{
    // A new map has to be entered here, or copying, Clear, IsOperationOK and comparison pass over
    // it. The tuple holds references, so no pointer is copied.
    return std::tie(m_colors, m_feeds, m_moves, m_extraSegments, m_extraPoints, m_interferences);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::SetPoints(const Points& points)
{
    m_points = points;
    return true;
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::SetToolAx(const Points& toolAxes)
{
    m_toolAxes = toolAxes;
    return true;
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::SetOperationNumber(std::uint32_t number) noexcept
{
    m_operationNumber = number;
    return true;
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::AddColorMap(const ColorMap& map, std::size_t offset)
{
    // Copied first, as the map may be this keeper's own. AddMap won't do here because only the
    // colour itself is taken over, and colorFlag starts again as false.
    const auto colors = *map;
    for (const auto& [index, color] : colors)
        m_colors->insert_or_assign(index + offset, vxColor{color.color});
    return true;
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::AddFeedMap(const FeedMap& map, std::size_t offset)
{
    return AddMap(m_feeds, map, offset);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::AddMoveTypeMap(const MoveMap& map, std::size_t offset)
{
    return AddMap(m_moves, map, offset);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::AddExtraSegmentMap(const ExtraObjectMap& map, std::size_t offset)
{
    return AddMap(m_extraSegments, map, offset);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::AddExtraPointMap(const ExtraObjectMap& map, std::size_t offset)
{
    return AddMap(m_extraPoints, map, offset);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::AddObjectInterferenceMap(const ObjectInterferenceMap& map, std::size_t offset)
{
    return AddMap(m_interferences, map, offset);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::SetColor(std::size_t index, const misc::vxColor& color)
{
    // An operation without points may still have a colour at 0, which IsOperationOK accepts. The
    // result is false all the same, as there is no such point.
    if (m_points->empty() && index == 0)
        m_colors->insert_or_assign(0, vxColor{color});
    return index < m_points->size() && runs::Set(*m_colors, m_points->size(), index, vxColor{color});
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::SetMoveType(std::size_t index, MoveType type)
{
    return index < m_points->size() && runs::Set(*m_moves, m_points->size(), index, type);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::SetObjectInterferenceType(std::size_t index, ObjectInterferenceType type)
{
    if (index >= m_points->size())
        return false;
    if (!runs::Mark(*m_interferences, index, type, ObjectInterferenceType::Unchecked))
        throw misc::vxException(0, u"Attempt to set a flag outside collision map range!");
    return true;
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetFeedType(std::size_t index) const -> FeedType
{
    // The lookup is given the map alone, so it can't tell an index behind the last point from one
    // that is there.
    return runs::Get(*m_feeds, index, FeedType::Undefined);
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetMoveType(std::size_t index) const -> MoveType
{
    return runs::Get(*m_moves, index, TYPE_UNDEFINED);
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetObjectInterferenceType(std::size_t index) const -> ObjectInterferenceType
{
    return runs::Get(*m_interferences, index, ObjectInterferenceType::Unchecked);
}

template <class T>
const misc::vxColor& vxToolpathGraphicOpKeeper<T>::GetColor(std::size_t index) const
{
    // There is no colour to fall back on, so an empty map raises the exception, too. The returned
    // reference leads into the map and is good only as long as its entry.
    const auto run = runs::Find(*m_colors, index);
    if (run == m_colors->end())
        throw misc::vxException(0, u"GetColor could not retrieve valid value.");
    return run->second.color;
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetExtraPoint(std::size_t index) const -> const ExtraObject&
{
    return GetExtraObject(*m_extraPoints, index, m_nullExtraObject, u"GetExtraPoint could not retrieve a valid value!");
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetExtraSegment(std::size_t index) const -> const ExtraObject&
{
    return GetExtraObject(
        *m_extraSegments, index, m_nullExtraObject, u"GetExtraSegment could not retrieve a valid value!");
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetPoint(std::size_t index) const -> const Point&
{
    return GetEntry(*m_points, index, m_nullPoint);
}

template <class T>
auto vxToolpathGraphicOpKeeper<T>::GetToolAxis(std::size_t index) const -> const Point&
{
    // An operation without axes gives the null point for any index.
    return GetEntry(*m_toolAxes, index, m_nullPoint);
}

template <class T>
void vxToolpathGraphicOpKeeper<T>::Clear()
{
    // Maps and lists are emptied in place, so pointers given out before stay good. The lists are
    // tested first, since SetPoints and SetToolAx also take null.
    std::apply([](const auto&... maps) { (maps->clear(), ...); }, GetMaps());
    if (m_points)
        m_points->clear();
    if (m_toolAxes)
        m_toolAxes->clear();
    else
        m_operationNumber = 1;
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::Scale(measures::vxUnitsFactory::Units /*units*/, double factor)
{
    if (!m_points)
        return false;
    // This copies the two pointers, not the lists. Keepers that share a list need one call between
    // them, as two calls with factor 2 make 1.5 into 6.
    for (const Points& list : {m_points, m_toolAxes})
        if (list)
            for (Point& point : *list)
                point = static_cast<T>(factor) * point;
    return true;
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::IsOperationOK() const
{
    if (!m_points || !m_toolAxes)
        return false;
    // Keys are sorted, so the last one speaks for the whole map. With 5 points the greatest key
    // allowed is 4; without points it is 0, which leaves room for a colour set beforehand.
    const std::size_t keyCount = std::max<std::size_t>(m_points->size(), 1);
    const auto isWithin = [&](const auto& map) { return map->empty() || map->rbegin()->first < keyCount; };
    return std::apply([&](const auto&... maps) { return (isWithin(maps) && ...); }, GetMaps()) &&
           (m_toolAxes->empty() || m_toolAxes->size() == m_points->size());
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::operator==(const vxToolpathGraphicOpKeeper& other) const
{
    if (!other.m_points || !other.m_toolAxes)
        return false;
    const auto equalMaps = [&](const auto&... maps)
    { return std::apply([&](const auto&... others) { return ((*maps == *others) && ...); }, other.GetMaps()); };
    // Maps are compared entry by entry, so red at 0 differs from red at 0 and again at 3, though
    // both mean the same colours. The null objects and the dummy flag don't count.
    return m_operationNumber == other.m_operationNumber && ArePointsTheSame(*m_points, *other.m_points, 0) &&
           std::apply(equalMaps, GetMaps()) && ArePointsTheSame(*m_toolAxes, *other.m_toolAxes, 0);
}

template <class T>
bool vxToolpathGraphicOpKeeper<T>::ArePointsTheSame(const std::vector<Point>& left, const std::vector<Point>& right,
                                                    T tolerance) const
{
    const T accepted = tolerance == 0 ? static_cast<T>(DefaultTolerance) : tolerance;
    const auto isSame = [&](const Point& a, const Point& b)
    {
        return misc::IsClose(a.x, b.x, accepted) && misc::IsClose(a.y, b.y, accepted) &&
               misc::IsClose(a.z, b.z, accepted);
    };
    // Lists of different lengths differ, and two empty ones are the same.
    return std::ranges::equal(left, right, isSame);
}

template class vxToolpathGraphicOpKeeper<float>;
template class vxToolpathGraphicOpKeeper<double>;

} // namespace rovan
