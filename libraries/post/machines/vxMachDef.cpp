/*
 * Keeps what all kinds of machines share, and the checks from which each kind puts together its
 * own validation. The constructor stores the axes and lets SetAxesDirections derive the matrix
 * from places to axis values, which has to follow each change of the linear directions. Validate
 * leaves a lasting mark that makes SetAxesDirections stricter. A change of units reaches lengths
 * and leaves directions and angles alone.
 */
#include <post/machines/vxMachDef.h>

#include <post/vxPostException.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace post
{
namespace
{

using Point = vxMachDef::Point;
using Matrix = vxMachDef::Matrix;

constexpr double ShortestSquare = 1e-12; ///< of a direction's length
constexpr double SmallestDeterminant = 1e-12;

// Limits and carriers are kept as they are. A direction without a length raises NullVector.
LinearAxes NormalizeAxes(const LinearAxes& axes)
{
    LinearAxes normalized = axes;
    for (Point* direction : {&normalized.x, &normalized.y, &normalized.z})
        *direction = cadcam::GetNormalized(*direction);
    return normalized;
}

// Makes a new matrix, as other machines may share the given one. The rotation has no unit and
// stays; a missing transform stays missing.
misc::vxAutoPointer<const Matrix> ScaleTranslation(const misc::vxAutoPointer<const Matrix>& transform, double factor)
{
    if (transform.IsNull())
        return {};
    const auto scaled = misc::MakeAutoPointer<Matrix>(*transform);
    scaled->SetTranslation(factor * transform->GetTranslation());
    return scaled;
}

/// What machines of each type can't do.
bool IsPossible(vxMachDef::MachineType type, vxMachDef::MachineMode mode) noexcept
{
    switch (mode)
    {
    case vxMachDef::Milling:
        return type != vxMachDef::ChainSaw;
    case vxMachDef::Turning:
        return type == vxMachDef::FourAxis || type == vxMachDef::FiveAxis;
    case vxMachDef::Contour:
        return type == vxMachDef::ChainSaw;
    }
    // Numbers that are none of the modes pass, so CheckMode never uses them as an index.
    return true;
}

} // namespace

vxMachDef::vxMachDef(MachineType type, const Basics& basics, std::span<const RotaryAxis> rotaryAxes,
                     std::span<const Position> positions)
    : vxMeasurable(basics.units),
      m_type(type),
      m_mode(basics.mode),
      m_spindleDirection(basics.spindleDirection),
      m_linearAxes(NormalizeAxes(basics.linearAxes)),
      m_isValidated(basics.validates),
      m_count(rotaryAxes.size()),
      m_transforms(basics.transforms)
{
    // The arrays hold three elements, so callers must not pass more axes or positions than that.
    std::ranges::copy(rotaryAxes, m_rotaryAxes.begin());
    std::ranges::copy(positions, m_positions.begin());
    // Needs m_isValidated to be set already, since that decides whether singular axes are refused.
    SetAxesDirections(m_linearAxes.x, m_linearAxes.y, m_linearAxes.z);
    // Derived parts don't exist yet, so this names the base version; the classes with rotary axes
    // start their own checks afterwards.
    if (basics.validates)
        vxMachDef::Validate();
}

void vxMachDef::SetTranslationLimits(const Point& minimum, const Point& maximum) noexcept
{
    m_linearAxes.minimum = minimum;
    m_linearAxes.maximum = maximum;
}

void vxMachDef::SetAxesDirections(const Point& x, const Point& y, const Point& z)
{
    const std::pair<const Point&, std::uint32_t> directions[] = {
        {x, codes::NullXDirection}, {y, codes::NullYDirection}, {z, codes::NullZDirection}};
    for (const auto& [direction, code] : directions)
        if (GetSquaredLength(direction) <= ShortestSquare)
            throw vxPostException(code);

    // Works on a copy, so that a refused set of directions leaves the machine as it was.
    LinearAxes turned = m_linearAxes;
    turned.x = x;
    turned.y = y;
    turned.z = z;
    // Unit vectors make the determinant depend on the angles alone. Three axes at right angles,
    // each 0.00001 long, would have 1e-15 and seem singular; normalized they have 1.
    const LinearAxes axes = NormalizeAxes(turned);
    const Matrix columns = axes.GetMatrix();
    const bool isSingular = std::abs(columns.GetDeterminant()) <= SmallestDeterminant;
    if (isSingular && m_isValidated)
        throw vxPostException(codes::SingularTranslations);
    // Singular columns have no inverse. A machine that was never validated then keeps the columns
    // themselves.
    m_axesMatrix = isSingular ? columns : columns.GetInverse();
    m_isAxesMatrixIdentity = columns.IsIdentity(1e-5);
    m_linearAxes = axes;
}

void vxMachDef::NormalizeDirections()
{
    m_spindleDirection = cadcam::GetNormalized(m_spindleDirection);
    for (RotaryAxis& axis : GetRotaryAxes())
        axis.direction = cadcam::GetNormalized(axis.direction);
}

void vxMachDef::Validate()
{
    // Set before the check, so it holds even if this or a later check throws.
    m_isValidated = true;
    if (m_spindleDirection == Point())
        throw vxPostException(codes::NullSpindleDirection);
}

void vxMachDef::SetMachineMode(MachineMode mode)
{
    // Checked first, so that a refused mode leaves the old one in place.
    CheckMode(mode);
    m_mode = mode;
}

void vxMachDef::CheckMode(MachineMode mode) const
{
    // In the order of MachineMode, whose value is the index.
    constexpr std::uint32_t Refusals[] = {codes::NoMilling, codes::NoTurning, codes::NoContour};
    if (!IsPossible(m_type, mode))
        throw vxPostException(Refusals[mode]);
}

// With 0 it refuses directions without a length; a greater value also refuses very short ones. The
// index of the axis picks the code.
void vxMachDef::CheckRotaryDirections(double longestSquare) const
{
    constexpr std::uint32_t Refusals[] = {
        codes::NullFirstRotationDirection, codes::NullSecondRotationDirection, codes::NullThirdRotationDirection};
    for (std::size_t index = 0; index < m_count; ++index)
        if (GetSquaredLength(m_rotaryAxes[index].direction) <= longestSquare)
            throw vxPostException(Refusals[index]);
}

void vxMachDef::CheckPositions() const
{
    if (std::ranges::any_of(GetPositions(), [](Position position) { return position > Position::Table; }))
        throw vxPostException(codes::UnknownMachineType);
}

// With a factor of 25.4, a limit of 10 becomes 254, and the points of the rotary axes and the
// translations of both transforms grow alike.
void vxMachDef::Scale(Units /*newUnits*/, const double& factor)
{
    // Copies of this machine keep theirs, and their units.
    m_transforms = {.workpiece = ScaleTranslation(m_transforms.workpiece, factor),
                    .tool = ScaleTranslation(m_transforms.tool, factor)};
    SetTranslationLimits(factor * m_linearAxes.minimum, factor * m_linearAxes.maximum);
    for (RotaryAxis& axis : GetRotaryAxes())
        axis.point = factor * axis.point;
}

} // namespace post
