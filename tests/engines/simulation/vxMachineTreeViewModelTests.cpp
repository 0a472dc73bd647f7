/*
 * Counts OpenGL buffers to check that a view model lets go of the meshes of removed nodes. One
 * part is drawn and removed, another one is drawn, and the count must be the same as before.
 */
#include <engines/simulation/vxMachineTreeViewModel.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using namespace demsa;

// Needs a current context. Looks at the names 1 to 99 only, and glIsBuffer adds 1 for a name that
// has a buffer.
int CountBuffers()
{
    int count = 0;
    for (GLuint name = 1; name < 100; ++name)
        count += glIsBuffer(name);
    return count;
}

/// Meshes are large, and each job brings others.
TEST(MachineTreeViewModel, KeepsNoMeshesOfPartsThatAreGone)
{
    const platform::GlContext context = platform::GlContext::Create();
    const platform::GlContextScope scope(context);
    const auto engine = CreateEngine({});
    engine->SetRootNode(engine->GetNodeFactory().CreateRootNode());
    const auto model = vxDemsaVisualization::CreateViewModel(engine);
    const auto draw = [&](float size)
    {
        const vxMachineGeometryNode node = engine->GetNodeFactory().CreateMachineGeometryNode();
        node.SetParentNode(engine->GetRootNode());
        node.SetMeshes({tests::Block({size, size, size})});
        const std::int32_t id = node.GetId();
        model->DrawNodes({&id, 1}, vxDemsaVisualization::vxMachineTreeViewModel::Mode::Surfaces);
        return node;
    };
    const vxMachineItemNode first = draw(1);
    const int count = CountBuffers();
    EXPECT_GT(count, 0);
    first.RemoveNode();
    draw(2);
    // Counted after another draw, so the model may wait until then to free the old buffers.
    EXPECT_EQ(CountBuffers(), count);
}

} // namespace
