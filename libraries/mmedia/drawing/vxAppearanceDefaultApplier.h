#pragma once

#include <mmedia/values/vxAppearance.h>

namespace mmedia
{

/// Lets OpenGL draw an object as its appearance says. The context in which that happens must be current.
class vxAppearanceDefaultApplier
{
public:
    /// Blending, light model, material, colour, points and lines stay as they are until the next appearance sets them.
    static void Apply(const vxAppearance& appearance);

private:
    static void ApplyMaterial(const vxAppearance& appearance);
};

} // namespace mmedia
