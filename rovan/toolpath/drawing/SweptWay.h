#pragma once

#include <rovan/toolpath/data/runs.h>
#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>

#include <array>
#include <optional>
#include <vector>

namespace tpgraphic
{

/// How finely a volume is drawn.
struct SweepDetail
{
    std::size_t pointsPerRing;
    std::size_t cornerSteps; ///< rings for a half turn
    std::size_t capSteps;    ///< rings from pole to pole of a ball

    static constexpr std::size_t LevelCount = 5;
    /// @param level from 0 for the roughest
    [[nodiscard]] static const SweepDetail& Get(std::size_t level) noexcept;
};

/// A circle on a ball that runs along the way. Circles that follow each other are the skin of what it sweeps.
struct SweptRing
{
    using Point = cadcam::vxTPoint3d<float>;

    std::size_t point; ///< of the toolpath, whose colour it has
    Point center;      ///< of the ball
    Point direction;   ///< of the way, as long as 1
    Point side;        ///< where the circle begins, at right angles to the way and as long as 1
    float height = 0;  ///< of the circle over the middle, along the direction: from -1 to 1 for the ball's poles

    /// Where points of the circle lie on a ball about the origin with the radius 1.
    void GetNormals(std::span<Point> normals) const;
};

/// The way on which a tool lays material down: all but rapid moves. Each stretch of it begins and ends with half a
/// ball, and has a piece of one in its corners. Between stretches, the skin has no width.
class SweptWay
{
public:
    using Operation = rovan::vxToolpathGraphicOpKeeper<float>;

    /// @param operation must outlive this
    SweptWay(const Operation& operation, const SweepDetail& detail);

    /// Replaces the rings by the next few.
    /// @returns false at the end
    bool GetNext(std::vector<SweptRing>& rings);

    /// How many there are in all, for each level of detail.
    [[nodiscard]] static std::array<std::size_t, SweepDetail::LevelCount> CountRings(const Operation& operation);

private:
    /// A straight piece.
    struct Segment
    {
        std::size_t point = 0; ///< at which it begins
        SweptRing::Point begin;
        SweptRing::Point end;
        SweptRing::Point direction;
        bool isFirst = false; ///< of its stretch
    };
    /// Finds segments one by one.
    class Segments
    {
    public:
        explicit Segments(const Operation& operation);
        [[nodiscard]] std::optional<Segment> GetNext();

    private:
        const std::vector<SweptRing::Point>& m_points;
        rovan::runs::Cursor<Operation::FeedType> m_feeds;
        std::size_t m_point = 0;
        bool m_isInStretch = false;
    };

    [[nodiscard]] static std::size_t CountCornerRings(const Segment& before, const Segment& after,
                                                      const SweepDetail& detail);
    void AppendStart(const Segment& segment, std::vector<SweptRing>& rings);
    void AppendCorner(const Segment& segment, std::vector<SweptRing>& rings);
    void AppendEnd(std::vector<SweptRing>& rings) const;

    const SweepDetail& m_detail;
    Segments m_segments;
    std::optional<Segment> m_last;
    SweptRing::Point m_side; ///< of the last ring
    bool m_isAtEnd = false;
};

} // namespace tpgraphic
