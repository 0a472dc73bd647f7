#pragma once

#include <cadcam/posted/vxEnrichedPostedMoveN.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/units.h>
#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxColor.h>

#include <cstddef>
#include <cstdint>
#include <map>
#include <vector>

namespace rovan
{

/// The way of the tool in one operation: its points, where its axis points to, and what the points are like.
///
/// Each map says what holds from a point on up to its next entry, so a toolpath of one colour has one entry. Copies
/// share the points and the axes; their maps are their own.
template <class T>
class ROVAN_API vxToolpathGraphicOpKeeper
{
public:
    using Point = cadcam::vxTPoint3d<T>;
    using Points = misc::vxAutoPointer<std::vector<Point>>;
    template <class Value>
    using Map = misc::vxAutoPointer<std::map<std::size_t, Value>>;
    using MoveType = vxEnrichedPostedMoveN::Types;
    using enum vxEnrichedPostedMoveN::Types;

    enum class FeedType : std::int32_t
    {
        Undefined = 1,
        Feed = 2,
        Rapid = 3
    };

    enum class ObjectInterferenceType : std::int32_t
    {
        Unchecked = 1,
        NotChecked = 2, ///< the same
        Collision = 3,
        Free = 4,
        Proximity = 5
    };

    struct ROVAN_API vxColor
    {
        misc::vxColor color;
        bool colorFlag = false; ///< only kept, for files

        bool operator==(const vxColor&) const = default;
    };

    /// A thick point or line.
    struct ROVAN_API ExtraObject
    {
        float size = 1;        ///< in pixels
        std::int32_t flag = 1; ///< 2 for a line, 3 for a point
        bool visible = false;

        bool operator==(const ExtraObject& other) const noexcept;
    };

    using ColorMap = Map<vxColor>;
    using FeedMap = Map<FeedType>;
    using MoveMap = Map<MoveType>;
    using ExtraObjectMap = Map<ExtraObject>;
    using ObjectInterferenceMap = Map<ObjectInterferenceType>;

    /// @param dummy whether it only takes the place of an operation that has nothing to show
    explicit vxToolpathGraphicOpKeeper(bool dummy = false);
    vxToolpathGraphicOpKeeper(const vxToolpathGraphicOpKeeper& other);
    vxToolpathGraphicOpKeeper& operator=(const vxToolpathGraphicOpKeeper& other);
    ~vxToolpathGraphicOpKeeper() = default;

    [[nodiscard]] const Points& GetPointsPtr() const noexcept { return m_points; }
    bool SetPoints(const Points& points);
    /// As many as there are points, or none.
    [[nodiscard]] const Points& GetToolAxVecPtr() const noexcept { return m_toolAxes; }
    bool SetToolAx(const Points& toolAxes);

    [[nodiscard]] const ColorMap& GetColorMapPtr() const noexcept { return m_colors; }
    [[nodiscard]] const FeedMap& GetFeedMapPtr() const noexcept { return m_feeds; }
    [[nodiscard]] const MoveMap& GetMoveMapPtr() const noexcept { return m_moves; }
    [[nodiscard]] const ExtraObjectMap& GetExtraSegmentMapPtr() const noexcept { return m_extraSegments; }
    [[nodiscard]] const ExtraObjectMap& GetExtraPointMapPtr() const noexcept { return m_extraPoints; }
    [[nodiscard]] const ObjectInterferenceMap& GetObjectInterferenceMapPtr() const noexcept { return m_interferences; }

    // These enter all that the map holds, for points that lie further on by the offset.

    bool AddColorMap(const ColorMap& map, std::size_t offset = 0);
    bool AddFeedMap(const FeedMap& map, std::size_t offset = 0);
    bool AddMoveTypeMap(const MoveMap& map, std::size_t offset = 0);
    bool AddExtraSegmentMap(const ExtraObjectMap& map, std::size_t offset = 0);
    bool AddExtraPointMap(const ExtraObjectMap& map, std::size_t offset = 0);
    bool AddObjectInterferenceMap(const ObjectInterferenceMap& map, std::size_t offset = 0);

    // Where an entry begins at the point, these change this point alone, otherwise all from it up to the next entry.
    // False for a point that isn't there, and when the entry holds for this one point only.

    bool SetColor(std::size_t index, const misc::vxColor& color);
    bool SetMoveType(std::size_t index, MoveType type);

    /// Changes this point alone. False for a point that isn't there.
    /// @throws misc::vxException when the map has no entry for this point or a later one
    bool SetObjectInterferenceType(std::size_t index, ObjectInterferenceType type);

    // What holds at a point. Where nothing is said, feeds and interferences are 1 and moves 0.

    [[nodiscard]] FeedType GetFeedType(std::size_t index) const;
    [[nodiscard]] MoveType GetMoveType(std::size_t index) const;
    [[nodiscard]] ObjectInterferenceType GetObjectInterferenceType(std::size_t index) const;
    /// @throws misc::vxException "GetColor could not retrieve valid value." where nothing is said
    [[nodiscard]] const misc::vxColor& GetColor(std::size_t index) const;
    /// The null object when there are none at all.
    /// @throws misc::vxException when the first one comes later, as does GetExtraSegment
    [[nodiscard]] const ExtraObject& GetExtraPoint(std::size_t index) const;
    [[nodiscard]] const ExtraObject& GetExtraSegment(std::size_t index) const;

    /// The null point when there is none.
    [[nodiscard]] const Point& GetPoint(std::size_t index) const;
    [[nodiscard]] const Point& GetToolAxis(std::size_t index) const;

    /// Lies further away than any toolpath.
    [[nodiscard]] const Point& GetNullPt() const noexcept { return m_nullPoint; }
    [[nodiscard]] const ExtraObject& GetNullExtraObject() const noexcept { return m_nullExtraObject; }

    [[nodiscard]] std::uint32_t GetOperationNumber() const noexcept { return m_operationNumber; }
    bool SetOperationNumber(std::uint32_t number) noexcept;
    [[nodiscard]] bool IsDummy() const noexcept { return m_isDummy; }

    void ClearColorMap() { m_colors->clear(); }
    void ClearObjectInterferenceMap() { m_interferences->clear(); }
    /// Clears the points also for all that share them.
    void Clear();

    /// Multiplies points and axes, also for all that share them. False, and nothing happens, without points.
    bool Scale(measures::vxUnitsFactory::Units units, double factor);

    /// Whether all maps speak of points that are there, and each point has an axis, or none has.
    [[nodiscard]] bool IsOperationOK() const;

    /// Numbers may differ by what no picture shows.
    bool operator==(const vxToolpathGraphicOpKeeper& other) const;
    /// @param tolerance 0 stands for 0.0001
    [[nodiscard]] bool ArePointsTheSame(const std::vector<Point>& left, const std::vector<Point>& right,
                                        T tolerance) const;

private:
    [[nodiscard]] auto GetMaps() const;

    Points m_points = misc::MakeAutoPointer<std::vector<Point>>();
    ColorMap m_colors = MakeMap<vxColor>();
    FeedMap m_feeds = MakeMap<FeedType>();
    MoveMap m_moves = MakeMap<MoveType>();
    ExtraObjectMap m_extraSegments = MakeMap<ExtraObject>();
    ExtraObjectMap m_extraPoints = MakeMap<ExtraObject>();
    ObjectInterferenceMap m_interferences = MakeMap<ObjectInterferenceType>();
    Points m_toolAxes = misc::MakeAutoPointer<std::vector<Point>>();
    std::uint32_t m_operationNumber = 1;
    Point m_nullPoint;
    ExtraObject m_nullExtraObject;
    bool m_isDummy;

    template <class Value>
    [[nodiscard]] static Map<Value> MakeMap()
    {
        return misc::MakeAutoPointer<std::map<std::size_t, Value>>();
    }
};

extern template class vxToolpathGraphicOpKeeper<float>;
extern template class vxToolpathGraphicOpKeeper<double>;

} // namespace rovan
