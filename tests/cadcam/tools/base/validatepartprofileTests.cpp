/*
 * Checks which error codes ValidatePartProfile raises for the outline of a tool part, given as a
 * list of 2D points. One test varies the outline of a holder, the other keeps two bad outlines and
 * varies the part. Both go through a helper that turns the outcome into a list of codes, where an
 * empty list means that the profile was accepted.
 */
#include <cadcam/errors/codes.h>
#include <cadcam/tools/base/validatepartprofile.h>

#include <tests/support/Exceptions.h>

#include <gtest/gtest.h>

namespace
{

using namespace cadcam;
using namespace cadcam::codes;
using Profile = vx2dContour<double>;
using Points = std::vector<vxTPoint2d<double>>;
using Codes = std::vector<std::uint32_t>;

// The codes come outermost first: the one that names the part, then the one that tells the reason.
Codes GetErrorCodes(const Profile& profile, ToolParts::Part part)
{
    return tests::GetErrorCodes([&] { ValidatePartProfile(profile, part); });
}

TEST(ValidatePartProfile, TellsHowAHolderIsUnsound)
{
    struct Case
    {
        const char* name;
        Points profile;
        Codes errorCodes;
    };
    // Going back along the same line is not a crossing, so the outlines that end outwards or have
    // a step out and back pass. The axis has a tolerance: x = -0.5e-6 passes and -2e-6 doesn't.
    // Crossing the axis is reported alone, even if the outline also crosses itself. In the last
    // two cases the segments cross near (5.06, 5.06), and a horizontal line from (5, 5) to the
    // axis would also meet the wall at (2, 5); the code for that line then replaces
    // ProfileCrossesItself.
    const Case cases[] = {
        {"nothing", {}, {}},
        {"a wall", {{5, 0}, {5, 10}}, {}},
        {"far above the tip", {{5, 20}, {8, 20}, {8, 30}}, {}},
        {"a point twice", {{5, 0}, {8, 0}, {8, 0}, {8, 10}}, {}},
        {"ends outwards", {{0, 0}, {23, 0}, {25, 2}, {25, 30}, {31.75, 30}, {0, 30}}, {}},
        {"begins inwards", {{0, 0}, {31.75, 0}, {25, 0}, {25, 30}, {0, 30}}, {}},
        {"has a step out and back", {{0, 0}, {25, 0}, {25, 10}, {30, 10}, {25, 10}, {25, 30}, {0, 30}}, {}},
        {"touches the axis from the wrong side", {{-0.5e-6, 0}, {5, 10}}, {}},
        {"reaches across the axis", {{-2e-6, 0}, {5, 10}}, {NegativeXInHolder}},
        {"reaches across the axis and crosses itself", {{-1, 0}, {5, 10}, {5, 0}, {0, 10}}, {NegativeXInHolder}},
        {"crosses itself, closed",
         {{1, 0}, {5, 10}, {5, 0}, {1, 10}, {1, 0}},
         {InvalidHolderProfile, ProfileCrossesItself}},
        {"crosses itself, open", {{1, 0}, {5, 10}, {5, 0}, {1, 10}}, {InvalidHolderProfile, ProfileCrossesItself}},
        {"crosses itself and the line from its start",
         {{5, 5}, {9, 9}, {9, 0}, {2, 9}, {2, 0}},
         {InvalidHolderProfile, LineFromFirstPointCrosses}},
        {"crosses itself and the line from its end",
         {{2, 0}, {2, 9}, {9, 0}, {9, 9}, {5, 5}},
         {InvalidHolderProfile, LineFromLastPointCrosses}}};
    for (const Case& tested : cases)
        EXPECT_EQ(GetErrorCodes(Profile(tested.profile), ToolParts::Holder), tested.errorCodes) << tested.name;
}

TEST(ValidatePartProfile, NamesThePart)
{
    const Profile acrossAxis(Points{{-1, 0}, {5, 10}});
    // The first and third segments cross at (3, 5).
    const Profile crossing(Points{{1, 0}, {5, 10}, {5, 0}, {1, 10}, {1, 0}});
    struct Case
    {
        ToolParts::Part part;
        // Expected codes, not the profile of the same name outside the struct. The list is empty
        // for NonCuttingPart, which may reach across the axis.
        Codes acrossAxis;
        // Only the outer code depends on the part; the check below adds ProfileCrossesItself to
        // it.
        std::uint32_t crossing;
    };
    for (const Case& tested : {Case{ToolParts::Holder, {NegativeXInHolder}, InvalidHolderProfile},
                               Case{ToolParts::Arbor, {NegativeXInArbor}, InvalidArborProfile},
                               Case{ToolParts::CuttingPart, {NegativeXInCuttingPart}, InvalidCuttingPart},
                               Case{ToolParts::NonCuttingPart, {}, InvalidNonCuttingPart}})
    {
        EXPECT_EQ(GetErrorCodes(acrossAxis, tested.part), tested.acrossAxis) << tested.part;
        EXPECT_EQ(GetErrorCodes(crossing, tested.part), (Codes{tested.crossing, ProfileCrossesItself})) << tested.part;
    }
}

} // namespace
