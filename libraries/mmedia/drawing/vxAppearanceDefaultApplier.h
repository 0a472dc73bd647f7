#pragma once

#include <mmedia/drawing/duZAReflectionTexture.h>
#include <mmedia/values/vxAppearance.h>

#include <map>
#include <memory>

namespace mmedia
{

/// Lets OpenGL draw an object as its appearance says. The context in which that happens must be current; contexts that
/// share their objects may share an applier.
class vxAppearanceDefaultApplier
{
public:
    /// Reads the pictures of an appearance, unless that was done. Files that are gone are forgotten.
    void LoadTextures(const vxAppearance& appearance);

    /// Shows only pictures that were loaded. Blending, light model, material, colour, points and lines stay as they are
    /// until the next appearance sets them.
    void Apply(const vxAppearance& appearance) const;
    /// Ends what Apply does to textures.
    void Restore(const vxAppearance& appearance) const;

    [[nodiscard]] static bool HasTexture(const vxAppearance& appearance);
    [[nodiscard]] static bool HasReflection(const vxAppearance& appearance);

private:
    void Load(const vxAppearanceTexture& texture);
    [[nodiscard]] const duZAReflectionTexture* Find(const vxAppearanceTexture& texture) const;
    void ApplyTexture(const vxAppearance& appearance) const;

    std::map<misc::vxstring, std::unique_ptr<duZAReflectionTexture>> m_textures; ///< by their paths
};

} // namespace mmedia
