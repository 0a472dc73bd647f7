/*
 * Computes the space a part sweeps as it turns about the rotational axis above it, by revolving
 * its mesh round that axis in the part's own coordinates. Results are kept by mesh and axis;
 * Prepare can start one ahead of time, and Get then waits for it instead of computing it again.
 * For a part that also travels, the caller keeps the list of axis places, and the mesh is spread
 * along them before it is revolved.
 */
#include <rovan/shell/material/SweptParts.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>
#include <cmath>
#include <optional>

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
    // A direction must not pick up the translation, hence the flag that the centre goes without.
    line.direction.Transform(toPart, true);
    return line;
}

bool AreSame(const TurningAxis& first, const TurningAxis& second)
{
    constexpr float Rounding = 1e-4F;
    // The same line with its direction reversed, or with its centre moved along it, counts as
    // another one.
    return GetLength(first.centre - second.centre) <= Rounding &&
           GetLength(first.direction - second.direction) <= Rounding;
}

std::optional<TurningAxis> FindAxisInPart(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part)
{
    if (!machine.ContainsObjectInTree(part.GetName(), {})) // it may have been taken off the machine
        return {};
    const auto axis = misc::DynamicPointerCast<const rovan::mkdRotationalAxis>(
        rovan::vxRovanMachDefHelper::GetRotationalAxisAbove(machine, part.GetName()));
    return axis ? std::optional(GetAxisInPart(*axis, part)) : std::nullopt;
}

/// The part at many places of its way, as seen from the last one. They lie so close that nothing gets between them.
SweptParts::Mesh Spread(const cadcam::vxTMesh<float>& mesh, const std::vector<TurningAxis>& way)
{
    const float spacing = mesh.GetUnits() == measures::vxUnitsFactory::Inch ? 0.04F : 1;
    constexpr float Most = 100;
    const auto spread = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(mesh);
    for (std::size_t index = 1; index < way.size(); ++index)
    {
        const auto start = way.back().centre - way[index - 1].centre;
        const auto end = way.back().centre - way[index].centre;
        // Two centres 10 apart give ten copies, at shifts 10, 9 and so on down to 1; the unshifted
        // mesh is in the result already. Above 100 steps the spacing widens instead: 250 gives
        // copies 2.5 apart. At least one copy is made even if only the direction has changed.
        const float count = std::clamp(std::ceil(GetLength(end - start) / spacing), 1.0F, Most);
        for (float place = 0; place < count; ++place)
        {
            cadcam::vxTMesh<float> copy(mesh);
            copy.Transform(cadcam::vxMatrix<float, 4, 4>::CreateTranslation(start + place / count * (end - start)));
            spread->Append(copy);
        }
    }
    return spread;
}

/// @returns null when the mesh encloses nothing
SweptParts::Mesh Revolve(const cadcam::vxTMesh<float>& mesh, const TurningAxis& line)
{
    const auto swept = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(RevolveMesh(mesh, line));
    return swept->GetNumberOfTriangles() != 0 ? swept : SweptParts::Mesh();
}

} // namespace

SweptParts::Mesh SweptParts::Get(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part,
                                 const Mesh& mesh)
{
    const auto line = FindAxisInPart(machine, part);
    return mesh && line ? Sweep(mesh, *line) : Mesh();
}

SweptParts::Mesh SweptParts::Get(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part,
                                 const Mesh& mesh, std::vector<TurningAxis>& way)
{
    const auto line = FindAxisInPart(machine, part);
    if (!mesh || !line)
        return {};
    // A part that has only turned adds nothing, so the way grows only with real changes of place.
    if (way.empty() || !AreSame(way.back(), *line))
        way.push_back(*line);
    if (way.size() == 1)
        return Sweep(mesh, *line);
    // Not kept in the list of known results, since it depends on the whole way and not just on the
    // last axis.
    return Revolve(*Spread(*mesh, way), *line);
}

void SweptParts::Prepare(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part,
                         const Mesh& mesh)
{
    const auto line = FindAxisInPart(machine, part);
    // An entry whose result is still being computed is found too, so the work isn't started twice.
    if (!mesh || !line || Find(mesh, *line) != nullptr)
        return;
    // The other thread has a copy, so that this one may do with the mesh what it likes.
    Add({mesh,
         *line,
         std::async([copy = cadcam::vxTMesh<float>(*mesh), line = *line] { return Revolve(copy, line); }).share()});
}

SweptParts::Mesh SweptParts::Sweep(const Mesh& mesh, const TurningAxis& line)
{
    if (const Known* const known = Find(mesh, line))
        return known->swept.get();
    // The result is ready at once, but goes in as a future so that both kinds of entry are read
    // alike. A null result is kept too, which saves revolving that mesh again.
    std::promise<Mesh> swept;
    swept.set_value(Revolve(*mesh, line));
    Add({mesh, line, swept.get_future().share()});
    return m_known.back().swept.get();
}

const SweptParts::Known* SweptParts::Find(const Mesh& mesh, const TurningAxis& line) const
{
    // Meshes are compared as pointers, so an equal copy counts as a different mesh.
    const auto known =
        std::ranges::find_if(m_known, [&](const Known& one) { return one.mesh == mesh && AreSame(one.axis, line); });
    return known != m_known.end() ? &*known : nullptr;
}

void SweptParts::Add(Known known)
{
    constexpr std::size_t Most = 200; // jaws on their way are at many places
    // The oldest entry makes room. If its thread is still at work and nobody else holds the
    // future, dropping it waits for that thread.
    if (m_known.size() == Most)
        m_known.erase(m_known.begin());
    m_known.push_back(std::move(known));
}

} // namespace shell
