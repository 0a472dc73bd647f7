#include <mmedia/drawing/vxAppearanceDefaultApplier.h>

#include <mmedia/drawing/opengl.h>

using namespace mmedia;

void vxAppearanceDefaultApplier::Apply(const vxAppearance& appearance)
{
    ApplyMaterial(appearance);
    glPointSize(static_cast<GLfloat>(appearance.GetPointSize()));
    glLineWidth(static_cast<GLfloat>(appearance.GetLineWidth()));
    glLineStipple(appearance.GetLineStippleFactor(), static_cast<GLushort>(appearance.GetLineStipplePattern()));
}

void vxAppearanceDefaultApplier::ApplyMaterial(const vxAppearance& appearance)
{
    const float opacity = 1 - appearance.GetTransparency();
    if (opacity < 1)
    {
        glBlendColor(1, 1, 1, opacity);
        glBlendFunc(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA);
        glEnable(GL_BLEND);
    }
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, appearance.IsTwoSidedLighting() ? 1 : 0);
    glLightModeli(GL_LIGHT_MODEL_COLOR_CONTROL, GL_SEPARATE_SPECULAR_COLOR);

    constexpr GLfloat white[] = {1, 1, 1, 1};
    glMaterialf(GL_FRONT_AND_BACK, GL_SHININESS, 128);
    glMaterialfv(GL_FRONT_AND_BACK, GL_SPECULAR, white);

    // The colour becomes that of the material, and stays the one for what is drawn without light.
    const misc::vxColor& color = appearance.GetColor();
    glColorMaterial(GL_FRONT_AND_BACK, GL_AMBIENT_AND_DIFFUSE);
    glEnable(GL_COLOR_MATERIAL);
    glColor4f(color.GetRed(), color.GetGreen(), color.GetBlue(), opacity);
    glDisable(GL_COLOR_MATERIAL);
}
