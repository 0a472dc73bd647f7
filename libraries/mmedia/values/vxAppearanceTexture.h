#pragma once

#include <misc/files/vxFileName.h>

namespace mmedia
{

/// A picture that covers an object, or that is mirrored in it.
class ROVAN_API vxAppearanceTexture
{
public:
    /// How the picture lies on the object.
    struct Placement
    {
        float scaleU = 1;
        float scaleV = 1;
        float translationU = 0;
        float translationV = 0;
        float rotation = 0; ///< degrees, about the picture's origin
    };

    [[nodiscard]] float GetScaleU() const noexcept { return m_placement.scaleU; }
    [[nodiscard]] float GetScaleV() const noexcept { return m_placement.scaleV; }
    [[nodiscard]] float GetTranslationU() const noexcept { return m_placement.translationU; }
    [[nodiscard]] float GetTranslationV() const noexcept { return m_placement.translationV; }
    [[nodiscard]] float GetRotation() const noexcept { return m_placement.rotation; }
    void SetPlacement(const Placement& placement) noexcept { m_placement = placement; }

    /// The picture isn't used when the intensity is 0.
    [[nodiscard]] float GetIntensity() const noexcept { return m_intensity; }

    /// @throws misc::vxRangeException<float> unless the value lies in 0 to 1; the intensity then stays as it was
    void SetIntensity(float intensity);

    [[nodiscard]] const misc::vxFileName& GetBitmapFileName() const noexcept { return m_bitmapFileName; }
    void SetBitmapFileName(const misc::vxFileName& fileName) { m_bitmapFileName = fileName; }

    /// The path of a library that may hold the picture, under the name of the bitmap file.
    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }
    void SetName(const misc::vxstring& name) { m_name = name; }

    /// Equal blocks look alike: numbers may differ by what nobody sees, and the library doesn't count.
    friend ROVAN_API bool operator==(const vxAppearanceTexture& left, const vxAppearanceTexture& right);

private:
    Placement m_placement;
    float m_intensity = 0;
    misc::vxFileName m_bitmapFileName;
    misc::vxstring m_name;
};

} // namespace mmedia
