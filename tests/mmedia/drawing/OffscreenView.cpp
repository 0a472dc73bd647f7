/*
 * Sets up a fixed OpenGL state for drawing into an offscreen target and turns the pixels read back
 * into color names. The constructor prepares target, projection and light once; a scene is then
 * bound, drawn and looked at, in this order.
 */
#include <tests/mmedia/drawing/OffscreenView.h>

#include <mmedia/drawing/opengl.h>

#include <algorithm>
#include <array>

using namespace tests;

OffscreenView::OffscreenView(int samples)
{
    m_target.Resize({Width, Height}, samples);
    m_targetScope.emplace(m_target);
    glViewport(0, 0, Width, Height);
    glMatrixMode(GL_PROJECTION);
    // glOrtho multiplies the current matrix, which is the identity in a new context.
    glOrtho(0, Width, 0, Height, -1000, 1000);
    glMatrixMode(GL_MODELVIEW);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_NORMALIZE);
    glEnable(GL_LIGHTING);
    glEnable(GL_LIGHT0); // from the viewer
    constexpr GLfloat black[] = {0, 0, 0, 1};
    // The specular part of this light is white by default and would bleach the colors that
    // GetColor names.
    glLightfv(GL_LIGHT0, GL_SPECULAR, black);
    glClearColor(1, 1, 1, 1);
    Clear();
}

void OffscreenView::Bind(mmedia::vxOpenGLScene& scene) const
{
    scene.SetRenderingContext(m_context);
    scene.SetWindowSize({Width, Height});
    scene.SetViewport({0, 0, Width, Height});
}

void OffscreenView::Draw(mmedia::vxOpenGLScene& scene) const
{
    Clear();
    scene.Draw(true);
}

void OffscreenView::Clear()
{
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

std::string OffscreenView::GetColor(int x, int y) const
{
    m_target.Resolve();
    const platform::Image image = m_target.ReadPixels();
    m_target.Bind();
    // Rows are stored from the top but y counts from the bottom: y = 0 is row 79.
    const std::size_t place = static_cast<std::size_t>(Height - 1 - y) * image.GetRowLength() +
                              static_cast<std::size_t>(x) * static_cast<std::size_t>(image.channels);
    std::array<int, 3> color{};
    std::copy_n(image.pixels.begin() + static_cast<std::ptrdiff_t>(place), color.size(), color.begin());

    const int brightest = std::ranges::max(color);
    if (std::ranges::min(color) == 255)
        return "white";
    if (brightest < 30)
        return "black";
    constexpr const char* names[] = {"red", "green", "blue"};
    std::string name = "grey";
    // A component is strong above half the brightest, and one strong component alone gives the
    // name: 200, 40, 40 is red, but 200, 180, 40 stays grey.
    for (std::size_t component = 0; component < color.size(); ++component)
        if (std::ranges::count_if(color, [&](int value) { return 2 * value > brightest; }) == 1 &&
            color[component] == brightest)
            name = names[component];
    return brightest < 128 ? "dark " + name : name;
}
