#include "cuts.h"

#include <engines/verifier/vxRovanVerifier.h>

#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/special/vxGenericSawingTool.h>

#include <misc/core/vxRangeException.h>

#include <tests/support/Solids.h>

#include <gtest/gtest.h>

#include <numbers>

namespace
{

using std::numbers::pi;
using Contact = CutRecord::Contact;
using Tool = misc::vxAutoPointer<cadcam::vxTool>;
constexpr auto Metric = measures::vxMeasurable::Units::Metric;

/// With a cube of 20 mm, cells of 0.2 mm and the tool.
std::unique_ptr<vxRovanVerifier> MakeVerifier(const Tool& tool)
{
    std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
    verifier->SetPrecision(0.2F);
    verifier->SetStockModel(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(cuts::MakeCube()), 0.01F);
    verifier->SetTools({{tool, 7}});
    return verifier;
}

/// 6 mm wide, with flutes of 5 mm, and a holder from 25 mm on that is 30 mm wide.
Tool MakeShortMill(double shaftDiameter)
{
    cadcam::MillBody body = MakeMillBody(6, 5, 25);
    body.shoulder = cadcam::vxShoulderDefinitionExtender(shaftDiameter, 5, Metric);
    return misc::MakeAutoPointer<cadcam::vxEndMill>(body);
}

std::uint32_t CombineContacts(const std::vector<CutRecord>& records)
{
    std::uint32_t contacts = 0;
    for (const CutRecord& record : records)
        contacts |= record.contacts;
    return contacts;
}

TEST(Verifier, RecordsWhatMustNotTouchTheStock)
{
    struct Case
    {
        const char* name;
        double shaftDiameter;
        cuts::Poses poses;
        std::uint32_t contacts;
        bool isRapid = false;
        float holderDistance = 0;
    };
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
        verifier->SetRapidMode(test.isRapid);
        verifier->SetProximity({.holder = test.holderDistance});
        for (std::size_t i = 1; i < test.poses.size(); ++i)
            verifier->Cut(test.poses[i - 1], test.poses[i]);
        EXPECT_EQ(CombineContacts(verifier->ExecuteCuts()), test.contacts);
    }
}

TEST(Verifier, TellsWhichMoveMadeContact)
{
    const auto cut = [](std::size_t batch)
    {
        const auto verifier = MakeVerifier(MakeShortMill(6.4));
        std::vector<CutRecord> contacts;
        const auto execute = [&]
        {
            for (const CutRecord& record : verifier->ExecuteCuts())
                if (record.contacts != 0)
                    contacts.push_back({.contacts = record.contacts, .tag = record.tag});
        };
        for (int i = 0; i < 60; ++i) // a ramp along and back, always a bit deeper
        {
            const auto getPose = [](int step)
            { return MakePose(3 + (step / 10 % 2 == 0 ? step % 10 : 10 - step % 10) * 1.4, 10, 20 - step * 0.2); };
            verifier->SetCutTag(i + 1);
            verifier->Cut(getPose(i), getPose(i + 1));
            if (i % batch == 0)
                execute();
        }
        execute();
        return contacts;
    };
    const std::vector<CutRecord> expected = cut(1);
    EXPECT_GT(expected.size(), 5U);
    EXPECT_LT(expected.size(), 40U);
    EXPECT_EQ(cut(7), expected);
    EXPECT_EQ(cut(100), expected);
}

TEST(Verifier, CutsCircles)
{
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(MakeMillBody(4, 15, 30)));
    const vxRigidFrame east = MakePose(15, 10, 12);
    const vxRigidFrame west = MakePose(5, 10, 12);
    verifier->CircularCut(east, west, {10, 10, 0}, {0, 0, 2});
    EXPECT_TRUE(verifier->ExecuteCuts().at(0).hasChangedStock);
    const double half = 8 * (pi * (49 - 9) / 2 + pi * 4);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - half, 0.001 * half));

    verifier->CircularCut(west, east, {10, 10, 30}, {0, 0, 2});
    verifier->ExecuteCuts();
    const double ring = 8 * pi * (49 - 9);
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - ring, 0.001 * ring));
}

TEST(Verifier, SaysWhatItCantCut)
{
    const vxRigidFrame from = MakePose(0, 0, 10);
    const vxRigidFrame to = MakePose(20, 0, 10);
    const std::unique_ptr<vxRovanVerifier> empty(CreateVerifier());
    EXPECT_THROW(empty->Cut(from, to), misc::vxException);
    EXPECT_THROW(static_cast<void>(empty->GetStockMesh()), misc::vxException);

    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxGenericSawingTool>());
    EXPECT_THROW(verifier->Cut(from, to), misc::vxException);
    EXPECT_THROW(verifier->SetCurrentTool(1), misc::vxIdxRangeException<std::uint64_t>);
    verifier->SetTools({});
    EXPECT_THROW(verifier->Cut(from, to), misc::vxException);
}

/// Tools may come in another unit than the stock.
TEST(Verifier, ConvertsTools)
{
    cadcam::vxEndMill mill(MakeMillBody(6, 25, 40));
    mill.SetUnits(measures::vxUnitsFactory::Inch);
    const auto verifier = MakeVerifier(misc::MakeAutoPointer<cadcam::vxEndMill>(mill));
    verifier->Cut(MakePose(-5, 10, 15), MakePose(25, 10, 15));
    verifier->ExecuteCuts();
    EXPECT_TRUE(tests::IsSolid(*verifier->GetStockMesh(), 8000 - 20 * 6 * 5, 0.01));
}

}
