#pragma once

#include <mmedia/arena/vx3dfGeometryAssembler.h>
#include <mmedia/drawing/vxOpenGLScene.h>

namespace mmedia
{

/// Finds the edge that a user points at: of those that pass through the smallest square around the point, the nearest.
///
/// It reckons with the edges themselves, so it needs no frame of OpenGL.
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

    /// The squares that are tried: 1, 2, 3... steps wide, up to the largest.
    struct Squares
    {
        std::int32_t step = 5;
        std::int32_t largest = 20;

        /// Farther away from the user's aim when little of the scene is seen.
        /// @param pixelSize the length in the scene that half a pixel stands for
        [[nodiscard]] static Squares Get(float pixelSize) noexcept;
    };

    struct WindowPlace
    {
        double x = 0; ///< pixels from the lower left corner of the window
        double y = 0;
        double depth = 1; ///< of the surface there, from 0 to 1; edges behind it are hidden
    };

    /// @param state how the edges get onto the screen
    EdgePicker(const ProjectionState& state, const WindowPlace& place) : m_state(state), m_place(place) {}

    /// In the coordinates of the lines. Nothing when no edge is near enough.
    [[nodiscard]] std::optional<Edge> Pick(const PolyLines& polylines, const Squares& squares) const;

private:
    ProjectionState m_state;
    WindowPlace m_place;
};

} // namespace mmedia
