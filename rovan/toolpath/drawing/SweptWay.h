#pragma once

#include <rovan/toolpath/data/runs.h>
#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>

#include <cstdint>
#include <optional>
#include <span>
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

/// Moves that are one straight piece of the way, by the points at which they begin.
struct SweptMoves
{
    std::uint32_t first = 0;
    std::uint32_t end = 0; ///< where the next move begins
};

/// A circle on a ball that runs along the way. Circles that follow each other are the skin of what it sweeps.
struct SweptRing
{
    using Point = cadcam::vxTPoint3d<float>;

    SweptMoves moves;
    Point center;     ///< of the ball
    Point direction;  ///< of the way, as long as 1
    Point side;       ///< where the circle begins, at right angles to the way and as long as 1
    float height = 0; ///< of the circle over the middle, along the direction: from -1 to 1 for the ball's poles

    /// Where points of the circle lie on a ball about the origin with the radius 1.
    void GetNormals(std::span<Point> normals) const;
};

/// The way on which a tool lays material down: all but rapid moves. Each stretch of it begins and ends with half a
/// ball, and has a piece of one in its corners. Between stretches, the skin has no width.
///
/// Short moves that go on in about the same direction are one straight piece, as rough as the rings are.
class SweptWay
{
public:
    using Operation = rovan::vxToolpathGraphicOpKeeper<float>;

    /// @param operation must outlive this
    SweptWay(const Operation& operation, const SweepDetail& detail, float diameter);

    /// Replaces the rings by the next few.
    /// @returns false at the end
    bool GetNext(std::vector<SweptRing>& rings);

    /// How many there are in all.
    [[nodiscard]] static std::size_t CountRings(const Operation& operation, const SweepDetail& detail, float diameter);

private:
    /// A straight piece.
    struct Segment
    {
        SweptMoves moves;
        SweptRing::Point begin;
        SweptRing::Point end;
        SweptRing::Point direction;
        bool isFirst = false; ///< of its stretch
    };
    /// Finds segments one by one.
    class Segments
    {
    public:
        Segments(const Operation& operation, const SweepDetail& detail, float diameter);
        [[nodiscard]] std::optional<Segment> GetNext();

    private:
        [[nodiscard]] bool IsRapid();
        void GoStraightOn(const SweptRing::Point& begin, const SweptRing::Point& direction);

        const std::vector<SweptRing::Point>& m_points;
        rovan::runs::Cursor<Operation::FeedType> m_feeds;
        float m_tolerance; ///< how far points may lie beside a straight piece
        float m_longest;   ///< so that its colours can be told apart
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
