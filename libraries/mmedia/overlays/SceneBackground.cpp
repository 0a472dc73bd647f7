/*
 * Clears the frame, fills the viewport with a colour, a gradient or an image, and lays a brand
 * image over it if one is shown. Images are loaded when they are set, so Draw only chooses and
 * paints. As it clears colours, depths and stencils, it has to run before whatever else is to be
 * seen.
 */
#include <mmedia/overlays/SceneBackground.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/PlainOverlay.h>
#include <mmedia/overlays/imageplacement.h>

#include <misc/files/filesystem.h>

#include <platform/imagefiles.h>

namespace mmedia
{
namespace
{

void DrawCorner(const misc::vxColor& color, std::int32_t x, std::int32_t y)
{
    SetDrawingColor(color);
    glVertex2i(x, y);
}

/// Where the colour of the upper edge ends and the gradient begins.
std::int32_t GetFlatEdge(const vxColorGradient& gradient, std::int32_t height)
{
    // At a height of 900, two thirds give 300: the upper colours hold from 900 down to 300 and
    // blend into the lower ones below. By default the flat part has no height.
    switch (gradient.GetType())
    {
    case vxColorGradient::TwoThirdsOfStartColor:
        return height / 3;
    case vxColorGradient::HalfOfStartColor:
        return height / 2;
    default:
        return height;
    }
}

void DrawGradient(const vxColorGradient& gradient, const ViewportRectangle& view)
{
    const std::int32_t flatEdge = GetFlatEdge(gradient, view.height);
    glBegin(GL_TRIANGLE_STRIP);
    // The same two colours at both heights keep this part even from top to bottom, though it may
    // still blend from left to right.
    for (const std::int32_t y : {view.height, flatEdge})
    {
        DrawCorner(gradient.GetTopLeftColor(), 0, y);
        DrawCorner(gradient.GetTopRightColor(), view.width, y);
    }
    DrawCorner(gradient.GetBottomLeftColor(), 0, 0);
    DrawCorner(gradient.GetBottomRightColor(), view.width, 0);
    glEnd();
}

void DrawImage(ImageTexture& image, vxScreenPosition::position position, const ViewportRectangle& view)
{
    const std::optional<ImagePlacement> place = PlaceImage(position, image.GetSize(), {view.width, view.height});
    const auto wrap = position == vxScreenPosition::Tile ? ImageTexture::Wrap::Repeat : ImageTexture::Wrap::Clamp;
    if (!place || !image.Bind(wrap))
        return;

    // The plain colour switches blending off, and the brand image may be drawn right after it.
    glEnable(GL_BLEND);
    glEnable(GL_TEXTURE_2D);
    // Takes the texture's own colours, whatever drawing colour the background has left.
    glTexEnvi(GL_TEXTURE_ENV, GL_TEXTURE_ENV_MODE, GL_REPLACE);
    glBegin(GL_QUADS);
    // Image rows count from the top but y from the bottom, so the last row goes to the lower edge.
    glTexCoord2f(0, place->rows);
    glVertex2i(place->left, place->bottom);
    glTexCoord2f(place->columns, place->rows);
    glVertex2i(place->right, place->bottom);
    glTexCoord2f(place->columns, 0);
    glVertex2i(place->right, place->top);
    glTexCoord2f(0, 0);
    glVertex2i(place->left, place->top);
    glEnd();
    glDisable(GL_TEXTURE_2D);
}

} // namespace

void SceneBackground::SetImage(const misc::vxstring& fileName)
{
    m_image.reset();
    m_imageName = fileName;
    // The name is kept if the file is absent, but cleared if it cannot be loaded.
    if (!misc::FileExists(fileName))
        return;
    if (std::optional<platform::Image> image = platform::LoadImage(fileName))
        m_image.emplace(*std::move(image));
    else
        m_imageName.clear();
}

void SceneBackground::SetBrandImage(const platform::ResourceModule& module, std::uint16_t identifier)
{
    m_brand.reset();
    const std::optional<std::string_view> bytes = module.Find(u"PNG", identifier);
    if (!bytes || bytes->empty())
    {
        m_showsBrand = false;
        return;
    }
    if (std::optional<platform::Image> image = platform::DecodeImage(*bytes))
        m_brand.emplace(*std::move(image));
}

void SceneBackground::Draw()
{
    const PlainOverlay overlay(m_tools.scene);
    glClearColor(0, 0, 0, 0);
    // OpenGL clears depths only while they may be written.
    glDepthMask(GL_TRUE);
    // Where the processor draws, it takes far longer to keep the stencils, which lie among the depths.
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    const ViewportRectangle& view = m_tools.scene.GetViewport();
    switch (m_type)
    {
    case vxOpenGLBackgroundImage::Color:
        glDisable(GL_BLEND);
        SetDrawingColor(m_color);
        glRecti(0, 0, view.width, view.height);
        break;
    case vxOpenGLBackgroundImage::Gradient:
        DrawGradient(m_gradient, view);
        break;
    case vxOpenGLBackgroundImage::Image:
        if (m_image)
            DrawImage(*m_image, m_imagePosition, view);
        break;
    }
    if (m_showsBrand && m_brand)
        DrawImage(*m_brand, m_brandPosition, view);
}

} // namespace mmedia
