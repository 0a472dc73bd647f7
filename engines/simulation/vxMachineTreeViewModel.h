#pragma once

#include <engines/simulation/vxEngine.h>

#include <mmedia/drawing/GlMeshes.h>
#include <mmedia/drawing/vxAppearanceDefaultApplier.h>

namespace vxDemsaVisualization
{

/// Draws parts of a machine as the simulation engine has them.
class vxMachineTreeViewModel
{
public:
    /// Whether parts that are to show their edges do so.
    enum class Mode : std::uint32_t
    {
        Surfaces = 1,
        SurfacesAndEdges = 3
    };

    explicit vxMachineTreeViewModel(const misc::vxAutoPointer<demsa::vxEngine>& engine) : m_engine(engine) {}

    /// In the machine's coordinates, in the current context of OpenGL. Unknown numbers are left out.
    void DrawNodes(std::span<const std::int32_t> nodes, Mode mode);

private:
    void Draw(const demsa::vxGeometryNode& node, const demsa::Mesh& shape, Mode mode);

    misc::vxAutoPointer<demsa::vxEngine> m_engine;
    mmedia::GlMeshes m_meshes;
    std::map<std::weak_ptr<const demsa::Node>, std::shared_ptr<const mmedia::GlMesh>, std::owner_less<>>
        m_drawn; ///< the last of each node, for the next frame
    mmedia::vxAppearanceDefaultApplier m_looks;
};

[[nodiscard]] misc::vxAutoPointer<vxMachineTreeViewModel>
CreateViewModel(const misc::vxAutoPointer<demsa::vxEngine>& engine);

} // namespace vxDemsaVisualization
