/*
 * Draws small toolpaths through a vxTpDrawChain onto a ToolpathSheet and reads single pixels back,
 * so that colours, widths, tools and points are judged by the picture itself. Operations lie on a
 * grid, one row for each operation and one column for each point. Random toolpaths are compared
 * with a plain second calculation of each line's colour, while the fixture's tests read a row of
 * pixels as a string of letters. A chain needs SetGraphic before it draws; colours changed in its
 * toolpath need UpdateColors, but changed settings take effect with the next drawing.
 */
#include <rovan/toolpath/data/movekinds.h>
#include <rovan/toolpath/drawing/GlPoints.h>

#include <tests/rovan/toolpath/drawing/DrawnToolpath.h>
#include <tests/rovan/view/GlState.h>
#include <tests/support/Exceptions.h>
#include <tests/support/HostGlContext.h>

#include <gtest/gtest.h>

#include <random>

namespace
{

using namespace tpgraphic;
using tests::Toolpath;
using tests::ToolpathSheet;
using Keeper = Toolpath::OpKeeper;
using Settings = vxToolpathGraphicIniParams;
using Interference = Keeper::ObjectInterferenceType;

// Colours are compared as 0xRRGGBB, the form that ToNumber makes. Black is also the background, so
// it means that nothing was drawn.
constexpr std::uint32_t Black = 0;
constexpr std::uint32_t Red = 0xFF0000;
constexpr std::uint32_t Green = 0x00FF00;
constexpr std::uint32_t Yellow = 0xFFFF00;

// Expects parts from 0 to 1 and rounds each to a byte: {0.6, 0.4, 1} becomes 153, 102 and 255,
// which is 0x9966FF. A part above 1 would spill into the bits of its neighbour.
std::uint32_t ToNumber(const misc::vxColor& color)
{
    const auto toByte = [](float part) { return static_cast<std::uint32_t>(std::lround(part * 255)); };
    return toByte(color.GetRed()) << 16 | toByte(color.GetGreen()) << 8 | toByte(color.GetBlue());
}

/// All in white.
Keeper MakeOperation(std::size_t index, std::size_t pointCount)
{
    Keeper operation;
    for (std::size_t point = 0; point < pointCount; ++point)
        operation.GetPointsPtr()->push_back(ToolpathSheet::GetPlace(index, point));
    // One entry at point 0 is enough, because a colour holds for the following points until the
    // next entry. It is set for an operation without points as well.
    operation.SetColor(0, {1, 1, 1});
    return operation;
}

misc::vxAutoPointer<Toolpath> MakeToolpath(const std::vector<Keeper>& operations)
{
    const auto toolpath = misc::MakeAutoPointer<Toolpath>(measures::vxMeasurable::Units::Metric);
    for (const Keeper& operation : operations)
        toolpath->AddOperation(operation);
    return toolpath;
}

/// Lines alone, thick enough to be seen in the middle.
Settings MakeSettings()
{
    // The current move would otherwise be drawn thicker than the rest, which
    // AreThickWhereTheToolIs tests by itself.
    Settings settings;
    settings.SetNormalSegmentWidth(3);
    settings.SetCurrentMoveEnabled(false);
    return settings;
}

// Makes toolpaths and settings from one sequence of random numbers. Make, MakeSettings and the
// test's own calls of Pick all draw from it, so one more call anywhere changes everything that
// comes after it.
class RandomToolpaths
{
public:
    static constexpr int Columns = 12;
    static constexpr int Rows = 5;

    misc::vxAutoPointer<Toolpath> Make()
    {
        std::vector<Keeper> operations;
        for (std::size_t index = 0; index < Rows; ++index)
        {
            // About one operation in four is very short, with 0, 1 or 2 points, so that empty ones
            // and ones without a line turn up often. The others have 1 to 12 points and fit the
            // columns of the sheet.
            const std::size_t count = Pick(4) == 0 ? Pick(3) : Pick(Columns) + 1;
            Keeper operation = MakeOperation(index, count);
            for (std::size_t point = 0; point < count; ++point)
            {
                // Blue is at its full value in each of these colours, so a line that is drawn
                // can't be mistaken for the black background, whatever red is picked.
                if (Pick(3) == 0)
                    operation.GetColorMapPtr()->insert_or_assign(
                        point, Keeper::vxColor{{0.2F * static_cast<float>(Pick(6)), 0.4F, 1}});
                // Takes the numbers 0 to 13 as move types. GetExpectedColor sorts them with
                // GetMoveKind, so nothing here depends on which of them are leads or links.
                if (Pick(3) == 0)
                    operation.GetMoveMapPtr()->insert_or_assign(point, static_cast<Keeper::MoveType>(Pick(14)));
            }
            operations.push_back(operation);
        }
        return MakeToolpath(operations);
    }

    Settings MakeSettings()
    {
        // The qualified name is needed, as the member of the same name hides the free function.
        Settings settings = ::MakeSettings();
        settings.SetLeadEnabled(Pick(2) == 0);
        settings.SetLinkEnabled(Pick(2) == 0);
        // The picks begin at 0 and the modes used here at 1, hence the addition: 1 or 2 for this
        // mode, 1 to 4 for the next one.
        settings.SetRenderingMode(static_cast<Settings::Mode>(Pick(2) + 1));
        settings.SetComplRenderingMode(static_cast<Settings::ComplMode>(Pick(4) + 1));
        settings.SetSegmentsBeforeTool(static_cast<std::uint32_t>(Pick(9)));
        settings.SetSegmentsAfterTool(static_cast<std::uint32_t>(Pick(9)));
        settings.CompatibilityRenderMode(Pick(4) == 0);
        return settings;
    }

    // Gives a number from 0 to count - 1. The count must not be 0, since count - 1 would wrap
    // around to the largest number and the result could be anything.
    std::size_t Pick(std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(m_random); }

private:
    // The fixed seed repeats the same rounds in each run, so a failure reported by its round can
    // be found again.
    std::mt19937 m_random{40};
};

/// Each line by itself, from what the toolpath says of the point where it begins.
std::uint32_t GetExpectedColor(const Toolpath& toolpath, const Settings& settings, const ToolpathRange& range,
                               const ToolpathPlace& place)
{
    const Keeper& operation = toolpath.GetOperationByIndex(place.operation);
    // A line needs both of its ends within the range, whose end is exclusive. If the range ends
    // before point 5, the line from 3 to 4 is seen, but the one from 4 to 5 is not. Comparing the
    // next point with the size also covers empty operations without subtracting from 0.
    const ToolpathPlace next{place.operation, place.point + 1};
    if (place < range.begin || !(next < range.end) || next.point >= operation.GetPointsPtr()->size())
        return Black;
    // The kind of the move is taken from the point where the line begins, just like its colour, so
    // a line vanishes or stays as a whole.
    const rovan::MoveKind kind = rovan::GetMoveKind(operation.GetMoveType(place.point));
    if ((kind == rovan::MoveKind::Lead && !settings.IsLeadEnabled()) ||
        (kind == rovan::MoveKind::Link && !settings.IsLinkEnabled()))
        return Black;
    return ToNumber(operation.GetColor(place.point));
}

// The way turns by a right angle at point 1. The pixel tested there lies 2 to the right and 2
// down, past the end of the first line and outside the second, so it is white only if the corner
// between them is filled. The same offset at the first point must stay black, because nothing is
// joined there.
TEST(DrawChain, HasNoGapsWhereThickLinesBend)
{
    ToolpathSheet sheet(3, 3);
    Keeper operation = MakeOperation(0, 2);
    operation.GetPointsPtr()->push_back(ToolpathSheet::GetPlace(1, 1));
    vxTpDrawChain chain;
    chain.SetGraphic(MakeToolpath({operation}));
    Settings settings = MakeSettings();
    settings.SetNormalSegmentWidth(7);
    sheet.Draw(chain, {.settings = settings});
    EXPECT_EQ(sheet.GetColor(0, 1, 2, -2), 0xFFFFFFU);
    EXPECT_EQ(sheet.GetColor(0, 0, -2, -2), Black) << "it begins here";
}

TEST(DrawChain, GivesEachLineTheColorOfItsBeginning)
{
    ToolpathSheet sheet(RandomToolpaths::Columns, RandomToolpaths::Rows);
    RandomToolpaths random;
    vxTpDrawChain chain;
    for (int round = 0; round < 300; ++round)
    {
        // Each toolpath serves three rounds with different settings, so the chain also has to cope
        // with settings that change while its toolpath stays.
        if (round % 3 == 0)
            chain.SetGraphic(random.Make());
        const Toolpath& toolpath = *chain.GetGraphic();
        const Settings settings = random.MakeSettings();
        const std::size_t operation = random.Pick(RandomToolpaths::Rows);
        // The chosen operation may be empty. Pick can't choose from nothing, so the current point
        // is 0 then.
        const std::size_t count = toolpath.GetOperationByIndex(operation).GetPointsPtr()->size();
        const DrawnSituation situation{.settings = settings,
                                       .current = {operation, count > 0 ? random.Pick(count) : 0}};
        sheet.Draw(chain, situation);
        // The range comes from the chain itself. What is tested is that the picture agrees with
        // that range, not which range a mode leads to.
        const ToolpathRange range = chain.GetDisplayedRange(situation);
        for (std::size_t row = 0; row < RandomToolpaths::Rows; ++row)
            for (std::size_t column = 0; column + 1 < RandomToolpaths::Columns; ++column)
                ASSERT_EQ(sheet.GetLineColor(row, column), GetExpectedColor(toolpath, settings, range, {row, column}))
                    << "round " << round << ", operation " << row << ", line " << column;
    }
}

TEST(DrawChain, FollowsChanges)
{
    ToolpathSheet sheet(6, 2);
    Keeper operation = MakeOperation(0, 6);
    // A mark holds until the next one, so points 0 to 4 are all free through the first entry.
    operation.GetObjectInterferenceMapPtr()->insert({{0, Interference::Free}, {5, Interference::Free}});
    const auto toolpath = MakeToolpath({operation, MakeOperation(1, 6)});
    vxTpDrawChain chain;
    chain.SetGraphic(toolpath);
    Settings settings = MakeSettings();
    // The situation refers to the settings instead of copying them: they are changed below, and
    // the same situation then shows the change.
    const DrawnSituation situation{.settings = settings};
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 2), 0xFFFFFFU);

    settings.SetDrawMode(vxToolpathColorScheme::ObjectInterference);
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 2), Green);
    Keeper& drawn = toolpath->GetOperationByIndex(0);
    drawn.SetObjectInterferenceType(2, Interference::Collision);
    drawn.SetObjectInterferenceType(3, Interference::Proximity);
    // The chain shares this toolpath but isn't told of changes in it. The range names points 2 and
    // 3, the two that were marked; its end, point 4, is not part of it.
    chain.UpdateColors({{0, 2}, {0, 4}});
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 1), Green);
    EXPECT_EQ(sheet.GetLineColor(0, 2), Red);
    EXPECT_EQ(sheet.GetLineColor(0, 3), Yellow);
    EXPECT_EQ(sheet.GetLineColor(0, 4), Green);
    // This colour belongs to the settings, so no call of UpdateColors is needed, unlike for the
    // marks above.
    settings.SetCollisionColor({0, 0, 1});
    sheet.Draw(chain, situation);
    EXPECT_EQ(sheet.GetLineColor(0, 2), 0x0000FFU);
}

/// A black surface as stocks are drawn: a little nearer than they are.
template <int Height>
void DrawSurface()
{
    // Without lighting the surface has exactly the colour given here, black like the background,
    // so it shows only by what it hides.
    glDisable(GL_LIGHTING);
    glColor3f(0, 0, 0);
    glEnable(GL_POLYGON_OFFSET_FILL);
    // A negative offset pulls the surface towards the viewer in depth. Lines at the same height
    // would lose against it unless the chain brings them forward further still.
    glPolygonOffset(-1, -1);
    glBegin(GL_QUADS);
    for (const auto& [x, y] : {std::pair(0, 0), {100, 0}, {100, 100}, {0, 100}})
        glVertex3i(x, y, Height);
    glEnd();
}

TEST(DrawChain, IsSeenOnTheSurfaceThatTheToolHasCut)
{
    ToolpathSheet sheet(6, 1);
    vxTpDrawChain chain;
    chain.SetGraphic(MakeToolpath({MakeOperation(0, 6)}));
    const Settings settings = MakeSettings();
    // The height is a template argument so that the function can be handed over without
    // parameters. At height 0 the lines must win against the surface, at 10 they must lose.
    sheet.Draw(chain, {.settings = settings}, DrawSurface<0>);
    EXPECT_EQ(sheet.GetLineColor(0, 0), 0xFFFFFFU);
    sheet.Draw(chain, {.settings = settings}, DrawSurface<10>);
    EXPECT_EQ(sheet.GetLineColor(0, 0), Black) << "it lies deep in the stock";
}

/// A toolpath of 6 points in operation 1, each with a tool 4 pixels long. Operation 0 belongs to another tool.
class Extras : public testing::Test
{
protected:
    // Index of the tested operation and its row on the sheet. Both are 1 because the other tool's
    // operation comes first.
    static constexpr std::size_t Row = 1;

    Extras()
    {
        Keeper operation = MakeOperation(Row, 6);
        for (const Keeper::Point& point : *operation.GetPointsPtr())
            operation.GetToolAxVecPtr()->push_back({point.x, point.y + 4, point.z});
        // The null point marks a tool direction that isn't known, so no tool may be drawn at point
        // 4.
        operation.GetToolAxVecPtr()->at(4) = operation.GetNullPt();
        // Only the move that begins at point 2 is a lead, as the next entry goes back to the
        // contour.
        operation.GetMoveMapPtr()->insert(
            {{0, Keeper::CONTOUR_MOVE}, {2, Keeper::ENTRY_MACRO_MOVE}, {3, Keeper::CONTOUR_MOVE}});
        operation.GetExtraSegmentMapPtr()->insert({{0, {}}, {1, {.size = 7, .flag = 2, .visible = true}}, {3, {}}});
        operation.GetExtraPointMapPtr()->insert({{0, {}}, {5, {.size = 5, .flag = 3, .visible = true}}});
        chain.SetGraphic(MakeToolpath({Keeper(true), operation}));
        // Thin lines don't reach the pixels that the Read functions look at, so that a letter
        // there comes from a tool, a point or a thick line.
        settings.SetNormalSegmentWidth(1);
        settings.SetToolAxisVectorColorAuto(false);
        settings.SetToolAxisColor({1, 0, 0});
        settings.SetToolPathPointsColorAuto(false);
        settings.SetToolTipColor({0, 1, 0});
        settings.SetToolTipSize(3);
    }

    /// A letter for each line: what is drawn some pixels above its middle, or beside the point where it begins. A dot
    /// stands for nothing.
    std::string Read(int right, int up)
    {
        // Draws anew for each call, so the tests can change settings between two readings. The
        // tool stands at point 3 in all of them.
        sheet.Draw(chain, {.settings = settings, .current = {Row, 3}, .isHighlighted = isHighlighted});
        std::string letters;
        for (std::size_t point = 0; point < 6; ++point)
        {
            const std::uint32_t color = sheet.GetColor(Row, point, right, up);
            // The letter w is given to any colour that is not black, red or green, not to white
            // alone.
            letters += color == Black ? '.' : color == Red ? 'r' : color == Green ? 'g' : 'w';
        }
        return letters;
    }
    // Halfway to the next point and 2 pixels up, which a line of width 7 covers, with 3 pixels on
    // each side, but one of width 1 does not.
    std::string ReadThickLines() { return Read(ToolpathSheet::Distance / 2, 2); }
    // Near the end of a tool 4 pixels long, and above the tool tip, whose size of 3 reaches just 1
    // pixel from its middle.
    std::string ReadTools() { return Read(0, 3); }
    std::string ReadPoints() { return Read(0, 1); }

    ToolpathSheet sheet{7, 2};
    vxTpDrawChain chain;
    Settings settings = MakeSettings();
    bool isHighlighted = false;
};

TEST_F(Extras, ShowTheToolAtEachPoint)
{
    EXPECT_EQ(ReadTools(), "......");
    settings.SetToolAxisEnabled(true);
    EXPECT_EQ(ReadTools(), "rrrr.r") << "nobody knows one of them";
    settings.SetToolTipPointsEnabled(true);
    // The tools cross these pixels as well, so the green shows that the points are drawn over
    // them.
    EXPECT_EQ(ReadPoints(), "gggggg");
    settings.SetLeadEnabled(false);
    EXPECT_EQ(ReadPoints(), "gg.ggg");
    // Point 2 is missing because it begins a lead, point 4 because its tool direction is unknown.
    EXPECT_EQ(ReadTools(), "rr.r.r");
    // Highlighting changes the colour of the tools to green, but not where they are drawn.
    isHighlighted = true;
    EXPECT_EQ(ReadTools(), "gg.g.g");
}

TEST_F(Extras, ShowNoToolWithinAMove)
{
    settings.SetToolTipPointsEnabled(true);
    // The second argument tells which places lie within a move, here the odd points. They lose
    // their tool tips when coloured by tool number, but keep them in the mode None.
    chain.SetGraphic(chain.GetGraphic(),
                     [](const ToolpathPlace& place) { return place.operation == Row && place.point % 2 == 1; });
    settings.SetDrawMode(vxToolpathColorScheme::Toolnumber);
    EXPECT_EQ(ReadPoints(), "g.g.g.");
    settings.SetDrawMode(vxToolpathColorScheme::None);
    EXPECT_EQ(ReadPoints(), "gggggg");
}

/// The other tool's operation takes none.
TEST_F(Extras, HaveTheFirstColourOfOperationsInTheToolsFirstOperation)
{
    settings.SetToolTipPointsEnabled(true);
    settings.SetToolPathPointsColorAuto(true);
    // Called for its drawing alone; the pixel is read from the sheet below.
    ReadPoints();
    const misc::vxColor color = settings.GetColorSchemeTable()
                                    .GetToolpathColorScheme(vxToolpathColorScheme::Operationnumber)
                                    .GetColorList()
                                    .front()
                                    .second;
    // Points are drawn darker than the colour of the scheme: a part of 1 becomes 0.65, which is
    // 166 of 255.
    constexpr float Part = 0.65F;
    EXPECT_EQ(sheet.GetColor(Row, 0, 0, 1),
              ToNumber({Part * color.GetRed(), Part * color.GetGreen(), Part * color.GetBlue()}));
}

TEST_F(Extras, AreThickWhereTheColoringSaysSo)
{
    EXPECT_EQ(ReadThickLines(), "......");
    settings.SetDrawMode(vxToolpathColorScheme::LiniarAxisReversal);
    EXPECT_EQ(ReadThickLines(), ".ww...");
    // One pixel beside the beginning also meets the extra point at the end of the way. Its size of
    // 5 reaches 2 pixels, while halfway along a line it is out of reach.
    EXPECT_EQ(Read(1, 2), ".ww..w") << "the last one is a point";
    settings.SetLeadEnabled(false);
    EXPECT_EQ(ReadThickLines(), ".w....");
}

TEST_F(Extras, AreThickWhereTheToolIs)
{
    // Half of this width is 1.25 pixels, still short of the 2 at which thick lines are read.
    settings.SetNormalSegmentWidth(2.5F);
    settings.SetCurrentMoveEnabled(true);
    EXPECT_EQ(ReadThickLines(), "..w...") << "the move that ends at point 3";
    settings.SetThickenOperationEnabled(true);
    // All five lines are thick. The sixth letter is a dot, since no line begins at the last point.
    EXPECT_EQ(ReadThickLines(), "wwwww.");
    settings.SetComplRenderingMode(Settings::ComplMode::Follow);
    EXPECT_EQ(ReadThickLines(), "www...");
    settings.SetComplRenderingMode(Settings::ComplMode::Trace);
    EXPECT_EQ(ReadThickLines(), "..www.");
}

/// Stands for what lies on operation 1.
class Volumes final : public SweptVolumes
{
public:
    explicit Volumes(int& drawings) : m_drawings(drawings) {}
    void Prepare(const DrawnSituation&) override {}
    [[nodiscard]] bool IsSwept(std::size_t operation) const override { return operation == 1; }
    void Draw(const ToolpathRange&, const DrawnSituation&) override { ++m_drawings; }
    void SetGraphic(const vxTpDrawChain::Graphic&) override {}
    void UpdateColors(const ToolpathRange&) override {}

private:
    // The chain owns this object once it is set, so the count is kept in a variable of the test,
    // where it can still be read.
    int& m_drawings;
};

TEST_F(Extras, AreAsThickInTheNextToolpath)
{
    settings.SetDrawMode(vxToolpathColorScheme::LiniarAxisReversal);
    // Draws without the sheet, so that the line width set here is the one the chain finds. It has
    // to be 2 again after lines and points of other sizes.
    const mmedia::DrawingScope scope;
    glLineWidth(2); // as the scene does for large pictures
    chain.Draw({.settings = settings});
    GLfloat width = 0;
    glGetFloatv(GL_LINE_WIDTH, &width);
    EXPECT_EQ(width, 2);
}

TEST_F(Extras, StandInPlaceOfLinesUnlessThereAreStocks)
{
    int drawings = 0;
    chain.SetSweptVolumes(std::make_unique<Volumes>(drawings));
    // These pixels lie on the lines themselves. They stay black because the chain leaves out the
    // lines of an operation that is swept.
    EXPECT_EQ(Read(3, 0), "......");
    EXPECT_EQ(drawings, 1);
    sheet.Draw(chain, {.settings = settings, .hasStocks = true});
    EXPECT_EQ(sheet.GetLineColor(Row, 0), 0xFFFFFFU);
    // With stocks the volumes are not drawn at all, so the count stays at 1 and the lines return.
    EXPECT_EQ(drawings, 1);
}

TEST_F(Extras, LeaveTheStateOfOpenGLAlone)
{
    glEnable(GL_CLIP_PLANE0);
    glProvokingVertex(GL_LAST_VERTEX_CONVENTION);
    // These values differ from OpenGL's initial plane of zeros, so a plane that is overwritten or
    // reset would be noticed. It keeps whatever has z + 1000 of at least 0.
    const std::array<double, 4> all = {0, 0, 1, 1000};
    glClipPlane(GL_CLIP_PLANE0, all.data());
    settings.SetToolAxisEnabled(true);
    settings.SetToolTipPointsEnabled(true);
    settings.SetThickenOperationEnabled(true);
    settings.SetLayerIntervalEnabled(true);
    settings.SetDrawMode(vxToolpathColorScheme::LiniarAxisReversal);
    // Taken after the settings are made and right before drawing. Many features are on at once, so
    // that the state each of them touches is compared in one go.
    const tests::GlState before = tests::GlState::Get();
    sheet.Draw(chain, {.settings = settings});
    EXPECT_EQ(tests::GlState::Get().GetDifferences(before), "");
}

TEST_F(Extras, TellWhenTheyHaveNoRoomInOpenGL)
{
    // 2 to the power of 50 points, more than OpenGL can provide a buffer for.
    constexpr std::size_t tooMany = std::size_t{1} << 50;
    EXPECT_THAT([] { const GlPoints points(tooMany, true, GlPoints::Store::OpenGL); },
                tests::Raises(0, u"Failed to create OpenGL buffer objects."));
}

/// What is made for one context has names that mean something else in another.
TEST_F(Extras, AreDrawnInAnyContext)
{
    settings.SetToolAxisEnabled(true);
    // Drawn here first, so that the chain already holds objects of this context when the other one
    // becomes current.
    EXPECT_EQ(ReadTools(), "rrrr.r");
    const platform::GlContext own = platform::GlContext::GetCurrent();
    {
        const tests::HostGlContext host;
        ToolpathSheet other(7, 2, platform::GlContext::GetCurrent());
        other.Draw(chain, {.settings = settings});
        EXPECT_EQ(other.GetColor(Row, 0, 0, 3), Red);
        own.MakeCurrent();
        EXPECT_EQ(ReadTools(), "rrrr.r");
        // The sheet named other is destroyed at the end of this block, before the host, and so in
        // the context that it was made for.
        host.MakeCurrent();
    }
    own.MakeCurrent();
    // Drawing must still work here after the other context is gone.
    EXPECT_EQ(ReadTools(), "rrrr.r");
}

} // namespace
