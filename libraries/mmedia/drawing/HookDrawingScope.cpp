/*
 * Gives drawings a known light, depth test and colouring, and leaves the undoing to the saved
 * attributes. Their bits must cover whatever the constructor sets: the depth range, for one,
 * belongs to GL_VIEWPORT_BIT.
 */
#include <mmedia/drawing/HookDrawingScope.h>

#include <mmedia/drawing/opengl.h>
#include <mmedia/text/MatrixScope.h>

using namespace mmedia;

namespace
{

void SetUpHeadlight()
{
    constexpr GLfloat ambient[] = {0.5F, 0.5F, 0.5F, 1};
    constexpr GLfloat diffuse[] = {1, 1, 1, 1};
    constexpr GLfloat direction[] = {0, 0, -1, 0}; // the quadrics of a scene have their normals inside
    constexpr GLenum lightCount = 8;

    glLightModelfv(GL_LIGHT_MODEL_AMBIENT, ambient);
    glEnable(GL_LIGHT0);
    for (GLenum light = 1; light < lightCount; ++light)
        glDisable(GL_LIGHT0 + light);
    const MatrixScope eye;
    // OpenGL transforms a light's position by the current model view matrix; with the identity the
    // light stays fixed to the viewer.
    glLoadIdentity();
    glLightfv(GL_LIGHT0, GL_DIFFUSE, diffuse);
    glLightfv(GL_LIGHT0, GL_POSITION, direction);
}

} // namespace

HookDrawingScope::HookDrawingScope()
    : m_attributes(GL_TRANSFORM_BIT | GL_ENABLE_BIT | GL_LIGHTING_BIT | GL_VIEWPORT_BIT)
{
    glMatrixMode(GL_MODELVIEW);
    glEnable(GL_DEPTH_TEST);
    glDepthRange(0, 1);
    glEnable(GL_LIGHTING);
    SetUpHeadlight();
    glEnable(GL_COLOR_MATERIAL);
}
