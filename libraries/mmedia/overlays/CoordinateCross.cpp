/*
 * Draws the marks that orient the user in a 3D view: a cross of lettered arrows, triads of quarter
 * discs with dotted axes, and marks for the centre of rotation. DrawMarkers draws the triads of
 * the objects first, falls back to one at the origin, and ends with the cross. The cross and its
 * letters are sized by the pixels per inch of the fonts, the triads by the size of the viewport.
 * Changes to OpenGL's state and matrices are made under scope objects, so the order in which
 * scopes open and matrices multiply matters.
 */
#include <mmedia/overlays/CoordinateCross.h>

#include <mmedia/drawing/framebuffer.h>
#include <mmedia/drawing/opengl.h>
#include <mmedia/overlays/PlainOverlay.h>
#include <mmedia/overlays/crossplacement.h>
#include <mmedia/text/MatrixScope.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <numbers>

namespace mmedia
{
namespace
{

using Point = vxOpenGLScene::Point;
using Matrix = vxOpenGLScene::Matrix;
using DoubleMatrix = cadcam::vxMatrix<double, 4, 4>;

/// Transformations that differ by less are the same.
constexpr double Tolerance = 1e-5;
constexpr std::int32_t CrossGap = 15;
constexpr int Slices = 24;
constexpr float HalfLetter = 7; ///< of the cross, in pixels of an ordinary screen

constexpr std::array<Point, 3> AxisDirections{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};

struct QuadricDeleter
{
    void operator()(GLUquadric* quadric) const { gluDeleteQuadric(quadric); }
};
using Quadric = std::unique_ptr<GLUquadric, QuadricDeleter>;

template <class T>
void MultiplyMatrix(const cadcam::vxMatrix<T, 4, 4>& matrix)
{
    // OpenGL expects columns first, so the transposing call takes these rows as they are.
    // Converting to double lets one function serve both element types.
    glMultTransposeMatrixd(cadcam::vxMatrix<double, 4, 4>(matrix).GetData());
}

/// One light from the upper left, whatever the scene's are.
void SetUpLight()
{
    constexpr std::array<float, 4> ambient{0.45f, 0.45f, 0.45f, 1};
    constexpr std::array<float, 4> diffuse{0.75f, 0.75f, 0.75f, 1};
    constexpr std::array<float, 4> none{0, 0, 0, 1};
    constexpr std::array<float, 4> direction{-0.4f, 0.6f, 1, 0};
    const MatrixScope eye;
    // OpenGL transforms a light's position by the current model-view matrix. With the identity the
    // light stays fixed to the viewer, however the cross is turned.
    glLoadIdentity();
    glEnable(GL_LIGHTING);
    for (GLenum light = GL_LIGHT1; light <= GL_LIGHT7; ++light)
        glDisable(light);
    glEnable(GL_LIGHT0);
    glLightfv(GL_LIGHT0, GL_POSITION, direction.data());
    glLightfv(GL_LIGHT0, GL_AMBIENT, none.data());
    glLightfv(GL_LIGHT0, GL_DIFFUSE, diffuse.data());
    glLightfv(GL_LIGHT0, GL_SPECULAR, none.data());
    // The ambient part comes from the light model alone. A face turned away from the light keeps
    // 0.45 of its colour, and one that faces it reaches 0.45 + 0.75 = 1.2, which is clamped to 1.
    glLightModelfv(GL_LIGHT_MODEL_AMBIENT, ambient.data());
    glLightModeli(GL_LIGHT_MODEL_TWO_SIDE, GL_TRUE);
    // Chosen before the tracking is enabled, since enabling it at once copies the current colour
    // into the selected material properties.
    glColorMaterial(GL_FRONT_AND_BACK, GL_AMBIENT_AND_DIFFUSE);
    glEnable(GL_COLOR_MATERIAL);
    glEnable(GL_NORMALIZE);
}

/// What is drawn here is opaque, or blended as its colour says.
void SetUpPlainDrawing()
{
    for (const GLenum capability : {GL_TEXTURE_2D, GL_CULL_FACE, GL_COLOR_LOGIC_OP, GL_ALPHA_TEST, GL_LINE_STIPPLE})
        glDisable(capability);
    glPolygonMode(GL_FRONT_AND_BACK, GL_FILL);
    glLineWidth(1);
}

/// How many pixels stand for one of an ordinary view: what marks a place grows with the view.
float GetMarkerPixel(const ViewportRectangle& view)
{
    // The root of the ratio of areas: 1280 x 800 gives 1, and 2560 x 1600 gives 2.
    return static_cast<float>(std::sqrt(view.width / 1280.0 * (view.height / 800.0)));
}

/// Ten such pixels, in the scene.
float GetMarkerSize(const OverlayTools& tools)
{
    const ViewportRectangle& view = tools.scene.GetViewport();
    // The view is twice OrthoRight wide. With an OrthoRight of 64 and 1280 pixels, one pixel is
    // 0.1 long in the scene. The lower limit of 1 keeps an empty view from dividing by zero.
    const float pixelLength = 2 * tools.scene.GetCamera().GetOrthoRight() / static_cast<float>(std::max(1, view.width));
    return 10 * pixelLength * GetMarkerPixel(view);
}

// The z in eye coordinates: larger is nearer, as OpenGL's viewer looks along the negative z axis.
float GetHeight(const Matrix& view, Point direction)
{
    direction.Transform(view, true);
    return direction.z;
}

/// Of a disc, between two of the half axes.
struct Quarter
{
    Point first;
    Point second;
    bool isColored = false;

    // The same vertices serve two primitives: a triangle fan fills the quarter, a line loop
    // outlines its arc and both straight edges. The 24 slices of a circle leave 6 steps of 15
    // degrees here, from the first direction to the second.
    void Draw(GLenum primitive, float radius) const
    {
        constexpr int steps = Slices / 4;
        glBegin(primitive);
        glVertex3f(0, 0, 0);
        for (int step = 0; step <= steps; ++step)
        {
            const float angle = static_cast<float>(step) / steps * std::numbers::pi_v<float> / 2;
            const Point place = radius * (std::cos(angle) * first + std::sin(angle) * second);
            glVertex3fv(&place.x);
        }
        glEnd();
    }
};

/// Four in each plane, the farthest first.
std::vector<Quarter> GetQuarters(const Matrix& view)
{
    std::vector<Quarter> quarters;
    // The planes are XY, YZ and ZX, which makes 12 quarters. In XY those with equal signs are
    // coloured, such as +X+Y and -X-Y, in the other two planes those with opposite signs.
    // Neighbours within a plane therefore alternate.
    for (std::size_t axis = 0; axis < AxisDirections.size(); ++axis)
        for (const float first : {1.0f, -1.0f})
            for (const float second : {1.0f, -1.0f})
                quarters.push_back({first * AxisDirections[axis],
                                    second * AxisDirections[(axis + 1) % AxisDirections.size()],
                                    (first == second) == (axis == 0)});
    // The sum of both directions points through the middle of a quarter. Sorting by its height is
    // what makes near quarters cover far ones, as the triad is drawn without writing depth.
    std::ranges::sort(
        quarters, {}, [&](const Quarter& quarter) { return GetHeight(view, quarter.first + quarter.second); });
    return quarters;
}

void DrawDots(const Point& direction, float size)
{
    constexpr int dotCount = 150;
    float distance = 0;
    glBegin(GL_POINTS);
    for (int dot = 0; dot < dotCount; ++dot)
    {
        const Point place = distance * direction;
        glVertex3fv(&place.x);
        // Each gap is 2 percent wider than the one before: the dots lie at 0, 0.306 and 0.618
        // times the size, and the last of the 150 at about 277 times.
        distance = (distance + size * 0.3f) * 1.02f;
    }
    glEnd();
}

/// Those that point towards the viewer, or the others. Along the negative axes they invert what lies beneath them.
void DrawDottedAxes(const Matrix& view, float pointSize, float size, bool areNear)
{
    const AttributeScope attributes;
    glPointSize(pointSize);
    glLogicOp(GL_XOR);
    // The positive axes must come first: once a negative one enables the logic operation, it stays
    // on for the rest of the loop.
    for (const float sign : {1.0f, -1.0f})
        for (const Point& direction : AxisDirections)
        {
            // An axis that lies exactly across the line of sight counts as near, so the two passes
            // together draw each half axis once.
            if ((GetHeight(view, sign * direction) >= 0) != areNear)
                continue;
            // The unit vector doubles as the colour: X is red, Y green and Z blue.
            if (sign > 0)
                glColor3fv(&direction.x);
            else
            {
                glEnable(GL_COLOR_LOGIC_OP);
                glColor3f(1, 1, 1);
            }
            DrawDots(sign * direction, size);
        }
}

} // namespace

void CoordinateCross::SetColors(const Colors& colors)
{
    // Drawing reads the colours at indices 0 to 2 unchecked, so another count is refused before
    // anything is replaced.
    if (colors.size() != AxisDirections.size())
        throw misc::vxException(0, u"Invalid coordinate cross color's array!");
    m_colors = colors;
}

void CoordinateCross::DrawMarkers()
{
    // DrawCoordinateSystems has to stay the first operand, because it draws as well as answers.
    // Behind the other condition, the objects' triads would vanish whenever the origin's is
    // switched off.
    if (!DrawCoordinateSystems() && m_tools.scene.IsShowOriginTriad())
        DrawOriginCoordinateSystem();
    if (m_tools.scene.IsShowCompass())
        DrawCross();
}

void CoordinateCross::DrawCross()
{
    const ViewportRectangle& view = m_tools.scene.GetViewport();
    const CrossPlacement place = PlaceCross(m_tools.scene, view.width, view.height, m_tools.fonts.GetPixelsPerInch());
    // Reserved before the check for an empty view, so the anchors learn of the space even when
    // nothing is drawn.
    m_tools.anchors.ReserveAnchorSpace(m_tools.scene.GetCoordinateSystemPosition(),
                                       place.reservedHeight,
                                       static_cast<std::uint32_t>(m_tools.fonts.ScaleLength(CrossGap)));
    if (view.width <= 0 || view.height <= 0)
        return;

    const AttributeScope attributes;
    glDepthRange(0, 0.1); // before the scene
    const MatrixScope projection(MatrixScope::Stack::Projection);
    glLoadIdentity();
    const double depth = 2.0 * m_tools.fonts.GetPixelsPerInch();
    // Puts the cross's origin at pixel place.x, place.y. With a width of 800, an x of 100 and a
    // scale of 2, the range is -50 to 350, and 0 falls on pixel 100.
    glOrtho(-place.x / place.scale,
            (view.width - place.x) / place.scale,
            -place.y / place.scale,
            (view.height - place.y) / place.scale,
            -depth,
            depth);

    const MatrixScope modelView;
    glLoadIdentity();
    const vxOpenGLCamera camera = m_tools.scene.GetCamera();
    // Only the direction of sight is used and the eye stays at the origin, so moving the camera
    // sideways doesn't shift the cross.
    const Point sight = camera.GetCenter() - camera.GetEyePosition();
    const Point up = camera.GetUpDirection();
    gluLookAt(0, 0, 0, sight.x, sight.y, sight.z, up.x, up.y, up.z);
    MultiplyMatrix(m_tools.scene.GetSceneTransformation().GetRotation());
    DrawCrossContent();
}

void CoordinateCross::DrawCrossContent()
{
    const AttributeScope attributes;
    SetUpPlainDrawing();
    SetUpLight();
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    const auto unit = static_cast<float>(m_tools.fonts.GetPixelsPerInch()) / 96;
    {
        // DrawAxisArrow points along +Z, and the rotations add up: the first turns it to +Y, the
        // second from there to +X. The colours therefore run from index 2 down to 0.
        const MatrixScope arrow;
        SetDrawingColor(m_colors[2]);
        DrawAxisArrow();
        glRotatef(-90, 1, 0, 0);
        SetDrawingColor(m_colors[1]);
        DrawAxisArrow();
        glRotatef(90, 0, 1, 0);
        SetDrawingColor(m_colors[0]);
        DrawAxisArrow();
    }
    SetDrawingColor({0, 0, 0});
    // With a radius of 5 it covers the place where the three shafts, of radius 3, meet.
    gluSphere(Quadric(gluNewQuadric()).get(), 5 * unit, Slices, Slices);
    glDisable(GL_LIGHTING);
    DrawLetters();
    if (m_tools.scene.IsShowCube() && m_drawCube)
        m_drawCube();
}

void CoordinateCross::DrawLetters()
{
    constexpr std::array letters{u"X", u"Y", u"Z"};
    const auto unit = static_cast<float>(m_tools.fonts.GetPixelsPerInch()) / 96;
    // Must be read before the identity is loaded below. The letters are then placed in eye
    // coordinates, so they face the viewer while their arrows turn.
    const Matrix toEye = []
    {
        std::array<float, 16> elements{};
        glGetFloatv(GL_TRANSPOSE_MODELVIEW_MATRIX, elements.data());
        return Matrix(elements);
    }();
    const MatrixScope eye;
    glLoadIdentity();
    for (std::size_t axis = 0; axis < letters.size(); ++axis)
    {
        Point tip = AxisDirections[axis];
        tip.Transform(toEye);
        // The length of the axis as it appears on the screen, from 0 when it points at the viewer
        // to 1 when it lies across. Skipping short ones also keeps the divisions below away from
        // zero.
        const float length = std::hypot(tip.x, tip.y);
        constexpr float towardsViewer = 0.15f;
        if (length < towardsViewer)
            continue; // it would lie on its own arrow
        // 75 pixels away, and never on the tip of an arrow that seems short.
        const float distance = unit * (60 * length + 15);
        // An arrow seen at half its length ends at 32.5 units and its letter is placed at 45; at
        // full length these are 65 and 75. The letter is then lowered by half its height to centre
        // it on the axis.
        const Point place{distance * tip.x / length, distance * tip.y / length - HalfLetter * unit, 75 * unit * tip.z};
        SetDrawingColor(m_colors[axis]);
        m_tools.scene.DrawOutlineText(letters[axis], {.position = place, .size = 20 * unit, .isCentered = true});
    }
}

void CoordinateCross::DrawAxisArrow()
{
    const Quadric quadric(gluNewQuadric());
    const double unit = m_tools.fonts.GetPixelsPerInch() / 96.0;
    const MatrixScope matrix;
    gluCylinder(quadric.get(), 3 * unit, 3 * unit, 50 * unit, Slices, 1);
    glTranslated(0, 0, 50 * unit);
    gluCylinder(quadric.get(), 7 * unit, 0, 15 * unit, Slices, 1);
    // A disc's normals point along +Z by default. This one closes the head towards the shaft, so
    // it is turned to face -Z.
    gluQuadricOrientation(quadric.get(), GLU_INSIDE);
    gluDisk(quadric.get(), 0, 7 * unit, Slices, 1);
}

bool CoordinateCross::DrawCoordinateSystems()
{
    const vxOpenGLScene::NameMap& names = m_tools.scene.GetNameMap();
    const misc::vxstring toolName = u"tool";
    const auto tool = names.find(toolName);
    const bool isToolShown = tool != names.end() && tool->second.state.isShown;
    const auto origin = DoubleMatrix(m_tools.scene.GetViewMatrix()).GetTranslation();

    bool isAtOrigin = false;
    const MatrixScope matrix;
    MultiplyMatrix(m_tools.scene.GetSceneTransformation());
    for (const auto& [name, entry] : names)
    {
        // The tool gets no triad in this loop. An entry without parts must be skipped, since
        // asking for its first transformation would throw.
        if (!entry.state.isShown || name == toolName || entry.collection.GetParts().empty())
            continue;
        DoubleMatrix place(entry.collection.GetFirstPartTransformation());
        if (!entry.state.transformation.IsIdentity(Tolerance))
            place = DoubleMatrix::Multiply(place, entry.state.transformation);
        // While the tool is shown, systems that coincide with the scene's own are left out.
        if (isToolShown && place.IsIdentity(Tolerance))
            continue;

        // A highlighted triad stands where the origin's would, and the result keeps DrawMarkers
        // from drawing that one too. The positions are compared exactly, not within the tolerance.
        const bool isHighlighted = m_tools.scene.IsShowOriginTriad() && place.GetTranslation() == origin;
        isAtOrigin = isAtOrigin || isHighlighted;
        const MatrixScope objectMatrix;
        MultiplyMatrix(place);
        DrawAxisTriad({0, 0, 1}, isHighlighted);
    }
    return isAtOrigin;
}

void CoordinateCross::DrawOriginCoordinateSystem()
{
    const MatrixScope matrix;
    MultiplyMatrix(m_tools.scene.GetSceneTransformation());
    DrawAxisTriad({0, 0, 0}, false);
}

void CoordinateCross::DrawAxisTriad(const misc::vxColor& color, bool isHighlighted)
{
    const AttributeScope attributes;
    SetUpPlainDrawing();
    glDisable(GL_LIGHTING);
    glDepthMask(GL_FALSE); // who picks a point there wants the surface behind
    const float size = GetMarkerSize(m_tools);
    const float pointSize = std::max(1.0f, GetMarkerPixel(m_tools.scene.GetViewport()));
    const misc::vxColor otherColor = isHighlighted ? misc::vxColor(0, 0, 0) : misc::vxColor(1, 1, 1);
    const Matrix view = m_tools.scene.GetModelViewMatrix();
    // Back to front: far axes, quarters, near axes. Without depth writes only this order lets the
    // nearer parts cover the others.
    DrawDottedAxes(view, pointSize, size, false);
    for (const Quarter& quarter : GetQuarters(view))
    {
        SetDrawingColor(quarter.isColored ? color : otherColor);
        quarter.Draw(GL_TRIANGLE_FAN, size);
        SetDrawingColor({0, 0, 0});
        quarter.Draw(GL_LINE_LOOP, size);
    }
    DrawDottedAxes(view, pointSize, size, true);
}

void CoordinateCross::DrawRotationCenterAxes(const Point& center)
{
    const AttributeScope attributes;
    SetUpPlainDrawing();
    glDisable(GL_LIGHTING);
    // Lets the axes show through whatever surface encloses the centre.
    glDisable(GL_DEPTH_TEST);
    SetDrawingColor({1, 0, 0});
    const float length = GetMarkerSize(m_tools);
    glBegin(GL_LINES);
    for (const Point& direction : AxisDirections)
    {
        const Point start = center - length * direction;
        const Point end = center + length * direction;
        glVertex3fv(&start.x);
        glVertex3fv(&end.x);
    }
    glEnd();
}

void CoordinateCross::DrawRotationCenterDot(const Point& center)
{
    const Point pixel = vxOpenGLScene::ProjectPoint(center);
    // Read before the dot is drawn, since its shade depends on what lies beneath.
    const std::vector<std::uint8_t> behind =
        ReadColorPixels({static_cast<std::int32_t>(pixel.x), static_cast<std::int32_t>(pixel.y), 1, 1});
    constexpr std::uint8_t dark = 51;
    // All components must be below 51, a fifth of 255: (50, 50, 50) is dark and gets a grey dot,
    // (51, 0, 0) isn't and gets a black one.
    const bool isDark = std::ranges::all_of(behind, [](std::uint8_t component) { return component < dark; });
    const float grey = isDark ? 0.4f : 0;

    const ViewportRectangle& view = m_tools.scene.GetViewport();
    const PlainOverlay overlay(m_tools.scene);
    glPointSize(static_cast<float>(m_tools.fonts.GetPixelsPerInch()) * 0.05f);
    SetDrawingColor({grey, grey, grey});
    glBegin(GL_POINTS);
    // The projected point counts from the window's corner, the overlay from the view's, hence the
    // subtraction.
    glVertex2f(pixel.x - static_cast<float>(view.x), pixel.y - static_cast<float>(view.y));
    glEnd();
}

} // namespace mmedia
