/*
 * Checks what can be done with a posted move: it's converted into a step of a programme, cast to
 * its kind, turned into another kind, compared, and shifted along the tool. The kinds differ in
 * their number of rotary angles and share the base vxPostedMove. Reading data that a move doesn't
 * hold raises an error instead of giving an empty value. The last test covers the same kind of
 * cast for moves of a toolpath.
 */
#include <post/moves/postedmoves.h>

#include <post/moves/PostedStep.h>
#include <post/moves/toolaxis.h>
#include <post/moves/toolpathmoves.h>
#include <post/vxPostException.h>

#include <post/machines/vx5axMachDef.h>

#include <cadcam/toolpath/vx3axMove.h>

#include <tests/support/Exceptions.h>

namespace
{

using namespace post;

TEST(postedmovesTest, BecomeStepsOfAProgramme)
{
    vxPosted5axMove move({.point = {1.5, -2, 300.25}, .feedRate = 800, .isRapid = true, .type = vxPostedMove::Contour},
                         {10, 20});
    move.SetTime(0.5);
    // The axis values become floats; 300.25 and the others are exact in that type, so they can be
    // compared without a tolerance.
    const auto data = vxPostedMoveCaster::ToComplexMoveData(move, u"drag", true);
    EXPECT_THAT(data.GetAxisValues(), testing::ElementsAre(1.5F, -2.F, 300.25F, 10.F, 20.F));
    EXPECT_EQ(data.GetMoveType(), vxEnrichedPostedMoveN::CONTOUR_MOVE);
    EXPECT_EQ(data.GetComment(), u"drag");
    EXPECT_TRUE(data.IsRapid() && data.IsPhantom());
    EXPECT_EQ(data.GetFeedRate(), 800);
    EXPECT_EQ(data.GetTime(), 0.5);

    // 13 is no known type. The error has code 0, so the text is what tells it apart.
    move.SetMoveType(static_cast<vxPostedMove::Type>(13));
    EXPECT_THAT([&] { return vxPostedMoveCaster::ToComplexMoveData(move); },
                tests::Raises(0, u"Unknown vxPostedMove type!"));
}

TEST(postedmovesTest, AreSeenAsTheirKind)
{
    vxPosted4axMove move({}, {10});
    vxPostedMove& seen = move;
    EXPECT_EQ(&vxPostedMoveCaster::CastTo<vxPosted4axMove>(seen), &move);
    EXPECT_THAT([&] { return &vxPostedMoveCaster::CastTo<vxPosted5axMove>(seen); },
                tests::Raises(2190, u"Wrong function called"));
}

TEST(postedmovesTest, BecomeOtherKinds)
{
    vxPosted5axMove move({.point = {1, 2, 3}, .type = vxPostedMove::Retract}, {10, 20}, AngleState::SecondAngleFree);
    move.SetTime(7);
    // Going to fewer angles drops the last one, 20; going to more adds a 0. State and time come
    // along.
    EXPECT_EQ(vxPosted4axMove(move).GetAngles()[0], 10);
    const vxPosted6axMove more(move);
    EXPECT_TRUE(std::ranges::equal(more.GetAngles(), std::array{10, 20, 0}));
    EXPECT_EQ(more.GetAngleState(), AngleState::SecondAngleFree);
    EXPECT_EQ(more.GetTime(), 7);
    EXPECT_TRUE(*PostedStep(move).Clone() == move);
}

TEST(postedmovesTest, TellWhatTheyLack)
{
    const vxPosted6axMove move;
    EXPECT_THAT([&] { return move.GetExtendedData(); }, tests::Raises<vxPostException>(codes::NoExtendedData));
    EXPECT_THAT([&] { return move.GetSawOrientation(); }, tests::Raises<vxPostException>(codes::InvalidSawOrientation));
}

TEST(postedmovesTest, CompareAllThatTheyHold)
{
    vxPosted6axMove move({.point = {1, 0, 0}}, {1, 2, 3});
    move.SetSawOrientation({1, 0, 0});
    // firstPoint is given without isFirstPointSet, so the comparison further down passes over it.
    move.SetExtendedData({.firstPoint = {1, 2, 3}, .valueB = 7});
    // Edits a fresh copy and compares it with move, so the edits don't add up.
    const auto change = [&](const auto& edit)
    {
        vxPosted6axMove changed = move;
        edit(changed);
        return changed == move;
    };
    EXPECT_TRUE(change([](auto& copy) { copy.SetPoint({1 + 1e-13, 0, 0}); }));
    EXPECT_TRUE(change([](auto& copy) { copy.SetExtendedData({.valueB = 7}); })) << "points that aren't set";
    EXPECT_FALSE(change([](auto& copy) { copy.SetExtendedData({.valueB = 8}); }));
    EXPECT_FALSE(change([](auto& copy) { copy.GetAngles()[2] = 4; }));
    EXPECT_FALSE(change([](auto& copy) { copy.SetSawOrientation({0, 1, 0}); }));
    EXPECT_FALSE(change([](auto& copy) { copy.SetHelixFitInfo(misc::MakeAutoPointer<vxHelixFitInfo>()); }));
    EXPECT_FALSE(vxPosted4axMove() == vxPosted5axMove());
}

TEST(postedmovesTest, AreDrawnBackAlongTheTool)
{
    const vx5axMachDef machine(vx5axMachDef::HeadHead, {{{.direction = {0, 0, 1}}, {.direction = {0, 1, 0}}}});
    vxPosted5axMove move({.toolOrientation = {1, 0, 0}, .feedRate = 800, .type = vxPostedMove::Contour}, {0, 90});
    move.SetExtendedData({.valueB = 7, .isFirstPointSet = true});
    // b at 90 turns the tool from z to x. The toolpath point moves by 100 along it, and the
    // machine point adds the length 50 and the offset of 5 in z: {150, 0, 5}.
    const auto shifted = ShiftAlongToolOrientation(move, machine, {0, 0, 5}, 50, 100);
    EXPECT_EQ(shifted->GetToolpathPoint(), (vxMachDef::Point{100, 0, 0}));
    EXPECT_LT(GetLength(shifted->GetPoint() - vxMachDef::Point{150, 0, 5}), 1e-12);
    EXPECT_TRUE(shifted->IsRapid());
    EXPECT_EQ(shifted->GetFeedRate(), 0);
    // The shifted move is marked as inserted and keeps valueB, but its first point is no longer
    // set.
    EXPECT_EQ(shifted->GetExtendedData(), (vxExtendedPostedMove{.valueB = 7, .isInserted = true}));
    // The machine point is zero, and the tip lies 50 back along the tool direction.
    EXPECT_LT(GetLength(GetToolTip(move, machine, 50) - vxMachDef::Point{-50, 0, 0}), 1e-12);
}

TEST(toolpathmovesTest, AreSeenAsTheirKind)
{
    using namespace vxCNCMoveGrabber;
    const cadcam::vx5axMove five;
    const cadcam::vx6axMove six;
    EXPECT_EQ(&Get5axMove(five), &five);
    EXPECT_EQ(&Get6axMove(six), &six);
    // A six-axis move isn't accepted as a five-axis one, and the bare base class has an error of
    // its own.
    EXPECT_THAT([&] { return Get5axMove(six); }, tests::Raises<vxPostException>(codes::WrongKind));
    EXPECT_THAT([&] { return Get5axMove(cadcam::vx3axMove()); }, tests::Raises<vxPostException>(codes::WrongKind));
    EXPECT_THAT([&] { return Get6axMove(five); }, tests::Raises<vxPostException>(codes::WrongKind));
    EXPECT_THAT([&] { return Get5axMove(cadcam::vxCNCMove()); }, tests::Raises<vxPostException>(codes::AbstractMove));
}

} // namespace
