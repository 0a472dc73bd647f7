#pragma once

#include <rovan/toolpath/drawing/DrawnSituation.h>

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <vector>

namespace tpgraphic
{

/// Cuts away what lies on one side of it.
struct SectionPlane
{
    cadcam::vxTPoint3d<float> normal; ///< of length 1
    float distance = 0;               ///< from the origin along the normal
    bool keepsUpperSide = false;      ///< to which the normal points
    bool isDrawn = false;
    misc::vxColor color = {};
    float opacity = 1;

    friend bool operator==(const SectionPlane&, const SectionPlane&) = default;
};

/// Between which planes the toolpath is drawn: some of its layers, or the one in which the tool stands. Without planes,
/// all of it is.
/// @throws vxcadcamException NullVector when the layers have no direction
[[nodiscard]] std::vector<SectionPlane> GetSectionPlanes(const rovan::vxToolPathGraphic<float>& graphic,
                                                         const DrawnSituation& situation);

/// Cuts whatever is drawn while it lives, beside what is cut already.
class SectionScope
{
public:
    /// Planes for which OpenGL has no room cut nothing.
    explicit SectionScope(const std::vector<SectionPlane>& planes);
    ~SectionScope();
    SectionScope(const SectionScope&) = delete;
    SectionScope& operator=(const SectionScope&) = delete;

private:
    std::vector<std::uint32_t> m_names;
};

/// The planes are squares that one can see through.
/// @param box of what they cut
void DrawSectionPlanes(const std::vector<SectionPlane>& planes, const cadcam::vx3dBoundingBox<float>& box,
                       float margin);

} // namespace tpgraphic
