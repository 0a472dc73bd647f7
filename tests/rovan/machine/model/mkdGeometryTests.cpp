/*
 * Checks the objects of a machine that carry meshes, colours and roles, and how each presents
 * itself to a visitor. Most tests change an object, clone it and compare the two. Clone(false)
 * copies the mesh and the looks, while Clone(true) gives a light copy that leaves them out but
 * keeps such things as name and placement. Objects also keep state between calls, such as the
 * first colours and version counters, so the order of the calls in a test is part of what it
 * checks.
 */
#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTailStock.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/model/mkdWorkPiece.h>

#include <tests/rovan/machine/model/Objects.h>

#include <tests/support/Meshes.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using misc::vxColor;
using rovan::mkdObjectType;
using rovan::mkdPolygonalGeometry;

// Each call makes a mesh of its own, so that objects changed or converted in one place do not
// affect others.
mkdPolygonalGeometry::Mesh NewCube()
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(Cube<float>());
}

// Both colours are set alike, so that a comparison of whole appearances also shows whether the
// second one was restored.
mmedia::vxAppearance Paint(const vxColor& color, float transparency = 0)
{
    mmedia::vxAppearance appearance;
    appearance.SetColor(color);
    appearance.SetSecondColor(color);
    appearance.SetTransparency(transparency);
    return appearance;
}

const vxColor Red(1, 0, 0);
const vxColor Blue(0, 0, 1);

TEST(mkdGeometry, ReturnsToTheColoursItHadFirst)
{
    mkdPolygonalGeometry geometry(u"part", nullptr, u"", Metric);
    // With no colours set so far there is nothing to return to, and the appearance stays at its
    // default.
    geometry.RestoreInitialColors();
    EXPECT_EQ(geometry.GetAppearance(), mmedia::vxAppearance());

    geometry.SetInitialAppearance(Paint(Blue)); // does not count as the first
    // The first SetAppearance decides the initial colours, even though an initial appearance was
    // given before. Later calls change only what is shown.
    geometry.SetAppearance(Paint(Red));
    geometry.SetAppearance(Paint(Blue, 0.5f));
    geometry.RestoreInitialColors();
    // Only the colours go back: red returns, while the transparency of 0.5 from the latest
    // appearance stays.
    EXPECT_EQ(geometry.GetAppearance(), Paint(Red, 0.5f));
}

TEST(mkdGeometry, StandsWhereItsParentAndItsOwnTransformPutIt)
{
    mkdPolygonalGeometry geometry(u"part", nullptr, u"", Metric);
    const Matrix quarterTurn = NewRotaryAxis(u"C")->ComputeMotionMatrix(90);
    geometry.SetTransform(quarterTurn);
    // The object's own transform does not show at once. It is combined with the parent's the next
    // time SetTransform is called.
    geometry.SetGeometryTransform(Matrix::CreateTranslation({10, 0, 0}));
    EXPECT_EQ(geometry.GetTransform(), quarterTurn);

    for (int i = 0; i < 2; ++i) // as often as one likes: it must not wander
    {
        // GetPlacement gives the parent's part alone, so it can be passed back in. Passing
        // GetTransform instead would add the own shift of 10 once more on each round.
        geometry.SetTransform(geometry.GetPlacement());
        // The own transform applies first: it moves the origin to (10, 0, 0), and the quarter turn
        // then takes that to (0, 10, 0).
        EXPECT_NEAR(Apply(geometry.GetTransform(), {}).y, 10, 1e-5);
        EXPECT_EQ(geometry.GetPlacement(), quarterTurn);
    }
    // Even a light clone keeps both transforms apart, or it would lose its place at the next
    // update.
    const auto clone = misc::DynamicPointerCast<mkdPolygonalGeometry>(geometry.Clone(true));
    EXPECT_EQ(clone->GetPlacement(), quarterTurn);
    EXPECT_EQ(clone->GetTransform(), geometry.GetTransform());
}

TEST(mkdPolygonalGeometry, ClonesItsMeshOrLeavesItOut)
{
    mkdPolygonalGeometry geometry(u"part", NewCube(), u"part.stl", Metric);
    geometry.SetAppearance(Paint(Red));
    geometry.SetSTLColors(cadcam::vxSTLColorInfo{.hasColor = true});
    geometry.SetAttachedValues({7});

    const auto full = misc::DynamicPointerCast<mkdPolygonalGeometry>(geometry.Clone(false));
    EXPECT_EQ(*full->GetMesh(), *geometry.GetMesh());
    // Clearing the clone's mesh shows that it is a copy and not shared: the original keeps the 12
    // triangles of its cube.
    full->GetMesh()->Clear();
    EXPECT_EQ(geometry.GetMesh()->GetNumberOfTriangles(), 12);
    EXPECT_EQ(full->GetGeometryFileName(), u"part.stl");
    EXPECT_EQ(full->GetAppearance(), Paint(Red));
    EXPECT_EQ(full->GetSTLColors(), geometry.GetSTLColors());
    EXPECT_EQ(full->GetAttachedValues(), geometry.GetAttachedValues());

    const auto light = misc::DynamicPointerCast<mkdPolygonalGeometry>(geometry.Clone(true));
    EXPECT_EQ(light->GetName(), u"part");
    EXPECT_TRUE(light->GetMesh().IsNull());
    EXPECT_EQ(light->GetGeometryFileName(), u"");
    EXPECT_EQ(light->GetAppearance(), mmedia::vxAppearance());
    // The light clone starts as if it had never been coloured, so the first appearance it gets
    // becomes its initial one, and not the red of the original.
    light->SetAppearance(Paint(Blue));
    EXPECT_EQ(light->GetInitialAppearance(), Paint(Blue));
}

TEST(mkdPolygonalGeometry, ConvertsOrRelabelsItsMesh)
{
    // By default the coordinates are converted: the cube's edge of 1 mm becomes 1 / 25.4 inches.
    mkdPolygonalGeometry converted(u"part", NewCube(), u"", Metric);
    converted.SetUnits(Inch);
    EXPECT_EQ(converted.GetMesh()->GetUnits(), Inch);
    EXPECT_NEAR(converted.GetMesh()->GetBoundingBox().max.x, 1 / 25.4, 1e-6);

    mkdPolygonalGeometry relabelled(u"part", NewCube(), u"", Metric);
    // With true the numbers stay and only the unit changes, so the edge of 1 mm now counts as 1
    // inch. This suits a mesh whose unit was labelled wrongly.
    relabelled.SetUnits(Inch, true);
    EXPECT_EQ(relabelled.GetMesh()->GetUnits(), Inch);
    EXPECT_EQ(relabelled.GetMesh()->GetBoundingBox().max.x, 1);
}

TEST(mkdDynamicGeometry, CountsItsMeshes)
{
    // The mesh given at construction does not count. Each SetMesh adds one, with or without a file
    // name, so whoever remembers the number can tell that the mesh was replaced. A clone counts
    // from 0 again.
    rovan::mkdFixture fixture(u"vice", NewCube(), u"", Metric);
    EXPECT_EQ(fixture.GetVersion(), 0);
    fixture.SetMesh(NewCube());
    fixture.SetMesh(NewCube(), u"vice.stl");
    EXPECT_EQ(fixture.GetVersion(), 2);
    EXPECT_EQ(misc::DynamicPointerCast<rovan::mkdFixture>(fixture.Clone(false))->GetVersion(), 0);
}

TEST(mkdStockGeometry, TellsItsColourToWhoCutsIt)
{
    // Stands in for whoever cuts the stock and remembers the last colour it was told.
    struct Handle final : rovan::vxStockHandle
    {
        void SetStockColor(const vxColor& newColor, float) override { color = newColor; }
        vxColor color;
    };
    // Declared before the stock, which gets its plain address, so that it is destroyed after it.
    Handle handle;
    rovan::mkdStockGeometry stock(u"stock", NewCube(), u"", Metric);
    stock.SetAppearance(Paint(Red));
    stock.SetStockHandle(&handle);
    // Setting the same handle again still raises the version; the count follows the calls and not
    // the changes.
    stock.SetStockHandle(&handle);
    EXPECT_EQ(stock.GetStockHandleVersion(), 2);
    stock.SetAppearance(Paint(Blue));
    EXPECT_EQ(handle.color, Blue);
    // Going back to the first colours must tell the handle too, or the cut stock would stay blue.
    stock.RestoreInitialColors();
    EXPECT_EQ(handle.color, Red);

    // A clone has no handle, even a full one, so colouring it does not reach the handle of the
    // original.
    const auto clone = misc::DynamicPointerCast<rovan::mkdStockGeometry>(stock.Clone(false));
    EXPECT_EQ(clone->GetStockHandle(), nullptr);
    EXPECT_EQ(clone->GetStockHandleVersion(), 0);
}

TEST(mkdRevolvingSet, HoldsEitherTheWorkpieceOrTools)
{
    rovan::mkdRevolvingSet set(u"spindle", true, Metric);
    EXPECT_TRUE(set.IsWorkpieceSpindle());
    // The two roles exclude each other: making it a holder spindle ends its role as workpiece
    // spindle, and the clone must take over the new role and not the one given at construction.
    set.SetHolderSpindle(true);
    set.SetReverse(true);
    const auto clone = misc::DynamicPointerCast<rovan::mkdRevolvingSet>(set.Clone(true));
    EXPECT_TRUE(clone->IsHolderSpindle());
    EXPECT_FALSE(clone->IsWorkpieceSpindle());
    EXPECT_TRUE(clone->IsReverse());
}

/// Notes the class under which an object presents itself.
struct KindReader final : rovan::mkdKOConstVisitor
{
    // Each overload records a value of its own, so the result tells which one was called. A class
    // that passed itself on as its base would leave the base's value here.
    void Visit(const rovan::mkdMountAdapter&) override { type = mkdObjectType::MountAdapter; }
    void Visit(const rovan::mkdWireEDMHead&) override { type = mkdObjectType::WireEDMHead; }
    void Visit(const rovan::mkdInitialStock&) override { type = mkdObjectType::InitialStock; }
    void Visit(const rovan::mkdTailStock&) override { type = mkdObjectType::TailStock; }
    void Visit(const rovan::mkdStockGeometry&) override { type = mkdObjectType::StockGeometry; }
    void Visit(const rovan::mkdFixture&) override { type = mkdObjectType::Fixture; }
    void Visit(const rovan::mkdWorkPiece&) override { type = mkdObjectType::WorkPiece; }
    void Visit(const rovan::mkdTranslationalAxis&) override { type = mkdObjectType::TranslationalAxis; }
    void Visit(const rovan::mkdRotationalAxis&) override { type = mkdObjectType::RotationalAxis; }
    void Visit(const rovan::mkdRevolvingSet&) override { type = mkdObjectType::RevolvingSet; }
    void Visit(const rovan::mkdCoordinateTransform&) override { type = mkdObjectType::CoordinateTransform; }
    void Visit(const rovan::mkdHeldTool&) override { type = mkdObjectType::HeldTool; }
    void Visit(const rovan::mkdToolpathGeometry&) override { type = mkdObjectType::ToolpathGeometry; }
    void Visit(const rovan::mkdPolygonalGeometry&) override { type = mkdObjectType::PolygonalGeometry; }

    mkdObjectType type{};
};

TEST(mkdKind, PresentsObjectsAndClonesAsTheirOwnClass)
{
    // Each object is held through the common base, so its class can be told only by what it
    // reports itself. The held tool gets no tool and a tolerance of 0, which is accepted because
    // its last argument is false.
    const std::pair<mkdObjectType, rovan::mkdKinematicTree::Object> objects[] = {
        {mkdObjectType::TranslationalAxis, NewLinearAxis(u"")},
        {mkdObjectType::RotationalAxis, NewRotaryAxis(u"")},
        {mkdObjectType::CoordinateTransform, NewTransform(u"")},
        {mkdObjectType::MountAdapter, misc::MakeAutoPointer<rovan::mkdMountAdapter>(u"", Metric)},
        {mkdObjectType::RevolvingSet, misc::MakeAutoPointer<rovan::mkdRevolvingSet>(u"", true, Metric)},
        {mkdObjectType::PolygonalGeometry, misc::MakeAutoPointer<mkdPolygonalGeometry>(u"", NewCube(), u"", Metric)},
        {mkdObjectType::WorkPiece, misc::MakeAutoPointer<rovan::mkdWorkPiece>(u"", NewCube(), u"", Metric)},
        {mkdObjectType::StockGeometry, misc::MakeAutoPointer<rovan::mkdStockGeometry>(u"", NewCube(), u"", Metric)},
        {mkdObjectType::InitialStock, misc::MakeAutoPointer<rovan::mkdInitialStock>(u"", NewCube(), u"", Metric)},
        {mkdObjectType::Fixture, misc::MakeAutoPointer<rovan::mkdFixture>(u"", NewCube(), u"", Metric)},
        {mkdObjectType::TailStock, misc::MakeAutoPointer<rovan::mkdTailStock>(u"", NewCube(), u"", Metric)},
        {mkdObjectType::ToolpathGeometry, misc::MakeAutoPointer<rovan::mkdToolpathGeometry>(u"", u"", Metric)},
        {mkdObjectType::WireEDMHead, misc::MakeAutoPointer<rovan::mkdWireEDMHead>(u"", NewCube(), u"", u"", Metric)},
        {mkdObjectType::HeldTool,
         misc::MakeAutoPointer<rovan::mkdHeldTool>(
             u"", nullptr, 0, u"", rovan::mkdHeldTool::Appearances{}, Metric, false)},
    };
    // Takes the object itself, its light clone and its full clone, as a class that forgot to clone
    // itself would come back as its base.
    for (const auto& [type, object] : objects)
        for (const auto& known : {object, object->Clone(true), object->Clone(false)})
        {
            EXPECT_EQ(known->GetType(), type);
            // A new reader for each object, so that a visit that never happens cannot pass with
            // the previous result.
            KindReader reader;
            // The constant view makes the call use the AcceptVisitor for constant objects.
            std::as_const(*known).AcceptVisitor(reader);
            EXPECT_EQ(reader.type, type);
        }
}

} // namespace
