#pragma once

#include <mmedia/drawing/GlOwner.h>

#include <misc/core/vxstring.h>

#include <cstdint>

namespace mmedia
{

/// Pictures for all directions around an object: what is mirrored in it, or what covers it.
///
/// They lie in the files posx.bmp, negx.bmp, posy.bmp, negy.bmp, posz.bmp and negz.bmp of one folder. Where one of
/// these is missing, a single picture serves for all directions. Only square ones will do, all of the same size, with 8
/// bits for each pixel (grey) or 24.
///
/// It is made in a context that is current, and used in the same or one that shares its objects. It can end anywhere.
class duZAReflectionTexture
{
public:
    /// Shows nothing when there are no such pictures.
    /// @param path of the single picture, in the folder of the others
    explicit duZAReflectionTexture(const misc::vxstring& path);
    ~duZAReflectionTexture();
    duZAReflectionTexture(const duZAReflectionTexture&) = delete;
    duZAReflectionTexture& operator=(const duZAReflectionTexture&) = delete;

    [[nodiscard]] bool IsEmpty() const noexcept { return m_texture == 0; }

    /// Mixes the mirrored picture into what is drawn with the active texture unit.
    /// @param intensity from 0 for no mirror to 1 for a perfect one
    void EnableReflection(float intensity) const;
    /// What is drawn has to bring texture coordinates.
    void EnableCover() const;
    /// Whatever was enabled on the active texture unit.
    static void Disable();

private:
    void Enable() const;

    GlOwner m_owner;
    std::uint32_t m_texture = 0;
};

} // namespace mmedia
