// The axes of an object, and texts in space.

#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLScene.h>
#include <mmedia/text/AttributeScope.h>
#include <mmedia/text/MatrixScope.h>

#include <cmath>

using namespace mmedia;

namespace
{

/// Lets the light of a viewer fall on what a quadric draws. That of a scene is made for a light from behind: see
/// HookDrawingScope.
class OutwardNormals
{
public:
    explicit OutwardNormals(GLUquadric* quadric) : m_quadric(quadric) { gluQuadricOrientation(quadric, GLU_OUTSIDE); }
    ~OutwardNormals() { gluQuadricOrientation(m_quadric, GLU_INSIDE); }
    OutwardNormals(const OutwardNormals&) = delete;
    OutwardNormals& operator=(const OutwardNormals&) = delete;

private:
    GLUquadric* m_quadric;
};

void SetColor(const misc::vxColor& color)
{
    glColor3f(color.GetRed(), color.GetGreen(), color.GetBlue());
}

/// Undoes all turning and scaling; what is drawn keeps its place.
void FaceViewer()
{
    GLfloat matrix[16];
    glGetFloatv(GL_MODELVIEW_MATRIX, matrix);
    for (int column = 0; column < 3; ++column)
        for (int row = 0; row < 3; ++row)
            matrix[4 * column + row] = column == row ? 1.0F : 0.0F;
    glLoadMatrixf(matrix);
}

} // namespace

void vxOpenGLScene::DrawObjectTriad(const misc::vxstring& letters)
{
    struct Axis
    {
        std::array<float, 4> turn; ///< from the axis before: degrees and direction
        std::size_t letter;
        misc::vxColor color;
        misc::vxColor letterColor;
    };
    const Axis axes[] = {{{0, 1, 0, 0}, 2, {0, 0, 1}, {0.1F, 0.1F, 0.9F}},
                         {{-90, 1, 0, 0}, 1, {0, 1, 0}, {0.1F, 0.9F, 0.1F}},
                         {{90, 0, 1, 0}, 0, {1, 0, 0}, {0.9F, 0.1F, 0.1F}}};
    constexpr int slices = 10;
    constexpr double shaftLength = 50;
    constexpr double letterDistance = 25;

    // It keeps its size on the screen, and grows a little with the view.
    const vxOpenGLCamera camera = GetCamera();
    const ProjectionState state = ProjectionState::Get();
    const double pixel = (static_cast<double>(camera.GetOrthoRight()) - camera.GetOrthoLeft()) / state.viewport[2];
    const double growth = std::sqrt(m_viewport.width / 1280.0 * (m_viewport.height / 800.0));
    const auto scale = static_cast<float>(pixel * 10 * growth);

    const misc::vxstring shown = letters.size() == 3 ? letters : misc::vxstring(u"XYZ");
    glEnable(GL_COLOR_MATERIAL);
    glDepthRange(0, 0.5); // in front of the scene
    const OutwardNormals normals(m_quadric);
    const MatrixScope place;
    glScalef(0.09F * scale, 0.09F * scale, 0.09F * scale);
    {
        const MatrixScope along;
        for (const Axis& axis : axes)
        {
            glRotatef(axis.turn[0], axis.turn[1], axis.turn[2], axis.turn[3]);
            SetColor(axis.color);
            gluCylinder(m_quadric, 2, 2, shaftLength, slices, slices);
            glTranslated(0, 0, shaftLength);
            gluCylinder(m_quadric, 6, 0, 15, slices, slices);
            glTranslated(0, 0, letterDistance);
            SetColor(axis.letterColor);
            DrawOutlineText(shown.Mid(axis.letter, 1), {.size = 1.8F * scale, .isCentered = true, .facesViewer = true});
            glTranslated(0, 0, -shaftLength - letterDistance);
        }
    }
    SetColor({0, 0, 0});
    gluSphere(m_quadric, 5, slices, slices);
    glDepthRange(0, 1);
}

void vxOpenGLScene::DrawOutlineText(const misc::vxstring& text, const OutlineTextPlacement& placement)
{
    const MatrixScope place;
    glTranslatef(placement.position.x, placement.position.y, placement.position.z);
    if (placement.facesViewer)
        FaceViewer();
    glScalef(placement.size, placement.size, placement.size);
    glRotatef(placement.rotation.x, 1, 0, 0);
    glRotatef(placement.rotation.y, 0, 1, 0);
    glRotatef(placement.rotation.z, 0, 0, 1);
    if (placement.isCentered)
        glTranslatef(-0.5F * m_outlineFont.GetAdvance(text), 0, 0);
    m_outlineFont.Draw(text);
}
