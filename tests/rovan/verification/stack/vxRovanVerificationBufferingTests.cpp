#include <rovan/verification/stack/vxRovanVerificationBuffering.h>
#include <rovan/verification/stack/vxRovanVerifierHandle.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <tests/support/Meshes.h>

#include <gmock/gmock.h>

#include <functional>

namespace
{

using testing::ElementsAreArray;

struct Step
{
    double tag;
    vxRigidFrame from;
    vxRigidFrame to;

    bool operator==(const Step& other) const
    {
        return tag == other.tag && AreFramesEqual(from, other.from) && AreFramesEqual(to, other.to);
    }
    friend void PrintTo(const Step& cut, std::ostream* out)
    {
        *out << cut.tag << ": " << cut.from.x << ' ' << cut.from.y << " to " << cut.to.x << ' ' << cut.to.y;
    }
};

/// Stands where the verifier is.
class Recorder final : public vxKervaDecorator
{
public:
    explicit Recorder(std::vector<Step>& cuts)
        : vxKervaDecorator(misc::vxAutoPointer<vxRovanVerifier>(CreateVerifier())), m_cuts(cuts)
    {
    }

    void SetCutTag(double tag) override { m_tag = tag; }
    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override { m_cuts.push_back({m_tag, from, to}); }
    [[nodiscard]] float GetTolerance() const override { return 0.01F; }

private:
    std::vector<Step>& m_cuts;
    double m_tag = 0;
};

TEST(VerificationBuffering, JoinsOnlyStepsThatMakeOneStraightCut)
{
    struct Case
    {
        const char* name;
        std::vector<Step> given;
        std::vector<Step> passedOn;
    };
    const Step first = {0.1, {0, 0}, {1, 0}}; // shows whether the verifier takes cuts at all
    const std::vector<Case> cases = {
        {"a straight move",
         {{0.5, {1, 0}, {2, 0}}, {0.7, {2, 0}, {3, 0.01F}}, {1, {3, 0.01F}, {4, 0}}},
         {{1, {1, 0}, {4, 0}}}},
        {"a bend", {{0.5, {1, 0}, {2, 0}}, {1, {2, 0}, {3, 0.03F}}}, {}},
        {"there and back", {{0.5, {1, 0}, {3, 0}}, {1, {3, 0}, {2, 0}}}, {}},
        {"a gap", {{0.5, {1, 0}, {2, 0}}, {1, {2.5F, 0}, {3, 0}}}, {}},
        {"a turn", {{0.5, {1, 0}, {2, 0}}, {1, {2, 0}, {3, 0, 0, 0.6F, 0.8F}}}, {}},
        {"another move", {{0.5, {1, 0}, {2, 0}}, {1.5, {2, 0}, {3, 0}}}, {}},
        {"whole moves", {{1, {1, 0}, {2, 0}}, {2, {2, 0}, {3, 0}}}, {}},
    };
    for (const Case& example : cases)
    {
        std::vector<Step> cuts;
        vxRovanVerificationBuffering buffering(misc::MakeAutoPointer<Recorder>(cuts));
        std::vector<Step> expected = example.passedOn.empty() ? example.given : example.passedOn;
        expected.insert(expected.begin(), first);
        std::vector<Step> given = example.given;
        given.insert(given.begin(), first);
        for (const Step& cut : given)
        {
            buffering.SetCutTag(cut.tag);
            buffering.SetRapidMode(false);
            buffering.SetMoveComment(u"side");
            buffering.Cut(cut.from, cut.to);
        }
        buffering.ExecuteCuts();
        EXPECT_THAT(cuts, ElementsAreArray(expected)) << example.name;
    }
}

vxRovanVerifier::Mesh MakeCube()
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>());
}

/// Has a stock and two tools, has made a cut, and holds back another one.
void HoldCut(vxRovanVerifier& verifier)
{
    verifier.SetPrecision(0.1F);
    verifier.SetStockModel(MakeCube(), 0.01F);
    constexpr auto units = measures::vxUnitsFactory::Metric;
    const auto mill =
        misc::MakeAutoPointer<cadcam::vxEndMill>(cadcam::MillBody{.diameter = 0.2,
                                                                  .fluteLength = 2,
                                                                  .shoulderLength = 2,
                                                                  .holder = cadcam::vxHolderDefinition(1, 1, units),
                                                                  .arbor = cadcam::vxArborDefinition(1, 1, units),
                                                                  .units = units});
    verifier.SetTools({{mill, 1}, {mill, 2}});
    verifier.SetRapidMode(true);
    for (const float x : {0.0F, 0.3F})
    {
        verifier.SetCutTag(x + 0.3);
        verifier.Cut({x, 0.5F, 0.5F}, {x + 0.3F, 0.5F, 0.5F});
    }
}

TEST(VerificationBuffering, PassesCutsOnBeforeAnythingCanChangeThem)
{
    struct Case
    {
        const char* name;
        std::function<void(vxRovanVerifier&)> call;
        std::uint32_t cutCount = 2;
    };
    const std::vector<Case> cases = {
        {"the same setting", [](auto& verifier) { verifier.SetRapidMode(true); }, 1},
        {"another setting", [](auto& verifier) { verifier.SetRapidMode(false); }},
        {"another tool", [](auto& verifier) { verifier.SetCurrentTool(1); }},
        {"other parts cut", [](auto& verifier) { verifier.SetCutParts({.edge = false}); }},
        {"another kind of cut", [](auto& verifier) { verifier.ThreadCut({}, {}, 0, 0, false); }, 3},
        {"past all decorators",
         [](auto& verifier) { static_cast<void>(dynamic_cast<vxKervaDecorator&>(verifier).GetInnermostVerifier()); }},
        {"chunks come from another verifier",
         [](auto& verifier)
         {
             vxRovanVerifierHandle other;
             other->SetPrecision(0.1F);
             other->SetStockModel(MakeCube(), 0.01F);
             other->MoveChunksTo({0}, &verifier);
             EXPECT_TRUE(verifier.ExecuteCuts().empty()) << "the cut was for the old stock";
         }},
        {"cutting stops",
         [](auto& verifier)
         {
             verifier.StopCutting();
             EXPECT_TRUE(verifier.ExecuteCuts().empty());
         },
         0},
    };
    for (const Case& example : cases)
    {
        const vxRovanVerifierHandle verifier;
        HoldCut(*verifier);
        EXPECT_EQ(verifier.GetCutCount(), 1U);
        example.call(*verifier);
        EXPECT_EQ(verifier.GetCutCount(), example.cutCount) << example.name;
    }
}

} // namespace
