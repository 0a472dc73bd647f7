/*
 * Sets up and checks machines that guide a chain saw with three rotary axes. To the base class it
 * adds the direction in which the saw cuts, which is normalized and validated along with the rest.
 */
#include <post/machines/vx6axCSMachDef.h>

#include <post/vxPostException.h>

#include <cadcam/values/vectors.h>

#include <cmath>

namespace post
{
namespace
{

constexpr double Tolerance = 1e-12; ///< of squared lengths and of cosines

// Opposite directions count as parallel, too. The tolerance of the cosine allows for rounding and
// amounts to an angle of about 0.00008 degrees. Both directions need a length.
bool AreParallel(const RotaryAxis& left, const RotaryAxis& right) noexcept
{
    const double cosine = Dot(cadcam::GetNormalized(left.direction), cadcam::GetNormalized(right.direction));
    return std::abs(std::abs(cosine) - 1) <= Tolerance;
}

} // namespace

// Validation is off in the delegated call because the mode is still Milling, which CheckMode
// refuses for this kind.
vx6axCSMachDef::vx6axCSMachDef()
    : vx6axCSMachDef({Position::Head, Position::Table, Position::Table}, {0, 0, 1},
                     {{{.direction = {0, 0, -1}}, {.direction = {0, -1, 0}}, {.direction = {-1, 0, 0}}}},
                     {.validates = false})
{
    // Runs the checks of the base class alone. It also marks the machine as validated, so that
    // SetAxesDirections refuses linear axes in one plane from now on.
    vxMachDef::Validate();
}

vx6axCSMachDef::vx6axCSMachDef(const std::array<Position, 3>& positions, const Point& sawDirection,
                               const std::array<RotaryAxis, 3>& rotaryAxes, const Basics& basics)
    : vxMachDef(Type, basics, rotaryAxes, positions), m_sawDirection(sawDirection)
{
    if (basics.validates)
        Validate();
}

misc::vxAutoPointer<vxMachDef> vx6axCSMachDef::Clone() const
{
    return misc::MakeAutoPointer<vx6axCSMachDef>(*this);
}

void vx6axCSMachDef::NormalizeDirections()
{
    vxMachDef::NormalizeDirections();
    m_sawDirection = cadcam::GetNormalized(m_sawDirection);
}

void vx6axCSMachDef::Validate()
{
    vxMachDef::Validate();
    // Comes first because AreParallel normalizes the directions.
    CheckRotaryDirections(Tolerance);
    const auto axes = GetRotaryAxes();
    // Neighbours are compared; the first and the third axis may be parallel.
    if (AreParallel(axes[0], axes[1]) || AreParallel(axes[1], axes[2]))
        throw vxPostException(codes::EqualRotationDirections);
    CheckPositions();
    if (GetSquaredLength(m_sawDirection) <= Tolerance)
        throw vxPostException(codes::InvalidSawOrientation);
    CheckMode(GetMachineMode());
}

} // namespace post
