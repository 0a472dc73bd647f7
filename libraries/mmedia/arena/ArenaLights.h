#pragma once

#include <mmedia/values/vxOpenGLCamera.h>
#include <mmedia/values/vxOpenGLLight.h>

#include <array>

namespace mmedia
{

/// The lights of a view: as many as every OpenGL has. They shine from the next frame on.
class ArenaLights
{
public:
    static constexpr std::size_t Count = 8;

    /// Nothing when an equal one shines already, or all places are taken.
    void Add(const vxOpenGLLight& light);
    /// All that are equal.
    void Remove(const vxOpenGLLight& light) noexcept;

    /// Hands them to OpenGL, those that follow the camera placed above the viewer's shoulder.
    /// @throws vxcadcamException NullVector when one follows a camera that looks along its up direction
    void Apply(const vxOpenGLCamera& camera) const;

    /// Where a light stands that follows the camera.
    [[nodiscard]] static vxOpenGLLight::Point GetHeadLightPosition(const vxOpenGLCamera::LookAt& view);

private:
    struct Slot
    {
        vxOpenGLLight light;
        bool isOn = false;
    };

    std::array<Slot, Count> m_slots;
};

} // namespace mmedia
