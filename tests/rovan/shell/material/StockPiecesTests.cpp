#include "TwoSpindles.h"

#include <gtest/gtest.h>

namespace
{

using tests::CutBar;
using tests::TwoSpindles;
using Matrix = rovan::mkdKinematicObject::Matrix;
using Names = std::vector<misc::vxstring>;

TEST_F(TwoSpindles, HandOverWhatWasCutOff)
{
    const auto own = GetPart(u"sub_workpiece").GetMesh();
    EXPECT_TRUE(Transfer());
    EXPECT_EQ(GetPieces(u"stock"), (std::vector<CutBar::Piece>{{-50, 60}}));
    EXPECT_EQ(GetPieces(u"sub_stock"), (std::vector<CutBar::Piece>{{62, 100}}));
    EXPECT_EQ(GetPart(u"sub_workpiece").GetMesh(), finished);
    EXPECT_EQ(host.simulation.listener.Take().find("warning"), std::string::npos);

    // The rest of the bar is 40 shorter, and so the next part lies 40 further back. That holds from here on.
    const Matrix back = Matrix::CreateTranslation({0, 0, -40});
    const auto& transforms = material.equipment.GetOperationGeometryTransforms();
    EXPECT_FALSE(transforms.at(0).contains(u"workpiece"));
    EXPECT_EQ(transforms.at(1).at(u"workpiece"), back);
    EXPECT_EQ(transforms.at(2).at(u"workpiece"), back);

    // However the simulation comes to an operation, the parts look as they do there.
    Enter(2);
    EXPECT_EQ(GetPart(u"sub_workpiece").GetMesh(), finished);
    Enter(0);
    EXPECT_EQ(GetPart(u"sub_workpiece").GetMesh(), own);
    Enter(1);
    EXPECT_EQ(GetPart(u"sub_workpiece").GetMesh(), finished);
}

/// As when it was modelled elsewhere than on the spindle's axis.
TEST_F(TwoSpindles, HandOverABarBesideTheOrigin)
{
    verification.bars.at(u"stock").centre = {50, -30, 0};
    Transfer();
    EXPECT_EQ(GetPieces(u"sub_stock"), (std::vector<CutBar::Piece>{{62, 100}}));
}

/// On the way back, the bar points against the axis of the machine.
TEST_F(TwoSpindles, HandOverTheEndThatPointsToTheOtherSpindle)
{
    const Matrix turned(std::array<float, 16>{-1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 766, 0, 0, 0, 1});
    core.processor.SetCoordinateTransformMatrix(u"sub_workpiece_transform", turned);
    verification.bars.at(u"sub_stock").pieces = {{0, 20}, {22, 40}};
    verification.bars.at(u"stock").pieces.clear();
    material.pieces.TransferStock({u"sub_stock", u"sub_workpiece"}, {u"stock", u"workpiece"});
    EXPECT_EQ(GetPieces(u"stock"), (std::vector<CutBar::Piece>{{22, 40}}));
    EXPECT_EQ(GetPieces(u"sub_stock"), (std::vector<CutBar::Piece>{{0, 20}}));
}

/// The stock there still stands as the spindle has gripped the part before, which was further out.
TEST_F(TwoSpindles, HandOverTheNextPartToTheSameSpindle)
{
    core.processor.SetCoordinateTransformMatrix(u"sub_workpiece_transform", Matrix::CreateTranslation({0, 0, 20}));
    Transfer();
    EXPECT_EQ(GetPieces(u"stock"), (std::vector<CutBar::Piece>{{-50, 60}}));
    EXPECT_EQ(GetPieces(u"sub_stock"), (std::vector<CutBar::Piece>{{62, 100}}));
}

TEST_F(TwoSpindles, HandOverOnceInAnOperationUntilTheSimulationStartsAgain)
{
    const auto own = GetPart(u"sub_workpiece").GetMesh();
    const auto bar = GetPart(u"stock").GetMesh();
    Transfer();
    EXPECT_NE(GetPart(u"stock").GetMesh(), bar);
    Transfer();
    EXPECT_EQ(GetPieces(u"stock"), (std::vector<CutBar::Piece>{{-50, 60}}));

    material.meshes.Rewind();
    material.pieces.Rewind();
    EXPECT_EQ(GetPart(u"sub_workpiece").GetMesh(), own);
    EXPECT_EQ(GetPart(u"workpiece").GetMesh(), finished);
    EXPECT_EQ(GetPart(u"stock").GetMesh(), bar);
    EXPECT_EQ(GetPart(u"sub_stock").GetMesh(), own);
    Transfer();
    EXPECT_EQ(GetPieces(u"stock"), std::vector<CutBar::Piece>());
}

TEST_F(TwoSpindles, HideAPartThatTheRestOfTheBarDoesNotHold)
{
    verification.bars.at(u"stock").pieces = {{0, 60}, {62, 100}}; // the workpiece is 95 long
    Transfer();
    EXPECT_EQ(GetPart(u"workpiece").GetMesh()->GetNumberOfTriangles(), 0U);
    EXPECT_EQ(GetPart(u"sub_workpiece").GetMesh(), finished);
}

TEST_F(TwoSpindles, CutNewMaterialWhereItEnds)
{
    Transfer();
    verification.bars.at(u"stock") = CutBar(2, {{-50, 160}, {162, 200}});
    Enter(2);
    Transfer();
    EXPECT_EQ(GetPieces(u"stock"), (std::vector<CutBar::Piece>{{-50, 160}}));
    EXPECT_EQ(GetPieces(u"sub_stock"), (std::vector<CutBar::Piece>{{162, 200}}));
}

/// A blank goes as it is, and so does a bar of which nobody wants more.
TEST_F(TwoSpindles, LeaveABarThatIsNotCutOffWhereItIsNeeded)
{
    const std::vector<CutBar::Piece> bar = {{-50, 100}};
    for (const bool isNeeded : {false, true})
    {
        material.pieces.Rewind();
        verification.bars.at(u"stock") = CutBar(1, bar);
        verification.bars.at(u"sub_stock").pieces.clear();
        if (isNeeded)
            core.programme->operations->GetOperationAt(2)->toolJobs.emplace_back().workpieceName = u"workpiece";
        EXPECT_EQ(Transfer(), !isNeeded);
        EXPECT_EQ(GetPieces(isNeeded ? u"stock" : u"sub_stock"), bar);
        EXPECT_EQ(host.simulation.listener.Take().find("warning 1500") != std::string::npos, isNeeded);
    }
}

/// Nobody knows yet what is left of the second one.
TEST_F(TwoSpindles, CutOffReleasedPartsInTheirOrder)
{
    for (const char16_t* const stock : {u"stock", u"sub_stock", u"third"})
        material.clamping.AddClampHolder(stock, u"chuck");
    material.clamping.AddClampHolder(u"held", u"chuck");
    material.clamping.AddClampHolder(u"held", u"other");
    material.clamping.ReleaseClampHolder(u"chuck");
    EXPECT_EQ(material.clamping.GetReleasedComponents(), (Names{u"stock", u"sub_stock", u"third"}));

    material.equipment.GetOperationTransforms().at(2)[u"stock"] = {};
    material.pieces.CutOffReleasedComponents();
    EXPECT_EQ(material.clamping.GetReleasedComponents(), (Names{u"sub_stock", u"third"}));
    EXPECT_EQ(GetPieces(u"stock"), (std::vector<CutBar::Piece>{{-50, 60}}));
    EXPECT_EQ(GetPart(u"workpiece").GetMesh()->GetNumberOfTriangles(), 0U);
    EXPECT_TRUE(material.equipment.GetOperationTransforms().at(2).empty());
}

} // namespace
