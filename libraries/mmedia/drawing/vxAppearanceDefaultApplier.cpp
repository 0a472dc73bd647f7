/*
 * Turns an appearance into OpenGL state: material, points, lines, and two texture units, one for
 * the reflection and one for the picture laid on the object. LoadTextures reads pictures into a
 * map by path; Apply only looks them up, so one that wasn't loaded is left out. Apply and Restore
 * go in pairs with the same appearance, because the appearance alone decides whether a texture
 * matrix is pushed and popped.
 */
#include <mmedia/drawing/vxAppearanceDefaultApplier.h>

#include <mmedia/drawing/opengl.h>

#include <misc/files/filesystem.h>

using namespace mmedia;

namespace
{

constexpr GLenum TextureUnit = GL_TEXTURE0;
constexpr GLenum ReflectionUnit = GL_TEXTURE1;

bool IsUsed(const vxAppearanceTexture& texture)
{
    return texture.GetIntensity() > 0 && !texture.GetBitmapFileName().GetFullName().empty();
}

void ApplyMaterial(const vxAppearance& appearance)
{
    const float opacity = 1 - appearance.GetTransparency();
    if (opacity < 1)
    {
        // A transparency of 0.25 gives an opacity of 0.75: the object counts for 0.75 and what
        // lies behind it for 0.25. The weight is this constant, so an alpha within a picture has
        // no say in it.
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
    // Ends the coupling but keeps the values, so that a later glColor, as for unlit curves, leaves
    // the material alone.
    glDisable(GL_COLOR_MATERIAL);
}

// OpenGL applies the last matrix first: coordinates are scaled, then moved, then rotated. With a
// scale of 2 and a translation of 0.5, u = 0.25 becomes 0.5 and then 1.
void PushTexturePlacement(const vxAppearanceTexture& texture)
{
    glMatrixMode(GL_TEXTURE);
    glPushMatrix();
    glLoadIdentity();
    glRotatef(texture.GetRotation(), 0, 0, 1);
    glTranslatef(texture.GetTranslationU(), texture.GetTranslationV(), 0);
    if (texture.GetScaleU() != 1 || texture.GetScaleV() != 1)
        glScalef(texture.GetScaleU(), texture.GetScaleV(), 0);
    glMatrixMode(GL_MODELVIEW);
}

} // namespace

void vxAppearanceDefaultApplier::LoadTextures(const vxAppearance& appearance)
{
    Load(appearance.GetReflection());
    Load(appearance.GetTexture());
}

void vxAppearanceDefaultApplier::Apply(const vxAppearance& appearance) const
{
    ApplyMaterial(appearance);
    glPointSize(static_cast<GLfloat>(appearance.GetPointSize()));
    glLineWidth(static_cast<GLfloat>(appearance.GetLineWidth()));
    glLineStipple(appearance.GetLineStippleFactor(), static_cast<GLushort>(appearance.GetLineStipplePattern()));

    glActiveTexture(ReflectionUnit);
    duZAReflectionTexture::Disable();
    if (const auto* reflection = Find(appearance.GetReflection()))
        reflection->EnableReflection(appearance.GetReflection().GetIntensity());
    glActiveTexture(TextureUnit); // where objects that draw themselves expect to be
    duZAReflectionTexture::Disable();
    if (HasTexture(appearance))
        ApplyTexture(appearance);
}

void vxAppearanceDefaultApplier::ApplyTexture(const vxAppearance& appearance) const
{
    // Pushed before the picture is looked for: Restore pops whenever the appearance names a
    // picture, even one that couldn't be found.
    PushTexturePlacement(appearance.GetTexture());
    const auto* texture = Find(appearance.GetTexture());
    if (texture == nullptr || texture->IsEmpty())
        return;
    texture->EnableCover();
    const GLfloat white[] = {1, 1, 1, 1 - appearance.GetTransparency()};
    glMaterialfv(GL_FRONT_AND_BACK, GL_DIFFUSE, white); // the picture has the colours
}

void vxAppearanceDefaultApplier::Restore(const vxAppearance& appearance) const
{
    glActiveTexture(ReflectionUnit);
    duZAReflectionTexture::Disable();
    // Each unit has a texture matrix stack of its own, so the pop below must happen in the unit in
    // which Apply pushed.
    glActiveTexture(TextureUnit);
    if (!HasTexture(appearance))
        return;
    duZAReflectionTexture::Disable();
    glMatrixMode(GL_TEXTURE);
    glPopMatrix();
    glMatrixMode(GL_MODELVIEW);
}

bool vxAppearanceDefaultApplier::HasTexture(const vxAppearance& appearance)
{
    return IsUsed(appearance.GetTexture());
}

bool vxAppearanceDefaultApplier::HasReflection(const vxAppearance& appearance)
{
    return IsUsed(appearance.GetReflection());
}

void vxAppearanceDefaultApplier::Load(const vxAppearanceTexture& texture)
{
    if (!IsUsed(texture))
        return;
    const misc::vxstring path = texture.GetBitmapFileName().GetFullName();
    if (!misc::FileExists(path))
        m_textures.erase(path);
    // A new path gets a null pointer first. Should reading throw, that stays, Find returns null
    // for it, and the next Load tries again.
    if (auto& loaded = m_textures[path]; loaded == nullptr)
        loaded = std::make_unique<duZAReflectionTexture>(path);
}

const duZAReflectionTexture* vxAppearanceDefaultApplier::Find(const vxAppearanceTexture& texture) const
{
    if (!IsUsed(texture))
        return nullptr;
    const auto found = m_textures.find(texture.GetBitmapFileName().GetFullName());
    return found == m_textures.end() ? nullptr : found->second.get();
}
