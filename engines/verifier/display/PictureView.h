#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <array>

namespace verifier
{

/// The place from which OpenGL shows the stock.
class PictureView
{
public:
    using Vector = cadcam::vxTPoint3d<double>;

    /// Takes the current matrices and viewport.
    PictureView();

    /// Whether anything in the ball may be in the picture.
    [[nodiscard]] bool MayShow(const Vector& centre, double radius) const noexcept;

    /// How many pixels a unit covers at most within the ball.
    [[nodiscard]] double GetPixelsPerUnit(const Vector& centre, double radius) const noexcept;

    /// What a place loses of its depth in clip coordinates when it moves towards the viewer by what a pixel covers
    /// there.
    [[nodiscard]] double GetDepthOfPixel() const noexcept { return m_depthOfPixel; }

    /// Half of a space. Places are in it where the height isn't below 0.
    struct Side
    {
        Vector normal;
        double offset;

        [[nodiscard]] double GetHeight(const Vector& place) const noexcept { return Dot(normal, place) + offset; }

        bool operator==(const Side&) const = default;
    };

    /// Divides the picture along the edge between both sides: what is seen through the face of the first one lies in
    /// the result, what is seen through that of the second in its opposite.
    [[nodiscard]] Side Divide(const Side& first, const Side& second) const noexcept;

    /// Whether it shows everything as in a mirror.
    [[nodiscard]] bool IsMirrored() const noexcept { return m_isMirrored; }

    bool operator==(const PictureView&) const = default;

private:
    std::array<Side, 6> m_sides; ///< of what is in the picture; they look inwards
    Side m_depth;                ///< by which places are divided to get onto the screen
    Side m_eye;                  ///< the place of the viewer times the offset, or where he is when he is far away
    double m_scale;              ///< pixels for a unit at depth 1
    double m_depthOfPixel;
    bool m_isMirrored;
};

}
