#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <array>
#include <cstdint>

namespace mmedia
{

/// The matrices and the viewport by which points get onto the screen, column by column as OpenGL has them.
struct ProjectionState
{
    std::array<double, 16> modelView{};
    std::array<double, 16> projection{};
    std::array<std::int32_t, 4> viewport{};

    /// What OpenGL uses at the moment.
    [[nodiscard]] static ProjectionState Get();

    /// Where a point lies in the window: pixels from its lower left corner, and the depth.
    [[nodiscard]] cadcam::vxTPoint3d<double> Project(const cadcam::vxTPoint3d<double>& point) const;
    /// The way back.
    [[nodiscard]] cadcam::vxTPoint3d<double> Unproject(const cadcam::vxTPoint3d<double>& pixel) const;

    bool operator==(const ProjectionState&) const = default;
};

} // namespace mmedia
