/*
 * Copies OpenGL's current matrices and viewport, and converts points to window pixels and back by
 * them. Both conversions use the copy alone, so they still fit the captured view after OpenGL's
 * state has changed.
 */
#include <mmedia/drawing/ProjectionState.h>

#include <mmedia/drawing/opengl.h>

using namespace mmedia;

ProjectionState ProjectionState::Get()
{
    ProjectionState state;
    glGetDoublev(GL_MODELVIEW_MATRIX, state.modelView.data());
    glGetDoublev(GL_PROJECTION_MATRIX, state.projection.data());
    glGetIntegerv(GL_VIEWPORT, state.viewport.data());
    return state;
}

cadcam::vxTPoint3d<double> ProjectionState::Project(const cadcam::vxTPoint3d<double>& point) const
{
    cadcam::vxTPoint3d<double> pixel;
    gluProject(
        point.x, point.y, point.z, modelView.data(), projection.data(), viewport.data(), &pixel.x, &pixel.y, &pixel.z);
    return pixel;
}

// The pixel's z is a depth: 0 lies on the near plane, 1 on the far one.
cadcam::vxTPoint3d<double> ProjectionState::Unproject(const cadcam::vxTPoint3d<double>& pixel) const
{
    cadcam::vxTPoint3d<double> point;
    gluUnProject(
        pixel.x, pixel.y, pixel.z, modelView.data(), projection.data(), viewport.data(), &point.x, &point.y, &point.z);
    return point;
}
