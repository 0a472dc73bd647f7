#include <mmedia/arena/ArenaLights.h>

#include <mmedia/drawing/opengl.h>

#include <cadcam/values/vectors.h>

#include <algorithm>

namespace mmedia
{

namespace
{

constexpr float AllDirections = 180; ///< the cut-off of a light that is no spot

// Lights bring their highlights only. All else is lit alike in every view: a surface that faces the viewer has its own
// colour, and one that no light falls on can still be told from others.
constexpr std::array AmbientLight{0.35f, 0.35f, 0.35f, 1.0f};
constexpr std::array FirstLight{0.6f, 0.6f, 0.6f, 1.0f};

void ApplyLight(GLenum name, const vxOpenGLLight& light, const vxOpenGLCamera& camera)
{
    glEnable(name);
    const std::array specular{light.specular.GetRed(), light.specular.GetGreen(), light.specular.GetBlue(), 1.0f};
    glLightfv(name, GL_SPECULAR, specular.data());

    vxOpenGLLight::Point place{light.position.x, light.position.y, light.position.z};
    if (light.followsCamera)
        place = ArenaLights::GetHeadLightPosition(camera.GetLookAt());
    const std::array position{place.x, place.y, place.z, light.position.w};
    glLightfv(name, GL_POSITION, position.data());

    const bool isSpot = light.IsSpotOn();
    const vxOpenGLLight::Point spot = isSpot ? light.GetSpotDirection() : vxOpenGLLight::Point{0, 0, -1};
    const std::array direction{spot.x, spot.y, spot.z};
    glLightf(name, GL_SPOT_EXPONENT, light.GetSpotExponent());
    glLightf(name, GL_SPOT_CUTOFF, isSpot ? light.GetSpotCutoff() : AllDirections);
    glLightfv(name, GL_SPOT_DIRECTION, direction.data());
    glLightf(name, GL_CONSTANT_ATTENUATION, light.attenuation.constant);
    glLightf(name, GL_LINEAR_ATTENUATION, light.attenuation.linear);
    glLightf(name, GL_QUADRATIC_ATTENUATION, light.attenuation.quadratic);
}

} // namespace

void ArenaLights::Add(const vxOpenGLLight& light)
{
    // Only the first light of OpenGL has colours of its own, so a light that comes back gets its former place.
    auto slot = std::ranges::find(m_slots, light, &Slot::light);
    if (slot == m_slots.end())
        slot = std::ranges::find(m_slots, false, &Slot::isOn);
    if (slot != m_slots.end() && !slot->isOn)
        *slot = {light, true};
}

void ArenaLights::Remove(const vxOpenGLLight& light) noexcept
{
    for (Slot& slot : m_slots)
        if (slot.light == light)
            slot.isOn = false;
}

void ArenaLights::Apply(const vxOpenGLCamera& camera) const
{
    glLightModelfv(GL_LIGHT_MODEL_AMBIENT, AmbientLight.data());
    glLightfv(GL_LIGHT0, GL_DIFFUSE, FirstLight.data());
    GLenum name = GL_LIGHT0;
    for (const Slot& slot : m_slots)
    {
        if (slot.isOn)
            ApplyLight(name, slot.light, camera);
        else
            glDisable(name);
        ++name;
    }
}

vxOpenGLLight::Point ArenaLights::GetHeadLightPosition(const vxOpenGLCamera::LookAt& view)
{
    using Point = vxOpenGLLight::Point;
    const Point toEye = view.eye - view.center;
    const Point left = cadcam::GetNormalized(Cross(toEye, view.up));
    return toEye + 0.1f * GetLength(toEye) * (3 * cadcam::GetNormalized(view.up) + 2 * left);
}

} // namespace mmedia
