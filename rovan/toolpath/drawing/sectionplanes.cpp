/*
 * Works out between which planes a toolpath is drawn, cuts with them and shows them as see-through
 * squares. GetSectionPlanes turns settings into a list of planes, each a unit normal with a
 * distance from the origin. That list goes to a SectionScope, which hands the planes to OpenGL for
 * as long as it lives, and then to DrawSectionPlanes. The squares are to be drawn after the scope
 * has ended, or the planes would cut them as well.
 */
#include <rovan/toolpath/drawing/sectionplanes.h>

#include <mmedia/drawing/opengl.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace tpgraphic
{
namespace
{

using Point = cadcam::vxTPoint3d<float>;

std::vector<SectionPlane> GetLayerPlanes(const DrawnSituation& situation)
{
    const vxToolpathGraphicIniParams& settings = situation.settings;
    const Point normal = cadcam::GetNormalized(settings.GetSectionNormal());
    const float thickness =
        settings.IsLayerThicknessManual() ? settings.GetManualLayerThickness() : situation.layerThickness;
    // Layers are centred on their height, so the borders between them lie half a layer away from
    // it.
    const float half = situation.layerThickness / 2;
    const float start = settings.GetSectionMinValue() - half;
    const bool isSingle = settings.IsSectionBySingleLayerEnabled();
    // Gives the upper border of a layer, counted from 1. With a minimum of 0 and layers 2 thick,
    // start is -1, so layer 3 ends at -1 + 3 * 2 = 5 and begins where layer 2 ends, at 3.
    const auto getHeight = [&](std::int32_t layer) { return start + static_cast<float>(layer) * thickness; };

    std::vector<SectionPlane> planes;
    if (settings.IsUpperLayerEnabled())
    {
        const float height = getHeight(isSingle ? settings.GetSingleLayerValue() : settings.GetUpperLayerValue());
        planes.push_back({.normal = normal,
                          .distance = std::min(height, settings.GetSectionMaxValue() + half),
                          .isDrawn = settings.IsUpperLayerShown(),
                          .color = settings.GetUpperLayerColor(),
                          .opacity = settings.GetSectionPlaneTransparency()});
    }
    if (settings.IsLowerLayerEnabled())
        planes.push_back(
            {.normal = normal,
             .distance = getHeight(isSingle ? settings.GetSingleLayerValue() - 1 : settings.GetLowerLayerValue()),
             .keepsUpperSide = true,
             .isDrawn = settings.IsLowerLayerShown(),
             .color = settings.GetLowerLayerColor(),
             .opacity = settings.GetSectionPlaneTransparency()});
    return planes;
}

std::vector<SectionPlane> GetCurrentLayerPlanes(const rovan::vxToolPathGraphic<float>& graphic,
                                                const DrawnSituation& situation)
{
    const auto& operations = *graphic.GetOperationsVectorPtr();
    const auto [operation, point] = situation.current;
    // A position outside the toolpath gives no planes, so everything is drawn rather than nothing.
    if (operation >= operations.size() || point >= operations[operation].GetPointsPtr()->size())
        return {};
    const Point normal = cadcam::GetNormalized(situation.settings.GetSectionNormal());
    const float height = Dot(normal, operations[operation].GetPoint(point));
    const float half = situation.layerThickness / 2;
    // One layer around the tool's height: at height 10 with layers 2 thick, what lies between 9
    // and 11 stays. Both leave isDrawn false, so they cut without being shown as squares.
    return {{.normal = normal, .distance = height + half},
            {.normal = normal, .distance = height - half, .keepsUpperSide = true}};
}

Point GetPerpendicular(const Point& normal)
{
    const std::array axes = {Point{1, 0, 0}, Point{0, 1, 0}, Point{0, 0, 1}};
    // The axis least along the normal is taken, as the cross product with a parallel one would be
    // null and couldn't be normalized. For the normal (0, 0, 1) the first two axes tie at 0, the
    // first one wins, and the result is (0, 1, 0).
    const Point& axis = *std::ranges::min_element(axes, {}, [&](const Point& a) { return std::abs(Dot(a, normal)); });
    return cadcam::GetNormalized(Cross(normal, axis));
}

} // namespace

std::vector<SectionPlane> GetSectionPlanes(const rovan::vxToolPathGraphic<float>& graphic,
                                           const DrawnSituation& situation)
{
    // The layer interval goes before the current layer when both are enabled. With neither, the
    // section normal isn't even read, so a null one does no harm then.
    if (situation.settings.IsLayerIntervalEnabled())
        return GetLayerPlanes(situation);
    if (situation.settings.IsCurrentLayerEnabled())
        return GetCurrentLayerPlanes(graphic, situation);
    return {};
}

SectionScope::SectionScope(const std::vector<SectionPlane>& planes)
{
    const auto end = GL_CLIP_PLANE0 + static_cast<GLenum>(mmedia::GetInteger(GL_MAX_CLIP_PLANES));
    GLenum name = GL_CLIP_PLANE0;
    for (const SectionPlane& plane : planes)
    {
        // Planes that someone else has enabled are passed over, and so is the one enabled for the
        // plane before, since name isn't advanced after use.
        while (name < end && glIsEnabled(name) == GL_TRUE)
            ++name;
        if (name == end)
            return;
        const float side = plane.keepsUpperSide ? 1 : -1;
        // OpenGL keeps points for which the equation gives 0 or more. For the normal (0, 0, 1),
        // distance 5 and the lower side, it is (0, 0, -1, 5): z = 4 gives 1 and stays, z = 6 gives
        // -1 and goes.
        const std::array<GLdouble, 4> equation = {
            side * plane.normal.x, side * plane.normal.y, side * plane.normal.z, -side * plane.distance};
        // OpenGL transforms the equation by the modelview matrix of this moment, so the toolpath's
        // coordinates must be set before the scope is made.
        glClipPlane(name, equation.data());
        glEnable(name);
        m_names.push_back(name);
    }
}

SectionScope::~SectionScope()
{
    // Disables just what this scope has enabled; planes that were there before go on cutting.
    for (const std::uint32_t name : m_names)
        glDisable(name);
}

void DrawSectionPlanes(const std::vector<SectionPlane>& planes, const cadcam::vx3dBoundingBox<float>& box, float margin)
{
    const Point extent = box.IsInitialized() ? box.max - box.min : Point();
    const Point middle = box.IsInitialized() ? box.min + 0.5F * extent : Point();
    // Half the side of each square. A box of 10 by 4 by 2 with a margin of 1 gives 10 / 2 + 1 = 6.
    // Without a box, the square lies around the point of the plane nearest to the origin.
    const float size = std::max({extent.x, extent.y, extent.z}) / 2 + margin;
    glDisable(GL_LIGHTING); // which volumes have
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
    // The squares are still tested against the depth of what is drawn, but leave none of their
    // own, so one doesn't hide another behind it.
    glDepthMask(GL_FALSE);
    for (const SectionPlane& plane : planes)
    {
        if (!plane.isDrawn)
            continue;
        // Moves the middle of the box along the normal onto the plane: from z = 4 to a plane at z
        // = 7 it goes up by 3.
        const Point center = middle + (plane.distance - Dot(plane.normal, middle)) * plane.normal;
        const Point across = size * GetPerpendicular(plane.normal);
        const Point along = Cross(plane.normal, across);
        glColor4f(plane.color.GetRed(), plane.color.GetGreen(), plane.color.GetBlue(), plane.opacity);
        glBegin(GL_TRIANGLE_STRIP);
        // A strip needs the corners in zigzag order, so that its two triangles share a diagonal.
        // Going round the square would make them overlap and leave a part empty.
        for (const Point& corner : {across + along, along - across, across - along, -across - along})
            glVertex3f(center.x + corner.x, center.y + corner.y, center.z + corner.z);
        glEnd();
    }
    glDepthMask(GL_TRUE);
    glDisable(GL_BLEND);
}

} // namespace tpgraphic
