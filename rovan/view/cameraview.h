#pragma once

#include <rovan/view/vxRovanView.h>

#include <mmedia/values/vxOpenGLCamera.h>

/// What the camera of a view shows, for hosts.
[[nodiscard]] vxRovanView GetViewOfCamera(const mmedia::vxOpenGLCamera& camera);
/// @throws misc::vxException when nobody can look so; the camera then stays as it was
void SetViewOfCamera(mmedia::vxOpenGLCamera& camera, const vxRovanView& view);
