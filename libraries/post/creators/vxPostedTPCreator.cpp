#include <post/creators/vxPostedTPCreator.h>

#include <post/kinematics/angles.h>
#include <post/moves/limits.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>

namespace post
{
namespace
{

double ApplyOutputAngleMode(double angle, PostingSetup::AngleMode mode) noexcept
{
    if (mode == PostingSetup::AngleMode::From0To360)
        misc::NormalizeAngle360(angle);
    else if (mode == PostingSetup::AngleMode::From180To180)
        misc::NormalizeAngle180(angle);
    return angle;
}

} // namespace

vxPostedTPCreator::~vxPostedTPCreator() = default;

vxPostedTPCreator::Solutions vxPostedTPCreator::PostSingleMove(const cadcam::vxCNCMove& move,
                                                               vxPostedMove::Type type) const
{
    Solutions solutions = Solve(move, {.type = type, .isInserted = true});
    vxAxisLimitsRecord record;
    for (auto& solution : solutions)
    {
        if (!solution)
            continue;
        TurnAsAsked(*solution);
        if (CheckLimits(*solution, record))
            solution = nullptr;
    }
    if (!solutions[0] && !solutions[1])
        ThrowMachineLimitsError(record, GetMachDef());
    return solutions;
}

void vxPostedTPCreator::TurnAsAsked(vxPostedMove& move) const
{
    const double tolerance = m_setup.parameters.GetPoleAngleTolDegree();
    const auto angles = move.GetAngles();
    for (std::size_t index = 0; index < angles.size(); ++index)
    {
        const double minimum = GetMachDef().GetRotaryAxes()[index].minimum - tolerance;
        const double maximum = GetMachDef().GetRotaryAxes()[index].maximum + tolerance;
        double& angle = angles[index];
        if (m_setup.parameters.KeepsRotaryLimits() && (angle < minimum || angle > maximum))
            angle = BringAngleIntoRange(angle, minimum, maximum);
        if (index < m_setup.angleModes.size())
            angle = ApplyOutputAngleMode(angle, m_setup.angleModes[index]);
    }
}

bool vxPostedTPCreator::CheckLimits(const vxPostedMove& move, vxAxisLimitsRecord& record) const
{
    const double tolerance = m_setup.parameters.GetPoleAngleTolDegree();
    switch (m_setup.parameters.machineLimits)
    {
    case vxQDLParam::NoLimits:
        return false;
    case vxQDLParam::TranslationalLimits:
        return CheckLinearLimits(move, GetMachDef(), cadcam::Rounding, record);
    case vxQDLParam::RotationalLimits:
        return CheckRotaryLimits(move, GetMachDef(), tolerance, record);
    case vxQDLParam::AllLimits:
        return CheckAllLimits(move, GetMachDef(), tolerance, record);
    }
    // Machines without rotary axes have always taken unknown limits for those of the linear ones.
    if (move.GetAngles().empty())
        return CheckLinearLimits(move, GetMachDef(), cadcam::Rounding, record);
    throw vxPostException(codes::UnknownMachineLimits);
}

} // namespace post
