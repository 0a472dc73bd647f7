/*
 * Checks the toolpath as a tree of passes, slices, sections and fits that can be read and changed
 * as one flat list of moves. The helpers build such trees from nested lists of numbers, where the
 * number is stored as a move's parameter, and GetNames reads the numbers back in order of
 * iteration. Comparing these lists shows whether iterating, inserting and erasing cross the
 * borders between parts correctly, empty parts included. Further tests look at what is noted at
 * moves in the toolpath and at the attributes of a section.
 */
#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vxTPContour.h>
#include <cadcam/toolpath/vxTPHelixFit.h>
#include <cadcam/toolpath/vxTPLink.h>
#include <cadcam/toolpath/vxTPPolyLineFit.h>
#include <cadcam/toolpath/vxToolPath.h>

#include <tests/support/Exceptions.h>

namespace
{

using namespace cadcam;
using misc::MakeAutoPointer;
using Move = vxToolPath::Move;

/// A move whose parameter is its name.
Move Named(double name)
{
    // The last argument is what GetParameter returns. Place and direction are the same for all
    // named moves, so nothing but the name tells them apart.
    return MakeAutoPointer<vx3axMove>(vxCNCMove::Point(), vxCNCMove::Point{0, 0, 1}, 0, false, 0, name);
}

// Works on whatever level can be iterated move by move; the tests use it on a toolpath, a section
// and a fit.
template <class Level>
std::vector<double> GetNames(const Level& level)
{
    std::vector<double> names;
    for (const Move& move : level)
        names.push_back(move->GetParameter());
    return names;
}

/// A section with a fit for each list of names.
misc::vxAutoPointer<vxTPSection> MakeSection(const std::vector<std::vector<double>>& fits)
{
    const auto section = MakeAutoPointer<vxTPLink>();
    for (const std::vector<double>& names : fits)
    {
        // The fit is appended first and filled in place afterwards, so an empty list of names
        // leaves an empty fit in the section.
        section->AppendChild(MakeAutoPointer<vxTPPolyLineFit>());
        for (const double name : names)
            section->GetParts().back()->AddMove(Named(name));
    }
    return section;
}

vxToolPath MakeToolpath(const std::vector<std::vector<misc::vxAutoPointer<vxTPSection>>>& slices)
{
    vxToolPath toolpath;
    // Two passes are made, but the slices go into the second one. The first stays empty, so
    // begin() has to step over it before it finds a move.
    toolpath.AppendChild(MakeAutoPointer<vxTPPass>());
    toolpath.AppendChild(MakeAutoPointer<vxTPPass>());
    for (const auto& sections : slices)
    {
        const auto slice = MakeAutoPointer<vxTPSlice>();
        for (const auto& section : sections)
            slice->AppendChild(section);
        toolpath.GetParts().back()->AppendChild(slice);
    }
    return toolpath;
}

TEST(vxToolPathTest, IsOneListOfMoves)
{
    // Puts hollow parts at the front, in the middle and at the end on several levels: slices
    // without sections, a section without fits, and fits without moves. Iteration must stop at
    // none of them.
    const vxToolPath toolpath = MakeToolpath(
        {{}, {MakeSection({}), MakeSection({{}, {1, 2}, {}, {3}})}, {MakeSection({{}})}, {MakeSection({{4}})}, {}});
    EXPECT_EQ(GetNames(toolpath), (std::vector<double>{1, 2, 3, 4}));
    EXPECT_EQ(toolpath.GetMoveCount(), 4U);
    EXPECT_FALSE(toolpath.IsEmpty());

    // Being empty is a matter of moves and not of parts: this toolpath has passes, slices,
    // sections and fits, yet no move.
    const vxToolPath hollow = MakeToolpath({{}, {MakeSection({{}, {}}), MakeSection({})}});
    EXPECT_TRUE(hollow.IsEmpty());
    EXPECT_EQ(GetNames(hollow), std::vector<double>());
}

TEST(vxToolPathTest, MakesThePartsThatNewMovesNeed)
{
    vxToolPath toolpath;
    // The toolpath has no parts yet, so the first move needs a pass, a slice, a section and a fit.
    // The two moves after it go into the same ones, which is why every level is expected to have
    // size 1.
    toolpath.AddMove(Named(2));
    toolpath.AddMove(Named(3));
    toolpath.AddMoveAtBegin(Named(1));
    EXPECT_EQ(GetNames(toolpath), (std::vector<double>{1, 2, 3}));
    // The sizes are asserted, not just expected, because the lines below index into the parts and
    // would read past the end of an empty list.
    ASSERT_EQ(toolpath.GetParts().size(), 1U);
    ASSERT_EQ(toolpath.GetParts()[0]->GetParts().size(), 1U);
    const vxTPSlice& slice = *toolpath.GetParts()[0]->GetParts()[0];
    ASSERT_EQ(slice.GetParts().size(), 1U);
    EXPECT_FALSE(slice.GetParts()[0]->IsLink());
    EXPECT_EQ(slice.GetParts()[0]->GetParts().size(), 1U);
}

TEST(vxToolPathTest, TakesMovesAnywhere)
{
    // Place 5 is the end. Place 1 lies next to an empty fit, place 3 on the border of two slices
    // and place 4 on that of two sections. The toolpath is built anew in each round, as Insert
    // changes it.
    for (std::ptrdiff_t place = 0; place <= 5; ++place)
    {
        vxToolPath toolpath =
            MakeToolpath({{MakeSection({{0}, {}, {1, 2}})}, {MakeSection({{3}}), MakeSection({{4}})}});
        auto position = toolpath.begin();
        std::ranges::advance(position, place);
        auto inserted = toolpath.Insert(position, Named(9));
        EXPECT_EQ((*inserted)->GetParameter(), 9);

        std::vector<double> expected{0, 1, 2, 3, 4};
        expected.insert(expected.begin() + place, 9);
        EXPECT_EQ(GetNames(toolpath), expected);
        // The returned iterator must stand on the new move and still be able to go on: one step
        // further is the end just when the move was put in last.
        EXPECT_EQ(++inserted == toolpath.end(), place == 5);
    }
}

TEST(vxToolPathTest, LeavesHelicesAsTheyAre)
{
    const auto section = MakeSection({{1, 2}});
    // The helix fit below starts at move 0, which is not one of its own moves: it counts 2 moves,
    // and 0 is missing from the names at the end.
    const vxTPHelixFit::Helix helix({1, 0, 1}, geoDef::vxTijCoordSystem3d<double>({0, 0, 0}, {1, 0, 0}, {0, 1, 0}));
    section->AppendChild(MakeAutoPointer<vxTPHelixFit>(
        Named(0), helix, vxTPHelixFit::Tolerances{}, vxTPSectionFit::Moves{Named(3), Named(4)}));
    const auto getSizes = [&]
    {
        std::vector<std::size_t> sizes;
        for (const auto& fit : section->GetParts())
            sizes.push_back(fit->GetMoveCount());
        return sizes;
    };
    // Any new move has the section end with a fit for more of them.
    section->Insert(++section->begin(), Named(9));
    // Move 9 joins the polyline fit of 1 and 2, the helix keeps its 2 moves, and an empty fit
    // follows it. That fit then takes move 5, which would otherwise have to go into the helix.
    EXPECT_EQ(getSizes(), (std::vector<std::size_t>{3, 2, 0}));
    section->AddMove(Named(5));
    EXPECT_EQ(getSizes(), (std::vector<std::size_t>{3, 2, 1}));
    EXPECT_EQ(GetNames(*section), (std::vector<double>{1, 9, 2, 3, 4, 5}));
}

TEST(vxToolPathTest, GivesUpItsMovesWithAllThatIsNotedAtThem)
{
    vxToolPath toolpath = MakeToolpath({{MakeSection({{1, 2}})}});
    const Move first = *toolpath.begin();
    toolpath.AddGenericMarker(first, {.value = 7, .kind = 2});
    toolpath.GetMoveReportsMapper().SetMoveReport(first, {.field2 = 1.5});
    EXPECT_EQ(toolpath.GetGenericMarkers(first).size(), 1U);
    // The same move is now in the toolpath twice, but its marker must be collected once.
    toolpath.AddMove(first);
    EXPECT_EQ(toolpath.CollectGenericMarkers().size(), 1U);

    toolpath.ReleaseMoves();
    EXPECT_TRUE(toolpath.IsEmpty());
    // The local handle is the last one left, so neither the parts nor the notes about markers and
    // reports may still hold the move.
    EXPECT_FALSE(first.IsShared());
    EXPECT_THAT([&] { return toolpath.GetGenericMarkers(first); },
                tests::Raises(0, u"No generic markers are found for the current position"));
    EXPECT_THAT([&] { return toolpath.GetMoveReportsMapper().GetMoveReport(first); },
                tests::Raises(0, u"vxMoveReportsToolPathMapper ->  No move report found for the given toolpath move."));
}

TEST(vxTPSectionFitTest, LosesMoves)
{
    for (const auto& [first, last, left] : {std::tuple{0, 4, std::vector<double>{}},
                                            {1, 3, std::vector<double>{0, 3}},
                                            {2, 4, std::vector<double>{0, 1}}})
    {
        vxTPPolyLineFit fit({Named(0), Named(1), Named(2), Named(3)});
        // The range is half open, and the iterator returned stands behind the gap: erasing 1 to 3
        // leaves 0 and 3 and does not return the end, while erasing up to 4 does.
        auto next = fit.Erase(std::ranges::next(fit.begin(), first), std::ranges::next(fit.begin(), last));
        EXPECT_EQ(GetNames(fit), left);
        EXPECT_EQ(next == fit.end(), last == 4);
    }
}

TEST(vxTPGenericAttributesTest, KeepValuesOfTheirTypes)
{
    vxTPContour section;
    EXPECT_FALSE(section.IsSet<19>());
    EXPECT_THAT([&] { return section.Get<19>(); }, tests::Raises(0, u"Attribute not set"));
    // The values would show a wrong type: 0xFFFFFFFF needs all 32 bits without a sign, 2.5 a
    // fraction, and -1 a sign.
    section.Set<19>(0xFFFFFFFF);
    section.Set<28>(2.5);
    section.Set<9>(-1);
    section.Set<37>(true);
    // Changing the copy must leave the section's own value alone, so the two may not share their
    // attributes.
    vxTPContour copy = section;
    copy.Set<19>(1);
    EXPECT_EQ(section.Get<19>(), 0xFFFFFFFF);
    EXPECT_EQ(section.Get<28>(), 2.5);
    EXPECT_EQ(section.Get<9>(), -1);
    EXPECT_TRUE(section.Get<37>());
}

} // namespace
