/*
 * Checks how toolpaths and their moves are written to bytes and read back. One toolpath that fills
 * nearly every kind of part goes through a round trip, small ones are compared with bytes spelled
 * out by hand, and byte strings of older versions are read with their version number. The strings
 * follow the nesting of the data: units, passes, slices, sections, fits and moves, then markers
 * and reports for the whole toolpath. Damaged bytes must end in an exception with a known code.
 */
#include <cadcam/streams/moverecords.h>
#include <cadcam/streams/toolpathrecords.h>
#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/toolpath/vxTPContour.h>
#include <cadcam/toolpath/vxTPHelixFit.h>
#include <cadcam/toolpath/vxTPLink.h>
#include <cadcam/toolpath/vxTPPolyLineFit.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>

#include <bit>

namespace
{

using namespace cadcam;
using misc::MakeAutoPointer;
using tests::FromBytes;
using tests::ToBytes;
using Move = vxToolPath::Move;
using Point = vxCNCMove::Point;
using Size = std::size_t;

constexpr Point A{1, 2, 3};
constexpr Point Up{0, 0, 1};

Move MakeMove(double parameter)
{
    // The 100 is the feed rate, the true the flag and the 5 the move type. The byte strings below
    // repeat these values, so a change here has to be made there too.
    return MakeAutoPointer<vx3axMove>(A, Up, 100, true, 5, parameter);
}

/// Says something in each place.
vxToolPath MakeToolpath()
{
    // An exponent of all ones with a fraction other than zero is a NaN. It is unequal even to
    // itself, so only a comparison of bytes can show that it survived.
    const double bits = std::bit_cast<double>(Size{0x7FF0000000000001}); // no number
    const vx5axMove fiveAxisMove(vxCNCMove(A, Point{0, 1, 0}, 1, false, 2, 3),
                                 {.firstPoint = {4, 5, 6}, .secondPoint = {7, 8, 9}, .value = bits, .hasPoints = true});
    const auto contour = MakeAutoPointer<vxTPContour>();
    // The first and the third move are alike down to their parameter of 1, so a reader that tells
    // moves apart by their values could mix them up.
    contour->AppendChild(MakeAutoPointer<vxTPPolyLineFit>(
        vxTPSectionFit::Moves{MakeMove(1), MakeAutoPointer<vx5axMove>(fiveAxisMove), MakeMove(1)}));
    const geoDef::vxTijCoordSystem3d<double> plane({1, 2, 3}, {1, 0, 0}, {0, 1, 0});
    // The start move, with parameter 7, belongs to the helix and isn't counted among the moves of
    // the toolpath; the one with parameter 8 is.
    contour->AppendChild(MakeAutoPointer<vxTPHelixFit>(MakeMove(7),
                                                       vxTPHelixFit::Helix({4, 5, -6}, plane),
                                                       vxTPHelixFit::Tolerances{0.01, 5},
                                                       vxTPSectionFit::Moves{MakeMove(8)}));
    contour->Set<2>(true);
    contour->Set<28>(2.5);
    const auto link = MakeAutoPointer<vxTPLink>();
    link->SetCode(3);
    link->AddMove(MakeAutoPointer<vx6axMove>(fiveAxisMove, Point{1, 0, 0}));
    // A default move has no side angle, whereas the one before it gets its angle from the two
    // directions. The link so covers both forms.
    link->AddMove(MakeAutoPointer<vx6axMove>());
    const auto slice = MakeAutoPointer<vxTPSlice>();
    slice->AppendChild(contour);
    slice->AppendChild(link);
    const auto pass = MakeAutoPointer<vxTPPass>();
    pass->AppendChild(slice);
    // An empty slice has to survive as well, though no move shows that it is there.
    pass->AppendChild(MakeAutoPointer<vxTPSlice>());

    vxToolPath toolpath;
    toolpath.SetUnits(measures::vxUnitsFactory::Inch);
    toolpath.AppendChild(pass);
    auto move = toolpath.begin();
    // 1 << 40 doesn't fit into 32 bits, so a marker value that is cut on its way would be noticed.
    // Both markers sit on the same move and have to keep their order.
    toolpath.AddGenericMarker(*move, {.value = 1ULL << 40, .kind = 2});
    toolpath.AddGenericMarker(*move, {.value = 6, .kind = 1});
    toolpath.GetMoveReportsMapper().SetMoveReport(*++move, {.field2 = 1.5, .field4 = true});
    // Skips the third move, so that the reports belong to the second and the fourth and a reader
    // can't simply count them off.
    ++move;
    toolpath.GetMoveReportsMapper().SetMoveReport(*++move, {{{1, 2}}, 3, 4, false, 5, 6});
    return toolpath;
}

/// One pass with one slice and one contour.
vxToolPath WithContour(const misc::vxAutoPointer<vxTPContour>& contour)
{
    vxToolPath toolpath;
    // The parents are put in place first, because the contour is then reached through the
    // toolpath's own parts.
    toolpath.AppendChild(vxTPPass::MakeUsual());
    toolpath.GetParts()[0]->AppendChild(vxTPSlice::MakeUsual());
    toolpath.GetParts()[0]->GetParts()[0]->AppendChild(contour);
    return toolpath;
}

TEST(ToolpathRecord, ComesBackAsItWas)
{
    const vxToolPath toolpath = MakeToolpath();
    const std::string bytes = ToBytes(toolpath);
    const auto read = FromBytes<vxToolPath>(bytes);
    // Comparing bytes covers each field that is written, the NaN included. The checks below then
    // make sure that writer and reader don't merely share the same mistake.
    EXPECT_EQ(ToBytes(read), bytes);

    // Three moves of the polyline fit, one of the helix fit and two of the link make six.
    ASSERT_EQ(read.GetMoveCount(), 6U);
    EXPECT_EQ(read.GetUnits(), measures::vxUnitsFactory::Inch);
    const vxTPSlice& slice = *read.GetParts()[0]->GetParts()[0];
    EXPECT_TRUE(slice.GetParts()[0]->Get<2>());
    EXPECT_EQ(static_cast<const vxTPLink&>(*slice.GetParts()[1]).GetCode(), 3);
    const auto& helixFit = static_cast<const vxTPHelixFit&>(*slice.GetParts()[0]->GetParts()[1]);
    // The negative sign gives the direction of the sweep, so it must not be lost.
    EXPECT_EQ(helixFit.GetHelix().GetBase().sweepAngle, -6);
    EXPECT_EQ(helixFit.GetStartMove().GetParameter(), 7);
    EXPECT_EQ(helixFit.GetTolerances().angle, 5);

    auto move = read.begin();
    EXPECT_EQ(read.GetGenericMarkers(*move),
              (vxToolPath::Markers{{.value = 1ULL << 40, .kind = 2}, {.value = 6, .kind = 1}}));
    EXPECT_EQ((*move)->GetFeedRate(), 100);
    EXPECT_TRUE((*move)->GetFlag());
    EXPECT_EQ((*++move)->GetKind(), vxCNCMove::Kind::FiveAxis);
    EXPECT_EQ(read.GetMoveReportsMapper().GetMoveReport(*move), (vxMoveReport{.field2 = 1.5, .field4 = true}));
    // From the second move, three steps lead to the fifth, which is the first move of the link.
    std::ranges::advance(move, 3);
    EXPECT_EQ(static_cast<const vx6axMove&>(**move).GetSideAngle(),
              vx6axMove(vxCNCMove(A, Point{0, 1, 0}), Point{1, 0, 0}).GetSideAngle());
    EXPECT_FALSE(static_cast<const vx6axMove&>(**++move).GetSideAngle());
}

TEST(ToolpathRecord, HasTheStatedBytes)
{
    // The units, no passes, no markers and a false for no reports. The count of passes has four
    // bytes, that of markers eight.
    EXPECT_EQ(ToBytes(vxToolPath()), ToBytes(1, 0, Size{0}, false));

    const std::string move = ToBytes(2, A, 100.0, true, 5, Up, 7.0);
    const auto contour = MakeAutoPointer<vxTPContour>();
    contour->AddMove(MakeMove(7));
    contour->AddMove(MakeMove(7));
    // Kind 0 for a contour, one fit, kind 0 for a polyline fit and two moves: both calls of
    // AddMove have filled the same fit.
    const std::string contourBytes = ToBytes(0, 1, 0, 2) + move + move;
    const std::string ends = ToBytes(Size{0}, false);
    EXPECT_EQ(ToBytes(WithContour(contour)), ToBytes(1, 1, 1, 1) + contourBytes + ToBytes(Size{0}) + ends);

    // Set in the order 28, 2 but expected as 2, 28, so the bytes depend on the index and not on
    // the order of the calls. Each attribute has its index, the length of its value and the value:
    // one byte for the bool, eight for the double.
    contour->Set<28>(0.5);
    contour->Set<2>(true);
    EXPECT_EQ(ToBytes(WithContour(contour)),
              ToBytes(1, 1, 1, 1) + contourBytes + ToBytes(Size{2}, 2, Size{1}, true, 28, Size{8}, 0.5) + ends);
}

TEST(ToolpathRecord, HasReportsOnlyOfItsMoves)
{
    vxToolPath toolpath;
    for (const double parameter : {1, 2, 3})
        toolpath.AddMove(MakeMove(parameter));
    auto& reports = toolpath.GetMoveReportsMapper();
    auto move = toolpath.begin();
    reports.SetMoveReport(*move, {.field2 = 1});
    reports.SetMoveReport(*++move, {.field2 = 2});
    *move = MakeMove(4); // which nobody has reported on
    // The report belongs to the move object and not to its place in the toolpath. The mapper still
    // counts the one whose move has been replaced; it is left out only on writing.
    EXPECT_EQ(reports.GetSize(), 2U);

    const auto read = FromBytes<vxToolPath>(ToBytes(toolpath));
    EXPECT_EQ(read.GetMoveReportsMapper().GetSize(), 1U);
    EXPECT_EQ(read.GetMoveReportsMapper().GetMoveReport(*read.begin()).field2, 1);
    *toolpath.begin() = MakeMove(5);
    EXPECT_TRUE(FromBytes<vxToolPath>(ToBytes(toolpath)).GetMoveReportsMapper().IsEmpty());
}

TEST(MoveRecord, DiffersInOldFiles)
{
    const Point tilted{0, 1, 0};
    const std::string basics = ToBytes(100.0, true, 5);
    // The 9 stands between the flag and the move type. The cases up to version 79 have it, those
    // from 80 on don't, and a reader that kept it would take 9 for the type.
    const std::string oldBasics = ToBytes(100.0, true, 9, 5); // a number that nobody needs
    const std::string points = ToBytes(true, Up, A);
    struct Case
    {
        std::uint32_t version;
        std::string bytes;
        vxCNCMove::Kind kind;
        double feedRate = 100;
        Point orientation = {0, 1, 0};
        double parameter = 0;
        double value = 0;
        std::optional<double> sideAngle = {};
    };
    using enum vxCNCMove::Kind;
    // Read as a double, these eight bytes are a tiny but ordinary number, so it can be compared
    // with ==, unlike a NaN.
    const double value = std::bit_cast<double>(Size{6});
    // Up to version 6 a layout number or two may stand between the kind and the position. The
    // parameter comes with 175: the same three-axis move gives 0 in 174 and 8 in 175. In the last
    // case the false says that there are no points, and the side angle of 0.5 follows at once.
    for (const Case& old : {
             Case{3, ToBytes(0, A), ThreeAxis, 0, Up},
             Case{4, ToBytes(1, 0, A) + oldBasics + ToBytes(tilted) + points, FiveAxis},
             Case{4, ToBytes(3, 0, A) + oldBasics + ToBytes(tilted) + points, SixAxis},
             Case{5, ToBytes(0, A), ThreeAxis, 0, Up},
             Case{5, ToBytes(2, 0, A) + oldBasics, ThreeAxis, 100, Up},
             Case{6, ToBytes(1, 2, 0, A) + oldBasics + ToBytes(tilted) + points, FiveAxis},
             Case{6,
                  ToBytes(3, 2, 0, A) + oldBasics + ToBytes(tilted) + points + ToBytes(0.5),
                  SixAxis,
                  100,
                  tilted,
                  0,
                  0,
                  0.5},
             Case{7, ToBytes(2, A) + oldBasics + ToBytes(tilted), ThreeAxis},
             Case{79, ToBytes(1, A) + oldBasics + ToBytes(tilted) + points, FiveAxis},
             Case{80, ToBytes(1, A) + basics + ToBytes(tilted) + points, FiveAxis},
             Case{91,
                  ToBytes(1, A) + basics + ToBytes(tilted) + points + ToBytes(Size{6}),
                  FiveAxis,
                  100,
                  tilted,
                  0,
                  value},
             Case{174, ToBytes(2, A) + basics + ToBytes(tilted), ThreeAxis},
             Case{175, ToBytes(2, A) + basics + ToBytes(tilted, 8.0), ThreeAxis, 100, tilted, 8},
             Case{2003, ToBytes(3, A) + basics + ToBytes(tilted, 8.0, false, 0.5), SixAxis, 100, tilted, 8, 0, 0.5},
         })
    {
        SCOPED_TRACE(old.version);
        const auto move = FromBytes<Move>(old.bytes, {.version = old.version});
        ASSERT_EQ(move->GetKind(), old.kind);
        EXPECT_EQ(move->GetPosition(), A);
        EXPECT_EQ(move->GetFeedRate(), old.feedRate);
        // The cases with a feed rate of 0 are bare positions of kind 0. Their flag and move type
        // aren't in the bytes either, so false and 0 are expected; the others have true and 5.
        EXPECT_EQ(move->GetFlag(), old.feedRate != 0);
        EXPECT_EQ(move->GetMoveType(), old.feedRate != 0 ? 5U : 0U);
        EXPECT_EQ(move->GetOrientation(), old.orientation);
        EXPECT_EQ(move->GetParameter(), old.parameter);
        if (old.kind == ThreeAxis)
            continue;
        EXPECT_EQ(static_cast<const vx5axMove&>(*move).GetExtension().value, old.value);
        if (old.kind == SixAxis)
        {
            EXPECT_EQ(static_cast<const vx6axMove&>(*move).GetSideAngle(), old.sideAngle);
        }
    }

    // The inner lambda copies its numbers, because it runs after the outer call has returned.
    const auto read = [](std::uint32_t version, int kind, int layout)
    { return [=] { return FromBytes<Move>(ToBytes(kind, layout), {.version = version}); }; };
    // Which kinds are allowed depends on the version: 2 is refused in 4 but read in 5, and 0 is
    // read in 5 but refused in 7.
    for (const auto& [version, kind] : {std::pair{4U, 2}, {6U, 4}, {7U, 0}, {2003U, 4}, {2003U, -1}})
        EXPECT_THAT(read(version, kind, 0), tests::Raises(2637)) << version << " " << kind;
    // The layouts are the other way round from the cases above, where version 4 has 0 and version
    // 6 has 2. The bytes end here, so the number must be checked before the position is read.
    for (const auto& [version, layout] : {std::pair{4U, 2}, {6U, 0}})
        EXPECT_THAT(read(version, 1, layout), tests::Raises(2335)) << version;
}

TEST(ToolpathRecord, DiffersInOldFiles)
{
    const std::string move = ToBytes(2, A, 100.0, true, 5, Up);
    const std::string oldMove = ToBytes(2, A, 100.0, true, 9, 5, Up);
    const auto read = [](std::uint32_t version, const std::string& bytes)
    { return FromBytes<vxToolPath>(bytes, {.version = version}); };
    const auto link = [](const vxToolPath& toolpath)
    {
        const vxTPSection& section = *toolpath.GetParts()[0]->GetParts()[0]->GetParts()[0];
        EXPECT_EQ(section.GetParts().size(), 1U);
        EXPECT_EQ(section.GetMoveCount(), 2U);
        return static_cast<const vxTPLink&>(section).GetCode();
    };
    // This version has no passes, slices or sections, just a count and the moves. They need the
    // extra 9 and no parameter, as moves are read by the same version number.
    EXPECT_EQ(read(31, ToBytes(2) + oldMove + oldMove).GetMoveCount(), 2U);
    // One pass, one slice, one section, kind 1 for a link and two moves.
    const std::string section = ToBytes(1, 1, 1, 1, 2);
    // The bytes of version 71 hold no code, and the link comes back with 2. From 72 on the code
    // stands behind the moves, here as 9.
    EXPECT_EQ(link(read(71, section + oldMove + oldMove)), 2);
    EXPECT_EQ(link(read(72, section + oldMove + oldMove + ToBytes(9))), 9);
    const std::string inch = ToBytes(2);
    EXPECT_EQ(read(117, inch + section + move + move + ToBytes(9)).GetUnits(), measures::vxUnitsFactory::Inch);

    const std::string newMove = move + ToBytes(4.0);
    const std::string moves = inch + section + newMove + newMove + ToBytes(9);
    const std::string attributes = ToBytes(Size{1}, 19, Size{4}, 7);
    // One entry with two markers for the parameter 4.0. Both moves have that parameter, and the
    // marker is expected on the first. The marker with value 5 and kind 4 is dropped, but its
    // bytes must be consumed to reach the one with value 6.
    const std::string markers = ToBytes(Size{1}, Size{2}, 4.0, Size{5}, 4, Size{6}, 3); // kind 4 isn't kept
    EXPECT_EQ(link(read(279, moves)), 9);
    EXPECT_EQ(link(read(282, moves + attributes)), 9);
    const vxToolPath withMarkers = read(283, moves + attributes + markers);
    EXPECT_EQ(withMarkers.GetParts()[0]->GetParts()[0]->GetParts()[0]->Get<19>(), 7U);
    EXPECT_EQ(withMarkers.GetGenericMarkers(*withMarkers.begin()), (vxToolPath::Markers{{.value = 6, .kind = 3}}));
    EXPECT_EQ(link(read(358, moves + attributes + markers)), 9);

    // From 359 on a section first gives its number of fits and the kind of each, hence the 1 and
    // the 0 ahead of the two moves.
    const std::string withFits = inch + ToBytes(1, 1, 1, 1, 1, 0, 2) + newMove + newMove + ToBytes(9) + attributes;
    EXPECT_EQ(link(read(359, withFits + markers)), 9);
    EXPECT_EQ(link(read(999, withFits + markers)), 9);
    // Reports for the second move, for one before it, and for one that isn't there.
    const std::string oldReport = ToBytes(false, true, 2.5, false, false, false);
    // The indices come as 1, 0 and 2. Only the first is kept: 0 goes back behind a move already
    // passed, and 2 is beyond a toolpath of two moves.
    const auto reports = [&](const std::string& last)
    {
        return ToBytes(true, Size{3}, 1) + oldReport + last + ToBytes(0) + oldReport + last + ToBytes(2) + oldReport +
               last;
    };
    // Version 1097 adds one more field to each report. With the wrong length, the next index would
    // be read from the middle of a report.
    for (const auto& [version, last] :
         {std::pair{1000U, std::string()}, {1096U, std::string()}, {1097U, ToBytes(false)}})
    {
        const vxToolPath toolpath = read(version, withFits + markers + reports(last));
        EXPECT_EQ(toolpath.GetMoveReportsMapper().GetSize(), 1U) << version;
        EXPECT_EQ(toolpath.GetMoveReportsMapper().GetMoveReport(*++toolpath.begin()).field2, 2.5) << version;
    }
}

TEST(ToolpathRecord, TellsOldHelicesByTheirBulge)
{
    const auto move = [](const Point& position) { return ToBytes(2, position, 100.0, true, 5, Up, 0.0); };
    const auto getAngle = [&](std::uint32_t version, double angle)
    {
        // The end move stands before the start move. A bulge is the tangent of a quarter of the
        // swept angle, so 1.0 means a half turn; the ends are 2 apart across the axis, which gives
        // a radius of 1, and the helix climbs from 0 to 2.
        const std::string helix = ToBytes(1, 1) + move({-1, 0, 2}) + move({1, 0, 0}) + ToBytes(Up, 1.0, 0.01, angle);
        const std::string bytes = ToBytes(1, 1, 1, 1, 0, 1) + helix + ToBytes(Size{0}, Size{0});
        const auto toolpath = FromBytes<vxToolPath>(bytes, {.version = version});
        const auto& fit =
            static_cast<const vxTPHelixFit&>(*toolpath.GetParts()[0]->GetParts()[0]->GetParts()[0]->GetParts()[0]);
        EXPECT_NEAR(fit.GetHelix().GetBase().radius, 1, 1e-12);
        EXPECT_NEAR(fit.GetHelix().GetPoint(fit.GetHelix().GetBase().sweepAngle).z, 2, 1e-12);
        return fit.GetTolerances().angle;
    };
    // The angle is a cosine in 376, radians in 377 and degrees from 378 on: 0.5 and
    // 1.0471975511965976 both mean 60 degrees. The odd last digits come from the conversion and
    // are compared exactly, so rewriting the formula can break the test.
    EXPECT_EQ(getAngle(376, 0.5), 60.00000000000001);
    EXPECT_EQ(getAngle(377, 1.0471975511965976), 59.99999999999999);
    EXPECT_EQ(getAngle(378, 60), 60);
    EXPECT_EQ(getAngle(535, 60), 60);
}

TEST(ToolpathRecord, PassesOverStrangeAttributes)
{
    const auto read = [](const std::string& attributes)
    {
        const auto toolpath = FromBytes<vxToolPath>(ToBytes(1, 1, 1, 1, 0, 0) + attributes + ToBytes(Size{0}, false));
        return toolpath.GetParts()[0]->GetParts()[0]->GetParts()[0]->GetValues();
    };
    using Values = vxTPGenericAttributes::Values;
    EXPECT_EQ(read(ToBytes(Size{2}, 5, Size{1}, true, 3, Size{1}, true)), (Values{{5, true}}));
    // When an index comes twice, the first value stays.
    EXPECT_EQ(read(ToBytes(Size{2}, 9, Size{4}, 6, 9, Size{4}, 7)), (Values{{9, 6}}));
    // The three letters go in without a length of their own, since Size{3} already gives it. The
    // reader has to skip that many bytes to find attribute 1.
    EXPECT_EQ(read(ToBytes(Size{2}, 0, Size{3}) + "abc" + ToBytes(1, Size{1}, true)), (Values{{1, true}}));
    EXPECT_EQ(read(ToBytes(Size{2}, 37, Size{1}, true, 38, Size{8}, 1.0)), (Values{{37, true}}));
}

TEST(ToolpathRecord, IsRefusedWhenDamaged)
{
    const std::string bytes = ToBytes(MakeToolpath());
    // Stops one byte short of the whole, which would be read without an error. Each shorter piece
    // must throw, so not even the last byte may be optional.
    for (std::size_t size = 0; size < bytes.size(); ++size)
        EXPECT_THROW(FromBytes<vxToolPath>(bytes.substr(0, size)), misc::vxException) << size;

    const auto read = [](const std::string& damaged) { return [=] { return FromBytes<vxToolPath>(damaged); }; };
    EXPECT_THAT(read(ToBytes(3)), tests::Raises(2141));
    EXPECT_THAT(read(ToBytes(1, 1, 1, 1, 2)), tests::Raises(2253)) << "a section";
    EXPECT_THAT(read(ToBytes(1, 1, 1, 1, 0, 1, 2)), tests::Raises(2253)) << "a fit";
    EXPECT_THAT(read(ToBytes(1, 0, Size{1}, Size{0}, 1.0)),
                tests::Raises(0, u"Error in markers deserialization: marker not found!"));
    // The count of markers needs eight bytes, but a plain 1 supplies four.
    EXPECT_THAT(read(ToBytes(1, 0, 1)), tests::Raises(2249)) << "a count of markers that is cut";
}

} // namespace
