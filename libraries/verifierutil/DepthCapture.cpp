/*
 * Renders what a callback draws into an off-screen target and reads the depths back, along with
 * the view they belong to.
 */
#include <verifierutil/DepthCapture.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>

#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

namespace VerifierUtil
{

DepthCapture DepthCapture::Make(vxRefineHelpers::DrawCallback& callback)
{
    DepthCapture capture;
    if (!platform::GlContext::GetCurrent())
        return capture;
    capture.view = mmedia::ProjectionState::Get();
    const platform::PixelSize size = {capture.view.viewport[2], capture.view.viewport[3]};
    if (size.width <= 0 || size.height <= 0)
        return capture;

    // Both scopes have to open before the first change of state below.
    const mmedia::DrawingScope settings;
    const platform::GlTargetScope frame;
    platform::GlTarget target;
    target.Resize(size);
    target.Bind();
    glViewport(0, 0, size.width, size.height);
    glDepthRange(0, 1);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    // OpenGL clears the depth buffer only while writing to it is enabled.
    glDepthMask(GL_TRUE);
    for (const GLenum setting : {GL_ALPHA_TEST, GL_BLEND, GL_SCISSOR_TEST, GL_STENCIL_TEST})
        glDisable(setting);
    glClearDepth(1);
    glClear(GL_DEPTH_BUFFER_BIT);
    callback.Draw();
    // Asked while the target is bound, so that the answer is about its buffer.
    glGetIntegerv(GL_DEPTH_BITS, &capture.depthBits);
    capture.depths = target.ReadDepth({0, 0}, size);
    return capture;
}

}
