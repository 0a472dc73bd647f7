/*
 * Tests the view service, mostly with a host that owns the OpenGL context and lets the view draw
 * into its frame. The fixture sets up a context and a target, starts the facade with that context
 * and compares frames pixel by pixel through Draw. A table pairs setters with getters and gives
 * the answers expected without a picture, at first and after a change. Further tests restart, fail
 * or switch contexts in the middle of work; BusyHost and GlState show whether OpenGL was left as
 * the host had it. The facade must be destroyed before the contexts and handlers lent to it.
 */
#include <rovan/errors/vxRovanStateException.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

#include <mmedia/drawing/opengl.h>

#include <platform/GlTarget.h>

#include <tests/mmedia/drawing/SampleObjects.h>
#include <tests/rovan/host/Host.h>
#include <tests/rovan/view/GlState.h>
#include <tests/support/Exceptions.h>
#include <tests/support/HostGlContext.h>

#include <gtest/gtest.h>

#include <functional>
#include <sstream>

namespace
{

using namespace tests;
using View = vxIRovanViewService;
using Position = View::Position;

/// A program that draws the machine within its own picture.
class HostPictureTest : public testing::Test
{
protected:
    // Order matters: SetUp needs the context held by the member m_context, and the facade is
    // started in a context that already has the host's own settings.
    HostPictureTest()
    {
        SetUp(m_target);
        Start();
    }
    ~HostPictureTest() override
    {
        // Some tests have destroyed the facade already, so this may be the second call. It comes
        // before the members go, as the facade has been given pointers to the context and the
        // listener.
        vxRovanFacade::Destroy();
        m_context.MakeCurrent(); // for the target
    }

    /// The host looks at the whole machine, in the current context.
    static void SetUp(platform::GlTarget& target)
    {
        target.Resize({200, 200});
        target.Bind();
        glViewport(0, 0, 200, 200);
        glMatrixMode(GL_PROJECTION);
        // glOrtho and glRotated multiply the current matrix, so SetUp expects a new context with
        // identity matrices. 3000 units on 200 pixels make 15 units per pixel.
        glOrtho(-1500, 1500, -1500, 1500, -5000, 5000);
        glMatrixMode(GL_MODELVIEW);
        glRotated(-60, 1, 0, 0);
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_LIGHTING);
        glEnable(GL_LIGHT0);
    }
    void Start()
    {
        m_facade = vxRovanFacade::Create(WithoutChecks(), &m_context, 0);
        // The listener is a member of the fixture and is only lent, so it has to outlive the
        // facade.
        m_facade->RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&m_listener));
    }
    [[nodiscard]] View& GetView() const { return m_facade->GetViewService(); }
    void LoadMachine() { m_facade->LoadMachineDefinition(Host::GetMachineFile(sampleJobs[0].machine), nullptr); }
    void LoadJob()
    {
        m_facade->LoadOperations(MakeOperations(sampleJobs[0]), measures::vxUnitsFactory::Metric, {}, nullptr);
    }

    /// A frame of the host.
    [[nodiscard]] std::vector<std::uint8_t> Draw()
    {
        // The host clears the frame and the view then draws into it. m_context must be current, as
        // the pixels are read from m_target, which was set up there.
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        GetView().RenderScene();
        return m_target.ReadPixels().pixels;
    }

    HostGlContext m_context;
    platform::GlTarget m_target;
    Listener m_listener;
    vxRovanFacade* m_facade;
};

// What hosts read, as text

template <class Value>
std::string Write(const Value& value)
{
    std::ostringstream text;
    text << value;
    return text.str();
}
std::string Write(const misc::vxstring& text)
{
    return text.ToAscii();
}
std::string Write(const misc::vxColor& color)
{
    return Write(color.GetRed()) + " " + Write(color.GetGreen()) + " " + Write(color.GetBlue());
}
std::string Write(const mmedia::vxColorGradient& gradient)
{
    return Write(gradient.GetType()) + ": " + Write(gradient.GetStartColor()) + ", " + Write(gradient.GetEndColor());
}
std::string Write(const cadcam::vxTPoint2d<float>& point)
{
    return Write(point.x) + " " + Write(point.y);
}

using Reader = std::function<std::string(const View&)>;
using Writer = std::function<void(View&)>;

// For types from other namespaces, only the overloads of Write declared above this line are found.
// For one declared below, the general template with operator<< would be used.
template <class Answer>
Reader Read(Answer (View::*getter)() const)
{
    return [getter](const View& view) { return Write((view.*getter)()); };
}

Reader ReadSize(void (View::*getter)(int&, int&) const)
{
    return [getter](const View& view)
    {
        // The two start values are sentinels: "7 8" in the table means that the getter has left
        // both arguments untouched.
        int width = 7;
        int height = 8;
        (view.*getter)(width, height);
        return Write(width) + " " + Write(height);
    };
}

// Parameter is deduced from the setter alone, since std::decay_t hides it in the second argument.
// So a value may be written as {1, 0, 0} or 5 and is converted, and the writer keeps a copy even
// where the setter takes a reference.
template <class Parameter>
Writer Set(void (View::*setter)(Parameter), std::decay_t<Parameter> value)
{
    return [setter, value](View& view) { (view.*setter)(value); };
}

Writer Call(void (View::*function)())
{
    return [function](View& view) { (view.*function)(); };
}

/// What a host reads of it without a picture, and in one that it draws itself: at first, and after a change.
struct Setting
{
    const char* name;
    Writer change;
    Reader read;
    // Expected both before and after the change, as without a picture a change is accepted and has
    // no effect on what is read.
    const char* withoutPicture;
    const char* first;
    // Equal to first where the change is to be ignored: zoom is set to 100 and still reads 1.
    const char* changed;
};

// KeepsWhatItKnows applies the entries in turn to one view, so each value of first has to hold
// after all changes above it. An entry that influences a later getter must stand below it.
const Setting settings[] = {
    // What the machine's scene knows
    {"compass", Set(&View::ShowCompass, false), Read(&View::IsShowCompass), "0", "1", "0"},
    {"cube", Set(&View::ShowCube, false), Read(&View::IsShowCube), "0", "1", "0"},
    {"ruler", Set(&View::ShowRuler, false), Read(&View::IsShowRuler), "0", "1", "0"},
    {"edges", Set(&View::SetShowEdges, false), Read(&View::GetShowEdges), "0", "1", "0"},
    {"width of edges", Set(&View::SetEdgesSize, 2.5F), Read(&View::GetEdgesSize), "0", "1", "2.5"},
    {"smoothing", Set(&View::SetMeshSmoothAngle, 5), Read(&View::GetMeshSmoothAngle), "0", "20", "5"},
    {"tool spindles",
     Set(&View::SetDisplayToolSpindleDirection, false),
     Read(&View::GetDisplayToolSpindleDirection),
     "0",
     "1",
     "0"},
    {"workpiece spindles",
     Set(&View::SetDisplayWorkpieceSpindleDirection, false),
     Read(&View::GetDisplayWorkpieceSpindleDirection),
     "0",
     "1",
     "0"},
    {"rotation", Call(&View::EnableContinuousRotation), Read(&View::IsContinuousRotationEnabled), "0", "0", "1"},

    // What only a picture of our own has
    {"zoom", Set(&View::SetZoom, 100), Read(&View::GetZoom), "1", "1", "1"},
    {"pan", Set(&View::SetPan, {5, 5}), Read(&View::GetPan), "0 0", "0 0", "0 0"},
    {"background", Set(&View::SetBgColor, {1, 0, 0}), Read(&View::GetBgColor), "0 0 0", "0 0 0", "0 0 0"},
    {"kind of background",
     Set(&View::SetBgType, mmedia::vxOpenGLBackgroundImage::Image),
     Read(&View::GetBgType),
     "0",
     "0",
     "0"},
    {"gradient",
     Set(&View::SetBgGradientColor, mmedia::vxColorGradient(mmedia::vxColorGradient::Vertical, {1, 0, 0}, {0, 1, 0})),
     Read(&View::GetBgGradientColor),
     "1: 0 0 0, 0 0 0",
     "1: 0 0 0, 0 0 0",
     "1: 0 0 0, 0 0 0"},
    {"image", Set(&View::SetBgImage, u"image.png"), Read(&View::GetBgImage), "", "", ""},
    {"place of the image", Set(&View::SetBgImagePos, Position::Tile), Read(&View::GetBgImagePos), "8", "8", "8"},
    {"place of the cross",
     Set(&View::SetCoordinateSystemPosition, Position::TopLeft),
     Read(&View::GetCoordinateSystemPosition),
     "0",
     "0",
     "0"},
    {"place of the ruler",
     Set(&View::SetRulerPosition, Position::TopLeft),
     Read(&View::GetRulerPosition),
     "0",
     "1",
     "1"},
    {"grid", Set(&View::ShowGrid, true), Read(&View::IsShowGrid), "0", "0", "0"},
    {"automatic grid", Set(&View::ShowGridAuto, true), Read(&View::IsShowGridAuto), "0", "0", "0"},
    {"spacing", Set(&View::SetDynamicGridSpacing, 10), Read(&View::GetDynamicGridSpacing), "0", "0", "0"},
    {"place of the progress",
     Set(&View::SetScreenPositionForSimProgress, Position::TopLeft),
     Read(&View::GetScreenPositionForSimProgress),
     "4",
     "4",
     "4"},
    {"progress",
     Set(&View::SetScreenPositionForSimProgressEnabled, true),
     Read(&View::IsScreenPositionForSimProgressEnabled),
     "0",
     "0",
     "0"},
    {"texts",
     Set(&View::SetGraphicsViewTextColor, {1, 0, 0}),
     Read(&View::GetScreenPositionForSimProgressColor),
     "0 0 0",
     "0 0 0",
     "0 0 0"},
    {"animation", Set(&View::SetAnimationLength, 50), Read(&View::GetAnimationLength), "0", "600", "600"},
    {"samples", Set(&View::SetMultisample, 4), Read(&View::GetMultisample), "0", "0", "0"},
    {"kept cameras", Call(&View::UpdateViewerStateBuffer), Read(&View::GetNumberOfViewerStates), "0", "0", "0"},
    {"views", Set(&View::SetMultiViewLayout, View::FourViews), Read(&View::GetMultiViewLayout), "0", "0", "0"},
    {"focus", [](View& view) { view.FocusView(2); }, Read(&View::GetFocusedView), "-1", "-1", "-1"},
    {"size of the view", Call(&View::ResetViewsContent), ReadSize(&View::GetFocusedViewSize), "7 8", "7 8", "7 8"},
    {"zoom window", Call(&View::EnableZoomWindow), Read(&View::IsZoomWindowEnabled), "0", "0", "0"},
    {"pick point",
     Call(&View::EnablePickPointDynamicRotation),
     Read(&View::IsPickPointDynamicRotationEnabled),
     "0",
     "0",
     "0"},
    {"moved tool",
     Set(&View::EnableToolReposition, View::Teleport),
     Read(&View::IsToolRepositionEnabled),
     "0",
     "0",
     "0"},
    {"picked object", Call(&View::RenderScene), Read(&View::GetPickedObjectId), "", "", ""},
    {"window", Call(&View::RenderScene), Read(&View::GetViewHWND), "0", "0", "0"},
};

TEST(HostPicture, HasDefaultsBeforeThereIsOne)
{
    const Host host("mill3");
    for (const Setting& setting : settings)
    {
        EXPECT_EQ(setting.read(host.facade.GetViewService()), setting.withoutPicture) << setting.name;
        // The change is made as well, to show that it neither raises nor is remembered for later
        // reading.
        setting.change(host.facade.GetViewService());
        EXPECT_EQ(setting.read(host.facade.GetViewService()), setting.withoutPicture) << setting.name;
    }
}

TEST_F(HostPictureTest, KeepsWhatItKnows)
{
    LoadMachine();
    for (const Setting& setting : settings)
    {
        EXPECT_EQ(setting.read(GetView()), setting.first) << setting.name;
        setting.change(GetView());
        EXPECT_EQ(setting.read(GetView()), setting.changed) << setting.name;
    }
}

TEST_F(HostPictureTest, RefusesWhatItCannotDo)
{
    const auto read = [](auto (View::*getter)() const)
    { return [getter](View& view) { static_cast<void>((view.*getter)()); }; };
    // The same uses are tried twice: before a machine is loaded each raises a state exception,
    // afterwards none does.
    const std::pair<const char*, Writer> beforeMachine[] = {
        {"fit", Call(&View::FitToScreen)},
        {"zoom", Set(&View::SetZoom, 100)},
        {"read the zoom", read(&View::GetZoom)},
        {"pan", Set(&View::SetPan, {5, 5})},
        {"read the pan", read(&View::GetPan)},
    };
    for (const auto& [name, use] : beforeMachine)
        EXPECT_THROW(use(GetView()), exceptions::vxRovanStateException) << name;
    LoadMachine();
    for (const auto& [name, use] : beforeMachine)
        EXPECT_NO_THROW(use(GetView())) << name;

    const std::pair<const char*, Writer> files[] = {
        {"screenshot", [](View& view) { view.SaveScreen(u"/nowhere/now.png", 200, 200, u"image/png"); }},
        {"film", [](View& view) { view.StartVideoCapture(u"/nowhere/now.mp4", 25, 0xFFFFFFFF); }},
    };
    for (const auto& [name, use] : files)
        EXPECT_THAT([&] { use(GetView()); }, Raises(221)) << name;

    const std::pair<const char*, Writer> keys[] = {
        {"read keys", read(&View::GetKeyboardBindings)},
        {"read default keys", read(&View::GetDefaultKeyboardBindings)},
        {"read default buttons", read(&View::GetDefaultMouseBindings)},
        {"set keys", Set(&View::SetKeyboardBindings, {})},
        {"set buttons", Set(&View::SetMouseBindings, {})},
        {"load", [](View& view) { view.SetGraphPluginCurrentKeyBindingsFromStdFile(u"nowhere.txt"); }},
        {"store", [](View& view) { view.SetKeyBindingsToRegistry(u"Software\\Nobody"); }},
    };
    for (const auto& [name, use] : keys)
        EXPECT_THAT([&] { use(GetView()); }, Raises(0, u"Accessing VX_NULL pointer")) << name;
    // Not each access to bindings raises: reading the mouse bindings yields default-constructed
    // ones, and saving the keys to a path under /nowhere passes without an exception.
    EXPECT_EQ(GetView().GetMouseBindings(), vxRovanMouseBindings());
    EXPECT_NO_THROW(GetView().SaveKeyboardBindings(u"/nowhere/keys.txt"));
}

TEST_F(HostPictureTest, IsDrawnOnceWhenAHandlerAsksAgain)
{
    struct Drawer final : vxRovanPluginNotificationHandler
    {
        explicit Drawer(View& drawn) : view(drawn) {}
        void OnRender() override
        {
            // Rendering within OnRender must not call OnRender again. Should it do so, the limit
            // ends the recursion after ten calls, and the test fails on the count instead of using
            // up the stack.
            if (++count < 10)
                view.RenderScene();
        }
        View& view;
        int count = 0;
    };
    LoadMachine();
    const auto picture = Draw();
    const auto drawer = misc::MakeAutoPointer<Drawer>(GetView());
    m_facade->RegisterNotificationHandler(drawer);
    EXPECT_EQ(Draw(), picture);
    EXPECT_EQ(drawer->count, 1);
}

TEST_F(HostPictureTest, ShowsEdgesAndRoundness)
{
    LoadMachine();
    const auto before = Draw();
    // Changes add up, and each frame is compared with the one before it. The width comes first,
    // because it could not be seen once the edges are hidden.
    for (const Writer& change :
         {Set(&View::SetEdgesSize, 3), Set(&View::SetShowEdges, false), Set(&View::SetMeshSmoothAngle, 0)})
    {
        const auto former = Draw();
        change(GetView());
        EXPECT_NE(Draw(), former);
    }
    // These are the values that the settings table gives as first, so the picture has to return to
    // the original one.
    GetView().SetMeshSmoothAngle(20);
    GetView().SetEdgesSize(1);
    GetView().SetShowEdges(true);
    EXPECT_EQ(Draw(), before);
}

/// The frame that is being drawn needs its picture until it has ended.
TEST_F(HostPictureTest, ShowsToolpaths)
{
    LoadMachine();
    LoadJob();
    const auto without = Draw();
    m_facade->EnableToolpath(true);
    const auto with = Draw();
    EXPECT_NE(with, without);
    m_facade->GetToolpathManager()->GetIniParams().SetDrawMode(tpgraphic::vxToolpathColorScheme::RemovedMaterial);
    m_facade->GetToolpathManager()->RefreshColoring();
    EXPECT_NE(Draw(), with);
    m_facade->EnableToolpath(false);
    EXPECT_EQ(Draw(), without);
}

TEST_F(HostPictureTest, MayBeginAnewWithinAFrame)
{
    class Restarter final : public vxRovanPluginNotificationHandler
    {
    public:
        explicit Restarter(std::function<void()> restart) : m_restart(std::move(restart)) {}
        void OnRender() override
        {
            // std::exchange empties m_restart before the function runs, so an OnRender caused by
            // the restart does not start another one. Only the first frame is interrupted.
            if (m_restart)
                std::exchange(m_restart, nullptr)();
        }

    private:
        std::function<void()> m_restart;
    };
    LoadMachine();
    const auto picture = Draw();
    Restarter restarter([this] { GetView().Create(&m_context); });
    m_facade->RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&restarter));
    static_cast<void>(Draw());
    EXPECT_EQ(Draw(), picture);
    vxRovanFacade::Destroy(); // which tells the handler
}

/// Settings, objects and bindings of a host that uses much of OpenGL, none of them as at first.
class BusyHost
{
public:
    // The object names come first, since the bindings use them. m_list and m_program already
    // exist, made by their member initialisers, so a context must be current when the object is
    // built.
    BusyHost()
    {
        glGenTextures(1, &m_texture);
        glGenBuffers(static_cast<GLsizei>(m_buffers.size()), m_buffers.data());
        glGenVertexArrays(1, &m_vertexArray);
        glGenSamplers(1, &m_sampler);
        glNewList(m_list, GL_COMPILE);
        glColor3f(0.1F, 0.2F, 0.3F);
        glEndList();
        const char* const source = "void main() { gl_FragColor = vec4(0.0, 0.0, 1.0, 1.0); }";
        const GLuint shader = glCreateShader(GL_FRAGMENT_SHADER);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(m_program, shader);
        glLinkProgram(m_program);
        glDeleteShader(shader);

        SetAttributes();
        SetBindings();
        glMatrixMode(GL_TEXTURE);
    }
    BusyHost(const BusyHost&) = delete;
    BusyHost& operator=(const BusyHost&) = delete;
    ~BusyHost()
    {
        // A program that is in use would only be marked for deletion, so it is taken out of use
        // first.
        glUseProgram(0);
        glBindVertexArray(0);
        for (const GLenum target : Targets)
            glBindBuffer(target, 0);
        glDeleteProgram(m_program);
    }

    /// Whether all of its objects are there, with what it has put into them.
    [[nodiscard]] bool HasObjects() const
    {
        std::array<GLubyte, Pixel.size()> pixel{};
        std::array<GLubyte, Pixel.size()> bytes{};
        glGetBufferSubData(GL_COPY_READ_BUFFER, 0, bytes.size(), bytes.data());
        // With a pack buffer bound, glGetTexImage would write into that buffer instead of pixel.
        // The binding and the active unit are put back afterwards, because the next comparison of
        // GlState expects them as SetBindings left them.
        glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
        glActiveTexture(GL_TEXTURE1);
        glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
        glActiveTexture(GL_TEXTURE2);
        glBindBuffer(GL_PIXEL_PACK_BUFFER, m_buffers[2]);
        return pixel == Pixel && bytes == Pixel && glIsList(m_list) == GL_TRUE && glIsProgram(m_program) == GL_TRUE &&
               glIsSampler(m_sampler) == GL_TRUE && glIsVertexArray(m_vertexArray) == GL_TRUE;
    }

private:
    // Four different values, so that swapped or missing channels are noticed. They fill each
    // buffer and, through the unpack buffer, the one texel of the texture.
    static constexpr std::array<GLubyte, 4> Pixel{10, 20, 30, 40};
    // The buffer m_buffers[i] belongs to Targets[i]. HasObjects relies on index 2 being
    // GL_PIXEL_PACK_BUFFER, so a new target has to be added behind it.
    static constexpr GLenum Targets[] = {GL_ARRAY_BUFFER,
                                         GL_ELEMENT_ARRAY_BUFFER,
                                         GL_PIXEL_PACK_BUFFER,
                                         GL_PIXEL_UNPACK_BUFFER,
                                         GL_UNIFORM_BUFFER,
                                         GL_COPY_READ_BUFFER,
                                         GL_COPY_WRITE_BUFFER};

    static void SetAttributes()
    {
        for (const GLenum setting : {GL_BLEND,
                                     GL_CULL_FACE,
                                     GL_FOG,
                                     GL_NORMALIZE,
                                     GL_LINE_SMOOTH,
                                     GL_COLOR_MATERIAL,
                                     GL_CLIP_PLANE1,
                                     GL_LIGHT3,
                                     GL_TEXTURE_GEN_S,
                                     GL_POLYGON_OFFSET_LINE})
            glEnable(setting);
        glDisable(GL_DITHER);
        glBlendFunc(GL_SRC_ALPHA, GL_ONE);
        glClearColor(0.1F, 0.2F, 0.3F, 0.4F);
        glColor3f(0.5F, 0.6F, 0.7F);
        glDepthFunc(GL_LEQUAL);
        glDepthRange(0.1, 0.9);
        glFrontFace(GL_CW);
        glLineWidth(2);
        glListBase(7);
        glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, 1);
        glNormal3f(0, 1, 0);
        glPixelStorei(GL_PACK_ALIGNMENT, 1);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 9);
        glPixelZoom(2, 2);
        glPointSize(3);
        glPolygonMode(GL_FRONT_AND_BACK, GL_LINE);
        glShadeModel(GL_FLAT);
        const GLfloat direction[] = {1, 2, 3, 0};
        glLightfv(GL_LIGHT3, GL_POSITION, direction);
        glMaterialfv(GL_BACK, GL_EMISSION, direction);
        // The plane keeps points with z >= -10000, and the host's depth ends at 5000, so clipping
        // is enabled without cutting anything from the picture.
        const GLdouble plane[] = {0, 0, 1, 10'000};
        glClipPlane(GL_CLIP_PLANE1, plane);
    }

    void SetBindings() const
    {
        // The vertex array is bound first, since the element buffer, the enabled arrays and their
        // pointers are stored in it.
        glBindVertexArray(m_vertexArray);
        for (std::size_t index = 0; index < m_buffers.size(); ++index)
        {
            glBindBuffer(Targets[index], m_buffers[index]);
            glBufferData(Targets[index], Pixel.size(), Pixel.data(), GL_STATIC_DRAW);
        }
        glEnableClientState(GL_NORMAL_ARRAY);
        // With a buffer bound to GL_ARRAY_BUFFER, the null pointer means offset 0 in that buffer.
        glNormalPointer(GL_FLOAT, 0, nullptr);
        glEnableVertexAttribArray(3);
        glClientActiveTexture(GL_TEXTURE1);
        glActiveTexture(GL_TEXTURE1);
        glEnable(GL_TEXTURE_2D);
        glBindTexture(GL_TEXTURE_2D, m_texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr); // from the bound buffer
        glBindSampler(1, m_sampler);
        // Unit 2 stays active while the texture and the sampler sit on unit 1, so code that
        // assumes the default unit 0 is noticed.
        glActiveTexture(GL_TEXTURE2);
        glUseProgram(m_program);
    }

    GLuint m_texture = 0;
    std::array<GLuint, std::size(Targets)> m_buffers{};
    GLuint m_vertexArray = 0;
    GLuint m_sampler = 0;
    GLuint m_list = glGenLists(1);
    GLuint m_program = glCreateProgram();
};

/// Draws with the machine, and fails while it does.
class FailingDrawer final : public vxRovanPluginNotificationHandler
{
public:
    // Leaves much open before it throws: pushed attributes, a pushed projection matrix, changed
    // bindings and an unfinished glBegin. The view has to close and restore all this, and must end
    // the primitive first, as OpenGL accepts few calls between glBegin and glEnd.
    void OnObjectRender(const misc::vxstring& name) override
    {
        if (!isOn)
            return;
        glPushAttrib(GL_ALL_ATTRIB_BITS);
        glMatrixMode(GL_PROJECTION);
        glPushMatrix();
        glUseProgram(0);
        glBindBuffer(GL_ARRAY_BUFFER, 0);
        glActiveTexture(GL_TEXTURE0);
        glBegin(GL_TRIANGLES);
        throw misc::vxException(0, name);
    }

    // Off at first, so that the earlier frames are drawn normally.
    bool isOn = false;
};

TEST_F(HostPictureTest, LeavesOpenGLAsItWas)
{
    FailingDrawer drawer;
    m_facade->RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&drawer));
    // Created before the state is taken, so that before holds the busy host's settings, to which
    // everything has to return after each step.
    const BusyHost host;
    const GlState before = GlState::Get();
    // Steps build on each other and run in this order. The last one destroys the facade while
    // drawer and host still exist.
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"machine", [&] { LoadMachine(); }},
        {"frame", [&] { GetView().RenderScene(); }},
        {"cutting", [&] { m_facade->EnableVerification(true); }},
        {"job", [&] { LoadJob(); }},
        {"cut", [&] { m_facade->GoNStepsFw(2); }},
        {"frame of the stock", [&] { GetView().RenderScene(); }},
        {"toolpaths", [&] { m_facade->EnableToolpath(true); }},
        {"frame of toolpaths", [&] { GetView().RenderScene(); }},
        {"failing frame",
         [&]
         {
             drawer.isOn = true;
             EXPECT_THROW(GetView().RenderScene(), misc::vxException);
             m_facade->GoNStepsFw(1);
             drawer.isOn = false;
         }},
        {"edges", [&] { GetView().SetShowEdges(false); }},
        {"no job", [&] { m_facade->UnloadSimulation(); }},
        {"next machine", [&] { LoadMachine(); }},
        {"end", [] { vxRovanFacade::Destroy(); }},
    };
    for (const auto& [name, step] : steps)
    {
        step();
        EXPECT_EQ(GlState::Get().GetDifferences(before), "") << name;
        EXPECT_TRUE(host.HasObjects()) << name;
    }
}

TEST_F(HostPictureTest, LosesNothingWhileItsContextIsNotCurrent)
{
    // The list is run three times: in the facade's own context for the reference pictures, then
    // with another context current, then with none. The order is the same, so pictures[index]
    // shows the state after steps[index].
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"machine", [&] { LoadMachine(); }},
        {"points", [&] { GetView().ShowWorkCoordinatePoint(true); }},
        {"cutting", [&] { m_facade->EnableVerification(true); }},
        {"job", [&] { LoadJob(); }},
        {"step", [&] { m_facade->GoNStepsFw(1); }},
        {"toolpaths", [&] { m_facade->EnableToolpath(true); }},
        {"next job", [&] { LoadJob(); }},
        {"run",
         [&]
         {
             m_facade->RunSimulation(false);
             while (m_facade->GetSimulationStatus() == vxRovanSimulationStatus::Running)
                 platform::HandleMessages();
         }},
        {"edges", [&] { GetView().SetEdgesSize(3); }},
        {"tools", [&] { GetView().EnableTools(false, false, false); }},
        {"no job", [&] { m_facade->UnloadSimulation(); }},
        {"next machine", [&] { m_facade->LoadMachineDefinition(Host::GetMachineFile("trunnion5"), nullptr); }},
    };
    std::vector<std::vector<std::uint8_t>> pictures;
    for (const auto& [name, step] : steps)
    {
        step();
        pictures.push_back(Draw());
    }

    HostGlContext other;
    for (const bool hasOther : {true, false})
    {
        m_context.MakeCurrent();
        // Destroyed with the facade's own context current and started anew, so each round begins
        // without the effects of the earlier steps.
        vxRovanFacade::Destroy();
        Start();
        for (std::size_t index = 0; index < std::size(steps); ++index)
        {
            const auto& [name, step] = steps[index];
            if (hasOther)
                other.MakeCurrent();
            else
                platform::GlContext().MakeCurrent();
            m_listener.Take();
            std::string error;
            try
            {
                step();
            }
            catch (const misc::vxException& raised)
            {
                error = raised.GetMessageWithHistory().ToAscii();
            }
            error += m_listener.Take();
            // Unloading is left out of this check; for the other steps the change of context has
            // to be told, either by an exception or by a notification.
            if (name != std::string_view("no job"))
            {
                EXPECT_NE(error.find("rendering context has changed"), std::string::npos) << name << ": " << error;
            }
            // Back in its own context, the view must show the same picture as in the reference
            // run, although the step met the wrong context.
            m_context.MakeCurrent();
            EXPECT_EQ(Draw(), pictures[index]) << name;
        }
    }
}

TEST_F(HostPictureTest, GoesOnInAnotherContext)
{
    LoadMachine();
    m_facade->EnableVerification(true);
    LoadJob();
    m_facade->GoNStepsFw(2);
    GetView().SetEdgesSize(3);
    GetView().SetObjectGroupVisualState(ObjectGroupType::Tools, ObjectGroupVisualState::Hidden);
    const auto picture = Draw();

    HostGlContext other;
    platform::GlTarget target;
    SetUp(target);
    // The view still belongs to m_context, so drawing in other raises until Create has moved it
    // there.
    EXPECT_THROW(GetView().RenderScene(), misc::vxException);
    GetView().Create(&other);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    GetView().RenderScene();
    EXPECT_EQ(target.ReadPixels().pixels, picture);
    // Has to come here, while other still exists; the fixture's destructor would run only after it
    // is gone.
    vxRovanFacade::Destroy();
}

/// Also one that came before the machine, and in another context.
TEST_F(HostPictureTest, ShowsObjectsOfTheHost)
{
    const auto countGreen = [](const std::vector<std::uint8_t>& pixels)
    {
        std::size_t count = 0;
        // Three bytes per pixel: (0, 255, 0) counts, while a shaded green like (0, 150, 0) does
        // not.
        for (std::size_t pixel = 0; pixel + 2 < pixels.size(); pixel += 3)
            count += pixels[pixel] < 50 && pixels[pixel + 1] > 200 && pixels[pixel + 2] < 50 ? 1 : 0;
        return count;
    };
    for (const bool isDynamic : {false, true})
    {
        const auto draw = []
        {
            // With lighting on, the material and not glColor3f would decide the colour, and
            // countGreen might find nothing.
            glDisable(GL_LIGHTING);
            glColor3f(0, 1, 0);
            glRectf(-300, -300, 300, 300);
        };
        const auto square = misc::MakeAutoPointer<CustomGraphic>(draw, isDynamic);
        // Lifted by 1200, the square's centre appears at 1200 * sin 60, about 1039, which is
        // within the upper bound of 1500.
        square->SetTransformation(cadcam::vxMatrix<float, 4, 4>::CreateTranslation({0, 0, 1200}));
        GetView().GetGraphRepresentation()->AddGraphicObject(u"mine", square);
        LoadMachine();
        const std::size_t count = countGreen(Draw());
        // The square is 600 units wide, 40 pixels at 15 units each, and the tilt by 60 degrees
        // halves its height to 20 pixels. That makes about 800 pixels if nothing hides it, far
        // above the limit.
        EXPECT_GT(count, 100U);
        LoadMachine();
        EXPECT_EQ(countGreen(Draw()), count);

        HostGlContext other;
        platform::GlTarget target;
        SetUp(target);
        GetView().Create(&other);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        GetView().RenderScene();
        EXPECT_EQ(countGreen(target.ReadPixels().pixels), count);
        GetView().GetGraphRepresentation()->RemoveGraphicObject(*square);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        GetView().RenderScene();
        EXPECT_EQ(countGreen(target.ReadPixels().pixels), 0U);
        // The next round needs a new facade in the fixture's context. The old one is destroyed
        // while other, which it draws in, still exists.
        vxRovanFacade::Destroy();
        m_context.MakeCurrent();
        Start();
    }
}

/// Also after one that takes itself away.
TEST_F(HostPictureTest, TellsOfEachObjectThatCannotBeDrawn)
{
    vxRovanGraphRepresentation& picture = *GetView().GetGraphRepresentation();
    // Declared on its own, because the lambda refers to it. It also keeps the object alive while
    // that object removes itself in the middle of being drawn.
    misc::vxAutoPointer<CustomGraphic> first;
    first = misc::MakeAutoPointer<CustomGraphic>(
        [&]
        {
            picture.RemoveGraphicObject(*first);
            throw misc::vxException(0, u"first");
        });
    picture.AddGraphicObject(u"first", first);
    picture.AddGraphicObject(u"second",
                             misc::MakeAutoPointer<CustomGraphic>([] { throw misc::vxException(0, u"second"); }));
    for (const char16_t* const error : {u"first", u"second"})
        EXPECT_THAT([&] { GetView().RenderScene(); }, Raises(0, error));
    // The second object is still in the picture and would throw again, but its error is raised
    // only once.
    EXPECT_NO_THROW(GetView().RenderScene());
}

TEST_F(HostPictureTest, ShowsAMillInPlaceOfAWire)
{
    m_facade->LoadMachineDefinition(Host::GetMachineFile("wireedm"), nullptr);
    const auto load = [&](const SampleJob& job)
    { m_facade->LoadOperations(MakeOperations(job), measures::vxUnitsFactory::Metric, {}, nullptr); };
    // A frame with this job is drawn first, so the failing load meets a picture that is already in
    // use.
    load(sampleJobs[4]);
    (void)Draw();
    EXPECT_THAT([&] { load(sampleJobs[1]); }, Raises(33)); // has mounted its tool before it found an axis missing
    EXPECT_NO_THROW((void)Draw());
}

TEST(HostPicture, BeginsOnce)
{
    HostGlContext context;
    const Host host("mill3");
    View& view = host.facade.GetViewService();
    // This view is begun without a host's context, so it accepts neither a second start nor a
    // context later. A view started with a context, as in the fixture, can be moved by Create.
    view.Create(&host.facade, 0);
    EXPECT_THAT([&] { view.Create(&host.facade, 0); }, Raises(0, u"Rendering context state exception"));
    EXPECT_THAT([&] { view.Create(&context); },
                Raises(0, u"Foreign context not accepted by the current graphic representation module"));
}

} // namespace
