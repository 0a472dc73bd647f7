#pragma once

#include <mmedia/arena/vx3dfGeometryAssembler.h>
#include <mmedia/drawing/vxOpenGLScene.h>

namespace mmedia
{

/// Finds the edge that a user points at: of those that he sees, the one that passes nearest to the point. Of several
/// that are equally near it is the one in front.
///
/// It reckons with the edges themselves, and needs of a frame only how deep the surfaces lie there.
class EdgePicker
{
public:
    using Point = cadcam::vxTPoint3d<float>;
    using PolyLines = vx3dfGeometryAssembler::PolyLines;

    struct Edge
    {
        Point nearer; ///< to the point of the window
        Point farther;
    };

    /// A square of the window, with the point in its middle.
    struct Surroundings
    {
        std::int32_t x = 0; ///< of the pixel, counted from the lower left corner
        std::int32_t y = 0;
        std::int32_t distance = 0; ///< from there to the outermost pixels; edges that pass farther away don't count
        /// From 0 to 1, the lowest row first. Edges behind these are hidden.
        std::vector<float> depths;
    };

    /// Edges are found from farther away when little of the scene is seen.
    /// @param pixelSize the length in the scene that half a pixel stands for
    [[nodiscard]] static std::int32_t GetLargestDistance(float pixelSize) noexcept;

    explicit EdgePicker(Surroundings surroundings) noexcept : m_surroundings(std::move(surroundings)) {}

    /// To be called for each object.
    /// @param state how its lines get onto the screen
    /// @returns the edge, in the coordinates of the lines. Nothing when none is near enough, or an object before had a
    /// better one
    [[nodiscard]] std::optional<Edge> Pick(const PolyLines& polylines, const ProjectionState& state);

private:
    /// A line on the screen, by its ends: pixels from the lower left corner of the window, and the depth.
    struct Stroke
    {
        cadcam::vxTPoint3d<double> start;
        cadcam::vxTPoint3d<double> end;
    };

    /// The least is the best one.
    struct Rank
    {
        std::int64_t distance; ///< in whole pixels
        double depth;
        float squaredLength;

        [[nodiscard]] bool IsBetterThan(const Rank& other) const noexcept;
    };

    [[nodiscard]] std::optional<Rank> Judge(const Stroke& stroke) const;
    [[nodiscard]] bool IsSeen(const cadcam::vxTPoint3d<double>& pixel) const;

    Surroundings m_surroundings;
    std::optional<Rank> m_best;
};

} // namespace mmedia
