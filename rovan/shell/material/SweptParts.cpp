#include <rovan/shell/material/SweptParts.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>
#include <cmath>

namespace shell
{
namespace
{

/// Where the axis is for the part. That doesn't change as the part turns, but for rounding.
TurningAxis GetAxisInPart(const rovan::mkdRotationalAxis& axis, const rovan::mkdPolygonalGeometry& part)
{
    const auto toPart =
        rovan::mkdKinematicObject::Matrix::Multiply(part.GetTransform().GetInverse(), axis.GetTransform());
    TurningAxis line{axis.GetRotationCenter(), axis.GetDirection()};
    line.centre.Transform(toPart);
    line.direction.Transform(toPart, true);
    return line;
}

bool AreSame(const TurningAxis& first, const TurningAxis& second)
{
    constexpr float Rounding = 1e-4F;
    return GetLength(first.centre - second.centre) <= Rounding &&
           GetLength(first.direction - second.direction) <= Rounding;
}

} // namespace

SweptParts::Mesh SweptParts::Get(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part,
                                 const Mesh& mesh)
{
    if (!mesh || !machine.ContainsObjectInTree(part.GetName(), {})) // it may have been taken off the machine
        return {};
    const auto axis = misc::DynamicPointerCast<const rovan::mkdRotationalAxis>(
        rovan::vxRovanMachDefHelper::GetRotationalAxisAbove(machine, part.GetName()));
    if (!axis)
        return {};
    const TurningAxis line = GetAxisInPart(*axis, part);
    const bool isFine = part.GetType() == rovan::mkdObjectType::WorkPiece;
    const auto known = std::ranges::find_if(
        m_known, [&](const Known& one) { return one.mesh == mesh && one.isFine == isFine && AreSame(one.axis, line); });
    if (known != m_known.end())
        return known->swept;

    Mesh swept = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(RevolveMesh(*mesh, line, isFine));
    if (swept->GetNumberOfTriangles() == 0)
        swept = {};
    constexpr std::size_t Most = 200; // jaws on their way are at many places
    if (m_known.size() == Most)
        m_known.erase(m_known.begin());
    m_known.push_back({mesh, line, isFine, swept});
    return swept;
}

} // namespace shell
