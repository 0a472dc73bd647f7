/*
 * Divides arcs of a tool's motion into pieces and checks that these lead through the places that
 * the motion really passes. Motion computes the true pose for a part of the way; DivideArc gets
 * only the first and the last pose, and DivideCircularWay fills each piece with poses.
 * ExpectToFollow goes from piece to piece, the end of one being the start of the next, and
 * compares places and tool axes. The last test asks for arcs that can't be.
 */
#include <rovan/verification/stock/arcs.h>

#include <engines/collision/rigidframes.h>
#include <engines/verifier/circularway.h>

#include <cadcam/values/vectors.h>

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

using namespace rovan;

namespace
{

using Vector = cadcam::vxTPoint3d<double>;

constexpr double Degree = std::numbers::pi / 180;

/// A tool on an arc about a vertical axis, as a machine moves it. Angles are in degrees.
struct Motion
{
    const char* name;
    double angle;
    double lean = 0;     ///< of the tool, against the arc's axis
    bool swings = false; ///< turns along with the arc; else it leans the same way all the time
    double rise = 0;
    ClosedArc::Way closed = ClosedArc::Way::None;

    [[nodiscard]] vxRigidFrame GetPose(double part) const
    {
        // Part runs from 0 at the start to 1 at the end. The quaternions below take half of each
        // angle: a lean of 90 degrees gives the cosine and sine of 45, about 0.707 each.
        const double turn = part * angle * Degree;
        const Vector place = Centre + Vector{Radius * std::cos(turn), Radius * std::sin(turn), part * rise};
        const vxQuaternion leaning = {
            static_cast<float>(std::cos(lean * Degree / 2)), static_cast<float>(std::sin(lean * Degree / 2)), 0, 0};
        const double twist = swings ? turn / 2 : 0;
        const vxQuaternion all = MultiplyQuaternions(
            {static_cast<float>(std::cos(twist)), 0, 0, static_cast<float>(std::sin(twist))}, leaning);
        return {static_cast<float>(place.x),
                static_cast<float>(place.y),
                static_cast<float>(place.z),
                all[0],
                all[1],
                all[2],
                all[3]};
    }

    static constexpr Vector Centre = {20, -10, 5};
    static constexpr double Radius = 30;
};

Vector GetPlace(const vxRigidFrame& pose)
{
    return {pose.x, pose.y, pose.z};
}

Vector GetAxis(const vxRigidFrame& pose)
{
    // The axis is compared instead of the quaternion, because q and -q are the same attitude, and
    // a turn of the tool about itself is left out.
    return Vector(RotateByQuaternion({pose.qw, pose.qx, pose.qy, pose.qz}, {0, 0, 1}));
}

/// The places that a motion really passes are those that the arc's pieces lead through.
void ExpectToFollow(const Motion& motion)
{
    // The centre's height, 400 against the motion's 5, and the axis's length of 2 must not matter:
    // the arc gives only a line to turn about.
    const Arc arc = {{20, -10, 400}, {0, 0, 2}};
    const auto places = DivideArc(arc, motion.GetPose(0), motion.GetPose(1), {motion.closed});
    ASSERT_TRUE(places);
    const auto pieceCount = static_cast<double>(places->size());
    vxRigidFrame from = motion.GetPose(0);
    double piecesDone = 0;
    for (const vxRigidFrame& to : *places)
    {
        const std::vector<vxRigidFrame> poses =
            verifier::DivideCircularWay(from, to, Vector(arc.centre), Vector(arc.axis), 0.01);
        for (std::size_t i = 0; i < poses.size(); ++i)
        {
            const double part = static_cast<double>(i) / static_cast<double>(poses.size() - 1);
            // The pieces count as equal parts of the motion. With 3 pieces and 1 done, the middle
            // of the next is at (1 + 0.5) / 3, half of the whole way.
            const vxRigidFrame expected = motion.GetPose((piecesDone + part) / pieceCount);
            EXPECT_LT(GetLength(GetPlace(poses[i]) - GetPlace(expected)), 1e-3);
            EXPECT_LT(GetLength(GetAxis(poses[i]) - GetAxis(expected)), 1e-5);
        }
        from = to;
        ++piecesDone;
    }
}

TEST(Arcs, FollowTheTool)
{
    // A full turn without a rise ends in the place where it began, so the two poses alone can't
    // tell it from standing still, and its way has to be named. At 359.99 degrees the ends are
    // still about 0.005 mm apart, and no way is given.
    constexpr Motion motions[] = {{"tiny", 0.02},
                                  {"quarter", 90},
                                  {"half", 180},
                                  {"long", 300},
                                  {"nearly closed", 359.99},
                                  {"full", 360, 0, false, 0, ClosedArc::Way::Round},
                                  {"screw", 360, 0, false, 4, ClosedArc::Way::Round},
                                  {"half, in a plane with the tool", 180, 90},
                                  {"long and leaning", 270, 30},
                                  {"full and leaning", 360, 30, false, 0, ClosedArc::Way::Round},
                                  {"long cone", 270, 30, true},
                                  {"full cone", 360, 30, true, 0, ClosedArc::Way::Swinging},
                                  {"climbing cone", 200, 20, true, 10}};
    for (const Motion& motion : motions)
    {
        SCOPED_TRACE(motion.name);
        ExpectToFollow(motion);
    }
}

TEST(Arcs, AreRefusedWhereNoneLeads)
{
    const Motion still{"", 0};
    EXPECT_FALSE(DivideArc({{20, -10, 0}, {0, 0, 1}}, still.GetPose(0), still.GetPose(1), {}));
    const Motion quarter{"", 90};
    // The centre is 5 mm off: the start is 25 mm away from it, the end about 30.4 mm, so no arc
    // about it joins them.
    EXPECT_FALSE(DivideArc({{25, -10, 0}, {0, 0, 1}}, quarter.GetPose(0), quarter.GetPose(1), {}));
}

} // namespace
