/*
 * Checks that the machine is drawn into an OpenGL context and target that the caller owns, by
 * reading the pixels back and counting what isn't black. The first test goes through the facade
 * and sets viewport, matrices and depth test itself; the second drives the graph representation
 * directly, with objects of which two can't be meshed. Both bind their target before anything is
 * drawn, since the count reads that same target.
 */
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/view/vxRovanForeignContextGraphRepresentation.h>

#include <cadcam/tools/special/vxGenericSawingTool.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlContext.h>
#include <platform/GlTarget.h>

#include <tests/rovan/host/Host.h>
#include <tests/support/HostGlContext.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

/// How many pixels of the host's picture aren't black.
std::size_t CountDrawn(const platform::GlTarget& target)
{
    // Channels above 0 count one by one, so a white pixel adds at least 3; the limits in the tests
    // are numbers of channels.
    const platform::Image picture = target.ReadPixels();
    return static_cast<std::size_t>(
        std::ranges::count_if(picture.pixels, [](std::uint8_t channel) { return channel > 0; }));
}

TEST(ForeignContext, HostsDrawTheMachineInTheirOwnPicture)
{
    platform::GlContext context = platform::GlContext::Create();
    ASSERT_TRUE(context.MakeCurrent());
    platform::GlTarget target;
    target.Resize({200, 200});
    target.Bind();
    glViewport(0, 0, 200, 200);
    glMatrixMode(GL_PROJECTION);
    // 3000 units fall on 200 pixels, so a pixel is 15 units wide.
    glOrtho(-1500, 1500, -1500, 1500, -5000, 5000);
    glMatrixMode(GL_MODELVIEW);
    glRotated(-60, 1, 0, 0);
    glEnable(GL_DEPTH_TEST);

    vxRovanFacade& facade = *vxRovanFacade::Create(tests::WithoutChecks(), &context, 0);
    facade.LoadMachineDefinition(tests::Host::GetMachineFile("mill3"), nullptr);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    // The clear comes after loading, so this is the baseline: whatever is counted next was drawn
    // by RenderScene.
    EXPECT_EQ(CountDrawn(target), 0U);
    facade.GetViewService().RenderScene();
    EXPECT_GT(CountDrawn(target), 10000U);
    EXPECT_EQ(glGetError(), 0U);
    EXPECT_TRUE(glIsEnabled(GL_DEPTH_TEST));

    facade.GetViewService().SetObjectGroupVisualState(ObjectGroupType::Geometries, ObjectGroupVisualState::Hidden);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    facade.GetViewService().RenderScene();
    EXPECT_LT(CountDrawn(target), 10000U);

    vxRovanFacade::Destroy();
    EXPECT_TRUE(platform::GlContext::GetCurrent() == context);
    platform::GlContext().MakeCurrent();
}

/// Nobody can make a mesh of the saws, whose places in memory are before and behind that of the cube.
struct ObjectsWithSaws
{
    using Saw = cadcam::vxGenericSawingTool;
    static constexpr auto Metric = measures::vxMeasurable::Units::Metric;

    rovan::mkdHeldTool first{u"first", misc::MakeAutoPointer<Saw>(), 0.1, {}, {}, Metric, false};
    rovan::mkdPolygonalGeometry cube{
        u"cube", misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>()), {}, Metric};
    rovan::mkdHeldTool last{u"last", misc::MakeAutoPointer<Saw>(), 0.1, {}, {}, Metric, false};
};

TEST(ForeignContext, ShowsAllThatCanBeDrawn)
{
    const tests::HostGlContext context;
    platform::GlTarget target;
    target.Resize({100, 100});
    target.Bind();
    glViewport(0, 0, 100, 100);
    const ObjectsWithSaws objects;
    const vxRovanNotificationDispatcher dispatcher;
    vxRovanForeignContextGraphRepresentation picture(tests::WithoutChecks(), dispatcher);
    for (const rovan::mkdKinematicObject* const object :
         std::initializer_list<const rovan::mkdKinematicObject*>{&objects.first, &objects.cube, &objects.last})
        picture.CreateObjectGraphics(*object);

    // The failing saws are told of by throwing once. The next frame must come through and hold the
    // cube, though a saw stands on either side of it.
    EXPECT_THROW(picture.Render(), misc::vxException);
    picture.Render(); // the error has been told
    EXPECT_GT(CountDrawn(target), 1000U);
    // An update tries the mesh anew, so the error is told again.
    picture.UpdateObject(objects.last);
    EXPECT_THROW(picture.Render(), misc::vxException);
}

} // namespace
