// What a scene does with matrices, with its part of the window, and with the picture there.

#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLScene.h>
#include <mmedia/text/AttributeScope.h>

#include <cadcam/values/matrices.h>

#include <algorithm>

using namespace mmedia;

namespace
{

using Matrix = vxOpenGLScene::Matrix;

// glMultTransposeMatrixf reads the elements row by row. What is drawn afterwards passes through
// this matrix first, then through the one that was on top, until PopTransformation takes it off.
void PushProduct(const Matrix& matrix)
{
    glMatrixMode(GL_MODELVIEW);
    glPushMatrix();
    glMultTransposeMatrixf(matrix.GetData());
}

} // namespace

void vxOpenGLScene::PushTransformation(const Matrix&)
{
    CheckRenderingContext();
    glMatrixMode(GL_MODELVIEW);
    throw misc::vxException(0, u"This function is not implemented yet.");
}

void vxOpenGLScene::PopTransformation()
{
    CheckRenderingContext();
    glMatrixMode(GL_MODELVIEW);
    glPopMatrix();
}

void vxOpenGLScene::PopAllTransformations()
{
    CheckRenderingContext();
    glMatrixMode(GL_MODELVIEW);
    GLint depth = 0;
    glGetIntegerv(GL_MODELVIEW_STACK_DEPTH, &depth);
    // The last matrix has to stay: a depth of 3 gives two pops, while a pop at depth 1 would raise
    // GL_STACK_UNDERFLOW.
    for (; depth > 1; --depth)
        glPopMatrix();
}

void vxOpenGLScene::SetTransformation(const Matrix& matrix)
{
    PopAllTransformations();
    glLoadMatrixf(matrix.GetData());
}

void vxOpenGLScene::LoadIdentityTransformation()
{
    PopAllTransformations();
    glLoadIdentity();
}

void vxOpenGLScene::PushTranslation(const Point& translation)
{
    CheckRenderingContext();
    PushProduct(Matrix::CreateTranslation(translation));
}

void vxOpenGLScene::PushRotation(const Point& axis, double angle)
{
    CheckRenderingContext();
    PushProduct(cadcam::RotationMatrixAroundAxis(axis, angle));
}

void vxOpenGLScene::PushScaling(double x, double y, double z)
{
    CheckRenderingContext();
    Matrix scaling;
    scaling(0, 0) = static_cast<float>(x);
    scaling(1, 1) = static_cast<float>(y);
    scaling(2, 2) = static_cast<float>(z);
    PushProduct(scaling);
}

vxOpenGLScene::Matrix vxOpenGLScene::GetModelViewMatrix()
{
    CheckRenderingContext();
    std::array<float, 16> elements{};
    // The transposed query yields rows, the order in which PushProduct hands its matrices over.
    glGetFloatv(GL_TRANSPOSE_MODELVIEW_MATRIX, elements.data());
    return Matrix(elements);
}

// Takes two window points, one pixel apart at depth 0, back into the scene and measures their
// distance. An orthographic view 200 units wide on 800 pixels gives 0.25 at any depth; in
// perspective the result holds only at the near plane.
float vxOpenGLScene::GetPixelSize()
{
    const ProjectionState state = ProjectionState::Get();
    return static_cast<float>(GetLength(state.Unproject({1, 0, 0}) - state.Unproject({0, 0, 0})));
}

vxOpenGLScene::Point vxOpenGLScene::ProjectPoint(const Point& point)
{
    return ProjectPoint(point, ProjectionState::Get());
}

// For many points, one state fetched beforehand spares the repeated queries; it is out of date
// once a matrix or the viewport changes.
vxOpenGLScene::Point vxOpenGLScene::ProjectPoint(const Point& point, const ProjectionState& state)
{
    return Point(state.Project(cadcam::vxTPoint3d<double>(point)));
}

void vxOpenGLScene::EnterOverlayMode(bool wholeWindow, bool switchOffScissor)
{
    const ViewportRectangle rectangle =
        wholeWindow ? ViewportRectangle{0, 0, m_windowSize.width, m_windowSize.height} : m_viewport;
    glMatrixMode(GL_PROJECTION);
    glPushMatrix();
    glLoadIdentity();
    glMatrixMode(GL_MODELVIEW);
    glPushMatrix();
    glLoadIdentity();
    // This goes into the model-view matrix, the current mode, while the projection stays identity.
    // Drawing that loads its own model-view matrix would lose the pixel scale.
    gluOrtho2D(0, std::max(1, rectangle.width), 0, std::max(1, rectangle.height)); // a window may have no area
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_LIGHTING);
    glViewport(rectangle.x, rectangle.y, rectangle.width, rectangle.height);
    if (switchOffScissor)
        glDisable(GL_SCISSOR_TEST);
}

// Needs the two matrices that EnterOverlayMode pushed. Depth test, light and scissor are switched
// on whatever they were before, and model-view is left as the current mode.
void vxOpenGLScene::LeaveOverlayMode()
{
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_LIGHTING);
    glMatrixMode(GL_PROJECTION);
    glPopMatrix();
    glMatrixMode(GL_MODELVIEW);
    glPopMatrix();
    glEnable(GL_SCISSOR_TEST);
    glViewport(m_viewport.x, m_viewport.y, m_viewport.width, m_viewport.height);
}

void vxOpenGLScene::SetFrozenImage(bool freeze, bool captureNow)
{
    // A view already frozen keeps its picture even if captureNow is set. A pending capture gets
    // past this, so it can still be called off.
    if (freeze == m_frozenImage.isFrozen && !m_frozenImage.isCapturePending)
        return;
    // Freezing without captureNow leaves no pixels, so DrawFrozenImage then only clears.
    m_frozenImage = {.isFrozen = freeze && !captureNow, .isCapturePending = freeze && captureNow};
    if (m_frozenImage.isCapturePending)
        Draw(true);
}

void vxOpenGLScene::CaptureFrozenImage()
{
    m_frozenImage = {.isFrozen = true,
                     .width = m_viewport.width,
                     .height = m_viewport.height,
                     .pixels = ReadColorPixels(m_viewport)};
}

void vxOpenGLScene::DrawFrozenImage()
{
    const AttributeScope attributes;
    // glClear heeds the scissor but not the viewport; without it the whole window would be
    // cleared.
    glEnable(GL_SCISSOR_TEST);
    glScissor(m_viewport.x, m_viewport.y, m_viewport.width, m_viewport.height);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    if (m_frozenImage.pixels.empty())
        return;

    // The pixels pass through these stages like any other fragments and would come out altered or
    // be rejected.
    for (const GLenum changing : {GL_DEPTH_TEST, GL_BLEND, GL_LIGHTING, GL_TEXTURE_2D, GL_TEXTURE_CUBE_MAP, GL_FOG})
        glDisable(changing);
    // An image captured 400 pixels wide is stretched by 2 in a viewport of 800.
    glPixelZoom(static_cast<float>(m_viewport.width) / static_cast<float>(m_frozenImage.width),
                static_cast<float>(m_viewport.height) / static_cast<float>(m_frozenImage.height));
    glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
    // Rows have no gaps: at a width of 5 they take 15 bytes, where the default alignment of 4
    // would step 16 and skew the picture.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glWindowPos2i(m_viewport.x, m_viewport.y);
    glDrawPixels(m_frozenImage.width, m_frozenImage.height, GL_RGB, GL_UNSIGNED_BYTE, m_frozenImage.pixels.data());
    glPopClientAttrib();
}
