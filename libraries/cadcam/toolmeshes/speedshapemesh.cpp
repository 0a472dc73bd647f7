#include <cadcam/toolmeshes/speedshapemesh.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solidmeshes/facetedmesh.h>
#include <cadcam/tools/revolved/degrees.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace cadcam
{

namespace
{

/// A row of cross sections, seen from the front:
///
///       _______________      flat on top,
///       \             /      with flanks that lean outwards,
///        \_         _/       round corners
///          \_______/         and a flat bottom
///
/// Further back the sides close in, as a large circle does, and the bottom rises.
class SpeedShape
{
public:
    using Section = std::vector<vxTPoint2d<double>>; ///< (y, z) of the tool

    explicit SpeedShape(const vxSpeedShapeTool::Dimensions& dimensions)
        : m_halfWidth(dimensions.A / 2),
          m_cornerRadius(dimensions.C),
          m_height(dimensions.D),
          m_flankAngle(dimensions.E),
          m_flankSlope(misc::TanDeg(dimensions.E)),
          m_rise(misc::TanDeg(dimensions.F)),
          m_sideRadius(std::min(dimensions.G, Straight)),
          m_fullLength(dimensions.H)
    {
    }

    /// How far back there is a body: until its sides have closed in by the width of its flat bottom, or of its top when
    /// the bottom is round, or the bottom has risen to the top. Not above 0 when there is none at all.
    [[nodiscard]] double GetLength() const
    {
        constexpr double Noise = 5e-7;
        const double flat = m_halfWidth - m_cornerRadius;
        const double bottom = flat + m_cornerRadius * misc::CosDeg(m_flankAngle);
        const double closing = flat > Noise ? flat : GetTopHalfWidth();
        if (!(m_cornerRadius >= 0 && bottom > 0 && closing > 0 && m_height > 0))
            return 0;
        const double risen = m_rise > 0 ? m_height / m_rise : std::numeric_limits<double>::infinity();
        constexpr double JustBefore = 1 - 1e-5; // sides that meet exactly would leave an edge without a face
        const double length = std::min({m_fullLength, risen, GetMeetingPoint(JustBefore * closing)});

        // Something without thickness is no body, either.
        const auto [least, most] = std::minmax({length, std::max(bottom, GetTopHalfWidth()), m_height});
        return least > 1e-5 * most ? length : 0;
    }

    /// For a body of that length: from its front backwards, close enough together.
    [[nodiscard]] std::vector<double> GetDistances(double length, double chordTolerance) const
    {
        constexpr std::uint64_t FewestSteps = 10;
        const double sweep = std::asin(std::min(length / m_sideRadius, 1.0));
        const auto steps = static_cast<double>(std::clamp(
            GetArcSegmentCount(chordTolerance, m_sideRadius, sweep / misc::RadiansPerDegree), FewestSteps, MostSteps));
        std::vector<double> distances;
        for (double step = 0; step < steps; ++step)
            distances.push_back(m_sideRadius * std::sin(sweep * step / steps));
        distances.push_back(length);
        return distances;
    }

    /// Counter-clockwise. All have the same number of points.
    [[nodiscard]] Section GetSection(double distance, double chordTolerance) const
    {
        Section section = GetCorner(distance, chordTolerance);
        const vxTPoint2d<double> corner = section.back();
        vxTPoint2d<double> top = {GetTopHalfWidth() - GetClosingAt(distance), m_height};
        if (corner.y >= m_height)
            top.x = corner.x;

        // Where both flanks reach across the middle, they end there, and so does what lies beyond.
        const double part = corner.x * top.x < 0 ? corner.x / (corner.x - top.x) : 1;
        const vxTPoint2d<double> crossing = {0, corner.y + part * (top.y - corner.y)};
        if (corner.x < 0)
            std::ranges::fill(section, crossing);
        section.push_back(top.x < 0 ? crossing : top);

        for (std::size_t i = section.size(); i > 0; --i)
            section.push_back({-section[i - 1].x, section[i - 1].y});
        return section;
    }

private:
    static constexpr std::uint64_t MostSteps = 360;
    static constexpr double Straight = 1e9; ///< a side radius that nobody can tell from a larger one

    /// From the flat bottom to the flank, or to the top when the bottom has risen too far for a flank.
    [[nodiscard]] Section GetCorner(double distance, double chordTolerance) const
    {
        const double rise = m_rise * distance;
        const double centre = m_halfWidth - m_cornerRadius - GetClosingAt(distance) + m_flankSlope * rise;
        const double whole = 90 - m_flankAngle;
        const double last = std::min(whole, GetCornerAngle(m_height - rise));
        // Where both corners reach across the middle, they end there.
        const double first = centre < 0 ? std::min(90 - GetCornerAngle(m_cornerRadius + centre), last) : 0;
        const auto steps =
            static_cast<double>(std::min(GetArcSegmentCount(chordTolerance, m_cornerRadius, whole), MostSteps));

        Section corner;
        for (double step = 0; step <= steps; ++step)
        {
            const double angle = first + (last - first) * step / steps;
            corner.push_back(
                {centre + m_cornerRadius * misc::SinDeg(angle), rise + m_cornerRadius * (1 - misc::CosDeg(angle))});
        }
        if (last < whole)
            corner.back().y = m_height;
        return corner;
    }

    /// How much each side has closed in there.
    [[nodiscard]] double GetClosingAt(double distance) const
    {
        const double height = std::sqrt(std::max(m_sideRadius * m_sideRadius - distance * distance, 0.0));
        return distance * distance / (m_sideRadius + height);
    }

    /// Where the sides have closed in by this half width; the end of their circle when they never do.
    [[nodiscard]] double GetMeetingPoint(double halfWidth) const
    {
        const double left = m_sideRadius - halfWidth;
        return left > 0 ? std::sqrt(halfWidth * (m_sideRadius + left)) : m_sideRadius;
    }

    /// How far a corner has turned, in degrees, at that height above its lowest point.
    [[nodiscard]] double GetCornerAngle(double height) const
    {
        if (height >= 2 * m_cornerRadius)
            return 180;
        return std::acos(std::min(1 - height / m_cornerRadius, 1.0)) / misc::RadiansPerDegree;
    }

    [[nodiscard]] double GetTopHalfWidth() const { return m_halfWidth + m_flankSlope * m_height; }

    double m_halfWidth; ///< of the bottom with sharp corners
    double m_cornerRadius;
    double m_height;
    double m_flankAngle; ///< in degrees, from upright
    double m_flankSlope;
    double m_rise; ///< of the bottom, for each unit of length
    double m_sideRadius;
    double m_fullLength;
};

/// Joins neighbouring sections, and closes both ends.
FacetedSurface JoinSections(const std::vector<double>& distances, const std::vector<SpeedShape::Section>& sections)
{
    FacetedSurface body;
    const auto corners = static_cast<std::uint32_t>(sections.front().size());
    const auto count = static_cast<std::uint32_t>(sections.size());
    for (std::uint32_t i = 0; i < count; ++i)
        for (const auto& [y, z] : sections[i])
            body.points.push_back({-distances[i], y, z});

    FacetedSurface::Face front;
    FacetedSurface::Face back;
    for (std::uint32_t corner = 0; corner < corners; ++corner)
    {
        front.push_back(corner);
        back.push_back(count * corners - 1 - corner);
        const std::uint32_t next = (corner + 1) % corners;
        for (std::uint32_t start = 0; start + corners < count * corners; start += corners)
            body.faces.push_back({start + next, start + corner, start + corners + corner, start + corners + next});
    }
    body.faces.push_back(front);
    body.faces.push_back(back);
    return body;
}

FacetedSurface MakeFront(const SpeedShape::Section& section)
{
    FacetedSurface front;
    front.faces.emplace_back();
    for (const auto& [y, z] : section)
    {
        front.faces.front().push_back(static_cast<std::uint32_t>(front.points.size()));
        front.points.push_back({0, y, z});
    }
    return front;
}

/// @param makeSurface of the shape, given its length
template <class Function>
vxTMesh<float> CreateMesh(const vxSpeedShapeTool& tool, const Function& makeSurface)
{
    if (tool.GetDimensions() == vxSpeedShapeTool::Dimensions())
        return vxTMesh<float>(tool.GetUnits());
    const SpeedShape shape(tool.GetDimensions());
    const double length = shape.GetLength();
    const bool hasAngles = std::abs(tool.GetDimensions().E) < 90 && std::abs(tool.GetDimensions().F) < 90;
    if (!(hasAngles && length > 0))
        throw vxcadcamException(codes::CantConnectContours);

    vxTMesh<float> mesh = CreateFacetedMesh(makeSurface(shape, length), tool.GetUnits());
    if (mesh.GetTriangles().empty())
        throw vxcadcamException(codes::CantConnectContours);
    return mesh;
}

} // namespace

vxTMesh<float> CreateSpeedShapeMesh(const vxSpeedShapeTool& tool, double chordTolerance)
{
    return CreateMesh(tool,
                      [&](const SpeedShape& shape, double length)
                      {
                          const std::vector<double> distances = shape.GetDistances(length, chordTolerance);
                          std::vector<SpeedShape::Section> sections;
                          for (const double distance : distances)
                              sections.push_back(shape.GetSection(distance, chordTolerance));
                          return JoinSections(distances, sections);
                      });
}

vxTMesh<float> CreateSpeedShapeSectionMesh(const vxSpeedShapeTool& tool, double chordTolerance)
{
    return CreateMesh(tool,
                      [&](const SpeedShape& shape, double /*length*/)
                      { return MakeFront(shape.GetSection(0, chordTolerance)); });
}

} // namespace cadcam
