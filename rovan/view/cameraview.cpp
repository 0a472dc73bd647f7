#include <rovan/view/cameraview.h>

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
    camera.SetLookAt({view.GetViewPoint(), view.GetSceneCenter(), view.GetUpDirection()});
    camera.SetOrtho(view.GetOrthoLeft(),
                    view.GetOrthoRight(),
                    view.GetOrthoBottom(),
                    view.GetOrthoTop(),
                    view.GetOrthoNear(),
                    view.GetOrthoFar());
}
