/*
 * Runs a scene through adding, drawing and removing objects, and checks names, bounding boxes, the
 * order of drawing and the resulting pixels. A fixture binds each scene to an offscreen view,
 * whose context has to be current for nearly all that follows. Several tests make a custom object
 * throw or leave OpenGL in disorder, and then expect an ordinary plate to look as usual. The last
 * ones deal with the lists behind the objects: a foreign context, a new cache, and meshes that
 * outlast a change of colour.
 */
#include <mmedia/drawing/opengl.h>
#include <mmedia/drawing/vxOpenGLScene.h>

#include <tests/mmedia/drawing/OffscreenView.h>
#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

#include <stdexcept>

namespace
{

using namespace mmedia;
using namespace tests;
using Box = vxOpenGLScene::Box;

// The view is declared before the scene, so the scene is destroyed first, while the view that it
// was bound to still exists.
class SceneTest : public testing::Test
{
protected:
    SceneTest() { m_view.Bind(m_scene); }

    const OffscreenView m_view;
    vxOpenGLScene m_scene;
};

TEST_F(SceneTest, KeepsMarkersApartFromNames)
{
    struct Case
    {
        const char16_t* added;
        const char16_t* name;
        bool shouldSmoothAngle;
        bool canShowLabels;
    };
    // The markers may stand before or behind the name, or on both sides. They are cut off and turn
    // into flags of the state, so the object is found by the bare name.
    const Case cases[] = {
        {u"Bed", u"Bed", false, false},
        {u"Spindle__Can_Show_Labels__", u"Spindle", false, true},
        {u"__Should_Smooth_Angle__Head__Can_Show_Labels__", u"Head", true, true},
    };
    for (const auto& [added, name, shouldSmoothAngle, canShowLabels] : cases)
    {
        m_scene.AddGraphicObject(Plate({0, 0, 1, 1}, Red), added, u"1");
        EXPECT_EQ(m_scene.GetGraphicObjectState(name),
                  (vx3dGraphicObjectState{.canShowLabels = canShowLabels, .shouldSmoothAngle = shouldSmoothAngle}));
    }
    EXPECT_EQ(m_scene.GetNameMap().size(), 3U);
}

TEST_F(SceneTest, AddsNothingUnderAnIdentifierThatIsTaken)
{
    m_scene.AddGraphicObject(Plate({0, 0, 10, 10}, Red), u"Table", u"1");
    m_scene.AddGraphicObject(Plate({20, 0, 30, 10}, Red), u"Table", u"2");
    // An identifier has to be unique within its name. The refused plate would have widened the box
    // to 50, so the 30 below shows that nothing of it was kept.
    EXPECT_THAT([&] { m_scene.AddGraphicObject(Plate({40, 0, 50, 10}, Red), u"Table", u"2"); },
                Raises(0, u"graphicObjectId already present"));
    EXPECT_EQ(m_scene.GetNumberOfGraphicObjects(), 2U);
    EXPECT_EQ(m_scene.GetBoundingBox().max.x, 30);
}

/// The notifications and drawings of one frame, in their order.
TEST_F(SceneTest, TellsItsHandlersBeforeItDraws)
{
    std::string log;
    class Handler final : public vxOpenGLSceneNotificationHandler
    {
    public:
        Handler(std::string& log, const char* name) : m_log(log), m_name(name) {}
        void OnBeforeSceneDraw() override { m_log += m_name + " before, "; }
        void OnSceneDraw(vxOpenGLScene& scene) override
        {
            m_log += m_name + ", ";
            // Removes a handler while the scene is still going through them; the second one must
            // get its calls nevertheless.
            if (removed)
                scene.RemoveNotificationHandler(removed);
            // The first handler holds a pointer to itself here, and without this reset it would
            // keep itself alive for good.
            removed = {};
        }
        vxOpenGLScene::SceneHandler removed;

    private:
        std::string& m_log;
        std::string m_name;
    };
    const auto first = misc::MakeAutoPointer<Handler>(log, "first");
    const auto second = misc::MakeAutoPointer<Handler>(log, "second");
    first->removed = first;
    m_scene.AddNotificationHandler(first);
    m_scene.AddNotificationHandler(second);
    const auto write = [&](const char* text) { return [&log, text] { log += text; }; };
    // Objects made with true are called anew in each frame instead of being recorded, which is why
    // both frames log them. The transparent one is added first but must be drawn last, over what
    // lies behind it.
    const Object seenThrough = misc::MakeAutoPointer<CustomGraphic>(write("glass, "), true);
    seenThrough->GetAppearance().SetTransparency(0.5F);
    m_scene.AddGraphicObject(seenThrough, {}, {});
    m_scene.AddGraphicObject(misc::MakeAutoPointer<CustomGraphic>(write("object, "), true), {}, {});

    m_view.Draw(m_scene);
    EXPECT_EQ(log, "first before, first, second before, second, object, glass, ");
    log.clear();
    m_view.Draw(m_scene);
    EXPECT_EQ(log, "second before, second, object, glass, ");
}

TEST_F(SceneTest, DrawsTheOtherPartsOfANameUntilTheyAreRemoved)
{
    const Object first = Plate({0, 0, 30, 30}, Red);
    m_scene.AddGraphicObject(first, u"Tool", u"1");
    m_scene.AddGraphicObject(Plate({40, 0, 70, 30}, Blue), u"Tool", u"2"); // which only the scene has
    // Removing one part takes the whole name out of the map, while the other part under that name
    // stays in the scene and is still drawn.
    m_scene.RemoveGraphicObject(*first, false);
    EXPECT_TRUE(m_scene.GetNameMap().empty());
    m_view.Draw(m_scene);
    EXPECT_EQ(m_view.GetColor(15, 15), "white");
    EXPECT_EQ(m_view.GetColor(55, 15), "blue");

    m_scene.RemoveGraphicObject(m_scene.GetGraphicObjectAt(0), true);
    EXPECT_EQ(m_scene.GetBoundingBox(), (Box{{0, 0, 0}, {0, 0, 0}}));

    // Whether anybody asked for the box meanwhile makes no difference.
    for (const bool isAskedFor : {true, false})
    {
        m_scene.AddGraphicObject(first, {}, {});
        m_scene.RemoveGraphicObject(*first, false);
        if (isAskedFor)
            static_cast<void>(m_scene.GetBoundingBox());
        m_scene.AddGraphicObject(Plate({10, 10, 20, 20}, Red), {}, {});
        // A scene emptied by single removals keeps a box at the origin, which the next object
        // extends. So a plate from 10 to 20 gives 0 to 20, and nothing is left of the 30 from the
        // removed one.
        EXPECT_EQ(m_scene.GetBoundingBox(), (Box{{0, 0, 0}, {20, 20, 0}}));
        m_scene.RemoveGraphicObject(m_scene.GetGraphicObjectAt(0), false);
    }
    m_scene.RemoveAllGraphicObjects();
    EXPECT_EQ(m_scene.GetBoundingBox(), Box());
}

TEST_F(SceneTest, KnowsHowFarItsObjectsReach)
{
    m_scene.AddGraphicObject(Plate({0, 0, 1, 1, 5}, Red), {}, {});
    // The plate at z = 5 gets 0.005 on either side, a thousandth of its z.
    EXPECT_FLOAT_EQ(m_scene.GetBoundingBox().min.z, 4.995F); // flat things count as a little thicker
    EXPECT_FLOAT_EQ(m_scene.GetBoundingBox().max.z, 5.005F);

    const Object hidden = Plate({0, 0, 100, 100, 5}, Red);
    hidden->SetVisible(false);
    m_scene.AddGraphicObject(hidden, {}, {});
    m_scene.GetGraphicObjectAt(0).SetTransformation(vxOpenGLScene::Matrix::CreateTranslation({10, 0, 0}));
    m_scene.SetViewMatrix(vxOpenGLScene::Matrix::CreateTranslation({0, 20, 0}));
    // The transformation of the object adds 10 in x and the view matrix 20 in y. The hidden plate
    // doesn't count, or the box would reach to 110 or more.
    EXPECT_EQ(m_scene.GetWorldBoundingBox(), (Box{{10, 20, 5}, {11, 21, 5}}));
}

/// What a host does wrong in the middle of a drawing must not show in any later frame.
TEST_F(SceneTest, IsWholeAfterAFailure)
{
    // Leaves three matrix stacks and the attribute stack one level too deep, another texture unit
    // active, and depth test and colours switched off. The open glBegin is the worst: until it is
    // ended, OpenGL refuses nearly all other calls, so it has to be closed before anything can be
    // restored.
    const auto fail = []
    {
        glPushAttrib(GL_ALL_ATTRIB_BITS);
        glMatrixMode(GL_PROJECTION);
        glPushMatrix();
        glLoadIdentity();
        glMatrixMode(GL_MODELVIEW);
        glPushMatrix();
        glMatrixMode(GL_TEXTURE);
        glPushMatrix();
        glActiveTexture(GL_TEXTURE1);
        glDisable(GL_DEPTH_TEST);
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        glBegin(GL_TRIANGLES);
        throw std::runtime_error("no geometry");
    };
    const auto getDepths = []
    {
        std::array<GLint, 6> depths{};
        glGetIntegerv(GL_ATTRIB_STACK_DEPTH, &depths[0]);
        glGetIntegerv(GL_CLIENT_ATTRIB_STACK_DEPTH, &depths[1]);
        glGetIntegerv(GL_MODELVIEW_STACK_DEPTH, &depths[2]);
        glGetIntegerv(GL_PROJECTION_STACK_DEPTH, &depths[3]);
        glGetIntegerv(GL_TEXTURE_STACK_DEPTH, &depths[4]);
        // This isn't a depth but the list being recorded, 0 if there is none. It reveals a
        // recording that the exception left open.
        glGetIntegerv(GL_LIST_INDEX, &depths[5]);
        return depths;
    };
    m_scene.AddGraphicObject(Plate({20, 20, 60, 60}, Red), {}, {});
    const auto before = getDepths();

    // This object is recorded while it is added, so it fails here already, and neither the object
    // nor its name may stay behind.
    EXPECT_THROW(m_scene.AddGraphicObject(misc::MakeAutoPointer<CustomGraphic>(fail), u"Bad", u"1"),
                 std::runtime_error);
    EXPECT_EQ(m_scene.GetNumberOfGraphicObjects(), 1U);
    EXPECT_TRUE(m_scene.GetNameMap().empty());
    EXPECT_EQ(getDepths(), before);

    // The dynamic one can be added without trouble, because its code first runs in the frame.
    // There it fails outside of any recording, with the calls taking effect at once.
    const Object dynamic = misc::MakeAutoPointer<CustomGraphic>(fail, true);
    m_scene.AddGraphicObject(dynamic, {}, {});
    EXPECT_THROW(m_view.Draw(m_scene), std::runtime_error);
    EXPECT_EQ(getDepths(), before);
    EXPECT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR));

    // It would throw again in the next frame, so it has to go before the plate can be checked.
    m_scene.RemoveGraphicObject(*dynamic, false);
    m_view.Draw(m_scene);
    EXPECT_EQ(m_view.GetColor(40, 40), "red");
}

TEST_F(SceneTest, AddsNothingOfACollectionThatFails)
{
    vx3dGraphicObjectCollection collection;
    // This plate comes before the failing object and is fine by itself, but it must be taken back
    // as well.
    collection.Add(Plate({0, 0, 10, 10}, Red), u"1");
    collection.Add(misc::MakeAutoPointer<CustomGraphic>([] { throw std::runtime_error("no geometry"); }), u"2");
    EXPECT_THROW(m_scene.AddGraphicObjectCollection(collection, u"Head"), std::runtime_error);
    EXPECT_EQ(m_scene.GetNumberOfGraphicObjects(), 0U);
    EXPECT_TRUE(m_scene.GetNameMap().empty());
}

/// Custom objects may leave anything behind.
TEST_F(SceneTest, ShieldsObjectsFromEachOther)
{
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    // Each of these alone could hide the plate: the blending keeps the old colour, the shift moves
    // it far away, and GL_NEVER rejects each pixel. The last one outlives glPopAttrib, since
    // GL_HINT_BIT doesn't save the depth function; restoring it takes more than balanced stacks.
    // The colour array points into a buffer without any data.
    const auto spoil = [&]
    {
        glDisable(GL_LIGHTING);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ZERO, GL_ONE);
        glLoadIdentity();
        glTranslatef(0, 0, 5000);
        glPushAttrib(GL_HINT_BIT);
        glDepthFunc(GL_NEVER);
        glPopAttrib();
        glEnableClientState(GL_COLOR_ARRAY);
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
    };
    m_scene.AddGraphicObject(misc::MakeAutoPointer<CustomGraphic>(spoil, true), {}, {});
    m_scene.AddGraphicObject(Plate({20, 20, 60, 60}, Red), {}, {});
    m_view.Draw(m_scene);
    EXPECT_EQ(m_view.GetColor(40, 40), "red");
    EXPECT_FALSE(glIsEnabled(GL_COLOR_ARRAY));
    glDeleteBuffers(1, &buffer);
}

TEST_F(SceneTest, RefusesToWorkInAnotherContext)
{
    const Object plate = Plate({20, 20, 60, 60}, Red);
    m_scene.AddGraphicObject(plate, {}, {});
    // Display lists belong to their context, and the same number may mean another list or none
    // elsewhere. So the scene must refuse before it touches anything, and the plate is still there
    // when the first context is back.
    const platform::GlContext other = platform::GlContext::Create();
    {
        const platform::GlContextScope scope(other);
        const auto refuses = Raises(0, u"Critical error - rendering context has changed !");
        EXPECT_THAT([&] { m_scene.Draw(true); }, refuses);
        EXPECT_THAT([&] { m_scene.AddGraphicObject(plate, {}, {}); }, refuses);
        EXPECT_THAT([&] { m_scene.RemoveAllGraphicObjects(); }, refuses);
    }
    m_view.Draw(m_scene);
    EXPECT_EQ(m_view.GetColor(40, 40), "red");
}

TEST_F(SceneTest, KeepsItsObjectsInAnotherCache)
{
    m_scene.AddGraphicObject(Plate({20, 20, 60, 60}, Red), {}, {});
    // The new cache starts empty, yet the plate must appear without being added again.
    m_scene.SetDisplayListCache(misc::MakeAutoPointer<vxDisplayListCache>());
    m_view.Draw(m_scene);
    EXPECT_EQ(m_view.GetColor(40, 40), "red");
}

TEST_F(SceneTest, ShowsANewColorWithoutANewMesh)
{
    const Object plate = Plate({20, 20, 60, 60}, Red);
    m_scene.AddGraphicObject(plate, {}, {});
    const auto getMesh = [&]
    {
        // Compiling an object that the scene already has counts one more use of its list, which
        // the release gives back at once. The scene's own use keeps the list known for the line
        // after it.
        const std::uint32_t list = m_scene.CompileGraphicObject(*plate);
        m_scene.GetDisplayListCache()->Release(list);
        return m_scene.GetDisplayListCache()->GetMeshDrawing(list).mesh.get();
    };
    const GlMesh* const before = getMesh();
    ASSERT_NE(before, nullptr);

    plate->GetAppearance().SetColor(Blue);
    // The new colour shows without an explicit recompiling, as the look is compared when the
    // object is drawn.
    m_view.Draw(m_scene);
    EXPECT_EQ(m_view.GetColor(40, 40), "blue");
    m_scene.RecompileAll();
    // Colour is no part of the mesh, so even recompiling everything must find the same one. The
    // smoothing angle below changes the normals and therefore needs another mesh.
    EXPECT_EQ(getMesh(), before);

    m_scene.SetSmoothingAngle(5);
    m_scene.RecompileAll();
    EXPECT_NE(getMesh(), before);
}

} // namespace
