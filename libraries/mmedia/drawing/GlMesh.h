#pragma once

#include <mmedia/drawing/GlOwner.h>
#include <mmedia/objects/MeshBuffers.h>

#include <cadcam/values/BoundingBox.h>

#include <cstddef>
#include <cstdint>
#include <vector>

namespace mmedia
{

/// A mesh in the memory of OpenGL. All objects that show the mesh draw the same one.
///
/// It is made in a context that is current, and drawn in the same or one that shares its objects. It can end anywhere.
class GlMesh
{
public:
    enum class Sides
    {
        Alike,     ///< each side of a surface is lit by the lights before it
        AsMaterial ///< as the current appearance says
    };

    /// @throws std::bad_alloc when OpenGL has no memory for it
    GlMesh(const MeshBuffers& buffers, Sides sides);
    ~GlMesh();
    GlMesh(const GlMesh&) = delete;
    GlMesh& operator=(const GlMesh&) = delete;

    /// With the current material, while no other vertex arrays are enabled (see DrawingScope).
    /// @param edgesWidth in pixels; 0 for no edges
    /// @param layer see vxMeshGraphic::SetLayer
    void Draw(float edgesWidth, int layer) const;

private:
    /// How the current matrices show the mesh.
    struct View
    {
        bool isMirrored = false;
        bool isCut = false; ///< one may see into it
    };
    [[nodiscard]] View GetView() const;

    void DrawSides(float edgesWidth, int layer) const;
    void DrawTriangles() const;
    void DrawEdges(float width) const;
    static void DrawElements(std::uint32_t primitive, std::size_t first, std::size_t count);

    GlOwner m_owner;
    std::uint32_t m_vertices = 0; ///< buffers of OpenGL, as m_indices
    std::uint32_t m_indices = 0;
    std::size_t m_triangleIndices = 0; ///< before those of the edges
    std::size_t m_edgeIndices = 0;
    cadcam::vx3dBoundingBox<float> m_box;
    Sides m_sides;
    bool m_isClosed;
};

} // namespace mmedia
