/*
 * Tests a decorator that holds back cuts until they are executed, joins pieces of a straight move,
 * and replays them with the settings that held for them. A recorder in the verifier's place writes
 * down the calls that reach it, so a test compares lists of text: what arrives while cuts are
 * given, and what arrives on execution. The last test uses real verifiers instead and checks that
 * held cuts vanish once the stock they were meant for is replaced or cutting is stopped.
 */
#include <rovan/verification/stack/vxRovanVerificationBuffering.h>
#include <rovan/verification/stack/vxRovanVerifierHandle.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/tools/revolved/vxEndMill.h>

#include <tests/support/Meshes.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <sstream>

namespace
{

using Calls = std::vector<std::string>;

/// Stands where the verifier is, and writes down what reaches it.
class Recorder final : public vxKervaDecorator
{
public:
    explicit Recorder(Calls& calls)
        : vxKervaDecorator(misc::vxAutoPointer<vxRovanVerifier>(CreateVerifier())), m_calls(calls)
    {
    }

    void SetCurrentTool(std::uint64_t index) override { Note("tool", index); }
    void SetOperation(std::uint32_t operation) override { Note("operation", operation); }
    void SetFeed(float feed) override { Note("feed", feed); }
    void SetRapidMode(bool isRapid) override { Note("rapid", isRapid); }
    void SetTurningSpindleMode(std::uint32_t mode) override { Note("spindle", mode); }
    void SetCutParts(const Parts& parts) override { Note("edge cuts", parts.edge); }
    // Not noted by itself, but printed with the next cut, so the lists show which tag a joined cut
    // ends up with.
    void SetCutTag(double tag) override { m_tag = tag; }
    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override { Note("cut", m_tag, from.x, to.x); }
    void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) override { Note("turn", m_tag, from.x, to.x); }
    void CircularSweepCut(const vxRigidFrame&, float, const Point&, const Point&, float, float) override
    {
        // Stands for a cut that the verifier rejects while the held calls are replayed.
        throw misc::vxException(0, u"refused");
    }
    std::vector<CutRecord> ExecuteCuts() override
    {
        Note("execute");
        return {};
    }
    // Fixed, so that the expected joins can be worked out by hand. The deviations in the tests
    // below are chosen around this 0.01.
    [[nodiscard]] float GetTolerance() const override { return 0.01F; }

private:
    // Puts the name and the values on one line, parted by blanks. Bools come out as 0 or 1, so
    // leaving rapid mode reads "rapid 0".
    void Note(const char* name, const auto&... values)
    {
        std::ostringstream line;
        line << name;
        ((line << ' ' << values), ...);
        m_calls.push_back(line.str());
    }

    // Belongs to the test and must outlive the recorder.
    Calls& m_calls;
    double m_tag = 0;
};

struct Piece
{
    // Pieces belong to one move if their tags round up to the same whole number: 0.5 and 1 do, 1
    // and 1.5 don't.
    double tag;
    vxRigidFrame from;
    vxRigidFrame to;
};

void Cut(vxRovanVerifier& verifier, const std::vector<Piece>& pieces)
{
    for (const Piece& piece : pieces)
    {
        // The tag must come before the cut it applies to.
        verifier.SetCutTag(piece.tag);
        verifier.Cut(piece.from, piece.to);
    }
}

TEST(VerificationBuffering, ReplaysCutsWithWhatHeldForThem)
{
    struct Case
    {
        const char* name;
        std::function<void(vxRovanVerifier&)> call;
        Calls atOnce;
        Calls replayed; ///< after "tool 0", and before "execute"
    };
    // A setting goes through at once while no cut is held; afterwards it waits and is replayed
    // just before the next cut that needs it. So feed 5.0005 is too near to 5 to show up, and
    // rapid mode switched on and off again leaves only its final state. Getters already answer
    // with the waiting value. With two tools the pieces are joined per tool although they arrive
    // in turns: tags 1.5 and 2 become one cut from 0 to 2 with tag 2.
    const std::vector<Case> cases = {
        {"settings",
         [](auto& verifier)
         {
             verifier.SetFeed(5);
             Cut(verifier, {{1, {0}, {1}}});
             verifier.SetFeed(5.0005F);
             verifier.SetTurningSpindleMode(1);
             EXPECT_EQ(verifier.GetTurningSpindleMode(), 1U);
             Cut(verifier, {{2, {1}, {2}}});
             verifier.SetFeed(6);
             verifier.SetRapidMode(true);
             verifier.SetRapidMode(false);
             Cut(verifier, {{3, {2}, {3}}});
         },
         {"feed 5"},
         {"feed 5", "cut 1 0 1", "spindle 1", "cut 2 1 2", "feed 6", "rapid 0", "cut 3 2 3"}},
        {"parts that cut for a while",
         [](auto& verifier)
         {
             verifier.SetCutParts({.edge = false});
             Cut(verifier, {{1, {0}, {1}}});
             verifier.SetCutParts({.edge = true});
             EXPECT_TRUE(verifier.GetToolPartFlagsA().edge);
         },
         {"edge cuts 0"},
         {"edge cuts 0", "cut 1 0 1"}},
        {"operations",
         [](auto& verifier)
         {
             verifier.SetOperation(1);
             Cut(verifier, {{1, {0}, {1}}});
             verifier.SetOperation(2);
             Cut(verifier, {{2, {1}, {2}}});
         },
         {"operation 1", "operation 2"},
         {"operation 1", "cut 1 0 1", "cut 2 1 2"}},
        {"two tools side by side",
         [](auto& verifier)
         {
             const std::vector<Piece> pieces = {{1.5, {0}, {1}}, {2, {1}, {2}}, {3, {2}, {3}}};
             for (const Piece& piece : pieces)
                 for (const std::uint64_t tool : {0, 1})
                 {
                     verifier.SetCurrentTool(tool);
                     Cut(verifier, {piece});
                 }
         },
         {"tool 0", "tool 1", "tool 0", "tool 1", "tool 0", "tool 1"},
         {"cut 2 0 2", "tool 1", "cut 2 0 2", "tool 0", "cut 3 2 3", "tool 1", "cut 3 2 3"}},
    };
    for (const Case& example : cases)
    {
        SCOPED_TRACE(example.name);
        Calls calls;
        vxRovanVerificationBuffering buffering(misc::MakeAutoPointer<Recorder>(calls));
        example.call(buffering);
        // Takes the record and empties it, so that the next comparison sees only the replay.
        EXPECT_EQ(std::exchange(calls, {}), example.atOnce);
        buffering.ExecuteCuts();
        Calls expected = example.replayed;
        // The replay names the tool first, even where the example hasn't chosen one.
        expected.insert(expected.begin(), "tool 0");
        expected.emplace_back("execute");
        EXPECT_EQ(std::exchange(calls, {}), expected);
        // The held cuts are used up by now. A setting with no cut after it, like the edge in the
        // second case, isn't passed on here either.
        buffering.ExecuteCuts();
        EXPECT_EQ(calls, Calls{"execute"});
    }
}

TEST(VerificationBuffering, JoinsOnlyPiecesOfOneStraightMove)
{
    struct Case
    {
        const char* name;
        std::vector<Piece> given;
        std::size_t count = 2;
    };
    // In the straight move the first three pieces become one cut, as the end at y = 0.01 is just
    // within the tolerance, and the fourth has a new move. In the bend (2, 0) lies 0.015 off the
    // way to (3, 0.03), which is too much. In the slow bend any two neighbours would fit with
    // 0.0075, but over all three the inner ends are 0.015 off, so looking at the last joint alone
    // wouldn't do.
    const std::vector<Case> cases = {
        {"a straight move",
         {{0.5, {1, 0}, {2, 0}}, {0.7, {2, 0}, {3, 0.01F}}, {1, {3, 0.01F}, {4, 0}}, {2, {4, 0}, {5, 0}}}},
        {"a bend", {{0.5, {1, 0}, {2, 0}}, {1, {2, 0}, {3, 0.03F}}}},
        {"a slow bend", {{0.3, {0, 0}, {1, 0}}, {0.6, {1, 0}, {2, 0.015F}}, {1, {2, 0.015F}, {3, 0.045F}}}},
        {"there and back", {{0.5, {1, 0}, {3, 0}}, {1, {3, 0}, {1, 0}}}},
        {"half the way back", {{0.3, {0, 0}, {1, 0}}, {0.6, {1, 0}, {3, 0}}, {1, {3, 0}, {2, 0}}}},
        {"a gap", {{0.5, {1, 0}, {2, 0}}, {1, {2.5F, 0}, {3, 0}}}},
        {"a turn", {{0.5, {1, 0}, {2, 0}}, {1, {2, 0}, {3, 0, 0, 0.6F, 0.8F}}}},
        {"another move", {{0.5, {1, 0}, {2, 0}}, {1.5, {2, 0}, {3, 0}}}},
        {"whole moves", {{1, {1, 0}, {2, 0}}, {2, {2, 0}, {3, 0}}}},
    };
    for (const Case& example : cases)
    {
        Calls calls;
        vxRovanVerificationBuffering buffering(misc::MakeAutoPointer<Recorder>(calls));
        Cut(buffering, example.given);
        buffering.ExecuteCuts();
        // The two extra calls are "tool 0" and "execute".
        EXPECT_EQ(calls.size(), 1 + example.count + 1) << example.name;
    }
}

/// Pieces are joined as long as all their ends lie near the straight way.
TEST(VerificationBuffering, JoinsAnyNumberOfPieces)
{
    constexpr std::size_t Count = 600;
    struct Case
    {
        const char* name;
        std::function<vxRigidFrame(float)> getPlace;
        std::size_t cutCount;
    };
    // The arc leaves its chord by 0.00001 * n * n / 4 over n steps, which reaches 0.01 at about 63
    // steps, so 600 steps need 10 cuts. Waves of 0.004 differ by 0.008 at most and fit into one
    // cut, while those of 0.008 differ by up to 0.016 and have to be split.
    const std::vector<Case> cases = {
        {"a line", [](float i) { return vxRigidFrame{300 + 0.1F * i, 0.07F * i, -0.03F * i}; }, 1},
        {"a line to and fro", [](float i) { return vxRigidFrame{std::abs(350.5F - i), 5}; }, 2},
        {"an arc", [](float i) { return vxRigidFrame{0.1F * i, 0.00001F * i * i}; }, 10},
        {"waves within the tolerance", [](float i) { return vxRigidFrame{i, 0.004F * std::sin(i)}; }, 1},
        {"waves about as high", [](float i) { return vxRigidFrame{i, 0.008F * std::sin(0.05F * i)}; }, 7},
    };
    for (const Case& example : cases)
    {
        SCOPED_TRACE(example.name);
        std::vector<vxRigidFrame> ends;
        std::vector<cadcam::vxTPoint3d<float>> places;
        for (std::size_t i = 0; i <= Count; ++i)
        {
            ends.push_back(example.getPlace(static_cast<float>(i)));
            places.emplace_back(ends[i].x, ends[i].y, ends[i].z);
        }
        // The tags run from just above 0 to exactly 1, so that the whole path counts as one move
        // and only its shape can part it.
        const auto cut = [&](vxRovanVerifier& verifier, std::size_t first, std::size_t last)
        { Cut(verifier, {{static_cast<double>(last) / Count, ends[first], ends[last]}}); };
        // Checks the ends strictly between first and last against the straight way. It is asked
        // only for two pieces or more, so there is at least one such end.
        const auto isStraight = [&](std::size_t first, std::size_t last)
        {
            return cadcam::AreVerticesNearPolyLine(
                cadcam::vx3dPolyLine<float>({places.begin() + first + 1, places.begin() + last}),
                cadcam::vx3dPolyLine<float>({places[first], places[last]}),
                0.01F);
        };

        Calls expected;
        Recorder recorder(expected);
        recorder.SetCurrentTool(0);
        // Works out the expected cuts by trying every inner end anew: a cut grows piece by piece
        // until one end lies too far off, and the next starts where it stopped. After a cut from 0
        // to 63, first becomes 63 and last 64.
        for (std::size_t first = 0, last = 1; first < Count; first = last++)
        {
            while (last < Count && isStraight(first, last + 1))
                ++last;
            cut(recorder, first, last);
        }
        recorder.ExecuteCuts();
        EXPECT_EQ(expected.size(), 1 + example.cutCount + 1);

        Calls calls;
        vxRovanVerificationBuffering buffering(misc::MakeAutoPointer<Recorder>(calls));
        // The same path given piece by piece must lead to the same calls, whatever shortcut the
        // buffering takes to avoid testing all the ends again.
        for (std::size_t i = 1; i <= Count; ++i)
            cut(buffering, i - 1, i);
        buffering.ExecuteCuts();
        EXPECT_EQ(calls, expected);
    }
}

/// What was given before is made, and what follows isn't.
TEST(VerificationBuffering, EndsWhereACutIsRefused)
{
    Calls calls;
    vxRovanVerificationBuffering buffering(misc::MakeAutoPointer<Recorder>(calls));
    Cut(buffering, {{1, {0}, {1}}});
    // Doesn't throw yet, since the call is merely held; the refusal comes out of ExecuteCuts.
    buffering.CircularSweepCut({}, 0, {}, {}, 0, 0);
    Cut(buffering, {{2, {1}, {2}}});
    EXPECT_THROW(buffering.ExecuteCuts(), misc::vxException);
    // The cut after the refused one has been dropped and isn't made up for now. The single
    // "execute" in the record comes from this call, as the first attempt didn't get that far.
    buffering.ExecuteCuts();
    EXPECT_EQ(calls, Calls({"tool 0", "cut 1 0 1", "execute"}));
}

vxRovanVerifier::Mesh MakeCube()
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
}

void TakeCubeAndMill(vxRovanVerifier& verifier)
{
    constexpr auto units = measures::vxUnitsFactory::Metric;
    const auto mill =
        misc::MakeAutoPointer<cadcam::vxEndMill>(cadcam::MillBody{.diameter = 0.2,
                                                                  .fluteLength = 0.3,
                                                                  .shoulderLength = 0.3,
                                                                  .holder = cadcam::vxHolderDefinition(1, 1, units),
                                                                  .arbor = cadcam::vxArborDefinition(1, 1, units),
                                                                  .units = units});
    verifier.SetPrecision(0.05F);
    verifier.SetStockModel(MakeCube(), 0.01F);
    verifier.SetTools({{mill, 1}});
}

TEST(VerificationBuffering, DropsCutsThatWereForAnotherStock)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring path((folder.Path() / "stock").string());
    struct Case
    {
        const char* name;
        std::function<void(vxRovanVerifier&)> call;
    };
    // All of these replace the stock or end the cutting, directly or, in the last case, through a
    // call on another verifier that is merely given this one as its target.
    const std::vector<Case> cases = {
        {"cutting stops", [](auto& verifier) { verifier.StopCutting(); }},
        {"cutting starts afresh", [](auto& verifier) { verifier.ResetCutState(-1); }},
        {"a new stock", [](auto& verifier) { verifier.SetStockModel(MakeCube(), 0.01F); }},
        {"a saved stock", [&](auto& verifier) { verifier.LoadWorkpieceFile(path); }},
        {"chunks of another one",
         [](auto& verifier)
         {
             const vxRovanVerifierHandle other;
             other->SetPrecision(0.1F);
             other->SetStockModel(MakeCube(), 0.01F);
             other->MoveChunksTo({0}, &verifier);
         }},
    };
    for (const Case& example : cases)
    {
        const vxRovanVerifierHandle verifier;
        TakeCubeAndMill(*verifier);
        // Saved before the cut is given, so that the case that loads the file gets an uncut stock.
        verifier->SaveWorkpieceFile(path);
        verifier->Cut({0, 0.5F, 0.5F}, {1, 0.5F, 0.5F});
        example.call(*verifier);
        // Had the cut been kept, it would be made here in a stock it wasn't meant for.
        EXPECT_TRUE(verifier->ExecuteCuts().empty()) << example.name;
        EXPECT_EQ(verifier.GetCutCount(), 0U) << example.name;
    }
}

} // namespace
