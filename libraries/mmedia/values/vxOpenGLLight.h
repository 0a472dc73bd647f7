#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxColor.h>

namespace mmedia
{

/// A light of a view. It shines to all sides, unless spot mode makes a cone of it.
class ROVAN_API vxOpenGLLight
{
public:
    using Point = cadcam::vxTPoint3d<float>;

    /// A place, or with w = 0 the direction from which parallel light comes.
    struct Position
    {
        float x = 0;
        float y = 0;
        float z = 1;
        float w = 0;
    };

    /// By which the light is divided: constant + linear * distance + quadratic * distance².
    struct Attenuation
    {
        float constant = 1;
        float linear = 0;
        float quadratic = 0;
    };

    vxOpenGLLight() = default;
    vxOpenGLLight(const misc::vxColor& ambientColor, const misc::vxColor& diffuseColor,
                  const misc::vxColor& specularColor)
        : ambient(ambientColor), diffuse(diffuseColor), specular(specularColor)
    {
    }

    misc::vxColor ambient{0.5f, 0.5f, 0.5f};
    misc::vxColor diffuse{0, 0, 0};
    misc::vxColor specular{1, 1, 1};
    Position position;
    Attenuation attenuation;
    bool followsCamera = true; ///< the view then places it anew in each frame

    /// How much brighter the middle of the cone is than its edge.
    [[nodiscard]] float GetSpotExponent() const noexcept { return m_spotExponent; }
    /// @throws misc::vxRangeException<float> unless the value lies in 0 to 128; it then stays as it was
    void SetSpotExponent(float exponent);

    void SetSpotOn(bool isOn = true) noexcept { m_isSpotOn = isOn; }
    [[nodiscard]] bool IsSpotOn() const noexcept { return m_isSpotOn; }

    // Direction and cut-off belong to spot mode. Without it all four throw misc::vxException "Spot mode is not turned
    // on by SetSpotOn".

    [[nodiscard]] const Point& GetSpotDirection() const;
    void SetSpotDirection(const Point& direction);

    /// Between the axis of the cone and its side, in degrees.
    [[nodiscard]] float GetSpotCutoff() const;
    /// @throws misc::vxRangeException<float> unless the angle lies in 0 to 90; it then stays as it was
    void SetSpotCutoff(float angle);

    /// Whether both shine alike. Following the camera doesn't count.
    friend ROVAN_API bool operator==(const vxOpenGLLight& left, const vxOpenGLLight& right) noexcept;

private:
    void CheckSpotOn() const;

    float m_spotExponent = 0;
    bool m_isSpotOn = false;
    Point m_spotDirection{0, 0, 1};
    float m_spotCutoff = 90;
};

} // namespace mmedia
