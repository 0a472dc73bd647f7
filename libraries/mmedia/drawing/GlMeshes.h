#pragma once

#include <mmedia/drawing/GlMesh.h>

#include <map>
#include <memory>

namespace mmedia
{

/// Finds the mesh that OpenGL already has, so that objects which show the same one share it.
class GlMeshes
{
public:
    using Mesh = cadcam::vxTMesh<float>;

    /// Round where triangles meet at less than the angle, in degrees. Every triangle looks flat when that is not
    /// between 0.0001 and 60, and there are no edges then.
    [[nodiscard]] std::shared_ptr<const GlMesh> Get(const Mesh& mesh, double smoothingAngle, bool withEdges);

private:
    struct Key
    {
        std::uint64_t points = 0; ///< stamps of the lists, as the next two
        std::uint64_t triangles = 0;
        std::uint64_t normals = 0;
        double smoothingAngle = 0; ///< 0 for flat triangles
        bool withEdges = false;

        auto operator<=>(const Key&) const = default;
    };

    std::map<Key, std::weak_ptr<const GlMesh>> m_meshes;
    std::size_t m_tolerated = 0; ///< how many there may be before those that are gone are looked for
};

} // namespace mmedia
