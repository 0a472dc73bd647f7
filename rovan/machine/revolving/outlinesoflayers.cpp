/*
 * Turns layers into closed outlines by way of a grid. The constructor gathers the distances, fills
 * the cells and marks the directed lines around them, in that order, as each step reads what the
 * one before has set up. Taking the outlines then follows these lines from corner to corner and
 * uses them up, so one grid gives its outlines only once.
 */
#include <rovan/machine/revolving/outlinesoflayers.h>

#include <algorithm>
#include <cstdint>

namespace
{

/// The layers as cells: each reaches from one plane to the next and from one distance to the next. The lines between
/// cells that are full and others that aren't make up the outlines, with what is full to their left.
class Cells
{
public:
    Cells(const SweptLayers& layers, double precision) : m_planes(layers.planes)
    {
        // Zero is in the list even if no range starts there, so FindDistance has an entry to fall
        // back on for any distance from the axis.
        m_distances = {0};
        std::vector<double> distances;
        for (const SweptLayers::Ranges& ranges : layers.layers)
            for (const auto& [min, max] : ranges)
                distances.insert(distances.end(), {min, max});
        std::ranges::sort(distances);
        // Compares with the last distance kept, not with the one just before. With a precision of
        // 0.1, the distances 5, 5.06 and 5.12 leave 5 and 5.12.
        for (const double distance : distances)
            if (distance - m_distances.back() > precision)
                m_distances.push_back(distance);
        Fill(layers);
        FindLines();
    }

    [[nodiscard]] std::vector<LayerOutline> TakeOutlines()
    {
        std::vector<LayerOutline> outlines;
        for (std::size_t plane = 0; plane < m_planes.size(); ++plane)
            for (std::size_t distance = 0; distance < m_distances.size(); ++distance)
                while (m_lines[GetIndex(plane, distance)] != 0)
                    outlines.push_back(TakeOutline({plane, distance}));
        return outlines;
    }

private:
    /// Each is a turn to the left from the one before.
    enum Direction : std::uint8_t
    {
        // The values serve as bit numbers in m_lines and are added modulo 4 in TakeLine, so their
        // order can't change.
        Up, ///< along the axis
        Inwards,
        Down,
        Outwards
    };
    struct Corner
    {
        std::size_t plane;
        std::size_t distance;

        bool operator==(const Corner&) const = default;
    };

    [[nodiscard]] std::size_t GetIndex(std::size_t plane, std::size_t distance) const
    {
        return plane * m_distances.size() + distance;
    }

    [[nodiscard]] std::size_t FindDistance(double distance) const
    {
        // Gives the last kept distance that isn't greater, which is the one a dropped distance was
        // merged into: with 0, 5 and 5.12 kept, 5.06 gives index 1. A range whose ends meet at one
        // index fills no cell.
        return static_cast<std::size_t>(std::ranges::upper_bound(m_distances, distance) - m_distances.begin()) - 1;
    }

    void Fill(const SweptLayers& layers)
    {
        // There is one row and one column more than there are cells. They stay empty, so FindLines
        // may look at the next plane and the next distance without a check.
        m_isFull.resize(m_planes.size() * m_distances.size());
        for (std::size_t plane = 0; plane < layers.layers.size(); ++plane)
            for (const auto& [min, max] : layers.layers[plane])
                for (std::size_t distance = FindDistance(min); distance < FindDistance(max); ++distance)
                    m_isFull[GetIndex(plane, distance)] = true;
    }

    void AddLine(std::size_t plane, std::size_t distance, Direction direction)
    {
        m_lines[GetIndex(plane, distance)] |= static_cast<std::uint8_t>(1 << direction);
    }

    void FindLines()
    {
        m_lines.resize(m_isFull.size());
        for (std::size_t plane = 0; plane + 1 < m_planes.size(); ++plane)
            for (std::size_t distance = 0; distance + 1 < m_distances.size(); ++distance)
            {
                if (!m_isFull[GetIndex(plane, distance)])
                    continue;
                if (!m_isFull[GetIndex(plane, distance + 1)])
                    AddLine(plane, distance + 1, Up);
                if (!m_isFull[GetIndex(plane + 1, distance)])
                    AddLine(plane + 1, distance + 1, Inwards);
                // The axis counts as a border, too, so a part that reaches it gets a line along it
                // and its outline closes.
                if (distance == 0 || !m_isFull[GetIndex(plane, distance - 1)])
                    AddLine(plane + 1, distance, Down);
                if (plane == 0 || !m_isFull[GetIndex(plane - 1, distance)])
                    AddLine(plane, distance, Outwards);
            }
    }

    /// Where two ways lead on, the left one stays at the same cell, so that outlines don't cross there.
    [[nodiscard]] Direction TakeLine(const Corner& corner, Direction before)
    {
        std::uint8_t& lines = m_lines[GetIndex(corner.plane, corner.distance)];
        // Tries left, straight on, right and back, in this order. Coming Outwards, which is 3,
        // left is (3 + 1) % 4 = 0, so Up.
        for (const unsigned turn : {1U, 0U, 3U, 2U})
            if (const auto direction = static_cast<Direction>((before + turn) % 4); (lines >> direction & 1) != 0)
            {
                // Each line is taken once; without this, the loop in TakeOutlines would not end.
                lines &= static_cast<std::uint8_t>(~(1U << direction));
                return direction;
            }
        throw misc::vxException(0, u"An outline has an open end");
    }

    static Corner GoOn(const Corner& corner, Direction direction)
    {
        switch (direction)
        {
        case Up:
            return {corner.plane + 1, corner.distance};
        case Inwards:
            return {corner.plane, corner.distance - 1};
        case Down:
            return {corner.plane - 1, corner.distance};
        default:
            return {corner.plane, corner.distance + 1};
        }
    }

    // Sums distance times rise, to which only the lines along the axis add. A cell from 1 to 2
    // outwards and 0 to 1 in height gives 2 going up and -1 coming down, so 1. Around a hole the
    // lines run the other way and the sum is negative.
    [[nodiscard]] LayerOutline TakeOutline(const Corner& start)
    {
        std::vector<cadcam::vxTPoint2d<double>> points;
        const auto append = [&](const Corner& corner)
        { points.push_back({m_distances[corner.distance], m_planes[corner.plane]}); };
        double area = 0;
        Corner corner = start;
        Direction direction = Up;
        do
        {
            // Corners are kept only where the direction changes. A hole may begin with a line Up,
            // the direction assumed at the start, so the first corner is added in any case.
            const Direction next = TakeLine(corner, direction);
            if (next != direction || points.empty())
                append(corner);
            direction = next;
            const Corner before = corner;
            corner = GoOn(corner, direction);
            area += m_distances[corner.distance] * (m_planes[corner.plane] - m_planes[before.plane]);
        } while (corner != start);
        append(start);
        return {cadcam::vx2dPolyLine<double>(std::move(points)), area < 0};
    }

    // Refers to the caller's layers, which have to outlive this object.
    const std::vector<double>& m_planes;
    std::vector<double> m_distances;
    std::vector<bool> m_isFull;        ///< by the lower inner corner of the cell
    std::vector<std::uint8_t> m_lines; ///< that begin at each corner: a bit for each direction
};

} // namespace

std::vector<LayerOutline> GetOutlines(const SweptLayers& layers, double precision)
{
    return Cells(layers, precision).TakeOutlines();
}
