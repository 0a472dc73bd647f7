/*
 * Provides simple objects that tests put into a scene: flat rectangles of one color, and an object
 * that runs a function of the test when it is drawn. A rectangle becomes a mesh of two triangles,
 * which is then wrapped in a graphic with color and transparency.
 */
#pragma once

#include <mmedia/objects/vx3dCustomGraphic.h>
#include <mmedia/objects/vxMeshGraphic.h>

#include <functional>

/// Things to be drawn in an OffscreenView.
namespace tests
{

using Object = misc::vxAutoPointer<mmedia::vx3dGraphicObject>;

constexpr misc::vxColor Red{1, 0, 0};
constexpr misc::vxColor Green{0, 1, 0};
constexpr misc::vxColor Blue{0, 0, 1};

// Given as left, bottom, right, top and z; with four numbers z stays 0.
struct Rectangle
{
    float left = 0;
    float bottom = 0;
    float right = 0;
    float top = 0;
    float z = 0;
};

/// Looks at the viewer.
inline misc::vxAutoPointer<cadcam::vxTMesh<float>> MakePlate(const Rectangle& place)
{
    using Mesh = cadcam::vxTMesh<float>;
    const auto& [left, bottom, right, top, z] = place;
    std::vector<Mesh::Triangle> triangles{{.points = {0, 1, 2}, .normal = {0, 0, 1}},
                                          {.points = {0, 2, 3}, .normal = {0, 0, 1}}};
    // The corners run counterclockwise as seen from positive z, which agrees with the normals as
    // long as left is below right and bottom below top.
    std::vector<Mesh::Point> points{{left, bottom, z}, {right, bottom, z}, {right, top, z}, {left, top, z}};
    return misc::MakeAutoPointer<Mesh>(std::move(points), std::move(triangles), Mesh::Units::Metric);
}

/// Without edges.
inline misc::vxAutoPointer<mmedia::vxMeshGraphic> Plate(const Rectangle& place, const misc::vxColor& color,
                                                        float transparency = 0)
{
    auto plate = misc::MakeAutoPointer<mmedia::vxMeshGraphic>(MakePlate(place));
    plate->SetShowEdges(false);
    plate->GetAppearance().SetColor(color);
    plate->GetAppearance().SetTransparency(transparency);
    return plate;
}

/// Draws itself as the test says.
class CustomGraphic : public mmedia::vx3dCustomGraphic
{
public:
    // What the function captures by reference must live as long as the object may be drawn.
    explicit CustomGraphic(std::function<void()> draw, bool isDynamic = false)
        : m_draw(std::move(draw)), m_isDynamic(isDynamic)
    {
    }
    void Draw() override { m_draw(); }
    [[nodiscard]] bool IsDynamic() const override { return m_isDynamic; }

private:
    std::function<void()> m_draw;
    bool m_isDynamic;
};

} // namespace tests
