/*
 * Drives the verifier through its interface and compares the outcome with numbers worked out by
 * hand. A test gives it a precision, a stock and tools, hands over moves with Cut, and calls
 * ExecuteCuts, which carries out the moves that wait and returns their records. The stock and a
 * tool must be there before the first Cut, and tags, modes and comments are set before the moves
 * they are meant for. Results are read as contact bits of the records, as volumes or points of the
 * stock's mesh, or as chunks and deviations. The first tests mostly use a resting cube of 20 mm,
 * thus 8000 mm³, while the Lathe fixture turns a bar about the x axis.
 */
#include "cuts.h"

#include <engines/verifier/PassingBody.h>
#include <engines/verifier/circularway.h>
#include <engines/verifier/core/VerifierException.h>
#include <engines/verifier/vxKervaDecorator.h>

#include <cadcam/errors/codes.h>
#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/solids/vxExtrudedSolidDefinition.h>
#include <cadcam/solids/vxMeshSolidDefinition.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSlotMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/special/vxGenericSawingTool.h>
#include <cadcam/tools/special/vxGenericTool.h>
#include <cadcam/tools/turning/vxGenericExtrudedTool.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>
#include <cadcam/tools/turning/vxSquareTurningTool.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/Meshes.h>
#include <tests/support/Solids.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <limits>
#include <numbers>
#include <random>

namespace
{

namespace codes = verifier::codes;
using std::numbers::pi;
using Contact = CutRecord::Contact;
using Tool = misc::vxAutoPointer<cadcam::vxTool>;
constexpr auto Metric = measures::vxMeasurable::Units::Metric;

/// With a cube of 20 mm and the tool.
std::unique_ptr<vxRovanVerifier> MakeVerifier(const Tool& tool, float cell = 0.2F)
{
    // CreateVerifier returns a bare pointer, which the unique_ptr owns from here on.
    std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    verifier->SetPrecision(cell);
    verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cuts::MakeCube()), 0.01F);
    // The 7 is the tool's number, which ComparesTheStockWithATarget expects back in its gouge
    // record. SetCurrentTool takes the place in this list instead, counted from 0: with this
    // single tool, SetCurrentTool(1) throws.
    verifier->SetTools({{tool, 7}});
    return verifier;
}

/// 6 mm wide, with flutes of 5 mm, and a holder from 25 mm on that is 30 mm wide.
Tool MakeShortMill(double shaftDiameter)
{
    // The shaft takes the place of the body's shoulder. Its second argument repeats the flute
    // length of 5, as in the other tests that set a shoulder, so a shaft wider than 6 mm touches
    // what the flutes have left standing.
    cadcam::MillBody body = MakeMillBody(6, 5, 25);
    body.shoulder = cadcam::vxShoulderDefinitionExtender(shaftDiameter, 5, Metric);
    return misc::MakeAutoPointer<cadcam::vxEndMill>(body);
}

// Contacts are bits, so the result tells which kinds occurred in any of the records, but not in
// which one or how often. No records at all give 0, the same as records without contacts.
std::uint32_t CombineContacts(const std::vector<CutRecord>& records)
{
    std::uint32_t contacts = 0;
    for (const CutRecord& record : records)
        contacts |= record.contacts;
    return contacts;
}

// Each case gets a verifier of its own, so no cut of an earlier case has made room for a later
// one. The poses form a chain whose moves are carried out together.
TEST(Verifier, RecordsWhatMustNotTouchTheStock)
{
    struct Case
    {
        const char* name;
        double shaftDiameter;
        cuts::Poses poses;
        std::uint32_t contacts;
        // Both members have defaults, so most cases leave them out and run as plain feed moves
        // without a distance to keep.
        bool isRapid = false;
        float holderDistance = 0;
    };
    // The top of the cube is at 20. Flutes of 5 mm with the tip at 15 end just there, and at 14.95
    // the shaft is 0.05 mm deep in uncut material. The holder begins at tip + 25: with the tip at
    // -5.1 it is at 19.9 and touches, and with the tip at 0 it is 5 mm above the cube, between the
    // distances 4.5 and 5.5. In "shaft ahead" the last move goes aside while it rises, so the
    // shaft meets the wall of the hole.
    const std::vector<Case> cases = {
        {"through air", 6, {MakePose(-20, 10, 5), MakePose(-20, 15, 5)}, 0},
        {"slot as deep as the flutes", 6, {MakePose(-5, 10, 15), MakePose(25, 10, 15)}, 0},
        {"slot deeper than the flutes", 6, {MakePose(-5, 10, 14.95), MakePose(25, 10, 14.95)}, Contact::Shaft},
        {"plunge", 6, {MakePose(10, 10, 25), MakePose(10, 10, 5)}, 0},
        {"plunge with a wide shaft", 6.2, {MakePose(10, 10, 25), MakePose(10, 10, 5)}, Contact::Shaft},
        {"plunge as far as the holder", 6, {MakePose(10, 10, 25), MakePose(10, 10, -5.1)}, Contact::Holder},
        {"shaft ahead", 6, {MakePose(10, 10, 25), MakePose(10, 10, 5), MakePose(14, 10, 25)}, Contact::Shaft},
        {"rapid", 6, {MakePose(-5, 10, 16), MakePose(25, 10, 16)}, Contact::Edge, true},
        {"far enough", 6, {MakePose(10, 10, 25), MakePose(10, 10, 0)}, 0, false, 4.5F},
        {"too near", 6, {MakePose(10, 10, 25), MakePose(10, 10, 0)}, Contact::NearHolder, false, 5.5F}};
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.name);
        const auto verifier = MakeVerifier(MakeShortMill(test.shaftDiameter));
        // The mode and the distance are set before the cuts to which they apply.
        verifier->SetRapidMode(test.isRapid);
        verifier->SetHolderProximity(test.holderDistance);
        // Starts at 1, since a move needs the pose before it: three poses make two moves.
        for (std::size_t i = 1; i < test.poses.size(); ++i)
            verifier->Cut(test.poses[i - 1], test.poses[i]);
        EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), test.contacts);
    }
}

/// A long holder leans by so little that the cosine of the angle can't tell.
TEST(Verifier, MissesNoContactOfToolsThatHardlyLean)
{
    const std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    // A fine cell, as the holder comes only about 0.06 mm into the block.
    verifier->SetPrecision(0.05F);
    verifier->SetStockModel(tests::Block({3, 3, 600}), 0.01F);
    // The holder begins 500 mm above the tip and is 100 mm long, so its upper end is level with
    // the top of the block at 600 mm. There a small angle has its greatest effect.
    cadcam::MillBody body = MakeMillBody(6, 5, 500);
    body.holder = cadcam::vxHolderDefinition(20, 100, Metric);
    verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(body), 1}});
    const auto getPose = [](double lean)
    {
        // The holder's radius is 10, so upright its side is at x = -0.22, just beside the block.
        // Leaning by 0.00047 moves its upper end by 600 * 0.00047 = 0.28, which is 0.06 too much.
        vxRigidFrame pose = MakePose(-10.22, 1.5, 0);
        // For an angle of 0.00047 the cosine of its half is 1 - 2.8e-8, which a float rounds to 1.
        // Only qy, about 0.000235, still tells that the tool leans.
        pose.qw = static_cast<float>(std::cos(lean / 2));
        pose.qy = static_cast<float>(std::sin(lean / 2));
        return pose;
    };
    // Forty cuts that stand still and touch nothing go first, so the one with the contact comes
    // last in a batch of 41.
    for (int i = 0; i < 40; ++i)
        verifier->Cut(getPose(0), getPose(0));
    verifier->Cut(getPose(0), getPose(0.00047)); // 0.28 at its upper end
    EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), Contact::Holder);
}

/// The tool wanders in and out of the cube and leans, mostly with little room about it. Then it mills slots as wide as
/// its shaft, one deeper than the other.
TEST(Verifier, MissesNoContactOfCutsThatWait)
{
    // The seed is fixed, so each run with the same standard library mills the same way. Another
    // library may draw other numbers, as the standard leaves the distribution's method open.
    std::mt19937 random(1);
    // Goes from the last value by at most "most" to either side and stays within low and high. The
    // clamp needs low <= high.
    const auto getNext = [&](double from, double most, double low, double high)
    { return std::clamp(from + std::uniform_real_distribution<double>(-most, most)(random), low, high); };
    cadcam::vxTPoint3d<double> tip = {10, 10, 20};
    double lean = 0;
    cuts::Poses way = {MakePose(10, 10, 20)};
    for (int i = 1; i <= 3000; ++i)
    {
        // Every hundredth step may be up to 10 mm long in each direction, the others up to 0.5 mm,
        // so long moves are mixed in among the short ones.
        const double step = i % 100 == 0 ? 10 : 0.5;
        // An upright tool at 8 has its shaft from 13 on, well inside the cube. At 16 the shaft
        // begins at 21, above the top. The holder, at 33 or more, stays clear in both halves.
        const double lowest = i < 1500 ? 8 : 16; // deep cuts with contacts, then long runs without any
        // Within braces the calls run from left to right, so x, y and z draw their random numbers
        // in this order. As arguments of a function the order would be open, and the way could
        // differ between compilers.
        tip = {getNext(tip.x, step, -5, 25), getNext(tip.y, step, -5, 25), getNext(tip.z, step, lowest, 20)};
        // The angle rests for 150 steps and changes for the next 150, by up to 0.02 rad a step. So
        // there are moves of constant lean as well as moves that turn the tool. While it rests, no
        // random number is drawn.
        lean = i % 300 < 150 ? lean : getNext(lean, 0.02, -0.3, 0.3);
        way.push_back(MakePose(tip.x, tip.y, tip.z));
        // A turn about x by an angle has the quaternion (cos, sin, 0, 0) of half that angle, hence
        // lean / 2. The other two parts stay as MakePose left them for an upright tool.
        way.back().qw = static_cast<float>(std::cos(lean / 2));
        way.back().qx = static_cast<float>(std::sin(lean / 2));
    }
    // Fifteen passes along x in steps of 0.1 mm, there and back, each 1 mm deeper than the last,
    // from 19 down to 5. For i = 250, in the second pass, x is 0.1 * (200 - 50) = 15 and z is 19 -
    // 1 = 18; the whole-number division keeps z constant within a pass.
    for (int i = 0; i < 3000; ++i)
        way.push_back(MakePose(0.1 * (i / 200 % 2 == 0 ? i % 200 : 200 - i % 200), 10, 19 - i / 200));

    using Contacts = std::vector<std::pair<double, std::uint32_t>>;
    // Mills the whole way and calls ExecuteCuts after every "together" moves. The result has the
    // tag and the contacts of each record that touched something, in the order in which they came,
    // so a contact told for a neighbouring move would show up as a difference.
    const auto mill = [&](vxRovanVerifier& verifier, std::size_t together)
    {
        Contacts contacts;
        for (std::size_t i = 1; i < way.size(); ++i)
        {
            // The tag is the number of the move. It is set before Cut, since the record comes only
            // later, from ExecuteCuts.
            verifier.SetCutTag(static_cast<double>(i));
            verifier.Cut(way[i - 1], way[i]);
            // Goes on to ExecuteCuts after the last move too, else the rest of a batch would be
            // lost: 6000 moves in batches of 7 leave one over. With 10000 all the moves wait until
            // the end.
            if (i % together != 0 && i + 1 < way.size())
                continue;
            for (const CutRecord& record : verifier.ExecuteCuts())
                if (record.contacts != 0)
                    contacts.emplace_back(record.tag, record.contacts);
        }
        return contacts;
    };
    // Once the shaft and the holder merely touch, and once they also remove what they touch. In
    // the second case, each contact changes the stock that later cuts meet.
    for (const bool doAllCut : {false, true})
    {
        const auto make = [&]
        {
            auto verifier = MakeVerifier(MakeShortMill(6));
            verifier->SetCutParts({.nonCuttingEdge = doAllCut, .holder = doAllCut});
            return verifier;
        };
        // The yardstick carries out each cut at once, so there is nothing in it to put together or
        // to leave out.
        const auto prompt = make();
        const Contacts expected = mill(*prompt, 1);
        // Without enough contacts, the comparison below would hold without showing anything.
        EXPECT_GT(expected.size(), 50);
        for (const std::size_t together : {7, 1000, 10000})
        {
            SCOPED_TRACE(together);
            const auto verifier = make();
            EXPECT_EQ(mill(*verifier, together), expected) << doAllCut;
            // The points are compared exactly, without a tolerance: batches must leave the same
            // stock down to the last bit, not just one of about the same shape.
            EXPECT_EQ(verifier->GetStockMesh()->GetPoints(), prompt->GetStockMesh()->GetPoints()) << doAllCut;
        }
    }
}

/// From the first corner to the other one.
cadcam::vxMeshSolidDefinition MakeBox(const cadcam::vxTPoint3d<double>& low, const cadcam::vxTPoint3d<double>& high)
{
    // The matrix is given row by row, with the sizes on the diagonal and the low corner in the
    // last column. This needs a cube from 0 to 1 on each axis. For {-15, -2, 0} and {15, 2, 20},
    // its corner (1, 1, 1) goes to (30 - 15, 4 - 2, 20 + 0), which is the high corner.
    cadcam::vxTMesh<double> box = tests::Cube<double>();
    const cadcam::vxTPoint3d<double> size = high - low;
    box.Transform(
        cadcam::vxMatrix<double, 4, 4>({size.x, 0, 0, low.x, 0, size.y, 0, low.y, 0, 0, size.z, low.z, 0, 0, 0, 1}));
    return cadcam::vxMeshSolidDefinition(box);
}

/// A holder that is 30 mm wide in x, but only 4 mm in y. It begins 25 mm above the tip.
TEST(Verifier, ChecksHoldersThatAreNotRound)
{
    cadcam::MillBody body = MakeMillBody(6, 5, 25);
    // Heights of the box count from where the holder begins, so its 0 is 25 mm above the tip.
    body.holder = cadcam::vxHolderDefinition(MakeBox({-15, -2, 0}, {15, 2, 20}));
    const Tool mill = misc::MakeAutoPointer<cadcam::vxEndMill>(body);
    // Replaces qw and qz only, so the pose must come in upright. The result is a turn about the
    // tool's own axis, which would make no difference for a round holder.
    const auto turn = [](vxRigidFrame pose, double angle)
    {
        pose.qw = static_cast<float>(std::cos(angle / 2));
        pose.qz = static_cast<float>(std::sin(angle / 2));
        return pose;
    };
    struct Case
    {
        const char* name;
        vxRigidFrame from;
        vxRigidFrame to;
        std::uint32_t contacts;
        float distance = 0;
    };
    // At y = -4 the narrow holder ends at y = -2, 2 mm beside the cube, hence the distances 2.1
    // and 1.9. Turned by a quarter it reaches to y = 11. A turn of 0.12 brings its corner out by
    // 15 * sin(0.12) + 2 * cos(0.12) = 3.78, still less than 4. With the tip at -5 the holder lies
    // exactly on the top of the cube, which is no contact.
    const std::vector<Case> cases = {
        {"narrow side", MakePose(0, -4, -10), MakePose(20, -4, -10), 0},
        {"near", MakePose(0, -4, -10), MakePose(20, -4, -10), Contact::NearHolder, 2.1F},
        {"not that near", MakePose(0, -4, -10), MakePose(20, -4, -10), 0, 1.9F},
        {"wide side", turn(MakePose(0, -4, -10), pi / 2), turn(MakePose(20, -4, -10), pi / 2), Contact::Holder},
        {"turned on the spot", MakePose(10, -4, -10), turn(MakePose(10, -4, -10), pi / 2), Contact::Holder},
        {"turned too little", MakePose(10, -4, -10), turn(MakePose(10, -4, -10), 0.12), 0},
        {"from above", MakePose(10, 10, 6), MakePose(10, 10, -5.1), Contact::Holder},
        {"resting", MakePose(10, 10, 6), MakePose(10, 10, -5), 0}};
    for (const Case& test : cases)
    {
        SCOPED_TRACE(test.name);
        const auto verifier = MakeVerifier(mill);
        // The edge is left out, so contacts can come from the holder alone.
        verifier->SetCheckedParts({.edge = false, .holder = true});
        verifier->SetHolderProximity(test.distance);
        verifier->Cut(test.from, test.to);
        EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), test.contacts);
    }
}

/// An angle head: the mill lies along x, 12 mm above the tip of the tool, below a block.
TEST(Verifier, CutsWithPartsThatHavePlacesOfTheirOwn)
{
    // The rows give x' = z, y' = y and z' = 12 - x. So the axis of the mill, which was z, points
    // along x from (0, 0, 12), and its 6 mm of width lie between z = 9 and z = 15.
    const cadcam::vxMatrix<double, 4, 4> lying({0, 0, 1, 0, 0, 1, 0, 0, -1, 0, 0, 12, 0, 0, 0, 1});
    // The holder has no matrix of its own and stays where it is drawn, from x = -20 to 0. At the
    // pose x = -4 it therefore ends 4 mm before the cube.
    const std::vector<cadcam::PlacedToolPart> parts = {
        {cadcam::vxCuttingPartDefinition(6, 10, Metric), lying},
        {cadcam::vxHolderDefinition(MakeBox({-20, -5, 0}, {0, 5, 30})), {}}};
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxGenericTool>(parts, Metric));
    verifier->Cut(MakePose(-4, -10, 0), MakePose(-4, 30, 0)); // the mill reaches 6 mm into the cube
    EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), 0U);
    // The mill is 10 mm long and starts at x = -4, so it takes 6 mm in x and 6 mm in z over the
    // full 20 mm in y.
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - 6 * 6 * 20, 0.01));

    // Now the holder removes material as well. The second cut runs at x = 3, where the holder
    // covers the first 3 mm of the cube over its full height, and the mill the next 10 mm.
    verifier->SetCutParts({.edge = true, .holder = true});
    verifier->SetCheckedParts({.edge = false});
    verifier->Cut(MakePose(3, -10, 0), MakePose(3, 30, 0));
    verifier->ExecuteCuts();
    // The first slot, up to x = 6, lies within what the second cut removes, so it isn't subtracted
    // once more.
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - (3 * 20 + 10 * 6) * 20, 0.1));
}

/// A disc with round edges, below a shaft that is wider than what is flat of it.
TEST(Verifier, CutsWithDiscsBelowWideShafts)
{
    cadcam::MillBody body = MakeMillBody(10, 3, 25);
    // The flat part of the disc is 10 - 2 * 1.4 = 7.2 mm wide. The shaft of 9 mm thus begins above
    // the rounding of the upper edge.
    body.shoulder = cadcam::vxShoulderDefinitionExtender(9, 3, Metric);
    const cadcam::MillCorner edge = {1.4, cadcam::CornerRadiusType::Given};
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxSlotMill>(body, edge));
    verifier->SetCutParts({.edge = true, .nonCuttingEdge = true});
    verifier->SetCheckedParts({.edge = false});
    verifier->Cut(MakePose(-10, 10, 15), MakePose(30, 10, 15));
    verifier->ExecuteCuts();
    // The cross-section of the slot: the disc from 15 to 18, less its four rounded corners, each
    // of which lacks (1 - pi / 4) * r², and above it 2 mm of the shaft up to the top at 20. That
    // is 30 - 1.68 + 18 = 46.3 mm².
    const double slot = 10 * 3 - (4 - pi) * 1.4 * 1.4 + 9 * 2;
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - 20 * slot, 2));
}

/// It grazes the top of the cube, and has made its place when it comes again.
TEST(Verifier, LetsAHolderRemoveWhatItTouches)
{
    const auto verifier = MakeVerifier(MakeShortMill(6));
    verifier->SetCutParts({.edge = true, .holder = true});
    // The shaft is named neither here nor among the parts that cut. It goes through the cube below
    // the holder, but the expected contacts and volume count nothing of it. The flutes, from -10
    // to -5, pass below the cube.
    verifier->SetCheckedParts({.edge = true, .holder = true});
    // The same move twice: the holder touches at first and removes what is in its way, so the
    // second pass finds room and makes no contact.
    for (const std::uint32_t contacts : {std::uint32_t{CutRecord::Holder}, 0U})
    {
        verifier->Cut(MakePose(-30, 10, -10), MakePose(50, 10, -10));
        EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), contacts);
    }
    // The holder begins at -10 + 25 = 15 and is wider than the cube, so the upper 5 mm are gone
    // entirely.
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - 20 * 20 * 5, 0.1));
}

/// In steps of a fiftieth of a cell. From a twentieth on it is told, and what has touched the cube removes that.
TEST(Verifier, TellsOfWhatSinksInBitByBit)
{
    struct Case
    {
        const char* name;
        cadcam::vxHolderDefinition holder;
        double rest; ///< where the tip stands when the part lies on the cube
        bool isRapid;
        std::uint32_t contacts;
    };
    // This holder serves two of the cases. In the third one it stays far above, as the tip itself
    // lies on the cube.
    const cadcam::vxHolderDefinition round(30, 20, Metric);
    const std::vector<Case> cases = {{"round holder", round, -5, false, Contact::Holder},
                                     {"holder of triangles",
                                      cadcam::vxHolderDefinition(MakeBox({-8, -8, 0}, {8, 8, 20})),
                                      -5,
                                      false,
                                      Contact::Holder},
                                     {"edge at rapid", round, 20, true, Contact::Edge}};
    for (const Case& test : cases)
        for (const int together : {1, 12})
        {
            SCOPED_TRACE(std::string(test.name) + ", " + std::to_string(together));
            cadcam::MillBody body = MakeMillBody(6, 5, 25);
            body.holder = test.holder;
            const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(body));
            // All parts remove what they touch. That is what starts the count of depth afresh
            // after a contact has been told.
            verifier->SetCutParts({.edge = true, .nonCuttingEdge = true, .holder = true});
            verifier->SetRapidMode(test.isRapid);
            verifier->Cut(MakePose(10, 10, 25), MakePose(10, 10, test.rest));
            // The mask leaves out the other kinds of contact. The part in question just lies on
            // the cube here, which must not count yet.
            EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()) & test.contacts, 0U);
            std::vector<double> told;
            for (int step = 1; step <= 12; ++step)
            {
                verifier->SetCutTag(step);
                verifier->Cut(MakePose(10, 10, test.rest - 0.004 * (step - 1)),
                              MakePose(10, 10, test.rest - 0.004 * step));
                // With 12 the steps all wait for one call, with 1 each is carried out at once. The
                // tags that are told must be the same.
                if (step % together == 0)
                    for (const CutRecord& record : verifier->ExecuteCuts())
                        if ((record.contacts & test.contacts) != 0)
                            told.push_back(record.tag);
            }
            // A cell is 0.2 mm and a twentieth of it 0.01 mm. Two steps sink in by 0.008, which
            // isn't told, and the third makes it 0.012, which is. The stock is then cut to that
            // depth and the sum begins again, so every third step is told.
            EXPECT_THAT(told, testing::ElementsAre(3, 6, 9, 12));

            // Goes on from 12 * 0.004 = 0.048, where the last contact was. The 60 steps of 0.0002
            // add up to 0.012, again more than 0.01, so these tiny steps must be summed up and not
            // be dropped one by one.
            for (int step = 0; step < 60; ++step) // a thousandth of a cell each
                verifier->Cut(MakePose(10, 10, test.rest - 0.048 - 0.0002 * step),
                              MakePose(10, 10, test.rest - 0.0482 - 0.0002 * step));
            EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()) & test.contacts, test.contacts);
        }
}

// The shaft is 0.4 mm wider than the mill and makes contact once the ramp is deep enough. The tags
// that come back must name the same moves, however many of them are carried out together.
TEST(Verifier, TellsWhichMoveMadeContact)
{
    const auto cut = [](std::size_t batch)
    {
        const auto verifier = MakeVerifier(MakeShortMill(6.4));
        std::vector<CutRecord> contacts;
        const auto execute = [&]
        {
            // Copies the tag and the contacts alone. The other members keep their defaults, so the
            // comparison of whole records below doesn't depend on them.
            for (const CutRecord& record : verifier->ExecuteCuts())
                if (record.contacts != 0)
                    contacts.push_back({.contacts = record.contacts, .tag = record.tag});
        };
        for (int i = 0; i < 60; ++i) // a ramp along and back, always a bit deeper
        {
            // Ten steps of 1.4 mm in x, then ten back, while z falls by 0.2 in each step. Step 13
            // is at x = 3 + 7 * 1.4 = 12.8 and z = 17.4. The shaft comes down to the top of the
            // cube at step 25, where the tip is at 15.
            const auto getPose = [](int step)
            { return MakePose(3 + (step / 10 % 2 == 0 ? step % 10 : 10 - step % 10) * 1.4, 10, 20 - step * 0.2); };
            verifier->SetCutTag(i + 1);
            verifier->Cut(getPose(i), getPose(i + 1));
            // True for the first move too. With 100 that move is carried out alone, and the other
            // 59 wait for the call after the loop.
            if (i % batch == 0)
                execute();
        }
        // Fetches what a batch has left over. With a batch of 1 nothing waits any more.
        execute();
        return contacts;
    };
    const std::vector<CutRecord> expected = cut(1);
    // The bounds make sure that the case is of use: some moves make contact and others don't. If
    // all did, a wrong tag could hardly be seen.
    EXPECT_GT(expected.size(), 5U);
    EXPECT_LT(expected.size(), 40U);
    EXPECT_EQ(cut(7), expected);
    EXPECT_EQ(cut(100), expected);
}

/// None of the pieces comes deep enough for a contact, but all of them together do.
TEST(Verifier, MakesOneCutOfItsPieces)
{
    // The holder begins 25 mm above the tip: at 20.03 in step 0, just over the cube, and at 19.97
    // in step 10. The whole cut thus ends 0.03 mm deep, while one piece sinks by 0.006, less than
    // a twentieth of the cell of 0.2.
    const auto getPose = [](int step) { return MakePose(10, 5 + step, -4.97 - 0.006 * step); };
    constexpr int count = 10;
    const auto prepare = []
    {
        auto verifier = MakeVerifier(MakeShortMill(6));
        verifier->SetCutParts({.edge = true, .holder = true});
        verifier->SetCheckedParts({.edge = true, .holder = true});
        // This cut comes before the pieces and must outlast them. If EndPieces took it back too,
        // the points would differ from those of "whole" further down.
        verifier->Cut(MakePose(0, -5, 10), MakePose(0, 25, 10));
        verifier->ExecuteCuts();
        return verifier;
    };
    const auto whole = prepare();
    whole->Cut(getPose(0), getPose(count));
    EXPECT_EQ(CombineContacts(whole->ExecuteCuts()), Contact::Holder);
    for (const bool areExecuted : {false, true})
    {
        SCOPED_TRACE(areExecuted);
        const auto verifier = prepare();
        // From here on the cuts can be taken back. EndPieces(false) does that and returns true,
        // and then the one long cut is made on the stock as it was before the pieces.
        verifier->BeginPieces();
        std::uint32_t contacts = 0;
        for (int step = 0; step < count; ++step)
        {
            verifier->Cut(getPose(step), getPose(step + 1));
            // If the pieces aren't carried out one by one, their records are never asked for here
            // and the sum stays 0.
            contacts |= areExecuted ? CombineContacts(verifier->ExecuteCuts()) : 0;
        }
        EXPECT_EQ(contacts, areExecuted ? std::uint32_t{Contact::Holder} : 0);
        // Works in both cases, whether the pieces have been carried out or still wait.
        EXPECT_TRUE(verifier->EndPieces(false));
        verifier->Cut(getPose(0), getPose(count));
        EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), Contact::Holder);
        // Nothing of the pieces may be left: the points are exactly those of a stock that had the
        // whole cut alone.
        EXPECT_EQ(verifier->GetStockMesh()->GetPoints(), whole->GetStockMesh()->GetPoints());
        EXPECT_FALSE(verifier->EndPieces(false)) << "that has been done";
    }

    // A chunk that is removed between the pieces ends the way back. EndPieces then returns false,
    // and the caller has to keep what the pieces have done.
    whole->BeginPieces();
    whole->Cut(MakePose(10, -5, -1), MakePose(10, 25, -1));
    whole->ExecuteCuts();
    whole->RemoveChunk(0);
    EXPECT_FALSE(whole->EndPieces(false)) << "else the chunk would be back";
}

/// Whoever shows the stock looks at it again only then.
TEST(Verifier, TellsWhetherTheStockHasChanged)
{
    // The mill is 30 mm wide and covers the cube in one pass, so a layer is taken off evenly and a
    // second pass at the same height finds nothing.
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(30, 15, 30)));
    struct Case
    {
        const char* name;
        double height;
        bool hasChanged;
    };
    // The cases share one verifier and build on each other: "the same again" holds only because
    // the case before it went to the same height.
    const std::vector<Case> cases = {{"just above", 20, false},
                                     {"a twentieth of a millimetre", 19.95, true},
                                     {"the same again", 19.95, false},
                                     {"as much again", 19.9, true},
                                     {"through air", 25, false}};
    for (const Case& test : cases)
    {
        verifier->Cut(MakePose(-20, 10, test.height), MakePose(40, 10, test.height));
        // A cut that changes nothing and touches nothing it shouldn't gives no record, so an empty
        // list means that the stock looks as it did before.
        EXPECT_EQ(!verifier->ExecuteCuts().empty(), test.hasChanged) << test.name;
    }
}

TEST(Verifier, CutsCircles)
{
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(4, 15, 30)));
    const vxRigidFrame east = MakePose(15, 10, 12);
    const vxRigidFrame west = MakePose(5, 10, 12);
    // The axis has length 2, so its direction counts and not its length. The way leads from one
    // side of the centre to the opposite one, thus half a turn with a radius of 5.
    verifier->CircularCut(east, west, {10, 10, 0}, {0, 0, 2});
    EXPECT_TRUE(verifier->ExecuteCuts().at(0).hasChangedStock);
    // The mill of 4 mm sweeps radii from 3 to 7. Half of that ring is pi * (49 - 9) / 2, and half
    // a disc of radius 2 sticks out at each end, together pi * 4. All of it is 20 - 12 = 8 mm
    // deep.
    const double half = 8 * (pi * (49 - 9) / 2 + pi * 4);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - half, 0.001 * half));

    // The second half closes the ring. Its centre lies at another height than the tool, which
    // makes no difference, as that is a shift along the axis.
    verifier->CircularCut(west, east, {10, 10, 30}, {0, 0, 2});
    verifier->ExecuteCuts();
    const double ring = 8 * pi * (49 - 9);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - ring, 0.001 * ring));

    // Even when the centre is that far away, the last point must be exactly the goal, so that the
    // next move begins where this one has ended.
    for (const double far : {1e9, 1e30}) // as only a damaged file has it: in even more pieces there would be no memory
        EXPECT_EQ(verifier::DivideCircularWay(west, east, {10, far, 0}, {0, 0, 1}, 0.002).back().x, east.x);
}

TEST(Verifier, SaysWhatItCantCut)
{
    // ExecuteCuts isn't called in this test: each error must come from the call that gets the bad
    // input, not from a later one.
    const vxRigidFrame from = MakePose(0, 0, 10);
    const vxRigidFrame to = MakePose(20, 0, 10);
    const std::unique_ptr<vxRovanVerifier> empty(CreateVerifier());
    EXPECT_THAT([&] { empty->Cut(from, to); }, tests::Raises(codes::NoStock));
    EXPECT_THAT([&] { static_cast<void>(empty->GetStockMesh()); }, tests::Raises(codes::NoStock));
    const auto broken = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
    std::vector<cadcam::vxTPoint3d<float>> points = broken->GetPoints();
    // One coordinate of one point is enough to have the mesh refused, as a stock as well as a
    // target.
    points.front().x = std::numeric_limits<float>::quiet_NaN();
    broken->Replace(std::move(points), std::vector(broken->GetTriangles()), {});
    const auto isRefused = tests::Raises(cadcam::codes::InfiniteCoordinates);
    EXPECT_THAT([&] { empty->SetStockModel(broken, 0); }, isRefused);
    EXPECT_THAT([&] { empty->SetTargetModel(broken, true); }, isRefused);

    // SetTools takes the saw, and the refusal comes only when it is to cut.
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxGenericSawingTool>());
    EXPECT_THAT([&] { verifier->Cut(from, to); }, tests::Raises(codes::SawWithoutShape));
    // The list has one tool, at place 0, so 1 is the first place beyond its end.
    EXPECT_THROW(verifier->SetCurrentTool(1), misc::vxIdxRangeException<std::uint64_t>);
    verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(), 1}});
    EXPECT_THAT([&] { verifier->Cut(from, {std::numeric_limits<float>::quiet_NaN(), 0, 0}); },
                tests::Raises(codes::NoPlace));
    // All zeros is no rotation: a quaternion of length 0 can't be scaled to length 1.
    EXPECT_THAT([&] { verifier->Cut(from, {0, 0, 0, 0, 0, 0, 0}); }, tests::Raises(codes::NoPlace));
    // An empty list is allowed. It takes away the tool set before, and the next Cut has none.
    verifier->SetTools({});
    EXPECT_THAT([&] { verifier->Cut(from, to); }, tests::Raises(codes::NoTool));
}

TEST(Verifier, FindsBodiesInTheStock)
{
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(6, 25, 40)));
    const auto jaw = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cuts::MakeCube());
    // The jaw is a second cube of 20 mm. At x = 20 it shares a face with the stock, which is no
    // collision as long as the distance to keep is 0.
    const std::uint32_t resting = verifier->AddBody(jaw, 0, MakePose(20, 0, 0));
    // This one ends at x = -0.5, beside the stock. It collides because it is to keep a distance of
    // 1 mm.
    const std::uint32_t near = verifier->AddBody(jaw, 1, MakePose(-20.5, 0, 0));
    // Stands 3 mm deep in the stock, from y = 10 on.
    const std::uint32_t deep = verifier->AddBody(jaw, 0, MakePose(0, 10, 17));
    EXPECT_TRUE(verifier->CheckCollision());
    EXPECT_THAT(verifier->GetCollidingIds(), testing::ElementsAre(near, deep));

    verifier->EnableBody(near, false);
    // The mill is 6 mm wide, so the two slots take y from 10 to 16 and from 15 to 21. Their floor
    // at 16 is 1 mm below the jaw, and the wall at y = 10 touches its side without a collision.
    for (const double y : {13, 18}) // there, the jaw stands in a step
        verifier->Cut(MakePose(-5, y, 16), MakePose(25, y, 16));
    verifier->ExecuteCuts();
    EXPECT_FALSE(verifier->CheckCollision());

    // Moved by 1 mm into the stock. This must count against the stock as it is after the cuts,
    // without adding the body anew.
    verifier->SetBodyPose(resting, MakePose(19, 0, 0));
    EXPECT_TRUE(verifier->CheckCollision());
    EXPECT_THAT(verifier->GetCollidingIds(), testing::ElementsAre(resting));
    verifier->RemoveBody(resting);
    EXPECT_FALSE(verifier->CheckCollision());
}

/// Also deeper than a cell, where depths are cut off.
TEST(Verifier, TellsHowDeepABodyComes)
{
    // The distance says how near the body has to come. A negative one asks that it goes in deeper
    // than that: at z = 17 the jaw is 3 mm deep, which reaches -2.7 but not -3.3. At z = 21 it is
    // 1 mm above, which reaches 1.3 but not 0.7. With cells of 0.2 mm, 3 mm are 15 cells.
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(6, 25, 40)));
    const auto jaw = std::make_shared<const verifier::Solid>(cuts::MakeCube());
    struct Case
    {
        vxRigidFrame from;
        vxRigidFrame to;
        float distance;
        bool isReached;
    };
    for (const auto& [from, to, distance, isReached] :
         {Case{MakePose(0, 0, 17), MakePose(0, 0, 17), -2.7F, true},
          {MakePose(0, 0, 17), MakePose(0, 0, 17), -3.3F, false},
          {MakePose(0, 0, 21), MakePose(0, 0, 21), 1.3F, true},
          {MakePose(0, 0, 21), MakePose(0, 0, 21), 0.7F, false},
          {MakePose(-30, 0, 17), MakePose(30, 0, 17), -2.7F, true}, // it passes, and stands beside at both ends
          {MakePose(-30, 0, 21), MakePose(30, 0, 21), 0, false}})
        EXPECT_EQ(verifier->IsReachedBy({jaw, {{from, to}}}, distance), isReached) << from.x << " " << distance;

    // Half a block, whose middle lies on its surface. It leaves with that ahead.
    using Mesh = cadcam::vxTMesh<float>;
    // A prism with the corners (-8, -8), (15, -8) and (-8, 15). The middle of the box around it,
    // (3.5, 3.5), lies on the slanted side, where x + y = 7. Its top is 1.3 mm inside the cube,
    // whose lower side is at 0.
    std::vector<Mesh::Point> points;
    std::vector<Mesh::Triangle> triangles;
    for (const float z : {-14.0F, 1.3F})
        points.insert(points.end(), {{-8, -8, z}, {15, -8, z}, {-8, 15, z}});
    using Corners = std::array<std::uint32_t, 3>;
    // Points 0 to 2 are the lower triangle and 3 to 5 the upper one. The corners run
    // counterclockwise as seen from outside. Two triangles close the ends, and two make up each of
    // the three sides.
    for (const Corners& corners :
         {Corners{0, 2, 1}, {3, 4, 5}, {0, 1, 4}, {0, 4, 3}, {1, 2, 5}, {1, 5, 4}, {2, 0, 3}, {2, 3, 5}})
        triangles.push_back({.points = corners, .normal = {}});
    const auto wedge = std::make_shared<const verifier::Solid>(Mesh(points, triangles, Metric));
    // The wedge starts 1.3 mm deep and moves away from the cube, so it is deepest at the start:
    // deeper than 1, but not than 1.6. However far it goes, the answer must stay the same, as must
    // that for a way of length 0.
    for (const auto& [distance, isReached] : {std::pair(-1.0F, true), {-1.6F, false}})
        for (const double way : {0, 2, 5, 30})
            EXPECT_EQ(verifier->IsReachedBy({wedge, {{MakePose(0, 0, 0), MakePose(-way, -way, 0)}}}, distance),
                      isReached)
                << distance << " " << way;
}

TEST(Verifier, ComparesTheStockWithATarget)
{
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(6, 25, 40)));
    // Without a target there is nothing to compare with, and the list is empty rather than an
    // error.
    EXPECT_TRUE(verifier->GetExcesses().empty());
    cadcam::vxTMesh<float> flat = cuts::MakeCube(); // only 18 high
    // Scales z by 0.9, so the top goes from 20 to 18 and 2 mm of the stock are too much until it
    // is milled.
    flat.Transform(cadcam::vxMatrix<float, 4, 4>({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0.9F, 0, 0, 0, 0, 1}));
    verifier->SetTargetModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(flat), true);
    verifier->SetGougeThreshold(-0.1F, -1);
    verifier->SetExcessThreshold(0.1F, -1);

    // Before the first cut each excess belongs to no move, and the greatest is the layer of 2 mm.
    float greatest = 0;
    for (const DeviationRecord& record : verifier->GetExcesses())
    {
        greatest = std::max(greatest, record.size);
        EXPECT_GT(record.size, 0.1F);
        EXPECT_EQ(record.move, DeviationRecord::NeverCut);
    }
    EXPECT_NEAR(greatest, 2, 0.01);
    EXPECT_TRUE(verifier->GetGouges().empty());

    // Six slots, 4 mm apart and 6 mm wide, overlap and cover the whole top. The fourth goes to
    // 17.5, and its neighbours at 18 can't hide that.
    for (int i = 0; i < 6; ++i) // the fourth one too deep
    {
        // Tags begin at 11, so the fourth cut, with i = 3, has tag 14. The gouge has to name that
        // one and not its place in the batch.
        verifier->SetCutTag(11 + i);
        verifier->SetMoveComment(i == 3 ? u"too deep" : u"");
        const double height = i == 3 ? 17.5 : 18;
        verifier->Cut(MakePose(-5, i * 4, height), MakePose(25, i * 4, height));
    }
    verifier->ExecuteCuts();
    EXPECT_TRUE(verifier->GetExcesses().empty());
    const std::vector<DeviationRecord> gouges = verifier->GetGouges();
    // ASSERT and not EXPECT, since the lines below read the first element.
    ASSERT_EQ(gouges.size(), 1U);
    EXPECT_NEAR(gouges[0].size, -0.5, 0.01);
    EXPECT_EQ(gouges[0].move, 14);
    EXPECT_EQ(gouges[0].toolNumber, 7U);
    EXPECT_EQ(gouges[0].comment, u"too deep");

    // A gouge of -0.5 with an offset of -0.45 leaves 0.05 mm, which is within the threshold of
    // 0.1.
    verifier->SetDeviationOffset(-0.45F);
    EXPECT_TRUE(verifier->GetGouges().empty());
}

/// The tool is lifted from the end of a slot, whose surface both moves share. Its edge is worn by large cells.
TEST(Verifier, TellsOfAGougeOnlyForTheMoveThatMadeIt)
{
    // The ends of the slots lie at no multiple of either cell: 8.7 is 43.5 cells of 0.2 mm. So the
    // wall at the end, which both moves touch, goes between the points.
    for (const float cell : {0.2F, 1.0F})
        for (const auto& [x, y] : {std::pair(8.7, 10.1), {12.3, 9.9}, {13.1, 13.7}, {9.3, 5.3}})
        {
            const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(6, 25, 40)), cell);
            verifier->SetTargetModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cuts::MakeCube()), true);
            // The slot is 2 mm below the target's surface, far beyond the threshold of 0.5, so the
            // gouge is found with the large cell as well.
            verifier->SetGougeThreshold(-0.5F, -1);
            verifier->SetCutTag(1);
            verifier->Cut(MakePose(-5, 10.1, 18), MakePose(x, y, 18));
            verifier->SetCutTag(2);
            // Straight up from where the slot ends. It removes nothing new, so it may not take
            // over the gouge of the first move.
            verifier->Cut(MakePose(x, y, 18), MakePose(x, y, 30));
            verifier->ExecuteCuts();
            const std::vector<DeviationRecord> gouges = verifier->GetGouges();
            ASSERT_EQ(gouges.size(), 1U) << cell << " " << x;
            EXPECT_EQ(gouges[0].move, 1);
        }
}

/// Cuts a cube apart in steps, with a target that it should become and that some cuts miss.
class AskedVerifier
{
public:
    // The target is 18 mm high. The first cuts go to 17 and a little above, so there are gouges
    // from the start, while the rest of the top is still an excess.
    AskedVerifier()
    {
        cadcam::vxTMesh<float> flat = cuts::MakeCube();
        flat.Transform(cadcam::vxMatrix<float, 4, 4>({1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0.9F, 0, 0, 0, 0, 1}));
        m_verifier->SetTargetModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(flat), true);
        m_verifier->SetGougeThreshold(-0.1F, -1);
        m_verifier->SetExcessThreshold(0.1F, -1);
    }

    // Cuts and carries out one step, so that questions can be asked between any two. Steps 0 to 3
    // graze the top, 4 to 7 go down to 9, and 8 to 11 go right through, which lets the cube fall
    // apart. Within each four, x is 0, 4, 8 and 12, and step % 3 slants the slot by up to 2 mm:
    // step 5 goes from x = 4 to 6 at height 9.
    void Cut(int step)
    {
        const double x = 4 * (step % 4);
        const double height = step < 4 ? 17 + 0.3 * step : step < 8 ? 9 : -1;
        m_verifier->SetCutTag(step + 1);
        m_verifier->Cut(MakePose(x, -5, height), MakePose(x + step % 3, 25, height));
        m_verifier->ExecuteCuts();
    }

    /// All that it knows about places and pieces.
    [[nodiscard]] std::vector<float> Ask()
    {
        // The count of the chunks comes first, then six numbers for each deviation, gouges before
        // excesses. All in one list of floats, so that a single comparison covers values, places
        // and order.
        std::vector<float> answers = {static_cast<float>(m_verifier->GetNumberOfChunks())};
        for (const auto& records : {m_verifier->GetGouges(), m_verifier->GetExcesses()})
            for (const DeviationRecord& record : records)
                answers.insert(answers.end(),
                               {record.size,
                                record.place.x,
                                record.place.y,
                                record.place.z,
                                static_cast<float>(record.move),
                                static_cast<float>(record.chunk)});
        return answers;
    }

private:
    // Made before the constructor's body runs, which already sets the target on it.
    std::unique_ptr<vxRovanVerifier> m_verifier =
        MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(2, 25, 40)));
};

// Answers may be kept from one question to the next and only brought up to date. This compares a
// verifier that is asked after every step with one that makes the same cuts and is asked once at
// their end.
TEST(Verifier, AnswersTheSameWhetherItWasAskedBefore)
{
    AskedVerifier often;
    for (int step = 0; step < 12; ++step)
    {
        often.Cut(step);
        const std::vector<float> answers = often.Ask();
        // Compares after steps 3, 7 and 11, at the end of each kind of cut. The question before
        // this line is still asked every time, as that is what could leave something stale behind.
        if (step % 4 != 3)
            continue;
        // Starts from the whole cube and makes all the steps again, so nothing was asked of it
        // before.
        AskedVerifier once;
        for (int i = 0; i <= step; ++i)
            once.Cut(i);
        EXPECT_EQ(answers, once.Ask()) << step;
    }
}

TEST(Verifier, HasTheSameBoxAfterARoughMesh)
{
    const auto cut = []
    {
        auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxSpherMill>(MakeMillBody(6, 10, 30)));
        // The ball has a radius of 3 and its middle at 20.3. With ways 3 mm apart, ridges are left
        // between them, up to 20.3 - sqrt(9 - 2.25) = 17.7. These thin ridges decide the upper end
        // of the box.
        for (int i = 0; i < 8; ++i)
            verifier->Cut(MakePose(3 * i, -5, 17.3), MakePose(3 * i, 25, 17.3));
        verifier->ExecuteCuts();
        return verifier;
    };
    const auto rough = cut();
    // The result is thrown away: what counts is that making such a mesh leaves no trace in the box
    // that is asked for next.
    static_cast<void>(rough->GetStockMesh({}, 0.5F));
    EXPECT_EQ(rough->GetBoundingBox().max.z, cut()->GetBoundingBox().max.z);
}

// Two slots cut the cube into plates and a third one joins none of them and parts none. The plates
// are counted, measured, taken away and chosen by a point.
TEST(Verifier, DividesTheStockIntoChunks)
{
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(2, 25, 40)));
    EXPECT_EQ(verifier->GetNumberOfChunks(), 1U);
    verifier->Cut(MakePose(5, -5, -1), MakePose(5, 25, -1));
    verifier->Cut(MakePose(15, -5, -1), MakePose(15, 25, -1));
    // Leaves 5 mm below it, so each plate stays in one piece.
    verifier->Cut(MakePose(-5, 10, 5), MakePose(25, 10, 5)); // not all the way down
    verifier->ExecuteCuts();

    // The cross-section of the third slot, 2 mm wide and 15 deep. A plate has 20 * 20 = 400 mm²
    // less that. The plates are 4, 8 and 4 mm thick, as the slots take x from 4 to 6 and from 14
    // to 16.
    constexpr double slot = 2 * 15;
    const std::array volumes = {4 * (400 - slot), 8 * (400 - slot), 4 * (400 - slot)};
    ASSERT_EQ(verifier->GetNumberOfChunks(), volumes.size());
    for (std::uint32_t chunk = 0; chunk < volumes.size(); ++chunk)
        EXPECT_TRUE(tests::IsSolid(*verifier->GetChunkMesh(chunk), volumes.at(chunk), 0.01)) << chunk;
    // A number beyond the last chunk gives an empty mesh and no exception.
    EXPECT_EQ(verifier->GetChunkMesh(3)->GetNumberOfTriangles(), 0U);

    verifier->RemoveChunk(0);
    EXPECT_EQ(verifier->GetNumberOfChunks(), 2U);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), volumes[1] + volumes[2], 0.01));
    // The point lies in the plate that has just been removed. Nothing would be left to keep, so
    // this is refused, and the stock must stay as it is for the next call.
    EXPECT_THAT([&] { verifier->KeepChunksAtPoints({{2, 2, 2}}, 0.1F); }, tests::Raises(codes::NoChunkAtPoints));
    verifier->KeepChunksAtPoints({{19, 19, 19}}, 0.1F);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), volumes[2], 0.01));
}

/// It lies on the far side of the cell that has the last of the material.
TEST(Verifier, FindsTheChunkOfASlenderTip)
{
    // Pairs of radius and height: a bar with a radius of 2 up to 10, then a cone that comes to a
    // point at 22. One cell of 0.2 mm below its end, the cone has a radius of only 0.2 * 2 / 12 =
    // 0.033.
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 0}, {2, 0}, {2, 10}, {0, 22}, {0, 0}};
    const auto bar = cadcam::CreateRevolvedMesh<float>(cadcam::vx2dPolyLine<double>(half), 0.001, Metric);
    const std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    verifier->SetPrecision(0.2F);
    verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(bar), 0.01F);
    const auto left = verifier->GetStockMesh();
    // Taken from the stock's own mesh, so the highest point is surely one that a user could have
    // picked. It is copied out of the mesh, which must not be empty here.
    const auto tip = *std::ranges::max_element(left->GetPoints(), {}, &cadcam::vxTPoint3d<float>::z);
    // With a distance of 0 the point itself must lead to the chunk, without a search around it.
    EXPECT_NO_THROW(verifier->KeepChunksAtPoints({tip}, 0));
}

/// Two slots divide the cube into three plates.
std::unique_ptr<vxRovanVerifier> MakePlates()
{
    // The plates are 0 to 4, 6 to 14 and 16 to 20 in x. In most of the tests below they have the
    // numbers 0, 1 and 2.
    auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(2, 25, 40)));
    verifier->SetMoveComment(u"slot");
    for (const double x : {5, 15})
        verifier->Cut(MakePose(x, -5, -1), MakePose(x, 25, -1));
    // The cuts still wait, and the caller has to call ExecuteCuts. TellsWhenTheStockFallsApart
    // makes use of this to set its handler first.
    return verifier;
}

TEST(Verifier, MovesChunksToAnother)
{
    const auto verifier = MakePlates();
    verifier->ExecuteCuts();
    const cadcam::vxTMesh<float> all = *verifier->GetStockMesh();
    constexpr double outer = 4 * 400;
    constexpr double middle = 8 * 400;

    // Chunks go from verifier to verifier, past all decorators.
    const auto make = [](vxRovanVerifier* verifier) -> std::unique_ptr<vxRovanVerifier>
    { return std::make_unique<vxKervaDecorator>(misc::vxAutoPointer<vxRovanVerifier>(verifier)); };
    // The decorator takes over the bare pointer and owns the verifier within. "inner" merely
    // points to it and is valid as long as "other" lives.
    const auto other = make(CreateVerifier());
    vxRovanVerifier* const inner = dynamic_cast<vxKervaDecorator&>(*other).GetInnermostVerifier();
    // Three calls that are refused and may not change anything: a number that no chunk has, a
    // decorator in place of the verifier within, and the verifier itself as the goal.
    EXPECT_THAT([&] { verifier->MoveChunksTo({7}, inner); }, tests::Raises(codes::NoChunksToMove));
    EXPECT_THAT([&] { verifier->MoveChunksTo({1}, other.get()); }, tests::Raises(codes::NoOtherVerifier));
    EXPECT_THAT([&] { verifier->MoveChunksTo({1}, verifier.get()); }, tests::Raises(codes::NoOtherVerifier));
    verifier->MoveChunksTo({1}, inner);
    // The chunk that went away keeps its number, with an empty mesh. So chunk 2 is still the outer
    // plate, and the one that comes back finds its place.
    EXPECT_EQ(verifier->GetNumberOfChunks(), 3U);
    EXPECT_EQ(verifier->GetChunkMesh(1)->GetNumberOfTriangles(), 0U);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetChunkMesh(2), outer, 0.01));
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 2 * outer, 0.01));
    EXPECT_TRUE(tests::IsSolid(*other->GetStockMesh(), middle, 0.01));

    // A verifier that has lent nothing. It may not take chunks that belong to another one.
    const auto stranger = make(MakePlates().release());
    EXPECT_THAT([&] { stranger->TakeChunksBack(other.get()); }, tests::Raises(codes::ForeignChunks));

    // What happens to the chunk in the meantime comes back with it.
    other->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(4, 25, 40)), 2}});
    // From and to are the same: a tool that just stands there also removes what it covers, here 10
    // mm deep with a radius of 2.
    other->Cut(MakePose(10, 10, 10), MakePose(10, 10, 10));
    other->ExecuteCuts();
    const double bore = pi * 4 * 10;
    // Afterwards the other verifier has no stock at all, and this one has all three plates again,
    // the middle one with its hole.
    verifier->TakeChunksBack(inner);
    EXPECT_FALSE(other->HasStock());
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 2 * outer + middle - bore, 0.01 * bore));
    EXPECT_EQ(verifier->GetNumberOfChunks(), 3U);

    // The points lie in the first and the last plate, so two chunks go at once. The other verifier
    // takes them although it has given its stock back.
    verifier->MoveChunksAtPointsTo({{1, 1, 1}, {19, 1, 1}}, 0.1F, inner);
    EXPECT_TRUE(tests::IsSolid(*other->GetStockMesh(), 2 * outer, 0.01));
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), middle - bore, 0.01 * bore));
}

TEST(Verifier, TellsHowFarChunksCanGo)
{
    const auto verifier = MakePlates();
    verifier->ExecuteCuts();
    vxvChunkManager& chunks = verifier->GetChunkManager();
    // The slot between the plates is 2 mm wide, and a cell of 0.2 mm is allowed as error. If no
    // distance came back, -1 would make the check fail.
    EXPECT_NEAR(chunks.GetChunkDistance(0, {1, 0, 0}).value_or(-1), 2, 0.2);
    // The vector has length 3, and the answer is still in millimetres: only its direction matters.
    EXPECT_NEAR(chunks.GetChunkDistance(2, {-3, 0, 0}).value_or(-1), 2, 0.2);
    // Nothing stands in the way on the outer side, and nothing above the middle plate. Then there
    // is no distance, which is something else than 0.
    EXPECT_FALSE(chunks.GetChunkDistance(0, {-1, 0, 0}));
    EXPECT_FALSE(chunks.GetChunkDistance(1, {0, 0, 1}));
    EXPECT_THAT([&] { static_cast<void>(chunks.GetChunkDistance(0, {1, 1, 0})); }, tests::Raises(codes::WayAcrossAxes));
}

TEST(Verifier, HidesChunksUntilTheyGetNewNumbers)
{
    const auto verifier = MakePlates();
    verifier->ExecuteCuts();
    // Chunk 2 is hidden and shown again, chunk 1 stays hidden. After chunk 0 is removed, number 1
    // means the former number 2 and must be visible, whether the flags move along or all start
    // anew.
    vxvChunkManager& chunks = verifier->GetChunkManager();
    chunks.SetChunkVisible(1, false);
    chunks.SetChunkVisible(2, false);
    chunks.SetChunkVisible(2, true);
    EXPECT_TRUE(chunks.IsChunkVisible(0));
    EXPECT_FALSE(chunks.IsChunkVisible(1));
    EXPECT_TRUE(chunks.IsChunkVisible(2));
    verifier->RemoveChunk(0);
    EXPECT_TRUE(chunks.IsChunkVisible(1)); // it was number 2
}

TEST(Verifier, TellsWhenTheStockFallsApart)
{
    // The handler is called from within ExecuteCuts and changes the stock there and then. It keeps
    // the plate at the middle of the cube, 8 mm thick, and the caller gets back a stock that is
    // already tidied up.
    struct Keeper final : VerifierUtil::vxvChunkDetectionHandler
    {
        void HandleChunks(vxRovanVerifier& verifier) override { verifier.KeepChunksAtPoints({{10, 10, 10}}, 0.1F); }
    };
    const auto verifier = MakePlates();
    // The cuts of MakePlates haven't been carried out yet, so the watch is set up before the stock
    // falls apart.
    verifier->DetectChunks();
    verifier->SetChunkDetectionHandler(misc::MakeAutoPointer<Keeper>());
    verifier->ExecuteCuts();
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8 * 400, 0.01));
}

/// Settings of a single tool count together with those for all.
TEST(Verifier, KnowsWhichToolsMayCut)
{
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(6, 25, 40)));
    // Takes the present settings and changes a single entry, so all else stays as it was.
    ToolPartSettings settings = verifier->GetToolPartSettings(true);
    settings.parts[ToolPartSettings::CuttingPart][ToolPartSettings::Removes] = 0;
    verifier->SetToolPartSettings(settings, true);
    EXPECT_EQ(verifier->GetToolPartSettings(true), settings);
    verifier->Cut(MakePose(-5, 10, 15), MakePose(25, 10, 15));
    const std::vector<CutRecord> records = verifier->ExecuteCuts();
    // A cutting part that may not remove anything counts as a contact when it meets the stock,
    // even at feed. Contacts and changes are separate: here is a record with the one and without
    // the other.
    EXPECT_EQ(CombineContacts(records), Contact::Edge);
    EXPECT_FALSE(records.back().hasChangedStock);

    verifier->SetToolPartSettings({}, false);
    // The same move again. It finds the material untouched and now removes it.
    verifier->Cut(MakePose(-5, 10, 15), MakePose(25, 10, 15));
    EXPECT_TRUE(verifier->ExecuteCuts().at(0).hasChangedStock);
}

/// A wall is built on the cube, milled, and built on again.
TEST(Verifier, AddsMaterial)
{
    const std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    verifier->SetPrecision(0.2F);
    // The last argument gives the room in which material may be added, up to 30 in z, 10 mm above
    // the cube.
    verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cuts::MakeCube()), 0.01F, {}, {20, 20, 30});
    verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(4, 6, 25)), 1},
                        {misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(2, 15, 25)), 2}});
    // Read and written while the first tool is the current one. The second tool keeps its settings
    // and removes material, else it couldn't cut the slot.
    ToolPartSettings settings = verifier->GetToolPartSettings(true);
    settings.parts[ToolPartSettings::CuttingPart][ToolPartSettings::Removes] = 0;
    settings.parts[ToolPartSettings::CuttingPart][ToolPartSettings::Adds] = 1;
    verifier->SetToolPartSettings(settings, true);
    verifier->SetCheckedParts({.edge = true, .holder = true});

    // Chooses the tool each time, as the slot in between uses the other one.
    const auto addWall = [&](double height)
    {
        verifier->SetCurrentTool(0);
        verifier->Cut(MakePose(5, 10, height), MakePose(15, 10, height)); // 6 mm high
    };
    addWall(19); // 1 mm of it lies in the cube
    verifier->SetCurrentTool(1);
    // The wall and the slot wait together. The slot must find the wall already there, so their
    // order has to be kept although the tools differ.
    verifier->Cut(MakePose(10, 5, 18), MakePose(10, 15, 18)); // a slot through the wall and into the cube
    const std::vector<CutRecord> records = verifier->ExecuteCuts();
    EXPECT_EQ(CombineContacts(records), 0U);
    EXPECT_TRUE(records.back().hasChangedStock);
    // The wall goes from 19 to 25, of which 5 mm stand above the cube. Seen from above it is 4 *
    // 10 mm with half a disc of radius 2 at both ends.
    const double wall = 5 * (4 * 10 + 4 * pi);
    // Through the wall, the slot is 2 mm wide, 4 mm long and 5 mm high. In the cube it is 2 mm
    // deep and 10 mm long, with round ends of radius 1. That is 40 + 46.3 = 86.3 mm³.
    const double slot = 5 * (2 * 4) + 2 * (2 * 10 + pi);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 + wall - slot, 0.1));

    addWall(19); // closes the slot again, but for what lies beside the wall and below it
    verifier->ExecuteCuts();
    // The second wall fills the slot over its own width of 4 mm and from 19 to 25, thus 6 * 2 * 4
    // = 48 mm³. The other 38.3 mm³ stay open in the cube.
    const double left = slot - 6 * 2 * 4;
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 + wall - left, 0.1));
    // This height lies beyond the room given with the stock. Cut refuses it at once, before
    // anything is carried out.
    EXPECT_THAT([&] { verifier->Cut(MakePose(5, 10, 50), MakePose(15, 10, 50)); }, tests::Raises(codes::NoRoomToAdd));
}

/// A turret holds many tools, and other pallets have stocks of their own.
TEST(Verifier, RemembersNoCutThatCantReachTheStock)
{
    const tests::TemporaryFolder folder;
    const auto verifier = MakeVerifier(MakeShortMill(6));
    // Saves the stock and returns the size of the file. A cut that is remembered makes the file
    // longer, so equal sizes tell that it was dropped. Each call writes over the same file.
    const auto countBytes = [&]
    {
        const auto path = folder.Path() / "stock";
        verifier->SaveWorkpieceFile(misc::vxstring(path.native()));
        return std::filesystem::file_size(path);
    };
    verifier->Cut(MakePose(-5, 10, 15), MakePose(25, 10, 15)); // else the file needn't tell of the tool
    verifier->ExecuteCuts();
    // The holder has a radius of 15 and begins 25 mm above the tip. At x = 32 it reaches to x =
    // 17, over the cube, and at x = 50 only to 35. While the stock turns about (10, 10), its
    // corners go round at a radius of 14.1. A mill at x = -5.5 comes as near as 12.5 to the axis
    // and may meet them, although the resting cube is out of its reach.
    const struct
    {
        const char* name;
        vxRigidFrame from;
        vxRigidFrame to;
        bool isTurning;
        bool isFar;
    } cases[] = {
        {"above", MakePose(10, 10, 30), MakePose(60, 10, 30), false, true},
        {"beside, with the holder above the stock", MakePose(32, 10, -10), MakePose(32, 15, -10), false, false},
        {"further aside", MakePose(50, 10, -10), MakePose(50, 15, -10), false, true},
        {"there, but it tilts", MakePose(50, 10, -10), MakePose(50, 15, -10, 1.5, 0, -1), false, false},
        {"through the stock", MakePose(-50, 10, 19.9), MakePose(70, 10, 19.9), false, false},
        {"where corners pass that turn", MakePose(-5.5, 10, 5), MakePose(-5.5, 11, 5), true, false},
        {"beyond them", MakePose(-36, 10, 5), MakePose(-36, 11, 5), true, true},
    };
    for (const auto& [name, from, to, isTurning, isFar] : cases)
    {
        const auto before = countBytes();
        // Both are set for each case, as the verifier is shared and would keep the turning of the
        // case before.
        verifier->SetTurningCentre({10, 10, 0});
        verifier->SetTurningSpindleMode(isTurning ? 1 : 0);
        verifier->Cut(from, to);
        verifier->ExecuteCuts();
        EXPECT_EQ(countBytes() == before, isFar) << name;
    }
}

/// Whether a mill stands upright on one side of the axis or on the other, it leaves the same of a cube that turns.
TEST(Verifier, MillsStocksThatTurnAlikeOnBothSidesOfTheirAxis)
{
    // The two places lie opposite each other across the axis at (10, 10). At a distance of 11.7
    // the mill takes off radii from 9.7 to 13.7, which are mostly the corners of the cube. The
    // resulting volumes may differ by 10 mm³.
    const auto getVolume = [](double x, double y)
    {
        const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(4, 25, 40)));
        verifier->SetTurningRotaryAxis(2);
        verifier->SetTurningCentre({10, 10, 0});
        verifier->SetTurningSpindleMode(1);
        verifier->Cut(MakePose(10 + x, 10 + y, 25), MakePose(10 + x, 10 + y, 10));
        verifier->ExecuteCuts();
        return tests::GetVolume(*verifier->GetStockMesh());
    };
    EXPECT_NEAR(getVolume(-6, -10), getVolume(6, 10), 10);
}

/// Wherever the mill ends between the points of the lattice.
TEST(Verifier, ChecksShaftsOfMillsBesideTheAxisOfAStockThatTurns)
{
    // The mill stands 4 mm beside the axis with a radius of 3 and clears radii from 1 to 7. A
    // shaft of 4 mm needs 2 to 6 and passes, one of 8 mm needs 0 to 8 and touches on both sides.
    for (const auto& [shaft, contacts] : {std::pair(4.0, 0U), {8.0, std::uint32_t{Contact::Shaft}}})
        for (const double tip : {10.0, 10.0625, 10.1})
        {
            const auto verifier = MakeVerifier(MakeShortMill(shaft), 0.25F);
            verifier->SetCheckedParts({.edge = false, .nonCuttingEdge = true});
            verifier->SetTurningRotaryAxis(2);
            verifier->SetTurningCentre({10, 10, 0});
            verifier->SetTurningSpindleMode(1);
            verifier->Cut(MakePose(14, 10, tip + 15), MakePose(14, 10, tip));
            EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), contacts) << shaft << " at " << tip;
        }
}

/// Holes get wider by twice as much as the mill stands beside the axis, also where that is far from the origin. Less
/// than a tenth of a cell is taken for rounding: it would take a thousand times longer.
TEST(Verifier, MillsHolesNearlyOnTheAxisOfAStockThatTurns)
{
    // Returns what a plunge of 10 mm removes. The stock is replaced by a block at the given
    // height, while the tool from MakeVerifier stays in place.
    const auto getRemoved = [](double beside, double height)
    {
        const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(4, 25, 40)));
        verifier->SetStockModel(tests::Block({20, 20, 20}, {0, 0, static_cast<float>(height)}), 0.01F);
        verifier->SetTurningRotaryAxis(2);
        verifier->SetTurningCentre({10, 10, 0});
        verifier->SetTurningSpindleMode(1);
        verifier->Cut(MakePose(10 + beside, 10, height + 25), MakePose(10 + beside, 10, height + 10));
        verifier->ExecuteCuts();
        return 8000 - tests::GetVolume(*verifier->GetStockMesh());
    };
    // A tenth of a cell is 0.02, so 0.015 counts as on the axis and 0.05 doesn't. The hole then
    // has a radius of 2.05 and 132.0 mm³ in place of 125.7. With 0.015 taken at its word there
    // would be 127.6, so the tolerance of 1 tells all of these apart.
    for (const double height : {0, 1000})
        for (const auto& [beside, wider] : {std::pair(0.0, 0.0), {0.015, 0.0}, {0.05, 0.05}})
            EXPECT_NEAR(getRemoved(beside, height), 10 * pi * std::pow(2 + wider, 2), 1) << beside << " at " << height;
}

/// The outlines of the insert's holder touch each other at a corner.
TEST(Verifier, CutsWithInsertsThatAreLargeForTheirHolders)
{
    cadcam::vxTurningSolidDefinitionParameters holder;
    holder.insertType = cadcam::HolderInsertType::Square;
    holder.holderType = 8;
    holder.SetDefaults();
    const cadcam::InsertBody body{cadcam::vxHolderDefinition(cadcam::vxTurningSolidDefinition(holder)), 4.76};
    const auto verifier = MakeVerifier(
        misc::MakeAutoPointer<cadcam::vxSquareTurningTool>(body, cadcam::vxSquareTurningTool::Sizes{0.8, 15.875}));
    verifier->SetCheckedParts({.edge = false, .holder = true});
    verifier->SetTurningRotaryAxis(2);
    verifier->SetTurningCentre({10, 10, 0});
    verifier->SetTurningSpindleMode(1);
    // Measured on the mesh and not taken as 8000, so both volumes have the same small error.
    const double whole = tests::GetVolume(*verifier->GetStockMesh());
    verifier->Cut(MakePose(10, 10, 40), MakePose(10, 10, 15));
    verifier->ExecuteCuts();
    // No exact volume, just a lower bound: the insert must have removed something worth the name,
    // in spite of its holder's outlines.
    EXPECT_LT(tests::GetVolume(*verifier->GetStockMesh()), whole - 100);
}

TEST(Verifier, SavesItsStock)
{
    const tests::TemporaryFolder folder;
    const std::filesystem::path file = folder.Path() / "part.wp";
    const misc::vxstring path(file.u16string());
    const Tool ball = misc::MakeAutoPointer<cadcam::vxSpherMill>(MakeMillBody(6, 25, 40));
    const auto verifier = MakeVerifier(ball);
    // The tool leans more and more along its way, and the slot rises or falls with it. Used before
    // saving, and again on both verifiers after loading.
    const auto cut = [](vxRovanVerifier& on, double y)
    {
        on.Cut(MakePose(-5, y, 15), MakePose(25, y, 12, 0.3));
        on.ExecuteCuts();
    };
    cut(*verifier, 5);
    verifier->SetTurningRotaryAxis(2);
    verifier->SetTurningSpindleMode(1);
    verifier->SetTurningCentre({10, 9, 0});
    verifier->Cut(MakePose(18, 3, 25), MakePose(18, 3, 12)); // beside the axis of a stock that turns
    verifier->ExecuteCuts();
    // The loaded verifier is told nothing of a turning stock, so this one has to stop turning
    // before both make the same cut.
    verifier->SetTurningSpindleMode(0);
    verifier->SaveWorkpieceFile(path);

    const std::unique_ptr<vxRovanVerifier> loaded(CreateVerifier());
    // No precision and no stock have been set on this one: all it needs for them comes with the
    // file.
    loaded->LoadWorkpieceFile(path);
    EXPECT_TRUE(*loaded->GetStockMesh() == *verifier->GetStockMesh());
    // The tools are set again before the loaded verifier cuts.
    loaded->SetTools({{ball, 7}});
    // Equal meshes could still hide a difference in what lies behind them. A further cut on both
    // brings it out.
    for (const auto& both : {verifier.get(), loaded.get()})
        cut(*both, 8);
    EXPECT_TRUE(*loaded->GetStockMesh() == *verifier->GetStockMesh());

    const std::string bytes = tests::ReadBytes(file);
    // A single byte less at the end must be noticed.
    tests::WriteBytes(file, std::string_view(bytes).substr(0, bytes.size() - 1));
    EXPECT_THAT([&] { loaded->LoadWorkpieceFile(path); }, tests::Raises(codes::DamagedFile));
    EXPECT_THROW(loaded->LoadWorkpieceFile(misc::vxstring((folder.Path() / "none.wp").u16string())), misc::vxException);
    // Neither of the failed calls may have touched the stock that was there before.
    EXPECT_TRUE(*loaded->GetStockMesh() == *verifier->GetStockMesh());
}

/// Tools may come in another unit than the stock.
TEST(Verifier, ConvertsTools)
{
    cadcam::vxEndMill mill(MakeMillBody(6, 25, 40));
    // Changes the unit in which the mill is expressed, not its real size. If the verifier took its
    // numbers for millimetres, a width of 6 mm would become 6 / 25.4 = 0.24.
    mill.SetUnits(measures::vxUnitsFactory::Inch);
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(mill));
    verifier->Cut(MakePose(-5, 10, 15), MakePose(25, 10, 15));
    verifier->ExecuteCuts();
    // A slot 20 mm long, 6 wide and 5 deep, the same as with a mill in millimetres.
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - 20 * 6 * 5, 0.01));
}

/// A bar along x, 40 mm long and 20 mm wide, with a round insert of 6 mm.
class Lathe : public testing::Test
{
protected:
    static constexpr double Length = 40;
    static constexpr double Radius = 10;

    // Leaves the verifier ready to turn: bar, insert and spindle are set, and cutting edges don't
    // count as contacts. Tests that need other tools or stocks replace them and keep the axis.
    Lathe()
    {
        m_verifier->SetPrecision(0.2F);
        m_verifier->SetStockModel(m_bar, 0.01F);
        // The volume as the verifier itself gives it back. Tests subtract from this rather than
        // from pi * 10² * 40, so the error of the bar's own mesh cancels out.
        m_full = tests::GetVolume(*m_verifier->GetStockMesh());
        m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxRoundTurningTool>(
                                   cadcam::InsertBody{cadcam::vxRoundTurningTool(Metric).GetHolder(), 3}, 6),
                               1}});
        // 0 stands for the x axis here, as 2 does for z in the tests above.
        m_verifier->SetTurningRotaryAxis(0);
        m_verifier->SetTurningSpindleMode(1);
        m_verifier->SetCheckedParts({.edge = false});
    }

    static vxRovanVerifier::Mesh MakeBar(double radius)
    {
        // Half of the lengthwise section, as pairs of x and radius. The outline is closed by
        // repeating its first point, and one side lies on the axis, so the bar is solid.
        const std::vector<cadcam::vxTPoint2d<double>> half = {
            {0, 0}, {Length, 0}, {Length, radius}, {0, radius}, {0, 0}};
        return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cadcam::CreateRevolvedMesh<float>(
            cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X}));
    }

    /// The tool stands in the x-z plane, its shank towards +z. Its origin is the middle of the insert.
    void Cut(double x, double z, double toX, double toZ)
    {
        // The y of both poses is 0, so the insert stands at the height of the axis. The records
        // are dropped; tests that want the contacts call Cut on the verifier themselves.
        m_verifier->Cut(MakePose(x, 0, z), MakePose(toX, 0, toZ));
        m_verifier->ExecuteCuts();
    }

    std::unique_ptr<vxRovanVerifier> m_verifier{CreateVerifier()};
    vxRovanVerifier::Mesh m_bar = MakeBar(Radius);
    // Has no value until the constructor's body has measured the bar.
    double m_full;
};

TEST_F(Lathe, TurnsABar)
{
    // The insert has a radius of 3, so its middle at 11 leaves 8. The way starts and ends 5 mm
    // beyond the bar, so both ends are turned fully.
    Cut(-5, 11, 45, 11); // down to a radius of 8
    const double removed = pi * Length * (Radius * Radius - 8 * 8);
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), m_full - removed, 0.002 * removed));

    Cut(20, 11, 20, 7); // a round groove, 4 mm deep
    // Adds up thin discs over the 6 mm of the groove's width. At each x the insert leaves the
    // radius 7 - sqrt(9 - x²), which is 4 in the middle and 7 at the sides, and the ring from
    // there to 8 is gone. In the middle a disc thus contributes pi * (64 - 16) times its
    // thickness.
    double groove = 0;
    constexpr int steps = 10000;
    for (int i = 0; i < steps; ++i)
    {
        // The middle of each strip, from just above -3 to just below 3.
        const double x = 3 * (2 * (i + 0.5) / steps - 1);
        const double bottom = 7 - std::sqrt(9 - x * x);
        groove += pi * (64 - std::min(64.0, bottom * bottom)) * 6 / steps;
    }
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), m_full - removed - groove, 0.005 * groove));
}

TEST_F(Lathe, TurnsWithDrawnInserts)
{
    struct Case
    {
        const char* name;
        double height; ///< of the insert's lower side above the axis
        double radius; ///< that it leaves when its tip stands at 8 mm
        measures::vxMeasurable::Units units = Metric;
    };
    // The insert is 1 mm thick and counts from its lower side. From -1 to 0 its upper side is
    // level with the axis and leaves 8. From 3 to 4, and from -4 to -3, the nearest height is 3,
    // so the radius left is the hypotenuse of 8 and 3, which is 8.54.
    const std::vector<Case> cases = {{"at the height of the axis", -1, 8},
                                     {"above it", 3, std::hypot(8, 3)},
                                     {"below it", -4, std::hypot(8, 3)},
                                     {"drawn in inches", 3, std::hypot(8, 3), measures::vxUnitsFactory::Inch}};
    for (const Case& test : cases)
    {
        cadcam::vxExtrudedSolidDefinition::Profile outline;
        const std::vector<cadcam::vxTPoint2d<double>> side = {{-1, 0}, {1, 0}, {1, 10}, {-1, 10}, {-1, 0}};
        outline.elements.emplace_back(side);
        outline.planeOffset = test.height;
        cadcam::vxExtrudedSolidDefinition insert(outline, {0, 0, 1}, Metric);
        // The same insert in another unit, which must leave the same radius.
        insert.SetUnits(test.units);
        // Each case needs a fresh bar, as the one before has been turned down.
        m_verifier->SetStockModel(m_bar, 0.01F);
        m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxGenericExtrudedTool>(
                                   cadcam::vxCuttingPartDefinition(insert), cadcam::vxHolderDefinition(Metric), Metric),
                               1}});
        Cut(-5, 8, 45, 8);
        const double left = pi * Length * test.radius * test.radius;
        EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), left, 0.005 * left)) << test.name;
    }
}

/// An insert whose upper side, which cuts, stands above or below the axis.
TEST_F(Lathe, CutsWithTheEdgeWhereItStands)
{
    // A tube with a bore of radius 6, for the case in which the insert cuts from within.
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 6}, {Length, 6}, {Length, Radius}, {0, Radius}, {0, 6}};
    const auto tube = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X}));
    cadcam::vxExtrudedSolidDefinition::Profile outline;
    const std::vector<cadcam::vxTPoint2d<double>> side = {{-1, 0}, {1, 0}, {1, 4}, {-1, 4}, {-1, 0}};
    outline.elements.emplace_back(side);
    // Extruded downwards by 3 mm, so the upper side is at the height of the tool's origin, and the
    // y of the pose says how high the edge stands.
    const cadcam::vxCuttingPartDefinition insert(cadcam::vxExtrudedSolidDefinition(outline, {0, 0, -3}, Metric));
    const Tool tool =
        misc::MakeAutoPointer<cadcam::vxGenericExtrudedTool>(insert, cadcam::vxHolderDefinition(Metric), Metric);

    const double rim = pi * Radius * Radius;
    // At height 2 the body goes from -1 to 2 and thus past the level of the axis, where it would
    // leave a radius of 8. Expected is 64 + 4 for the square of the radius, as the upper edge
    // alone cuts.
    for (const double height : {0.0, 2.0, -2.0})
    {
        // The area by which an edge beside the height of the axis misses. Outside, it is left on
        // the bar; in a bore, it is removed in addition, as the tip at z = 8 then reaches farther
        // out. Facing the end leaves it as a stub 1 mm long, because the edge comes no nearer to
        // the axis than its height.
        const double core = pi * height * height;
        const struct
        {
            const char* name;
            vxRovanVerifier::Mesh stock;
            std::array<double, 2> from;
            std::array<double, 2> to;
            double left;
        } cases[] = {{"outside", m_bar, {-5, 8}, {Length + 5, 8}, (pi * 64 + core) * Length},
                     {"in a bore", tube, {-5, 4}, {Length + 5, 4}, (rim - pi * 64 - core) * Length},
                     {"at the end", m_bar, {0, 15}, {0, -2}, rim * (Length - 1) + core}};
        for (const auto& [name, stock, from, to, left] : cases)
        {
            m_verifier->SetStockModel(stock, 0.01F);
            m_verifier->SetTools({{tool, 1}});
            m_verifier->Cut(MakePose(from[0], height, from[1]), MakePose(to[0], height, to[1]));
            m_verifier->ExecuteCuts();
            EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), left, 0.002 * left)) << name << ", " << height;
        }
    }

    m_verifier->SetStockModel(m_bar, 0.01F);
    m_verifier->Cut(MakePose(-5, 0, 8), MakePose(Length + 5, 2, 8));
    m_verifier->ExecuteCuts();
    // The height over x is (x + 5) / 25 for the middle of the insert. Its front edge, 1 mm ahead,
    // comes to each x earlier, when the height is (x + 4) / 25, and that smaller height decides.
    // The square of this, summed from 0 to 40, gives (44³ - 4³) / 3 / 625 = 45.4, which is added
    // to 64 * 40.
    const double risen = (std::pow(Length + 4, 3) - std::pow(4, 3)) / 3 / (25 * 25); // 2 mm in 50
    const double left = pi * (64 * Length + risen);
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), left, 0.002 * left)) << "rising";
}

/// Wherever the bar lies, an insert just above the axis leaves a core when it parts off.
TEST_F(Lathe, PartsOffOnlyAtTheHeightOfTheAxis)
{
    // At 2000 the floats are about 0.0001 apart, much coarser than near the origin, and the core
    // must still be told from none.
    for (const double start : {0, 2000})
    {
        const std::vector<cadcam::vxTPoint2d<double>> half = {
            {start, 0}, {start + Length, 0}, {start + Length, Radius}, {start, Radius}, {start, 0}};
        m_verifier->SetStockModel(
            misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cadcam::CreateRevolvedMesh<float>(
                cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X})),
            0.01F);
        // The order matters: the first cut leaves a core with a radius of 0.35, which holds both
        // halves together as one chunk. The second one, in the same groove, removes it, and there
        // are two.
        for (const double height : {0.35, 0.0})
        {
            m_verifier->Cut(MakePose(start + 20, height, 14), MakePose(start + 20, height, 0));
            m_verifier->ExecuteCuts();
            EXPECT_EQ(m_verifier->GetNumberOfChunks(), height == 0 ? 2U : 1U) << height << " at " << start;
        }
    }
}

/// A round insert leaves the same when it turns about its middle meanwhile.
TEST_F(Lathe, TiltsInABore)
{
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 6}, {Length, 6}, {Length, Radius}, {0, Radius}, {0, 6}};
    m_verifier->SetStockModel(
        misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cadcam::CreateRevolvedMesh<float>(
            cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X})),
        0.01F);
    // The bore has a radius of 6, and the insert at z = 5 with a radius of 3 widens it to 8. On
    // the way the tool tilts by 0.3 about y, the axis on which the round insert looks the same
    // from all sides.
    m_verifier->Cut(MakePose(-5, 0, 5), MakePose(Length + 5, 0, 5, 0.3, 0, 1));
    m_verifier->ExecuteCuts();
    const double left = pi * (Radius * Radius - 64) * Length;
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), left, 0.002 * left));
}

TEST_F(Lathe, FacesBeyondTheCentre)
{
    // The middle of the insert moves along the face at x = 0, so just the half from 0 to 3 is in
    // the material. It goes on past the axis, so no point is left in the centre.
    Cut(0, 15, 0, -3);
    // All before x = 3 at the radii that the middle of the insert has passed, and the rounding outside.
    const double removed = pi * Radius * Radius * 3;
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), m_full - removed, 0.002 * removed));
}

TEST_F(Lathe, DrillsAndMills)
{
    m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(6, 25, 40)), 1}});
    const double turn = pi / 2;
    // A quarter turn about y lays the drill along the bar, its tip towards +x. It goes in from the
    // left end to x = 10, along the axis about which the bar turns.
    m_verifier->Cut(MakePose(-5, 0, 0, -turn, 0, 1), MakePose(10, 0, 0, -turn, 0, 1));
    m_verifier->ExecuteCuts();
    const double bore = pi * 9 * 10;
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), m_full - bore, 0.002 * bore));

    m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(2, 5, 40)), 1}});
    // The mill's flat end comes as near as 9 mm to the axis. Since the bar turns, a ring 2 mm wide
    // is gone, not just a slot.
    Cut(20, 12, 20, 9); // across the axis, down to a radius of 9
    const double groove = pi * (100 - 81) * 2;
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), m_full - bore - groove, 0.01 * groove));

    // On from the uncut surface at x = 30, where neither the bore nor the first groove has been,
    // so the full disc of 100 * pi can be counted.
    Cut(30, 12, 30, -2); // beyond the centre: no core is left, which would hold the bar together
    const double gap = pi * 100 * 2;
    EXPECT_TRUE(tests::IsSolid(*m_verifier->GetStockMesh(), m_full - bore - groove - gap, 0.002 * gap));
    EXPECT_EQ(m_verifier->GetNumberOfChunks(), 2U);
}

/// Nothing but a holder, whose upper side lies on the height of the axis.
Tool MakeShank(const cadcam::vxTPoint2d<double>& low, const cadcam::vxTPoint2d<double>& high, double thickness)
{
    // The outline goes around the rectangle and back to its first corner. In the drawing, the
    // first coordinate is the tool's x and the second its z. The body is extruded downwards, so it
    // lies from -thickness to 0 in y.
    cadcam::vxExtrudedSolidDefinition::Profile outline;
    const std::vector<cadcam::vxTPoint2d<double>> side = {low, {high.x, low.y}, high, {low.x, high.y}, low};
    outline.elements.emplace_back(side);
    const cadcam::vxExtrudedSolidDefinition shank(outline, {0, 0, -thickness}, Metric);
    // The cutting part is empty, so all that such a tool touches is touched by the holder.
    return misc::MakeAutoPointer<cadcam::vxGenericExtrudedTool>(
        cadcam::vxCuttingPartDefinition(Metric), cadcam::vxHolderDefinition(shank), Metric);
}

/// Facing: a shank passes the end of the bar on a slanted way, and goes on beyond the centre.
TEST_F(Lathe, LetsShanksPassBesideTheBar)
{
    m_verifier->SetTools({{MakeShank({-2, 0}, {2, 40}, 6), 1}});
    m_verifier->SetCheckedParts({.edge = false, .holder = true});
    // The side of the shank towards the bar is at x + 2. Its lower end leaves the rim at z = 10,
    // after 15 of the 32 mm, when the slant has added 0.94. From -3.2 that gives -0.26, beside the
    // bar, and from -2.8 it gives 0.14, inside.
    for (const auto& [x, contacts] : {std::pair(-3.2, 0U), std::pair(-2.8, std::uint32_t{Contact::Holder})})
    {
        m_verifier->Cut(MakePose(x, 0, -5), MakePose(x + 2, 0, 27)); // at the rim of the bar, it is at x + 3
        EXPECT_EQ(CombineContacts(m_verifier->ExecuteCuts()), contacts) << x;
    }
}

/// Of a round bar, one side tells what happens to all. What has been milled, or was never round, is another matter: the
/// shank passes above the side that faces it, but not above the others that come there.
TEST_F(Lathe, FindsContactsOnAllSides)
{
    // Very thin, so it meets the stock at practically a single height above the axis.
    const Tool shank = MakeShank({-2, 0}, {2, 40}, 0.1);
    const auto block = tests::Block({40, 30, 16}, {0, -15, -8});
    // The bar has a radius of 10: a shank at 9 touches, one at 10.5 doesn't. With a flat milled at
    // 7, the shank at 9 is clear above the flat, but the round sides still come by at 10. The
    // block is 8 mm high above the axis and 15 mm wide to each side, so at 14 the shank is free
    // until the block turns.
    const struct
    {
        const char* name;
        vxRovanVerifier::Mesh stock;
        bool isMilled;
        double height; ///< of the shank
        std::uint32_t contacts;
    } cases[] = {{"round", m_bar, false, 9, Contact::Holder},
                 {"round, with its axis between tiles of the lattice", MakeBar(5.81), false, 5, Contact::Holder},
                 {"beside a round one", m_bar, false, 10.5, 0},
                 {"with a flat", m_bar, true, 9, Contact::Holder},
                 {"flat", block, false, 14, Contact::Holder}};
    for (const auto& [name, stock, isMilled, height, contacts] : cases)
    {
        m_verifier->SetStockModel(stock, 0.01F);
        if (isMilled)
        {
            m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(30, 25, 40)), 1}});
            // The spindle stands still for the mill. If it turned, the cut would make the bar
            // thinner all around in place of a flat.
            m_verifier->SetTurningSpindleMode(0);
            Cut(-5, 7, 45, 7);
            m_verifier->SetTurningSpindleMode(1);
        }
        m_verifier->SetTools({{shank, 1}});
        m_verifier->SetCheckedParts({.edge = false, .holder = true});
        m_verifier->Cut(MakePose(10, 0, height), MakePose(30, 0, height));
        EXPECT_EQ(CombineContacts(m_verifier->ExecuteCuts()), contacts) << name;
        // Back to the fixture's setting, so the mill of the next case isn't checked for its
        // holder.
        m_verifier->SetCheckedParts({.edge = false});
    }
}

/// Also when a drill comes in between, along the axis, when pieces are tried out and taken back, and when a shank sinks
/// in bit by bit and removes what it touches.
TEST_F(Lathe, LeavesTheSameInAnyBatches)
{
    const Tool drill = misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(6, 25, 40));
    const Tool insert = misc::MakeAutoPointer<cadcam::vxRoundTurningTool>(
        cadcam::InsertBody{cadcam::vxRoundTurningTool(Metric).GetHolder(), 3}, 6);
    // The holder removes what it touches here, so a contact that is found too late would leave
    // another shape.
    m_verifier->SetCutParts({.edge = true, .holder = true});
    m_verifier->SetCheckedParts({.edge = false, .holder = true});
    // Makes the same part on a fresh bar. At once, the cuts wait as long as they can; otherwise
    // each one is carried out by itself. The first cut relies on SetTools to begin again with the
    // first tool, as the last call left the third one chosen.
    const auto make = [&](bool isAtOnce)
    {
        m_verifier->SetStockModel(m_bar, 0.01F);
        m_verifier->SetTools({{insert, 1}, {drill, 2}, {MakeShank({-2, 0}, {2, 40}, 6), 3}});
        std::uint32_t contacts = 0;
        const auto cut = [&](const vxRigidFrame& from, const vxRigidFrame& to)
        {
            m_verifier->Cut(from, to);
            if (!isAtOnce)
                contacts |= CombineContacts(m_verifier->ExecuteCuts());
        };
        cut(MakePose(45, 0, 12), MakePose(10, 0, 12));
        m_verifier->SetCurrentTool(1);
        cut(MakePose(-5, 0, 0, -pi / 2, 0, 1), MakePose(10, 0, 0, -pi / 2, 0, 1));
        m_verifier->SetCurrentTool(0);
        cut(MakePose(45, 0, 11), MakePose(15, 0, 10.5));
        // Tries a deep groove at x = 30 and takes it back. It may leave nothing behind, because
        // the other run never makes it.
        if (!isAtOnce)
        {
            m_verifier->BeginPieces();
            cut(MakePose(30, 0, 12), MakePose(30, 0, 5));
            EXPECT_TRUE(m_verifier->EndPieces(false));
        }
        cut(MakePose(20, 0, 12), MakePose(20, 0, 8));
        m_verifier->SetCurrentTool(2);
        // The shank comes to rest on the surface, at the radius of 10 that none of the cuts before
        // has touched between x = 3 and 7.
        cut(MakePose(5, 0, 12), MakePose(5, 0, 10));
        m_verifier->ExecuteCuts();
        // What the inserts' holders may have touched before doesn't matter: the check below is
        // meant for the shank.
        contacts = 0;
        // A hundred steps of 0.004 mm down and 0.002 mm along. One step is a fiftieth of a cell,
        // together they are 0.4 mm deep. When a contact is told and material removed may not
        // depend on the batches.
        for (int i = 0; i < 100; ++i)
            cut(MakePose(5 + 0.002 * i, 0, 10 - 0.004 * i), MakePose(5.002 + 0.002 * i, 0, 9.996 - 0.004 * i));
        contacts |= CombineContacts(m_verifier->ExecuteCuts());
        EXPECT_EQ(contacts, Contact::Holder);
        return m_verifier->GetStockMesh();
    };
    const auto expected = make(true);
    const auto mesh = make(false);
    // The numbers of triangles and the points must be equal exactly, not just nearly.
    EXPECT_EQ(mesh->GetNumberOfTriangles(), expected->GetNumberOfTriangles());
    EXPECT_TRUE(std::ranges::equal(mesh->GetPoints(), expected->GetPoints()));
}

/// In a bore of 24 mm, a shank of 10 x 10 mm whose upper side lies on the height of the axis: below it, its corners
/// come nearest to the wall.
TEST_F(Lathe, ChecksShanksInBores)
{
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 12}, {40, 12}, {40, 25}, {0, 25}, {0, 12}};
    const auto tube = cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X});
    // The poses below turn the tool by a quarter about y, so the shank lies along the bar. Its
    // first coordinate, from -5 to 5, then stands across, and its thickness of 10 goes down from
    // the axis.
    const Tool tool = MakeShank({-5, 5}, {5, 60}, 10);
    // The lower corner is hypot(10, 5 + height) from the axis: 11.4 for 0.4, which fits into the
    // bore of 12, and 12.2 for 2, which doesn't.
    for (const auto& [height, contacts] : {std::pair(0.4, 0U), std::pair(2.0, std::uint32_t{Contact::Holder})})
    {
        m_verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tube), 0.01F);
        m_verifier->SetTools({{tool, 1}});
        m_verifier->SetCheckedParts({.edge = false, .holder = true});
        m_verifier->Cut(MakePose(30, 0, height, pi / 2, 0, 1), MakePose(10, 0, height, pi / 2, 0, 1));
        EXPECT_EQ(CombineContacts(m_verifier->ExecuteCuts()), contacts) << height;
    }
}

/// They go along the bar, through which they reach. What a thicker shaft touches is gone soon after.
TEST_F(Lathe, ChecksShaftsOfMillsThatStandAcross)
{
    // The mill has a radius of 4 and flutes of 12 mm. A shaft of 6 mm stays 1 mm behind its cut,
    // hence the distances 1.5 and 0.5. A shaft of 12 mm goes 2 mm ahead and meets the bar first.
    // With 3 mm aside, the mill covers the axis; with 9 mm it takes radii from 5 on and leaves a
    // core.
    const struct
    {
        const char* name;
        double shaft;
        double aside; ///< of the mill, from the axis of the bar
        double tip;
        double end;
        std::uint32_t contacts;
        float distance = 0;
    } cases[] = {{"thinner, over the axis", 6, 3, -10.5, 20, 0},
                 {"near", 6, 3, -10.5, -10, Contact::NearShaft, 1.5F},
                 {"not that near", 6, 3, -10.5, -10, 0, 0.5F},
                 {"thinner, beside the axis", 6, 9, -6, 20, 0},
                 {"thicker, over the axis", 12, 3, -10.5, -10, Contact::Shaft},
                 {"thicker, beside the axis", 12, 9, -6, 20, Contact::Shaft}};
    m_verifier->SetCheckedParts({.edge = false, .nonCuttingEdge = true});
    // none
    for (const auto& [name, shaft, aside, tip, end, contacts, distance] : cases)
        for (const double turn : {0.0, 0.3}) // about its own axis, as the spindle happens to stand
        {
            cadcam::MillBody body = MakeMillBody(8, 12, 40);
            body.shoulder = cadcam::vxShoulderDefinitionExtender(shaft, 12, Metric);
            m_verifier->SetStockModel(m_bar, 0.01F);
            m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxEndMill>(body), 1}});
            m_verifier->SetShaftProximity(distance);
            vxRigidFrame from = MakePose(Length + 10, aside, tip);
            // A turn about the tool's own axis. The mill is round, so the result must not change
            // with it.
            from.qw = static_cast<float>(std::cos(turn / 2));
            from.qz = static_cast<float>(std::sin(turn / 2));
            vxRigidFrame to = from;
            to.x = static_cast<float>(end);
            m_verifier->Cut(from, to);
            EXPECT_EQ(CombineContacts(m_verifier->ExecuteCuts()), contacts) << name << ", " << turn;
        }
}

/// A boring bar whose lower corners are 11.2 mm from the axis, and a collar in the bore with a radius of 10.5 mm, which
/// the insert turns off.
TEST_F(Lathe, ChecksShanksThatGoAheadOfTheirInserts)
{
    // The bore is 15 wide in radius, except for the collar from x = 20 to 23, where it is 10.5.
    // The shank's corners, at hypot(10, 5) = 11.2, fit everywhere but there.
    const std::vector<cadcam::vxTPoint2d<double>> half = {
        {0, 15}, {20, 15}, {20, 10.5}, {23, 10.5}, {23, 15}, {40, 15}, {40, 25}, {0, 25}, {0, 15}};
    const auto tube = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X}));
    const std::vector<cadcam::vxTPoint2d<double>> side = {{-5, 5}, {5, 5}, {5, 20}, {-5, 20}, {-5, 5}};
    // After the quarter turn about y, the -11.5 points upwards. The insert thus reaches a radius
    // of 11.5: enough to remove the collar and to make room for the shank, with 0.3 mm to spare.
    const std::vector<cadcam::vxTPoint2d<double>> edge = {{-11.5, 0}, {-4, 0}, {-4, 3}, {-11.5, 3}, {-11.5, 0}};
    const auto extrude = [](const std::vector<cadcam::vxTPoint2d<double>>& corners, double thickness)
    {
        cadcam::vxExtrudedSolidDefinition::Profile outline;
        outline.elements.emplace_back(corners);
        return cadcam::vxExtrudedSolidDefinition(outline, {0, 0, -thickness}, Metric);
    };
    // The same shapes, once drawn as an outline and once as a mesh of triangles. All four pairs
    // must give the same contacts.
    const std::pair<const char*, cadcam::vxCuttingPartDefinition> inserts[] = {
        {"flat insert", cadcam::vxCuttingPartDefinition(extrude(edge, 2))},
        {"solid insert", cadcam::vxCuttingPartDefinition(MakeBox({-11.5, -0.5, 0}, {-4, 0, 3}))}};
    const std::pair<const char*, cadcam::vxHolderDefinition> shanks[] = {
        {"drawn shank", cadcam::vxHolderDefinition(extrude(side, 10))},
        {"solid shank", cadcam::vxHolderDefinition(MakeBox({-5, -10, 5}, {5, 0, 20}))}};
    // The shank lies on the +x side of the insert. Moving towards +x it meets the collar before
    // the insert has turned it off; moving back from 30, the insert comes first and the shank
    // follows through the wider bore. The ways of 1500 mm have the same contact in a small part of
    // their length.
    const struct
    {
        const char* name;
        double from;
        double to;
        double rise;
        std::uint32_t contacts;
    } ways[] = {{"shank first", -5, 30, 0, Contact::Holder},
                {"shank first, rising", -5, 30, 0.2, Contact::Holder},
                {"shank first, from far away", -1500, 30, 0, Contact::Holder},
                {"shank first, far", -5, 1500, 0, Contact::Holder},
                {"insert first", 30, -5, 0, 0}};
    for (const auto& [insertName, insert] : inserts)
        for (const auto& [shankName, shank] : shanks)
            for (const auto& [name, from, to, rise, contacts] : ways)
            {
                // A fresh tube each time, since the insert removes the collar.
                m_verifier->SetStockModel(tube, 0.01F);
                m_verifier->SetTools(
                    {{misc::MakeAutoPointer<cadcam::vxGenericExtrudedTool>(insert, shank, Metric), 1}});
                m_verifier->SetCheckedParts({.edge = false, .holder = true});
                m_verifier->Cut(MakePose(from, 0, 0, pi / 2, 0, 1), MakePose(to, rise, 0, pi / 2, 0, 1));
                EXPECT_EQ(CombineContacts(m_verifier->ExecuteCuts()), contacts)
                    << insertName << ", " << shankName << ", " << name;
            }
}

/// An insert that reaches beyond the axis turns off a thin core. Its shank comes near to the axis on the other side,
/// and there it is ahead.
TEST_F(Lathe, LetsShanksPassWhereInsertsHaveCutFromTheOtherSide)
{
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 0}, {40, 0}, {40, 1.5}, {0, 1.5}, {0, 0}};
    const auto core = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X}));
    cadcam::vxExtrudedSolidDefinition::Profile outline;
    // The insert reaches from -2.5 to 2 across the axis, and its foremost points are at z = -0.3,
    // a little below. So it cuts the radius of 1.2 on both sides of the axis, on the lower side
    // further ahead.
    const std::vector<cadcam::vxTPoint2d<double>> rhombus = {{0, -2.5}, {1.2, -0.3}, {0, 2}, {-1.2, -0.3}, {0, -2.5}};
    outline.elements.emplace_back(rhombus);
    const cadcam::vxCuttingPartDefinition insert(cadcam::vxExtrudedSolidDefinition(outline, {0, 0, -2}, Metric));
    // The shank comes as near as 1.2 to the axis, inside the core of 1.5. Its front is at x =
    // -0.5. At z = 1.2 the insert's edge is at -0.42, behind it, but at z = -1.2 it is at -0.71,
    // ahead of it. As the bar turns, that side has already made room, and there is no contact.
    const cadcam::vxHolderDefinition shank(MakeBox({-0.5, -10, 1.2}, {4.5, 0, 30}));
    m_verifier->SetStockModel(core, 0.01F);
    m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxGenericExtrudedTool>(insert, shank, Metric), 1}});
    m_verifier->SetCheckedParts({.edge = false, .holder = true});
    m_verifier->Cut(MakePose(45, 0, 0), MakePose(20, 0, 0));
    EXPECT_EQ(CombineContacts(m_verifier->ExecuteCuts()), 0U);
}

/// Of a shank that leans a little, slices as thin as a hair reach up to its end. Nothing lies beyond them.
TEST_F(Lathe, LetsLeaningShanksPassInBores)
{
    const std::vector<cadcam::vxTPoint2d<double>> half = {{0, 11}, {40, 11}, {40, 20}, {0, 20}, {0, 11}};
    const auto tube = cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dPolyLine<double>(half), 0.0005, Metric, {.axis = cadcam::RevolutionAxis::X});
    m_verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tube), 0.01F);
    // The shank is cut off flat at 34 and has no insert. Lying in the bore, it is at most
    // hypot(2.3 + 5.3, 3) = 8.2 from the axis, and the lean adds less than 0.5, so it stays well
    // within the radius of 11.
    m_verifier->SetTools({{misc::MakeAutoPointer<cadcam::vxGenericExtrudedTool>(
                               cadcam::vxCuttingPartDefinition(Metric),
                               cadcam::vxHolderDefinition(MakeBox({-5.3, -3, 4}, {0.1, 0, 34})),
                               Metric),
                           1}});
    m_verifier->SetCheckedParts({.edge = false, .holder = true});
    // None of the angles is exactly a quarter turn, so the ends of the shank are slightly slanted
    // to the bar's axis. The move itself is short: 0.02 mm along and 0.5 mm up.
    for (const double lean : {0.004, 0.009, 0.014})
    {
        m_verifier->Cut(MakePose(15, 0, 1.8, pi / 2 + lean, 0, 1), MakePose(15.02, 0, 2.3, pi / 2 + lean, 0, 1));
        EXPECT_EQ(CombineContacts(m_verifier->ExecuteCuts()), 0U) << lean;
    }
}

}
