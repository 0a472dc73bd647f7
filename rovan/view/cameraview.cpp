/*
 * Carries a view between the camera of the picture and the plain values that hosts work with.
 * Reading copies the three look-at vectors and the six orthographic limits; writing puts the same
 * nine back, after a check that the view can be drawn.
 */
#include <rovan/view/cameraview.h>

#include <misc/core/vxException.h>

#include <cmath>

namespace
{

/// A view without a right side can't be drawn: one that looks along its up direction, or that isn't made of numbers.
void RequireRightSide(const vxRovanView& view)
{
    // Zero when the two directions are parallel, as with up (0, 0, 1) and a view point straight
    // above the center, and also when view point and center coincide.
    const vxRovanView::Point side = Cross(view.GetUpDirection(), view.GetViewPoint() - view.GetSceneCenter());
    const float length = GetLength(side);
    // Written as a negation so that NaN is refused too.
    if (!(length > 0) || !std::isfinite(length))
        throw misc::vxException(0, u"A view can't look along its up direction.");
}

} // namespace

vxRovanView GetViewOfCamera(const mmedia::vxOpenGLCamera& camera)
{
    vxRovanView view;
    view.SetSceneCenter(camera.GetCenter());
    view.SetViewPoint(camera.GetEyePosition());
    view.SetUpDirection(camera.GetUpDirection());
    view.SetOrthoLeft(camera.GetOrthoLeft());
    view.SetOrthoRight(camera.GetOrthoRight());
    view.SetOrthoBottom(camera.GetOrthoBottom());
    view.SetOrthoTop(camera.GetOrthoTop());
    view.SetOrthoNear(camera.GetOrthoNear());
    view.SetOrthoFar(camera.GetOrthoFar());
    return view;
}

void SetViewOfCamera(mmedia::vxOpenGLCamera& camera, const vxRovanView& view)
{
    // All is set in a copy, so an exception on the way leaves the camera untouched.
    mmedia::vxOpenGLCamera next = camera;
    next.SetLookAt({view.GetViewPoint(), view.GetSceneCenter(), view.GetUpDirection()});
    RequireRightSide(view);
    next.SetOrtho(view.GetOrthoLeft(),
                  view.GetOrthoRight(),
                  view.GetOrthoBottom(),
                  view.GetOrthoTop(),
                  view.GetOrthoNear(),
                  view.GetOrthoFar());
    camera = next;
}
