#pragma once

#include <mmedia/drawing/ImageTexture.h>
#include <mmedia/overlays/OverlayTools.h>
#include <mmedia/values/vxColorGradient.h>
#include <mmedia/values/vxOpenGLBackgroundImage.h>

#include <platform/ResourceModule.h>

#include <optional>

namespace mmedia
{

/// What is seen behind the scene: a colour, a gradient or an image, and a brand image upon it.
class SceneBackground
{
public:
    using Type = vxOpenGLBackgroundImage::bgType;
    using Position = vxScreenPosition::position;

    explicit SceneBackground(const OverlayTools& tools) : m_tools(tools) {}
    SceneBackground(const SceneBackground&) = delete;
    SceneBackground& operator=(const SceneBackground&) = delete;

    void SetColor(const misc::vxColor& color) noexcept { m_color = color; }
    [[nodiscard]] const misc::vxColor& GetColor() const noexcept { return m_color; }
    void SetGradient(const vxColorGradient& gradient) noexcept { m_gradient = gradient; }
    [[nodiscard]] const vxColorGradient& GetGradient() const noexcept { return m_gradient; }
    void SetType(Type type) noexcept { m_type = type; }
    [[nodiscard]] const Type& GetType() const noexcept { return m_type; }

    /// Without the file the background is black, and keeps the name. A file that is no image clears the name.
    void SetImage(const misc::vxstring& fileName);
    [[nodiscard]] const misc::vxstring& GetImage() const noexcept { return m_imageName; }
    void SetImagePosition(Position position) noexcept { m_imagePosition = position; }
    [[nodiscard]] const Position& GetImagePosition() const noexcept { return m_imagePosition; }

    /// Takes a resource of the type "PNG". Where there is none, branding is switched off.
    void SetBrandImage(const platform::ResourceModule& module, std::uint16_t identifier);
    void SetBrandImagePosition(Position position) noexcept { m_brandPosition = position; }
    [[nodiscard]] const Position& GetBrandImagePosition() const noexcept { return m_brandPosition; }
    void SetBrandingEnabled(bool isEnabled) noexcept { m_showsBrand = isEnabled; }
    [[nodiscard]] bool IsBrandingEnabled() const noexcept { return m_showsBrand; }

    /// Clears colour and depth of the viewport first.
    void Draw();

private:
    OverlayTools m_tools;
    Type m_type = vxOpenGLBackgroundImage::Color;
    misc::vxColor m_color;
    vxColorGradient m_gradient;
    misc::vxstring m_imageName;
    std::optional<ImageTexture> m_image;
    Position m_imagePosition = vxScreenPosition::Fit;
    std::optional<ImageTexture> m_brand;
    Position m_brandPosition = vxScreenPosition::Tile;
    bool m_showsBrand = false;
};

} // namespace mmedia
