/*
 * Builds machine definitions that are sound, contradictory or unusual and checks which error code
 * comes out, if one does. Constructors validate as they build unless validates is false. The later
 * tests change a built machine, where a refused change has to leave the old state in place, and
 * then cover unit conversion, copies and the making of a machine from a description.
 */
#include <post/machines/machinekinds.h>
#include <post/vxPostException.h>

#include <cadcam/errors/vxcadcamException.h>

#include <tests/support/Exceptions.h>

#include <functional>

namespace
{

using namespace post;
using enum RotaryAxis::Position;
using Units = measures::vxUnitsFactory;

const RotaryAxis A = {.direction = {1, 0, 0}};
const RotaryAxis C = {.direction = {0, 0, 1}};
// Equal limits lock the axis at 30 degrees, which matters for the check of equal directions and
// for the turning type.
const RotaryAxis LockedC = {.direction = {0, 0, 1}, .minimum = 30, .maximum = 30};
const RotaryAxis Nowhere = {.direction = {0, 0, 0}};

TEST(vxMachDefTest, RefusesMachinesThatCantBe)
{
    using enum vx5axMachDef::RotationType;
    const vxMachDef::Basics saw = {.mode = vxMachDef::Contour};
    // Each case runs make and expects a single code, or none for 0. A direction and its opposite
    // count as equal, as with {0, 0, 1} and {0, 0, -1} of the saw, but equal directions pass when
    // one axis is locked. A saw direction of length 1e-7 counts as none. Order matters: C before A
    // is accepted, while A before C puts the second axis along the spindle.
    const struct
    {
        const char* name;
        std::function<void()> make;
        std::uint32_t error;
    } cases[] = {
        {"defaults", [] { vx3axMachDef().Validate(), vx4axMachDef().Validate(), vx5axMachDef().Validate(); }, 0},
        {"default of six axes", [] { vx6axMachDef().Validate(); }, 0},
        {"default saw, which mills", [] { vx6axCSMachDef().Validate(); }, codes::NoMilling},
        {"no spindle", [] { vx3axMachDef({.spindleDirection = {}}); }, codes::NullSpindleDirection},
        {"linear axes in a plane",
         [] { vx3axMachDef({.linearAxes = {.x = {1, 0, 0}, .y = {-1, 0, 0}}}); },
         codes::SingularTranslations},
        {"no rotary direction", [] { vx4axMachDef(Table, Nowhere); }, codes::NullRotationDirection},
        {"no second direction", [] { vx5axMachDef(TableHead, {C, Nowhere}); }, codes::NullSecondRotationDirection},
        {"equal directions", [] { vx5axMachDef(TableHead, {A, A}); }, codes::EqualRotationDirections},
        {"equal ones, one locked", [] { vx5axMachDef(TableHead, {C, LockedC}); }, 0},
        {"second along the spindle", [] { vx5axMachDef(TableHead, {A, C}); }, codes::SecondRotationAlongSpindle},
        {"first along the spindle", [] { vx5axMachDef(TableHead, {C, A}); }, 0},
        {"unknown rotation type",
         [] { vx5axMachDef(static_cast<vx5axMachDef::RotationType>(4), {C, A}); },
         codes::UnknownMachineType},
        {"lathe of six axes",
         [] { vx6axMachDef({Table, Table, Head}, {C, A, C}, {.mode = vxMachDef::Turning}); },
         codes::NoTurning},
        {"saw with parallel axes",
         [&] { vx6axCSMachDef({Table, Head, Head}, {1, 0, 0}, {A, C, {.direction = {0, 0, -1}}}, saw); },
         codes::EqualRotationDirections},
        {"saw that doesn't cut",
         [&] { vx6axCSMachDef({Table, Head, Head}, {0, 0, 1e-7}, {C, A, C}, saw); },
         codes::InvalidSawOrientation},
        {"saw with an axis elsewhere",
         [&] { vx6axCSMachDef({Table, Head, RotaryAxis::Position(2)}, {1, 0, 0}, {C, A, C}, saw); },
         codes::UnknownMachineType},
    };
    for (const auto& [name, make, error] : cases)
        EXPECT_EQ(tests::GetErrorCodes(make), error == 0 ? std::vector<std::uint32_t>() : std::vector{error}) << name;
}

TEST(vxMachDefTest, KeepsItsLinearAxesWhenNewOnesAreRefused)
{
    // The lengths 2, 3 and 4 drop out: directions are brought to unit length, so the matrix is the
    // identity and the axes equal the defaults.
    vx3axMachDef machine({.linearAxes = {.x = {2, 0, 0}, .y = {0, 3, 0}, .z = {0, 0, 4}}});
    EXPECT_TRUE(machine.IsAxesMatrixIdentity());
    // x and z are usable here, yet they mustn't be taken over when y is refused; the comparison
    // below would show it.
    EXPECT_THAT([&] { machine.SetAxesDirections({0, 0, 1}, {0, 1e-7, 0}, {1, 0, 0}); },
                tests::Raises<vxPostException>(codes::NullYDirection));
    EXPECT_THAT([&] { machine.SetAxesDirections({0, 0, 1}, {0, 1, 0}, {0, 1, 0}); },
                tests::Raises<vxPostException>(codes::SingularTranslations));
    EXPECT_EQ(machine.GetLinearAxes(), LinearAxes());

    // x lies along the default y, a singular set that the constructor would refuse with validation
    // on.
    vx3axMachDef unchecked({.linearAxes = {.x = {0, 1, 0}}, .validates = false});
    EXPECT_FALSE(unchecked.IsAxesMatrixIdentity());
}

TEST(vxMachDefTest, KnowsWhatItCanDo)
{
    vx4axMachDef lathe(Table, C);
    lathe.SetMachineMode(vxMachDef::Turning);
    EXPECT_EQ(lathe.GetTurningType(), 1);
    // A second rotary axis raises the type from 1 to 2; locking C, the axis along the spindle,
    // gives 3.
    EXPECT_EQ(vx5axMachDef(vx5axMachDef::TableHead, {C, A}, {.mode = vxMachDef::Turning}).GetTurningType(), 2);
    EXPECT_EQ(vx5axMachDef(vx5axMachDef::TableHead, {LockedC, A}, {.mode = vxMachDef::Turning}).GetTurningType(), 3);

    vx3axMachDef mill;
    EXPECT_THAT([&] { mill.SetMachineMode(vxMachDef::Turning); }, tests::Raises<vxPostException>(codes::NoTurning));
    EXPECT_EQ(mill.GetMachineMode(), vxMachDef::Milling);
}

TEST(vxMachDefTest, ConvertsItselfAndNotItsCopies)
{
    // The matrix is held by pointer, so a conversion written into it could also reach a clone that
    // shares it. The clone has to keep -4 while the machine goes to -4 * 25.4.
    const auto holder = misc::MakeAutoPointer<vxMachDef::Matrix>(vxMachDef::Matrix::CreateTranslation({0, 0, -4}));
    const RotaryAxis axis = {.direction = {0, 0, 1}, .point = {1, 2, 3}, .minimum = -90, .maximum = 90};
    vx4axMachDef machine(
        Table,
        axis,
        {.units = Units::Inch, .linearAxes = {.minimum = {-10, -10, -10}}, .transforms = {.tool = holder}});
    const auto copy = machine.Clone();
    machine.SetUnits(Units::Metric);

    EXPECT_EQ(machine.GetTransforms().tool->GetTranslation().z, -4 * 25.4);
    EXPECT_EQ(machine.GetLinearAxes().minimum.x, -254);
    EXPECT_EQ(machine.GetRotaryAxes()[0].point.y, 2 * 25.4);
    // Angles aren't lengths, so 90 stays 90 while -10 inches become -254 mm.
    EXPECT_EQ(machine.GetRotaryAxes()[0].maximum, 90);
    EXPECT_EQ(copy->GetTransforms().tool->GetTranslation().z, -4);
    EXPECT_EQ(copy->GetRotaryAxes()[0], axis);
}

TEST(vxMachDefTest, IsMadeAndSeenAsItsKind)
{
    using namespace vxMachDefUtils;
    MachineDescription description = {
        .basics = {.mode = vxMachDef::Contour}, .rotaryAxes = {C, A, C}, .positions = {Table, Head, Head}};
    description.type = static_cast<vxMachDef::MachineType>(9);
    EXPECT_EQ(GetNumberOfAxes(*CreateMachDef(description)), 7);

    // The description still holds three axes; the five-axis machine goes by the first two
    // positions, Table and Head, which make TableHead.
    description.type = vxMachDef::FiveAxis;
    description.basics.mode = vxMachDef::Milling;
    const auto machine = CreateMachDef(description);
    EXPECT_EQ(CastTo<vx5axMachDef>(machine)->GetRotationType(), vx5axMachDef::TableHead);
    EXPECT_THAT([&] { return CastTo<vx4axMachDef>(machine); }, tests::Raises<vxPostException>(codes::WrongKind));
}

} // namespace
