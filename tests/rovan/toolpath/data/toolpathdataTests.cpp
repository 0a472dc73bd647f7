/*
 * Checks toolpath data from single operations up to text files. Small helpers build operations
 * whose points lie one unit apart along x, so expected values can be counted by hand. The first
 * tests set and read the maps of one operation, where an entry holds from its point until the next
 * entry. Later ones gather operations in a graphic, walk over it with an accessor, write and read
 * coloured lines, and copy collision marks between graphics. The tests of text files work in a
 * temporary folder owned by a local variable.
 */
#include <rovan/toolpath/data/copycollisioninfo.h>
#include <rovan/toolpath/data/vxEASCIIParser.h>
#include <rovan/toolpath/data/vxExtendedASCIIWriter.h>
#include <rovan/toolpath/data/vxToolpathGraphicAccessor.h>

#include <misc/core/vxRangeException.h>
#include <misc/core/vxmiscException.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <random>
#include <stdexcept>

namespace
{

using Graphic = rovan::vxToolPathGraphic<float>;
using Accessor = rovan::vxToolpathGraphicAccessor<float>;
using OpKeeper = Graphic::OpKeeper;
using Point = OpKeeper::Point;
using Colors = std::map<std::size_t, char>;
using Place = std::pair<std::size_t, std::size_t>;

constexpr auto Metric = measures::vxUnitsFactory::Metric;
constexpr auto Inch = measures::vxUnitsFactory::Inch;

misc::vxColor GetColor(char letter)
{
    // A letter other than r, g or b gives black, since each channel is compared by itself.
    return {letter == 'r' ? 1.0F : 0.0F, letter == 'g' ? 1.0F : 0.0F, letter == 'b' ? 1.0F : 0.0F};
}

/// Points along x, from the first number on.
OpKeeper MakeKeeper(std::size_t pointCount, float first = 1)
{
    // With the default start, three points get x = 1, 2 and 3, so the largest x equals the number
    // of points.
    OpKeeper keeper;
    for (std::size_t index = 0; index < pointCount; ++index)
        keeper.GetPointsPtr()->push_back({first + static_cast<float>(index), 0, 0});
    return keeper;
}

Colors GetColors(const OpKeeper& keeper)
{
    Colors colors;
    // Entries are starts of runs, not points, so the result shows how the map is cut up. Whatever
    // is neither red nor green comes out as 'b'.
    for (const auto& [index, color] : *keeper.GetColorMapPtr())
        colors[index] = color.color == GetColor('r') ? 'r' : color.color == GetColor('g') ? 'g' : 'b';
    return colors;
}

// Setting point 10, which starts a run, turns it alone green: the blue run begins anew at 11.
// Setting point 5, inside the run from 0, splits that run, so 5 to 9 turn green and no entry
// brings red back at 6.
TEST(vxToolpathGraphicOpKeeper, SetsTheColorOfOnePointOrOfARun)
{
    const struct
    {
        std::size_t pointCount;
        Colors before;
        std::size_t index;
        // False doesn't mean an unchanged map: index 25 of 20 points leaves it alone, but point 10
        // with a run of its own, and index 0 without points, get their green entry and still give
        // false.
        bool result;
        Colors after;
    } cases[] = {
        {20, {{0, 'r'}, {10, 'b'}}, 10, true, {{0, 'r'}, {10, 'g'}, {11, 'b'}}},
        {20, {{0, 'r'}, {10, 'b'}}, 5, true, {{0, 'r'}, {5, 'g'}, {10, 'b'}}},
        {20, {{0, 'r'}, {10, 'b'}}, 25, false, {{0, 'r'}, {10, 'b'}}},
        {20, {{0, 'r'}, {10, 'b'}, {11, 'r'}}, 10, false, {{0, 'r'}, {10, 'g'}, {11, 'r'}}},
        {20, {{0, 'r'}}, 0, true, {{0, 'g'}, {1, 'r'}}},
        {2, {{0, 'r'}}, 0, true, {{0, 'g'}}},
        {20, {}, 3, true, {{3, 'g'}}},
        {0, {}, 0, false, {{0, 'g'}}},
    };
    for (const auto& each : cases)
    {
        OpKeeper keeper = MakeKeeper(each.pointCount);
        for (const auto& [index, letter] : each.before)
            (*keeper.GetColorMapPtr())[index] = {GetColor(letter)};
        EXPECT_EQ(keeper.SetColor(each.index, GetColor('g')), each.result);
        EXPECT_EQ(GetColors(keeper), each.after);
    }
}

TEST(vxToolpathGraphicOpKeeper, AnswersWhatHoldsAtAPoint)
{
    // With empty maps, the feed type, move type and extra point fall back to a neutral value,
    // whereas the colour has none and throws.
    OpKeeper keeper = MakeKeeper(12);
    EXPECT_EQ(keeper.GetFeedType(0), OpKeeper::FeedType::Undefined);
    EXPECT_EQ(keeper.GetMoveType(0), OpKeeper::TYPE_UNDEFINED);
    EXPECT_EQ(keeper.GetExtraPoint(0), keeper.GetNullExtraObject());
    EXPECT_THAT([&] { (void)keeper.GetColor(0); }, tests::Raises(0, u"GetColor could not retrieve valid value."));

    *keeper.GetFeedMapPtr() = {{5, OpKeeper::FeedType::Feed}, {9, OpKeeper::FeedType::Rapid}};
    *keeper.GetExtraSegmentMapPtr() = {{3, {2, 2, true}}};
    // Point 4 lies before the first entry and so has no feed type; 8 still belongs to the run from
    // 5, and 11 to the run from 9.
    EXPECT_EQ(keeper.GetFeedType(4), OpKeeper::FeedType::Undefined);
    EXPECT_EQ(keeper.GetFeedType(8), OpKeeper::FeedType::Feed);
    EXPECT_EQ(keeper.GetFeedType(11), OpKeeper::FeedType::Rapid);
    EXPECT_EQ(keeper.GetExtraSegment(7).size, 2);
    EXPECT_THAT([&] { (void)keeper.GetExtraSegment(2); },
                tests::Raises(0, u"GetExtraSegment could not retrieve a valid value!"));
    // The last of the 12 points is 11. An index behind it gives a point of huge negative
    // coordinates instead of an exception.
    EXPECT_EQ(keeper.GetPoint(12), (Point{-3e38F, -3e38F, -3e38F}));
}

// The simulation marks one point after the other, jumps back, and goes on.
TEST(vxToolpathGraphicOpKeeper, MarksSinglePointsAsAPlainListWould)
{
    constexpr std::size_t PointCount = 40;
    using Type = OpKeeper::ObjectInterferenceType;
    // The fixed seed gives the same sequence in each run, so a failure can be repeated.
    std::mt19937 random(5);
    for (int programme = 0; programme < 200; ++programme)
    {
        OpKeeper keeper = MakeKeeper(PointCount);
        // Marking needs a map that already has entries; on an empty one it throws. Hence the next
        // line puts in the first and the last point.
        EXPECT_THAT([&] { keeper.SetObjectInterferenceType(0, Type::Free); }, tests::Raises(0));
        *keeper.GetObjectInterferenceMapPtr() = {{0, Type::Unchecked}, {PointCount - 1, Type::Unchecked}};
        // The model to compare with: one value per point, without runs.
        std::vector<Type> plain(PointCount, Type::Unchecked);
        std::size_t index = 0;
        for (int step = 0; step < 100; ++step)
        {
            // About one step in ten jumps anywhere; the others go to the next point and wrap from
            // 39 to 0.
            index = random() % 10 == 0 ? random() % PointCount : (index + 1) % PointCount;
            // The remainder is taken first and then divided: 0 to 5 give 0, while 6 and 7 give 1.
            // So the value is 3 three times out of four, and otherwise 4.
            plain[index] = static_cast<Type>(3 + random() % 8 / 6);
            ASSERT_TRUE(keeper.SetObjectInterferenceType(index, plain[index]));
            // Looks at every point after each step, because splitting or joining runs may spoil a
            // neighbour of the point that was set.
            for (std::size_t point = 0; point < PointCount; ++point)
                ASSERT_EQ(keeper.GetObjectInterferenceType(point), plain[point]) << point << " after " << index;
        }
        // Marking the whole operation alike must melt the runs together again; otherwise the map
        // would keep growing with use.
        for (std::size_t point = 0; point < PointCount; ++point)
            keeper.SetObjectInterferenceType(point, Type::Free);
        EXPECT_LE(keeper.GetObjectInterferenceMapPtr()->size(), 2);
        EXPECT_FALSE(keeper.SetObjectInterferenceType(PointCount, Type::Free));
    }
}

// A copy of an operation refers to the same points but has its own colour map. The point added
// through the copy is therefore counted in the original, 2 + 1 = 3, while the original stays red
// at point 0.
TEST(vxToolpathGraphicOpKeeper, SharesPointsAndHasMapsOfItsOwn)
{
    OpKeeper keeper = MakeKeeper(2);
    keeper.SetColor(0, GetColor('r'));
    OpKeeper copy = keeper;
    copy.GetPointsPtr()->push_back({});
    copy.SetColor(0, GetColor('b'));
    EXPECT_EQ(keeper.GetPointsPtr()->size(), 3);
    EXPECT_EQ(keeper.GetColor(0), GetColor('r'));
}

TEST(vxToolPathGraphic, RefusesOperationsThatSpeakOfMissingPoints)
{
    Graphic graphic(Metric);
    OpKeeper keeper = MakeKeeper(3);
    // Points are numbered 0 to 2, so an entry at 3 belongs to no point.
    keeper.GetMoveMapPtr()->emplace(3, OpKeeper::CONTOUR_MOVE);
    EXPECT_FALSE(graphic.AddOperation(keeper));
    keeper.GetMoveMapPtr()->clear();
    // Two tool axes for three points don't match. The move map was cleared before, so this alone
    // is the reason for the refusal.
    keeper.GetToolAxVecPtr()->resize(2);
    EXPECT_FALSE(graphic.AddOperation(keeper));
    // A refused operation leaves no trace: no points counted, no box begun, and nothing at index
    // 0.
    EXPECT_EQ(graphic.GetPointsCounter(), 0);
    EXPECT_FALSE(graphic.GetBoundingBox()->IsInitialized());
    EXPECT_THROW((void)graphic.GetOperationByIndex(0), std::out_of_range);

    keeper.GetToolAxVecPtr()->resize(3);
    EXPECT_TRUE(graphic.AddOperation(keeper));
    EXPECT_EQ(graphic.GetBoundingBox()->max, (Point{3, 0, 0}));
}

// Both operations refer to the same points, so a change of units has to scale them once: x = 2
// inches becomes 50.8 mm. Scaling per operation would give 50.8 * 25.4 = 1290.32.
TEST(vxToolPathGraphic, ScalesSharedPointsOnce)
{
    Graphic graphic(Inch);
    graphic.SetUnits(Metric);
    // Without points there is nothing to scale, and the box must not become valid through the
    // conversion.
    EXPECT_FALSE(graphic.GetBoundingBox()->IsInitialized());
    graphic.SetUnits(Inch);

    const OpKeeper keeper = MakeKeeper(2);
    graphic.AddOperation(keeper);
    graphic.AddOperation(keeper);
    EXPECT_EQ(graphic.GetPointsCounter(), 4);
    graphic.SetUnits(Metric);
    EXPECT_EQ(keeper.GetPoint(1), (Point{50.8F, 0, 0}));
    EXPECT_EQ(graphic.GetBoundingBox()->max, (Point{50.8F, 0, 0}));
}

// The lines become one operation of 2 + 2 + 2 points, and the empty line adds none. A colour
// counts for the move that leaves its point. Green ends at (2, 0) and blue begins at (2, 0.5), so
// point 3 gets the phantom colour for the move between them; red and green meet at (1, 0) and need
// none.
TEST(vxToolPathGraphic, JoinsColoredLinesWithGreyOnes)
{
    using Line = cadcam::vx3dPolyLine<float>;
    const Graphic graphic({{Line({{0, 0, 0}, {1, 0, 0}}), GetColor('r')},
                           {Line({{1, 0, 0}, {2, 0, 0}}), GetColor('g')},
                           {Line({{2, 0.5F, 0}, {3, 0, 0}}), GetColor('b')},
                           {Line(), GetColor('r')}},
                          Metric);
    const OpKeeper& keeper = graphic.GetOperationByIndex(0);
    EXPECT_EQ(graphic.GetPointsCounter(), 6);
    EXPECT_EQ(keeper.GetColor(1), GetColor('r'));
    EXPECT_EQ(keeper.GetColor(2), GetColor('g'));
    EXPECT_EQ(keeper.GetColor(3), Graphic::CM_PHANTOM_COLOR());
    EXPECT_EQ(keeper.GetColor(5), GetColor('b'));
}

TEST(vxToolPathGraphic, IsEqualUpToWhatCanBeSeen)
{
    const auto make = [](float first)
    {
        Graphic graphic(Metric);
        graphic.AddOperation(MakeKeeper(3, first));
        return graphic;
    };
    // A shift of 0.00005 counts as equal, one of 0.0005 doesn't.
    EXPECT_EQ(make(1), make(1.00005F));
    EXPECT_NE(make(1), make(1.0005F));
    EXPECT_NE(make(1), Graphic(Metric));
    // Units make no difference between graphics without points.
    EXPECT_EQ(Graphic(Metric), Graphic(Inch));
    EXPECT_EQ(make(1), Graphic(MakeKeeper(3).GetPointsPtr(), MakeKeeper(0).GetColorMapPtr(), Metric));
    Graphic other = make(1);
    other.GetOperationByIndex(0).SetOperationNumber(2);
    EXPECT_NE(make(1), other);
}

TEST(vxToolPathGraphic, GivesItsPointsAsOneLine)
{
    Graphic graphic(Metric);
    for (const std::uint32_t number : {7U, 8U, 7U})
    {
        // Half the points counted so far is the next start: 0, 1 and 2. The operations hold x = 0
        // 1, 1 2 and 2 3, so each begins where the one before ends.
        OpKeeper keeper = MakeKeeper(2, static_cast<float>(graphic.GetPointsCounter()) / 2);
        keeper.SetOperationNumber(number);
        graphic.AddOperation(keeper);
    }
    // Passes its arguments on, so that one helper serves the overloads for everything, for an
    // operation number, and for a range of points.
    const auto getPlaces = [&](auto... choice)
    {
        cadcam::vx3dPolyLine<float> line;
        graphic.FetchPolyLinesArray(line, choice...);
        std::vector<float> places;
        for (const Point& point : line.GetPoints())
            places.push_back(point.x);
        return places;
    };
    // Six points give four places, because a point that repeats the one before is dropped where
    // operations meet. Number 7 names the first and third operation, which also meet at 1.
    EXPECT_THAT(getPlaces(), testing::ElementsAre(0, 1, 2, 3));
    EXPECT_THAT(getPlaces(7U), testing::ElementsAre(0, 1, 2, 3));
    EXPECT_THAT(getPlaces(8U), testing::ElementsAre(1, 2));
    // Counted through all operations, points 2 and 3 belong to the second one and lie at x = 1 and
    // 2.
    EXPECT_THAT(getPlaces(2U, 4U), testing::ElementsAre(1, 2));
    EXPECT_EQ(graphic.FetchPolyLinesArray()->GetPoints().size(), 4);
}

TEST(vxToolpathGraphicAccessor, VisitsAllPoints)
{
    const auto graphic = misc::MakeAutoPointer<Graphic>(Metric);
    for (const std::size_t pointCount : {3, 0, 2})
        graphic->AddOperation(MakeKeeper(pointCount));
    const auto getPlace = [](const Accessor& accessor)
    { return Place(accessor.GetCurrOpPos(), accessor.GetCurrPtPos()); };

    Accessor accessor(graphic);
    std::vector<Place> places;
    // The end comes from an accessor of its own, since moving to the end would change the one that
    // is walking.
    for (const Accessor end = Accessor(graphic).end(); accessor != end; ++accessor)
        places.push_back(getPlace(accessor));
    // The operation without points is visited once, as (1, 0), so that a walk over 5 points has 6
    // stops.
    EXPECT_THAT(places,
                testing::ElementsAre(Place(0, 0), Place(0, 1), Place(0, 2), Place(1, 0), Place(2, 0), Place(2, 1)));
    EXPECT_THROW(++accessor, std::out_of_range);
    EXPECT_FALSE(accessor.IsCurrentOperationValid());
    EXPECT_EQ(accessor.GetTotalTpPos(), 5);

    // Counts stops, the empty operation included: (0, 0), (0, 1), (0, 2), (1, 0), (2, 0). The call
    // also moves the accessor, which is why the next step back leads to (1, 0).
    EXPECT_EQ(getPlace(accessor.at(4)), Place(2, 0));
    EXPECT_EQ(getPlace(--accessor), Place(1, 0));
    EXPECT_EQ(accessor.GetPoint(), accessor.GetNullPt());
    EXPECT_EQ(getPlace(--accessor), Place(0, 2));
    EXPECT_THROW(accessor.at(6), std::out_of_range);
    EXPECT_THROW(--accessor.begin(), std::out_of_range);

    // Here real points count: three in operation 0, none in operation 1, and then 3 and 4 in
    // operation 2.
    EXPECT_EQ(accessor.at(2, 1).GetGlobalPos(), 4);
    EXPECT_EQ(getPlace(accessor.begin() += 3), Place(1, 0));
    // Steps of += follow real points too. There are 5, so this reaches the end, although stop
    // number 5 would be (2, 1).
    EXPECT_EQ(getPlace(accessor.begin() += 5), Place(3, 0));
    EXPECT_EQ(getPlace(accessor -= 1), Place(2, 1));
    // Going back too far stops at the first point, whereas -- from there throws.
    EXPECT_EQ(getPlace(accessor -= 99), Place(0, 0));
    EXPECT_LT(accessor.at(0, 2), Accessor(graphic).at(1, 0));
}

TEST(vxExtendedASCIIWriter, WritesPiecesWithTheirColours)
{
    using Line = cadcam::vx3dPolyLine<float>;
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "ways.txt";
    {
        // The inner block closes the stream, so the text has reached the file before it is read.
        misc::vxOFStream stream(file.string(), std::ios_base::out);
        rovan::vxExtendedASCIIWriter(stream).Write({{Line({{1, -2.5F, 0}, {4, 0, 1e-5F}}), {1, 0.5F, 0}},
                                                    {Line(), {1, 1, 1}},
                                                    {Line({{7, 8, 9}}), {0, 0, 1}}});
    }
    // Channels are cut, not rounded: 0.5 * 255 = 127.5 is written as 127. The line without points
    // leaves out its colour as well, and a single point gets a PA without a PE.
    EXPECT_EQ(tests::ReadBytes(file),
              "RGB 255 127 0\r\n"
              "PA 1.00000 -2.50000 0.00000 \r\n"
              "PE 4.00000 0.00000 0.00001 \r\n"
              "RGB 0 0 255\r\n"
              "PA 7.00000 8.00000 9.00000 \r\n");
}

/// One letter for each point: "-" where nobody has looked, "x" for a contact, "n" for a near miss, "f" for neither.
using Marks = std::vector<std::string>;
// The position of a letter plus 1 is the value of its mark: "-" is 1, "x" is 3 and "n" is 5.
constexpr std::string_view MarkLetters = "-?xfn";

Graphic MakeMarked(const Marks& operations)
{
    Graphic graphic(Metric);
    for (const std::string& marks : operations)
    {
        OpKeeper keeper = MakeKeeper(marks.size());
        // Puts an entry where the letter changes, and one at the last point in any case: "ffxxnf-"
        // has entries at 0, 2, 4, 5 and 6, "xxxx" at 0 and 3.
        auto& runs = *keeper.GetObjectInterferenceMapPtr();
        for (std::size_t point = 0; point < marks.size(); ++point)
            if (point == 0 || marks[point] != marks[point - 1] || point + 1 == marks.size())
                runs[point] = static_cast<OpKeeper::ObjectInterferenceType>(MarkLetters.find(marks[point]) + 1);
        graphic.AddOperation(keeper);
    }
    return graphic;
}

// Reads marks point by point, so two maps that are cut up differently but mean the same compare as
// equal. Values have to lie between 1 and 5, the range of the letters.
Marks GetMarks(const Graphic& graphic)
{
    Marks operations;
    for (const OpKeeper& keeper : *graphic.GetOperationsVectorPtr())
    {
        operations.emplace_back();
        for (std::size_t point = 0; point < keeper.GetPointsPtr()->size(); ++point)
            operations.back() += MarkLetters[static_cast<std::size_t>(keeper.GetObjectInterferenceType(point)) - 1];
    }
    return operations;
}

// A mark of the source replaces that of the target, but "-" leaves the target's: "--x----" on
// "ff---x-" gives "ffx--x-". If one operation differs in length, nothing is copied, not even for
// those that match. Equal totals aren't enough either, as 3 points against 2 + 1 show, and two
// empty graphics count as different.
TEST(CopyCollisionInfo, TakesMarksToTheSameWay)
{
    const struct
    {
        Marks source;
        Marks target;
        Marks result;
        bool isSameWay = true;
    } cases[] = {
        {{"ffxxnf-", "x--"}, {"-------", "---"}, {"ffxxnf-", "x--"}},
        {{"--x----"}, {"ff---x-"}, {"ffx--x-"}},
        {{"xxxx"}, {"ffff"}, {"xxxx"}},
        {{"xxx", "xxxx"}, {"----", "---"}, {"----", "---"}, false},
        {{"xxx"}, {"--", "-"}, {"--", "-"}, false},
        {{}, {}, {}, false},
    };
    for (const auto& each : cases)
    {
        Graphic target = MakeMarked(each.target);
        EXPECT_EQ(rovan::CopyCollisionInfo(target, MakeMarked(each.source)), each.isSameWay);
        EXPECT_EQ(GetMarks(target), each.result);
    }
}

/// Each piece in brackets, with its colour and its places.
std::string ReadPieces(const std::string& text)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "ways.txt";
    tests::WriteBytes(file, text);
    std::ostringstream pieces;
    const auto lines = rovan::vxEASCIIParser::ReadFile(file.string());
    for (const rovan::vxEASCIIParser::coloredPolyLine& piece : *lines)
    {
        // Prints channels from 0 to 1 and places with the stream's usual six digits.
        pieces << "[" << piece.color.GetRed() << " " << piece.color.GetGreen() << " " << piece.color.GetBlue();
        for (const auto& point : piece.polyLine.GetPoints())
            pieces << ", " << point.x << " " << point.y << " " << point.z;
        pieces << "]";
    }
    return pieces.str();
}

// A colour waits for the next PA: after RGB in the middle of a piece, the PE still belongs to the
// white one. 51.7 is cut to 51, and 51 / 255 = 0.2. Points that nearly repeat the last one are
// dropped, as is a PE without a PA before it.
TEST(vxEASCIIParser, ReadsPiecesWithTheirColours)
{
    // Over 5000 characters in one line, which must be skipped as a whole without disturbing the
    // lines around it.
    const std::string longComment = "# " + std::string(5000, '-') + "\n";
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"RGB 255 0 0\r\nPA 1 -2.5 0\r\nPE 4 0 1e-2\r\n", "[1 0 0, 1 -2.5 0, 4 0 0.01]"},
        {"PA 0 0 0\nRGB 0 0 51.7\nPE 1 0 0\nPA 2 0 0", "[1 1 1, 0 0 0, 1 0 0][0 0 0.2, 2 0 0]"},
        {"PA 0 0 0\nPE 0 0 0\nPE 0 0 1e-7\nPE 0 0 1\n", "[1 1 1, 0 0 0, 0 0 1]"},
        {"PE 0 0 0\npa 0 0 0\nPAX 0 0 0\nPA 0 0\nPT 1 2 3\n", ""},
        {"PA;1;\t2 ;3\nPE \"4 \" 5mm 6\n", "[1 1 1, 1 2 3, 4 5 6]"},
        {longComment + "PA 1 2 3\n" + longComment + "PE 4 5 6\n", "[1 1 1, 1 2 3, 4 5 6]"},
    };
    for (const auto& [text, pieces] : cases)
        EXPECT_EQ(ReadPieces(text), pieces) << text;
    // A missing file gives an empty list, not an exception.
    EXPECT_TRUE(rovan::vxEASCIIParser::ReadFile(u"no such file.txt")->empty());
}

TEST(vxEASCIIParser, RefusesWhatIsNoColourOrPlace)
{
    EXPECT_THROW(ReadPieces("RGB 256 0 0\n"), misc::vxRangeException<float>);
    EXPECT_THROW(ReadPieces("RGB 0 -1 0\n"), misc::vxRangeException<float>);
    // PT adds no point, yet its numbers are still checked. 1e99 is a proper number but too large
    // for a float.
    for (const char* const text : {"RGB a 0 0", "PA 0 x 0", "PT 0 0 nan", "PA 0 0 1e99"})
        EXPECT_THROW(ReadPieces(text), vxmiscException) << text;
}

} // namespace
