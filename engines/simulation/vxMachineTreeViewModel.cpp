/*
 * Draws chosen nodes with OpenGL where their visual matrices put them, which can lag behind the
 * engine's own. DrawNodes looks up each id, and Draw fetches a mesh, sets place and look, draws,
 * and restores the look. The meshes last drawn are kept in m_drawn under weak pointers, so it
 * keeps no node alive.
 */
#include <engines/simulation/vxMachineTreeViewModel.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>

#include <misc/files/vxFileName.h>

namespace vxDemsaVisualization
{
namespace
{

mmedia::vxAppearance MakeAppearance(const demsa::vxDisplayInfo& display, bool isReflecting)
{
    mmedia::vxAppearance look;
    look.SetColor({display.color[0], display.color[1], display.color[2]});
    // Opacity 0.75 becomes transparency 0.25.
    look.SetTransparency(1 - display.opacity);
    if (isReflecting && !display.reflectionTexture.empty())
    {
        look.SetReflectivity(display.reflectionIntensity);
        look.SetReflectivityBitmapFileName(misc::vxFileName(display.reflectionTexture, false));
    }
    return look;
}

} // namespace

misc::vxAutoPointer<vxMachineTreeViewModel> CreateViewModel(const misc::vxAutoPointer<demsa::vxEngine>& engine)
{
    return misc::MakeAutoPointer<vxMachineTreeViewModel>(engine);
}

void vxMachineTreeViewModel::DrawNodes(std::span<const std::int32_t> nodes, Mode mode)
{
    const mmedia::DrawingScope scope;
    const auto isGone = [](const auto& drawn)
    {
        const auto node = drawn.first.lock();
        // A removed node can live on through somebody's handle, so an expired pointer isn't the
        // only sign.
        return node == nullptr || node->isRemoved;
    };
    std::erase_if(m_drawn, isGone);
    for (const std::int32_t id : nodes)
    {
        const demsa::vxMachineItemNode node = m_engine->FindNodeById(id);
        const demsa::Mesh shape = node.IsValidHandle() ? node.GetPImpl()->GetShape() : demsa::Mesh();
        // An unknown id or an empty shape loses its entry, so no outdated mesh stays behind.
        if (shape && shape->GetNumberOfTriangles() > 0)
            Draw(node, shape, mode);
        else
            m_drawn.erase(node.GetPImpl());
    }
}

void vxMachineTreeViewModel::Draw(const demsa::vxGeometryNode& node, const demsa::Mesh& shape, Mode mode)
{
    constexpr double SmoothingAngle = 20;
    const demsa::vxDisplayInfo& display = node.GetDisplayInfo();
    const bool showsEdges = display.showsEdges && mode == Mode::SurfacesAndEdges;
    const auto mesh = m_meshes.Get(*shape, SmoothingAngle, showsEdges);
    m_drawn[node.GetPImpl()] = mesh;
    const mmedia::vxAppearance look =
        MakeAppearance(display, m_engine->GetSimulationOptions().GetReflectionTextureMode() != 0);
    const mmedia::MatrixScope placed;
    demsa::Matrix matrix = node.GetGlobalVisualMatrix();
    // OpenGL reads matrices column by column, so a transposed copy is handed over and the node's
    // own stays unchanged.
    matrix.Transpose();
    glMultMatrixf(matrix.GetData());
    m_looks.LoadTextures(look);
    m_looks.Apply(look);
    mesh->Draw(showsEdges ? display.edgeSize : 0, 0);
    // Otherwise the next node would begin with this one's look.
    m_looks.Restore(look);
}

} // namespace vxDemsaVisualization
