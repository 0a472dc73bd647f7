/*
 * Converts a machine from millimetres to inches and checks what is divided by 25.4 and what isn't.
 * Lengths of axes, their allowed steps, the view, the post definitions and the meshes of machine
 * parts change; angles and the meshes of workpiece and fixture don't. The units change on every
 * object of all trees.
 */
#include <rovan/machine/query/scaletounits.h>

#include <post/vxGenericPostDef.h>

#include <tests/rovan/machine/query/Machines.h>

#include <gtest/gtest.h>

namespace
{

using namespace tests;
using rovan::vxRovanMachDefHelper::ScaleToUnits;

// The cube is 1 wide, so the result is directly the factor by which a mesh was scaled.
float GetWidth(const rovan::vxRovanMachDef& definition, const misc::vxstring& name)
{
    const auto& part = dynamic_cast<const rovan::mkdPolygonalGeometry&>(*definition.GetKinematicObject(name));
    return part.GetMesh()->GetBoundingBox().GetSizeX();
}

TEST(ScaleToUnits, ConvertsTheMachineButNotTheJob)
{
    rovan::vxRovanMachDef definition(Metric, true);
    AddObjects(definition, "slide:X ( part:table workpiece:W fixture:vice ) turn:A part:Bed");
    AddObjects(definition, "part:head", u"magazine");
    // This reference is read again after the conversion, so the test relies on axes being changed
    // in place rather than replaced.
    auto& axis = dynamic_cast<rovan::mkdAxis&>(*definition.GetKinematicObject(u"X"));
    axis.SetMaxValue(508);
    axis.SetValue(50.8);
    axis.SetValueValidator(misc::MakeAutoPointer<misc::vxSteppingBasedDiscreteValueValidator<double>>(0, 508, 25.4));
    auto& turn = dynamic_cast<rovan::mkdAxis&>(*definition.GetKinematicObject(u"A"));
    turn.SetValue(90);
    turn.SetValueValidator(
        misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator<double>>(std::list{0.0, 90.0}));
    // All three have one mesh. The bed sorts before the workpiece, the table after it.
    auto& workpiece = dynamic_cast<rovan::mkdPolygonalGeometry&>(*definition.GetKinematicObject(u"W"));
    // Sharing shows whether a mesh is scaled in place: that would shrink the workpiece along with
    // the parts, or scale the mesh once for each part that has it.
    for (const char16_t* const name : {u"table", u"Bed"})
        dynamic_cast<rovan::mkdPolygonalGeometry&>(*definition.GetKinematicObject(name)).SetMesh(workpiece.GetMesh());
    definition.SetViewTransform(Matrix::CreateTranslation({254, 0, 0}));
    vxGenericPostDef postDefinition;
    postDefinition.axes.emplace_back().maximum = 508;
    definition.SetPostDefinitions({postDefinition});

    // The machine is metric already, so this call must change nothing.
    ScaleToUnits(definition, Metric);
    EXPECT_EQ(GetWidth(definition, u"table"), 1);
    ScaleToUnits(definition, Inch);

    definition.ForEachObjectOfAllTrees([](const auto& object) { EXPECT_EQ(object->GetUnits(), Inch); });
    EXPECT_EQ(definition.GetUnits(), Inch);
    EXPECT_EQ(GetWidth(definition, u"W"), 1);
    EXPECT_EQ(GetWidth(definition, u"vice"), 1);
    EXPECT_FLOAT_EQ(GetWidth(definition, u"table"), 1 / 25.4F);
    EXPECT_FLOAT_EQ(GetWidth(definition, u"Bed"), 1 / 25.4F);
    EXPECT_FLOAT_EQ(definition.GetViewTransform().GetTranslation().x, 10);
    EXPECT_NEAR(definition.GetPostDefinitions().front().axes.front().maximum, 20, 1e-9);

    EXPECT_NEAR(axis.GetMaxValue(), 20, 1e-9);
    EXPECT_NEAR(axis.GetValue(), 2, 1e-9);
    // The step of 25.4 has become 1, so 3 is allowed and 3.5 falls between two steps, although
    // both are below the maximum of 20.
    EXPECT_EQ(axis.CheckValue(3), rovan::vxAxisLimitViolation::None);
    EXPECT_EQ(axis.CheckValue(3.5), rovan::vxAxisLimitViolation::NotAllowed);
    // Degrees stay as they are, and so does the list of allowed values: 90 must still be in it.
    EXPECT_EQ(turn.GetValue(), 90);
    EXPECT_EQ(turn.CheckValue(90), rovan::vxAxisLimitViolation::None);
}

} // namespace
