/*
 * Drives a collision checker through its public calls and compares the reports it sends, as lines
 * of text, with hand-computed ones. A test starts a checker with chosen settings, adds shapes and
 * pairs, moves objects with ObjectChanged and then calls Check, which empties the listener, runs
 * one check and returns what was heard. Boxes are centred on their origin, so two boxes touch when
 * their centres are half the sum of their widths apart, and the expected depths and gaps follow
 * from that. The tests also cover movement between two places, objects that can't be checked,
 * callbacks that alter the checker, and several checkers running in parallel.
 */
#include "shapes.h"

#include <engines/collision/vxCollisionCheckHelper.h>
#include <engines/collision/vxRovCollisionCheckException.h>
#include <engines/collision/vxRovCollisionChecker.h>
#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <cadcam/errors/codes.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxGenericRevolvedTool.h>
#include <cadcam/tools/special/vxSpeedShapeTool.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

#include <functional>
#include <future>
#include <numbers>

namespace
{

using Checker = vxRovCollisionChecker;
using Matrix = Checker::Matrix;
using misc::vxstring;
using testing::ElementsAre;
using testing::IsEmpty;

/// Writes down what it hears: "first*second 0.1-0.2 level 1" for collisions, "first~second 2" for near misses.
class Listener final : public vxRovCollisionCheckerNotificationHandler
{
public:
    void OnCollisionEvent(const vxRovCollisionEvent& event, const std::uint32_t& depthLevel) override
    {
        std::ostringstream line;
        line << event.GetFirstObjectCollidingComponentId().ToAscii() << '*'
             << event.GetSecondObjectCollidingComponentId().ToAscii() << ' ' << event.GetLeftMargin() << '-'
             << event.GetRightMargin() << " level " << depthLevel;
        Hear(line.str());
    }
    void OnProximityEvent(const vxRovProximityEvent& event) override
    {
        std::ostringstream line;
        line << event.GetFirstObjectCollidingComponentId().ToAscii() << '~'
             << event.GetSecondObjectCollidingComponentId().ToAscii() << ' ' << event.GetThreshold();
        Hear(line.str());
    }

    std::vector<std::string> heard;
    // Starts as an empty function because calling a std::function without a target throws.
    std::function<void()> onEvent = [] {};

private:
    void Hear(const std::string& line)
    {
        // The line is stored before the callback runs, so whatever a nested check reports comes
        // after the event that set it off.
        heard.push_back(line);
        onEvent();
    }
};

// Made for designated initializers: a test names just the settings it depends on, and the rest
// stay off or zero.
struct Options
{
    double tolerance = 0;
    std::set<double> depths = {};
    bool isDynamic = false;
    double safetyDistance = 0;
    bool withDetails = false;
};

class CheckerTests : public testing::Test
{
protected:
    void Start(const Options& options)
    {
        // Replaces the checker of an earlier round, along with its objects and pairs, so tests
        // that loop over settings begin each round afresh. The listener is the same one
        // throughout.
        checker = std::make_unique<Checker>(options.tolerance,
                                            options.depths,
                                            options.isDynamic,
                                            true,
                                            options.safetyDistance,
                                            options.withDetails,
                                            vxstring());
        checker->RegisterNotificationHandler(listener, true);
    }

    void AddBox(const vxstring& name, float x, float y, float z) { Add(name, shapes::MakeBox(x, y, z)); }
    // Adding under a name already in use gives that object another shape, which several tests rely
    // on.
    void Add(const vxstring& name, const shapes::Mesh& mesh)
    {
        checker->AddObject(name, misc::MakeAutoPointer<shapes::Mesh>(mesh));
    }

    std::vector<std::string> Check(bool isFresh = false)
    {
        listener->heard.clear();
        const bool found = checker->CheckCollision(isFresh);
        // Near misses are heard too, so the return value has to be true for them as well as for
        // collisions. If the check throws, this line isn't reached and heard keeps what came in
        // before.
        EXPECT_EQ(found, !listener->heard.empty());
        return listener->heard;
    }

    std::unique_ptr<Checker> checker;
    // Held by the fixture and not just by the checker, so the lines can still be read after a
    // callback has destroyed the checker.
    const misc::vxAutoPointer<Listener> listener = misc::MakeAutoPointer<Listener>();
};

Matrix At(float x, float y, float z)
{
    return Matrix::CreateTranslation({x, y, z});
}

// Turns counterclockwise for column vectors: a quarter turn takes (1, 0) to (0, 1).
Matrix TurnedAboutZ(double angle)
{
    Matrix matrix;
    matrix[0] = matrix[5] = static_cast<float>(std::cos(angle));
    matrix[4] = static_cast<float>(std::sin(angle));
    matrix[1] = -matrix[4];
    return matrix;
}

TEST_F(CheckerTests, SortsCollisionsByDepth)
{
    // The tolerance is the first threshold and the depths follow it. The level is the number of
    // thresholds passed, and a right margin of 0 means that no deeper one is left.
    Start({.tolerance = 0.1, .depths = {0.2, 0.3, 1}});
    AddBox(u"table", 100, 100, 10);
    AddBox(u"head", 10, 10, 10);
    checker->AddCollisionPair(u"head", u"table");
    const struct
    {
        float height;
        // Both boxes are 10 high, so the depth is 10 minus the height: 9.95 gives 0.05, which the
        // tolerance swallows, 9.85 gives 0.15, between 0.1 and 0.2, and 5 gives 5, beyond the last
        // threshold.
        std::vector<std::string> heard;
    } cases[] = {{10.01F, {}},
                 {9.95F, {}},
                 {9.85F, {"head*table 0.1-0.2 level 1"}},
                 {9.75F, {"head*table 0.2-0.3 level 2"}},
                 {9.5F, {"head*table 0.3-1 level 3"}},
                 {5, {"head*table 1-0 level 4"}}};
    for (const auto& [height, heard] : cases)
    {
        checker->ObjectChanged(u"head", At(0, 0, height));
        // Without dynamic checking a collision is reported again at each check, whether or not
        // anything has moved. The third call asks for a fresh result, which has to agree with the
        // two before it.
        EXPECT_EQ(Check(), heard) << height;
        EXPECT_EQ(Check(), heard) << "the same at rest, " << height;
        EXPECT_EQ(Check(true), heard) << "and worked out anew, " << height;
    }

    // The head is still 5 deep in the table. A tolerance of 0 isn't counted as a threshold, hence
    // level 0, while 0.5 counts as the first and gives level 1.
    checker->SetCollisionDetectionTolerance(0, {});
    EXPECT_THAT(Check(), ElementsAre("head*table 0-0 level 0"));
    checker->SetCollisionDetectionTolerance(0.5, {});
    EXPECT_THAT(Check(), ElementsAre("head*table 0.5-0 level 1"));
}

TEST_F(CheckerTests, MeasuresHowDeepOpenSurfacesAreInEachOther)
{
    Start({.tolerance = 0.1, .depths = {1}});
    shapes::Mesh tub = shapes::MakeBox(10, 10, 10);
    // Takes off the lid, the triangles with all corners above the middle. Those that reach down to
    // the bottom stay, so the mesh has an open edge and no closed inside.
    std::erase_if(tub.EditTriangles(),
                  [&](const auto& triangle)
                  { return std::ranges::all_of(triangle.points, [&](auto i) { return tub.GetPoints()[i].z > 0; }); });
    Add(u"tub", tub);
    Add(u"other", tub);
    checker->AddCollisionPair(u"tub", u"other");
    const struct
    {
        float x;
        // The tubs are 10 wide and shifted along x, so 9.95 leaves them 0.05 deep, within the
        // tolerance, 9.5 gives 0.5 and 8 gives 2, past the depth of 1.
        std::vector<std::string> heard;
    } cases[] = {{10.1F, {}}, {9.95F, {}}, {9.5F, {"tub*other 0.1-1 level 1"}}, {8, {"tub*other 1-0 level 2"}}};
    for (const auto& [x, heard] : cases)
    {
        checker->ObjectChanged(u"other", At(x, 0, 0));
        EXPECT_EQ(Check(), heard) << x;
    }
}

TEST_F(CheckerTests, ReportsNearMisses)
{
    Start({.tolerance = 0.1, .safetyDistance = 2});
    AddBox(u"table", 100, 100, 10);
    AddBox(u"head", 10, 10, 10);
    AddBox(u"door", 10, 10, 10);
    AddBox(u"lamp", 10, 10, 10);
    // Without a list of its own a pair uses the safety distance of the checker, here 2. The door
    // brings its own distances, in no particular order, and the empty list of the lamp turns near
    // misses off.
    checker->AddCollisionPair(u"table", u"head");
    checker->AddCollisionPair(u"table", u"door", {5, 1, 3});
    checker->AddCollisionPair(u"table", u"lamp", {});
    const auto placeAt = [&](float gap)
    {
        for (const char16_t* const name : {u"head", u"door", u"lamp"})
            checker->ObjectChanged(name, At(0, 0, 10 + gap));
    };
    placeAt(6);
    EXPECT_THAT(Check(), IsEmpty());
    // The smallest distance that still covers the gap is the one reported: 2.5 is within 3 and 5
    // but not within 1, so the door says 3. The head's 2 is too short.
    placeAt(2.5F);
    EXPECT_THAT(Check(), ElementsAre("table~door 3"));
    placeAt(0.5F);
    EXPECT_THAT(Check(), ElementsAre("table~head 2", "table~door 1"));
    placeAt(-0.05F); // within the tolerance
    EXPECT_THAT(Check(), ElementsAre("table~head 2", "table~door 1"));
    // A collision takes the place of the near miss of its pair, and the lamp, silent until now, is
    // reported like the others.
    placeAt(-1);
    EXPECT_THAT(Check(),
                ElementsAre("table*head 0.1-0 level 1", "table*door 0.1-0 level 1", "table*lamp 0.1-0 level 1"));
}

// The shank, 12 wide, sticks out beyond the cutting part, 10 wide, so a wall coming from the side
// meets the shank first. The holder is 50 wide and sits higher up.
Checker::Tool MakeMill()
{
    using namespace cadcam;
    using measures::vxUnitsFactory;
    return misc::MakeAutoPointer<vxEndMill>(
        MillBody{.diameter = 10,
                 .fluteLength = 20,
                 .shoulderLength = 40,
                 .holder = vxHolderDefinition(50, 30, vxUnitsFactory::Metric),
                 .arbor = vxArborDefinition(14, 10, vxUnitsFactory::Metric),
                 .units = vxUnitsFactory::Metric,
                 .shoulder = vxShoulderDefinitionExtender(12, 20, vxUnitsFactory::Metric)});
}

TEST_F(CheckerTests, TellsThePartsOfToolsApart)
{
    for (const bool withDetails : {false, true})
    {
        // Without details the tool answers as one component under its own name. With them each
        // part is reported by itself, with the part's name added.
        Start({.withDetails = withDetails});
        checker->AddObject(u"mill", MakeMill(), 0.1);
        AddBox(u"wall", 10, 100, 100); // reaches up to the shank
        checker->AddCollisionPair(u"mill", u"wall");
        EXPECT_TRUE(checker->IsTool(u"mill"));
        EXPECT_FALSE(checker->IsTool(u"wall"));

        checker->ObjectChanged(u"wall", At(11.5F, 0, -14)); // 1.5 from the cutting part, 0.5 from the shank
        EXPECT_THAT(Check(), IsEmpty());
        // The near face of the wall is at 10.5 - 5 = 5.5: inside the shank's radius of 6 but still
        // clear of the flutes' radius of 5. At 9.5 the face is at 4.5 and cuts into both, which
        // makes two lines with details and one without.
        checker->ObjectChanged(u"wall", At(10.5F, 0, -14));
        EXPECT_THAT(Check(),
                    withDetails ? ElementsAre("mill Shaft Part*wall 0-0 level 0")
                                : ElementsAre("mill*wall 0-0 level 0"));
        checker->ObjectChanged(u"wall", At(9.5F, 0, -14));
        if (withDetails)
            EXPECT_THAT(Check(), ElementsAre("mill Flute Part*wall 0-0 level 0", "mill Shaft Part*wall 0-0 level 0"));
        else
            EXPECT_THAT(Check(), ElementsAre("mill*wall 0-0 level 0"));

        // Each part has its own distance then, and the cutting part none.
        checker->SetToolPartSafetyDistances(misc::MakeAutoPointer<ToolPartSafetyDistances>(
            ToolPartSafetyDistances{.holder = 2, .arbor = 0, .shaft = 0.5}));
        // The face is now at 6.25, which is 0.25 from the shank and within its 0.5. At 11.75 the
        // gap grows to 0.75 and nothing is heard.
        checker->ObjectChanged(u"wall", At(11.25F, 0, -14));
        EXPECT_THAT(Check(), withDetails ? ElementsAre("mill Shaft Part~wall 0.5") : ElementsAre("mill~wall 0.5"));
        checker->ObjectChanged(u"wall", At(11.75F, 0, -14));
        EXPECT_THAT(Check(), IsEmpty());
        // Raised to 50, the wall reaches from 0 to 100 and passes the holder. Its face at 26 is 1
        // from the holder's radius of 25, within the distance of 2.
        checker->ObjectChanged(u"wall", At(31, 0, 50));
        EXPECT_THAT(Check(), withDetails ? ElementsAre("mill Holder Part~wall 2") : ElementsAre("mill~wall 2"));
    }
}

TEST_F(CheckerTests, DoesntCheckToolsWithoutABodyInSilence)
{
    Start({});
    AddBox(u"wall", 10, 10, 10);
    checker->AddObject(u"tool", MakeMill(), 0.1);
    checker->AddCollisionPair(u"tool", u"wall");
    const cadcam::vxSpeedShapeTool flat(cadcam::vxHolderDefinition(measures::vxUnitsFactory::Metric),
                                        cadcam::vxArborDefinition(measures::vxUnitsFactory::Metric),
                                        {.A = 10, .D = 5, .G = 20},
                                        measures::vxUnitsFactory::Metric);
    // The failed call doesn't leave the earlier mill in place. The tool stays known but has no
    // shape, and as long as it is enabled each check throws instead of passing its pair over.
    EXPECT_THAT([&] { checker->AddObject(u"tool", flat.Copy(), 0.1); }, tests::Raises(2179));
    EXPECT_THAT([&] { checker->CheckCollision(false); }, tests::Raises<vxRovCollisionCheckException>(191));
    checker->EnableObject(u"tool", false);
    EXPECT_THAT(Check(), IsEmpty());
    // A new shape doesn't switch the object on again, so that takes a call of its own.
    checker->AddObject(u"tool", MakeMill(), 0.1);
    checker->EnableObject(u"tool", true);
    EXPECT_THAT(Check(), ElementsAre("tool*wall 0-0 level 0"));

    // A revolved tool with an empty shaft fails in the same way as the flat one, here after a
    // shape that had worked.
    const cadcam::vxToolShaft shaft;
    const cadcam::vxGenericRevolvedTool nothing(cadcam::vxHolderDefinition(measures::vxUnitsFactory::Metric),
                                                cadcam::vxArborDefinition(measures::vxUnitsFactory::Metric),
                                                shaft,
                                                measures::vxUnitsFactory::Metric);
    EXPECT_THAT([&] { checker->AddObject(u"tool", nothing.Copy(), 0.1); }, tests::Raises(2179));
    EXPECT_THAT([&] { checker->CheckCollision(false); }, tests::Raises<vxRovCollisionCheckException>(191));
    Matrix longer;
    // Doubles the x axis, so the matrix changes the shape and not just the place.
    longer[0] = 2;
    checker->ObjectChanged(u"tool", longer); // doesn't bring back what it was
    EXPECT_THAT([&] { checker->CheckCollision(false); }, tests::Raises<vxRovCollisionCheckException>(191));
}

TEST_F(CheckerTests, ConvertsToolsToTheUnitsOfTheMachine)
{
    const Checker::Tool mill = MakeMill();
    // The size is kept and only its unit changes. Read as plain numbers, the radius would be about
    // 0.2 and the wall's face at 4.5 would miss it; converted to 5 it is hit, and the face at 5.5
    // is clear.
    mill->SetUnits(measures::vxUnitsFactory::Inch); // still 10 mm wide
    // The tool may arrive before or after the first mesh, and the conversion mustn't depend on
    // which comes first.
    for (const bool isToolFirst : {false, true})
    {
        Start({});
        if (isToolFirst)
            checker->AddObject(u"mill", mill, 0.01);
        AddBox(u"wall", 10, 10, 10);
        if (!isToolFirst)
            checker->AddObject(u"mill", mill, 0.01);
        checker->AddCollisionPair(u"mill", u"wall");
        checker->ObjectChanged(u"wall", At(9.5F, 0, 5));
        EXPECT_THAT(Check(), ElementsAre("mill*wall 0-0 level 0"));
        checker->ObjectChanged(u"wall", At(10.5F, 0, 5));
        EXPECT_THAT(Check(), IsEmpty());
    }
}

TEST_F(CheckerTests, WaitsForObjectsButLeavesNoPairOut)
{
    Start({});
    // Pairs may name objects that are added later.
    checker->AddCollisionPair(u"late", u"early");
    checker->AddCollisionPair(u"early", u"other");
    AddBox(u"early", 1, 1, 1);
    AddBox(u"other", 1, 1, 1);
    // Moving or switching an unknown object is accepted but doesn't add it.
    checker->ObjectChanged(u"unknown", At(1, 2, 3));
    checker->EnableObject(u"unknown", false);
    EXPECT_FALSE(checker->IsObjectAdded(u"unknown"));

    // The exception comes after the remaining pairs have been gone through, so one missing object
    // doesn't hide the collisions of others. This calls the checker directly because heard is
    // looked at after the throw.
    EXPECT_THAT([&] { checker->CheckCollision(false); }, tests::Raises<vxCollisionCheckFormatException>(191));
    EXPECT_THAT(listener->heard, ElementsAre("early*other 0-0 level 0")) << "the other pairs have been checked";
    AddBox(u"late", 1, 1, 1);
    EXPECT_THAT(Check(), ElementsAre("late*early 0-0 level 0", "early*other 0-0 level 0"));

    Matrix flat;
    // Squashes the x axis, and an object placed like that can't be checked. A proper matrix
    // afterwards is enough to recover, without adding the shape again.
    flat[0] = 0;
    checker->ObjectChanged(u"late", flat);
    EXPECT_THAT([&] { checker->CheckCollision(false); }, tests::Raises<vxRovCollisionCheckException>(191));
    checker->ObjectChanged(u"late", At(5, 0, 0));
    EXPECT_THAT(Check(), ElementsAre("early*other 0-0 level 0"));
    // A default-constructed mesh pointer leaves the object known but with nothing to hit, so the
    // check is silent. That differs from an object never added, which makes it throw.
    checker->AddObject(u"other", Checker::Mesh());
    EXPECT_THAT(Check(), IsEmpty());
}

TEST_F(CheckerTests, KeepsPairsPlaceAndSwitchOfAnObjectThatGetsAnotherShape)
{
    Start({});
    AddBox(u"a", 1, 1, 1);
    AddBox(u"b", 1, 1, 1);
    checker->AddCollisionPair(u"a", u"b");
    checker->ObjectChanged(u"b", At(5, 0, 0));
    EXPECT_THAT(Check(), IsEmpty());
    // From its kept place at 5 the wider box begins at 5 - 4.75 = 0.25, inside the edge of a at
    // 0.5. The 9.8 wide one below would begin at 0.1 and hit as well, were b not switched off.
    AddBox(u"b", 9.5F, 1, 1);
    EXPECT_THAT(Check(), ElementsAre("a*b 0-0 level 0"));
    checker->EnableObject(u"b", false);
    AddBox(u"b", 9.8F, 1, 1);
    EXPECT_FALSE(checker->IsObjectEnabled(u"b"));
    EXPECT_THAT(Check(), IsEmpty());
}

TEST_F(CheckerTests, KnowsPairsInEitherOrder)
{
    Start({});
    for (const char16_t* const name : {u"a", u"b", u"c", u"d"})
        AddBox(name, 1, 1, 1);
    checker->AddCollisionPair(u"a", u"b");
    checker->AddCollisionPair(u"c", u"a");
    checker->AddCollisionPair(u"c", u"d");
    // An object paired with itself never shows up in the reports.
    checker->AddCollisionPair(u"a", u"a");
    checker->AddCollisionPair(u"b", u"a"); // takes the place of the first
    // Pairs are reported in the order they were added. The replacement goes to the end and brings
    // its own order of names.
    EXPECT_THAT(Check(), ElementsAre("c*a 0-0 level 0", "c*d 0-0 level 0", "b*a 0-0 level 0"));
    checker->EnableCollisionPair(u"a", u"b", false);
    // There is no such pair, and switching it off changes nothing.
    checker->EnableCollisionPair(u"d", u"b", false);
    EXPECT_THAT(Check(), ElementsAre("c*a 0-0 level 0", "c*d 0-0 level 0"));
    checker->RemoveCollisionPair(u"d", u"c");
    // Returns the removed pairs with their names in the order they were added, including the one
    // that is switched off.
    EXPECT_THAT(checker->RemoveCollisionPairsInvolvingGivenObject(u"a"),
                ElementsAre(Checker::NamePair(u"c", u"a"), Checker::NamePair(u"b", u"a")));
    EXPECT_THAT(Check(), IsEmpty());
    checker->AddCollisionPair(u"c", u"d");
    // The pair goes with the object; had it stayed, the check would throw for the missing name.
    checker->RemoveObject(u"d");
    EXPECT_THAT(Check(), IsEmpty());
}

TEST_F(CheckerTests, LooksAtTheWholeWayOnce)
{
    Start({.tolerance = 0.1, .isDynamic = true});
    AddBox(u"tool", 2, 2, 2);
    AddBox(u"plate", 1, 50, 50);
    AddBox(u"screen", 1, 50, 50);
    checker->AddCollisionPair(u"tool", u"plate");
    // Whether a pair is followed along the way is settled when it is added. The plate's pair stays
    // dynamic, while the screen's pair looks at the final places alone and so misses a tool that
    // has passed through.
    checker->SetDynamicCollisionEnabled(false);
    checker->AddCollisionPair(u"tool", u"screen");
    checker->ObjectChanged(u"plate", At(50, 0, 0));
    checker->ObjectChanged(u"screen", At(50, 0, 0));
    // Two matrices describe a movement from one place to the other; a single one puts the object
    // down with no way between.
    checker->ObjectChanged(u"tool", At(0, 0, 0), At(100, 0, 0));
    EXPECT_THAT(Check(), ElementsAre("tool*plate 0.1-0 level 1"));
    EXPECT_THAT(Check(), IsEmpty()) << "it stands behind the plate now";
    checker->ObjectChanged(u"tool", At(0, 0, 0));
    EXPECT_THAT(Check(), IsEmpty()) << "it was put there";

    // Around the plate, told in pieces, and once more than needed.
    checker->ObjectChanged(u"tool", At(0, 0, 0), At(0, 0, 30));
    checker->ObjectChanged(u"tool", At(0, 0, 30), At(100, 0, 30));
    checker->ObjectChanged(u"tool", At(0, 0, 30), At(100, 0, 30));
    checker->ObjectChanged(u"tool", At(100, 0, 30), At(100, 0, 0));
    EXPECT_THAT(Check(), IsEmpty());

    // Both move, so that they meet only in the second piece.
    checker->ObjectChanged(u"tool", At(100, 0, 0), At(100, 40, 0));
    checker->ObjectChanged(u"plate", At(50, 0, 0), At(50, 0, 1));
    checker->ObjectChanged(u"tool", At(100, 40, 0), At(40, 40, 0));
    checker->ObjectChanged(u"plate", At(50, 0, 1), At(50, 20, 0));
    EXPECT_THAT(Check(), ElementsAre("tool*plate 0.1-0 level 1"));
}

TEST_F(CheckerTests, FindsWhatWasInsideForAWhile)
{
    for (const double tolerance : {0.0, 0.1})
    {
        Start({.tolerance = tolerance, .isDynamic = true});
        AddBox(u"block", 20, 20, 20);
        AddBox(u"tool", 2, 2, 2);
        checker->AddCollisionPair(u"block", u"tool");
        checker->ObjectChanged(u"tool", At(50, 0, 0));
        EXPECT_THAT(Check(), IsEmpty());
        // The tool reaches from -1 to 4 while the block's faces are at 10, so no surfaces cross on
        // the way. It has to be found by being inside, although it is far off when the check runs.
        checker->ObjectChanged(u"tool", At(0, 0, 0), At(3, 0, 0));
        checker->ObjectChanged(u"tool", At(50, 0, 0));
        EXPECT_EQ(Check().size(), 1U) << "put away at the end, " << tolerance;
        EXPECT_THAT(Check(), IsEmpty());
        checker->ObjectChanged(u"tool", At(0, 0, 0), At(3, 0, 0));
        // This piece starts where the last one didn't end. The earlier stay inside must still
        // count.
        checker->ObjectChanged(u"tool", At(50, 0, 0), At(51, 0, 0));
        EXPECT_EQ(Check().size(), 1U) << "moved on from elsewhere, " << tolerance;
    }
}

TEST_F(CheckerTests, LooksWhereObjectsArePutAfterTheyHaveMoved)
{
    for (const double tolerance : {0.0, 0.1})
    {
        Start({.tolerance = tolerance, .isDynamic = true, .safetyDistance = 1});
        AddBox(u"a", 10, 10, 10);
        AddBox(u"b", 10, 10, 10);
        checker->AddCollisionPair(u"a", u"b");
        checker->ObjectChanged(u"b", At(50, 0, 0), At(60, 0, 0));
        // Put down after a movement, so the final place must be looked at besides the way. The gap
        // there is 10.5 - 10 = 0.5, within the safety distance of 1.
        checker->ObjectChanged(u"b", At(10.5F, 0, 0));
        EXPECT_THAT(Check(), ElementsAre("a~b 1"));
        checker->ObjectChanged(u"b", At(50, 0, 0), At(60, 0, 0));
        checker->ObjectChanged(u"b", At(8, 0, 0));
        // The rest of the line depends on the tolerance: level 0 without one and level 1 with it.
        EXPECT_THAT(Check(), ElementsAre(testing::StartsWith("a*b"))) << tolerance;
    }
}

/// Nobody can tell what was on a way from nowhere. But the object stands somewhere again.
TEST_F(CheckerTests, FindsObjectsAgainThatWereNowhere)
{
    Start({.isDynamic = true});
    AddBox(u"table", 10, 10, 10);
    AddBox(u"head", 10, 10, 10);
    checker->AddCollisionPair(u"table", u"head");
    const Matrix nowhere = At(std::numeric_limits<float>::quiet_NaN(), 0, 0);
    checker->ObjectChanged(u"head", At(50, 0, 0), nowhere);
    checker->ObjectChanged(u"head", nowhere, At(5, 0, 0));
    // The failed check uses up the way. The next one looks at the head's last place, 5, where the
    // two boxes of width 10 overlap.
    EXPECT_THROW(Check(), misc::vxException);
    EXPECT_THAT(Check(), ElementsAre("table*head 0-0 level 0"));
}

TEST_F(CheckerTests, MovesTheShapeThatTheObjectHasInTheEnd)
{
    Start({.isDynamic = true});
    AddBox(u"arm", 1, 1, 1);
    AddBox(u"post", 1, 1, 1);
    checker->AddCollisionPair(u"arm", u"post");
    checker->ObjectChanged(u"post", At(20, 20, 0));
    EXPECT_THAT(Check(), IsEmpty());
    checker->ObjectChanged(u"arm", At(0, 0, 0), TurnedAboutZ(std::numbers::pi / 2));
    // The longer shape arrives after the movement but is the one that gets swept. Its tip is 30
    // from the centre and passes the post, about 28.3 away, halfway through the turn. Neither the
    // small box nor the start or end place would touch it.
    AddBox(u"arm", 60, 1, 1);
    EXPECT_THAT(Check(), ElementsAre("arm*post 0-0 level 0"));
}

TEST_F(CheckerTests, FindsWhatComesBackFromFarAway)
{
    Start({});
    AddBox(u"a", 1, 1, 1);
    AddBox(u"b", 1, 1, 1);
    checker->AddCollisionPair(u"a", u"b");
    for (const float far : {1e7F, 1e12F, 1e15F, 1e25F})
    {
        SCOPED_TRACE(far);
        checker->ObjectChanged(u"b", At(far, 0, 0));
        // Up to 1e12 a place is just far away; at 1e15 and beyond the check refuses it. Either way
        // the object must be found precisely once it is back.
        if (far <= 1e12F)
            EXPECT_THAT(Check(), IsEmpty());
        else
            EXPECT_THAT([&] { checker->CheckCollision(false); }, tests::Raises<vxRovCollisionCheckException>(191));
        // Creeps up in steps of 0.0001 to a gap of 0.00005, where any slack left over from the far
        // place would show as a false hit. ASSERT ends the test at the first failure instead of
        // repeating it for each step.
        for (int step = 0; step < 100; ++step)
        {
            checker->ObjectChanged(u"b", At(1.00995F - 0.0001F * static_cast<float>(step), 0, 0));
            ASSERT_THAT(Check(), IsEmpty()) << step;
        }
        checker->ObjectChanged(u"b", At(0.99995F, 0, 0));
        EXPECT_THAT(Check(), ElementsAre("a*b 0-0 level 0"));
    }
    // The shape is turned down when it is added, and b is then left without one, so the check
    // throws.
    EXPECT_THAT([&] { AddBox(u"b", 1e20F, 1, 1); }, tests::Raises(cadcam::codes::InfiniteCoordinates));
    EXPECT_THAT([&] { checker->CheckCollision(false); }, tests::Raises<vxRovCollisionCheckException>(191));
}

TEST_F(CheckerTests, TakesStretchedAndMirroredObjects)
{
    Start({});
    AddBox(u"bar", 1, 1, 1);
    Add(u"peg", shapes::Move(shapes::MakeBox(1, 1, 1), 10, 0, 0));
    AddBox(u"stop", 1, 1, 1);
    checker->AddCollisionPair(u"bar", u"stop");
    checker->AddCollisionPair(u"peg", u"stop");
    checker->ObjectChanged(u"stop", At(-10, 0, 0));
    EXPECT_THAT(Check(), IsEmpty());
    Matrix longer;
    // Stretched 21 times, the bar reaches to -10.5 and covers the stop, which spans -10.5 to -9.5.
    longer[0] = 21;
    checker->ObjectChanged(u"bar", longer);
    EXPECT_THAT(Check(), ElementsAre("bar*stop 0-0 level 0"));
    // Stretches first and turns afterwards, which swings the bar almost onto the y axis and away
    // from the stop.
    checker->ObjectChanged(u"bar", Matrix::Multiply(TurnedAboutZ(1.5), longer));
    Matrix mirror;
    mirror[0] = -1;
    // The peg's mesh lies at x = 10 away from its own origin, so the mirror takes it to -10, where
    // the stop is.
    checker->ObjectChanged(u"peg", mirror);
    EXPECT_THAT(Check(), ElementsAre("peg*stop 0-0 level 0"));
}

TEST_F(CheckerTests, LetsHandlersDoAnything)
{
    for (const bool deletesIt : {false, true})
    {
        Start({});
        for (const char16_t* const name : {u"a", u"b", u"c"})
            AddBox(name, 1, 1, 1);
        checker->AddCollisionPair(u"a", u"b");
        checker->AddCollisionPair(u"b", u"c");
        listener->heard.clear();
        bool isFirst = true;
        listener->onEvent = [&]
        {
            // The nested check reports events as well, which call this function again; the flag
            // keeps that from going on without end.
            if (!std::exchange(isFirst, false))
                return;
            checker->RemoveObject(u"a");
            // With a gone, this check has just b and c left to report, before the outer check gets
            // on to its second pair.
            checker->CheckCollision(true);
            checker->Reset();
            checker->RegisterNotificationHandler(listener, true);
            if (deletesIt)
                checker.reset();
        };
        EXPECT_TRUE(checker->CheckCollision(false));
        // The callback refers to variables of this round, so it has to be replaced before they go
        // out of scope.
        listener->onEvent = [] {};
        // The middle line comes from the nested check and the last one from the outer check, which
        // still delivers what it had to report although the checker has since been reset or even
        // destroyed.
        EXPECT_THAT(listener->heard, ElementsAre("a*b 0-0 level 0", "b*c 0-0 level 0", "b*c 0-0 level 0"));
    }
}

TEST_F(CheckerTests, KeepsSettingsWhenItForgetsEverything)
{
    Start({.tolerance = 0.1, .depths = {0.2}, .isDynamic = true, .safetyDistance = 3});
    AddBox(u"a", 1, 1, 1);
    AddBox(u"b", 1, 1, 1);
    checker->AddCollisionPair(u"a", u"b");
    checker->Reset();
    // Objects and pairs are both forgotten. A pair left behind would make this check throw for its
    // missing objects.
    EXPECT_THAT(Check(), IsEmpty());
    EXPECT_FALSE(checker->IsObjectAdded(u"a"));
    EXPECT_EQ(checker->GetCollisionDetectionTolerance(), 0.1);
    EXPECT_THAT(checker->GetAdditionalDepthThresholds(), ElementsAre(0.2));
    EXPECT_TRUE(checker->IsDynamicCollisionEnabled());
    EXPECT_EQ(checker->GetSafetyDistance(), 3);
    AddBox(u"a", 1, 1, 1);
    AddBox(u"b", 1, 1, 1);
    checker->AddCollisionPair(u"a", u"b");
    // The listener hasn't been registered again, so this line also shows that Reset keeps the
    // handlers. Both boxes stand at the origin, deeper in each other than 0.2, the second
    // threshold.
    EXPECT_THAT(Check(), ElementsAre("a*b 0.2-0 level 2"));
}

/// All that a machine of random parts has to report while it moves.
std::vector<std::string> RunMachine(const std::vector<Checker::Mesh>& parts)
{
    Checker checker(0.01, {0.02, 0.1}, true, true, 0.2, false, vxstring());
    const auto listener = misc::MakeAutoPointer<Listener>();
    checker.RegisterNotificationHandler(listener, true);
    std::vector<vxstring> names;
    for (const Checker::Mesh& part : parts)
    {
        names.emplace_back(std::to_string(names.size()));
        checker.AddObject(names.back(), part);
        // Pairs each new part with all earlier ones, which makes 15 pairs for 6 parts.
        for (std::size_t i = 0; i + 1 < names.size(); ++i)
            checker.AddCollisionPair(names[i], names.back());
    }
    // The fixed seed gives each run the same movements. C++ leaves the order in which the
    // arguments below are evaluated open, so the reports are compared with another run and not
    // with a written list.
    shapes::Random random(7);
    const auto getNumber = [&] { return static_cast<float>(shapes::GetRandom(random, -2, 2)); };
    std::vector<Matrix> places(parts.size());
    for (int step = 0; step < 30; ++step)
    {
        for (std::size_t i = 0; i < parts.size(); ++i)
        {
            const Matrix next = Matrix::Multiply(At(getNumber(), getNumber(), getNumber()), TurnedAboutZ(getNumber()));
            checker.ObjectChanged(names[i], places[i], next);
            // The next movement starts where this one ended, so the steps form one unbroken way.
            places[i] = next;
        }
        checker.CheckCollision(false);
    }
    return listener->heard;
}

TEST(CheckersTests, WorkSideBySide)
{
    shapes::Random random(1);
    std::vector<Checker::Mesh> parts;
    for (int i = 0; i < 6; ++i)
        parts.push_back(misc::MakeAutoPointer<shapes::Mesh>(shapes::MakeRandom(random)));
    std::vector<std::future<std::vector<std::string>>> results;
    // The launch policy forces a thread of its own for each run. The copied vectors hold pointers
    // to the same meshes, so the checkers read shared shapes at the same time.
    for (int i = 0; i < 4; ++i)
        results.push_back(std::async(std::launch::async, RunMachine, parts));
    // Runs on the test's own thread while the others may still be busy.
    const std::vector<std::string> expected = RunMachine(parts);
    // Makes sure that there is something to compare, since empty lists would be equal too.
    EXPECT_GT(expected.size(), 100U);
    for (auto& result : results)
        EXPECT_EQ(result.get(), expected);
}

} // namespace
