/*
 * Draws bands of arrows around turning spindles, as textured meshes. Set replaces all bands: it
 * builds a mesh for each spindle with an enclosed cylinder, and picks the image for its direction.
 * Update then shows or hides each by whether the view shows one of the parts kept with it. Both
 * work on m_bands, whose keys are the names under which m_arena has the graphics.
 */
#include <rovan/view/SpindleArrows.h>

#include <cadcam/values/vectors.h>

#include <mmedia/objects/vxMeshGraphic.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace rovan
{
namespace
{

using Point = TurningSpindle::Point;
using Cylinder = TurningSpindle::Cylinder;
using mmedia::vxMeshGraphic;

/// Stands where its spindle stands at the moment of drawing.
class BandsGraphic final : public vxMeshGraphic
{
public:
    BandsGraphic(const misc::vxAutoPointer<Mesh>& mesh, TurningSpindle::Object spindle)
        : vxMeshGraphic(mesh), m_spindle(std::move(spindle))
    {
    }
    // The points of the mesh are relative to the spindle, so one that moves needs no new mesh.
    [[nodiscard]] const Matrix& GetTransformation() const override { return m_spindle->GetTransform(); }

private:
    TurningSpindle::Object m_spindle;
};

Point GetAnyPerpendicular(const Point& direction)
{
    // The helper axis must not be parallel to the direction, or the cross product would be zero. X
    // serves unless it dominates: (0, 0, 1) gives (0, 1, 0), while (1, 0, 0) is crossed with Y and
    // gives (0, 0, 1).
    const bool isAlongX =
        std::abs(direction.x) > std::abs(direction.y) && std::abs(direction.x) > std::abs(direction.z);
    return cadcam::GetNormalized(Cross(direction, isAlongX ? Point{0, 1, 0} : Point{1, 0, 0}));
}

/// One to three bands, as many as there is room for, with the gaps between and beside them equally wide. The image is
/// repeated around each band: it is as wide as the band, and its rows follow each other clockwise.
misc::vxAutoPointer<vxMeshGraphic> MakeBands(const Cylinder& cylinder, const TurningSpindle::Object& spindle)
{
    constexpr int Steps = 72;
    constexpr float Images = 8;
    constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
    const Point way = cylinder.to - cylinder.from;
    const float height = GetLength(way);
    // The ends of the cylinder must differ, as this divides by their distance.
    const Point along = 1 / height * way;
    const Point side = GetAnyPerpendicular(along);
    const Point other = Cross(along, side);
    const float width = FullTurn * cylinder.radius / (2 * Images);
    // With radius 40 and height 100, a band is 15.7 wide. Six would fit, three are made, and the
    // gaps are 13.2. A cylinder shorter than one band still gets one; the gap is negative then,
    // and the band juts out equally at both ends.
    const float count = std::clamp(std::floor(height / width), 1.0F, 3.0F);
    const float gap = (height - count * width) / (count + 1);

    std::vector<Point> points;
    std::vector<vxMeshGraphic::Mesh::Triangle> triangles;
    vxMeshGraphic::TextureCoordinates imagePoints;
    for (float band = 0; band < count; ++band)
    {
        const Point start = cylinder.from + (gap + band * (gap + width)) * along;
        // The last step lies on the first again but has points of its own, since the image
        // coordinate is 8 there and not 0. With shared points, all eight images would run
        // backwards in the last strip.
        for (int step = 0; step <= Steps; ++step)
        {
            const float part = static_cast<float>(step) / Steps;
            const float angle = FullTurn * part;
            const Point edge = start + cylinder.radius * (std::cos(angle) * side + std::sin(angle) * other);
            const auto first = static_cast<std::uint32_t>(points.size());
            // Each step adds two points, so first - 2 and first - 1 are the edge before. Step 0
            // has none in its band, and triangles there would join it to the previous band.
            if (step > 0)
            {
                triangles.push_back({.points = {first - 2, first, first + 1}, .normal = {}});
                triangles.push_back({.points = {first - 2, first + 1, first - 1}, .normal = {}});
            }
            points.insert(points.end(), {edge, edge + width * along});
            imagePoints.insert(imagePoints.end(), {{0, Images * part}, {1, Images * part}});
        }
    }
    const auto mesh =
        misc::MakeAutoPointer<vxMeshGraphic::Mesh>(std::move(points), std::move(triangles), spindle->GetUnits());
    mesh->ComputeTriangleNormals();
    const auto graphic = misc::MakeAutoPointer<BandsGraphic>(mesh, spindle);
    graphic->SetTextureCoordinates(imagePoints);
    return graphic;
}

} // namespace

void SpindleArrows::Set(const std::vector<TurningSpindle>& spindles)
{
    // The map is empty before new bands come, so spindles that are no longer listed leave nothing
    // behind.
    for (const auto& [name, bands] : std::exchange(m_bands, {}))
        m_arena->RemoveTexturedObject(name);
    for (const TurningSpindle& spindle : spindles)
        if (spindle.enclosed)
        {
            const misc::vxstring name = u"arrows around " + spindle.spindle->GetName();
            m_bands[name] = {spindle.parts, MakeBands(*spindle.enclosed, spindle.spindle)};
            m_arena->AddTexturedObject(name, m_bands[name].graphic);
            m_arena->SetObjectTexture(
                name, spindle.isClockwise ? u"IDB_CW_ARROW_PNG" : u"IDB_CCW_ARROW_PNG", m_imageModule);
        }
}

void SpindleArrows::Update(const MachineView& machine, bool areShown)
{
    for (const auto& [name, bands] : m_bands)
    {
        // One visible part is enough. Bands without parts stay hidden, as any_of is false for an
        // empty list.
        bands.graphic->SetVisible(
            areShown && std::ranges::any_of(bands.parts, [&](const auto& part) { return machine.IsVisible(*part); }));
        m_arena->AddTexturedObject(name, bands.graphic); // the host may have taken all of them away
    }
}

} // namespace rovan
