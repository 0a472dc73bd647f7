/*
 * Draws the machine into the OpenGL context that was current when the picture was made. The scene
 * is bound to that context before it is added to the picture, and each frame first checks that the
 * context is still the same.
 */
#include <rovan/view/vxRovanForeignContextGraphRepresentation.h>

#include <rovan/settings/vxRovanStartUpParams.h>

#include <mmedia/arena/vxServiceInitializationException.h>

#include <misc/core/ValueScope.h>

vxRovanForeignContextGraphRepresentation::vxRovanForeignContextGraphRepresentation(
    const vxRovanStartUpParams& params, const vxRovanNotificationDispatcher& dispatcher)
    : MachinePicture(params, dispatcher)
{
    const platform::GlContext context = platform::GlContext::GetCurrent();
    if (!context)
        throw mmedia::vxServiceInitializationException(0, u"The context of the host must be current.");
    m_scene.SetRenderingContext(context);
    AddScene(m_scene, params);
}

void vxRovanForeignContextGraphRepresentation::Render()
{
    m_scene.CheckRenderingContext();
    PrepareScenes();
    // A nested call has prepared the scenes by now but doesn't draw, which would otherwise
    // recurse.
    if (m_isDrawing)
        return; // a handler asks for what is on its way
    const misc::ValueScope drawing(m_isDrawing, true);
    m_scene.Draw(true);
}
