/*
 * Converts a machine to other units in three passes over the objects of all trees, then turns to
 * the view, the definition's own units and the post definitions. The passes depend on their order:
 * own meshes are kept first, then the job's parts take the new units with their old numbers, and
 * the last pass converts what still has other units. A separate query finds parts whose numbers
 * were kept in this way.
 */
#include <rovan/machine/query/scaletounits.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>

#include <post/vxGenericPostDef.h>

namespace rovan::vxRovanMachDefHelper
{
namespace
{

using Units = measures::vxMeasurable::Units;

constexpr mkdObjectTypes KindsOfTheJob =
    mkdObjectType::InitialStock | mkdObjectType::TailStock | mkdObjectType::StockGeometry | mkdObjectType::Fixture |
    mkdObjectType::WorkPiece | mkdObjectType::HeldTool | mkdObjectType::ToolpathGeometry;

/// The axis itself leaves its value to us.
void ScaleAxis(mkdTranslationalAxis& axis, Units units)
{
    // The factor has to be worked out before SetUnits replaces the old units. A value of 50.8 in
    // millimetres becomes 2 in inches.
    const double factor = measures::GetScaleFactor(axis.GetUnits(), units);
    axis.SetUnits(units);
    axis.SetValue(axis.GetValue() * factor);
}

void KeepOwnMesh(mkdKinematicObject& object, Units /*units*/)
{
    if (auto* const geometry = dynamic_cast<mkdPolygonalGeometry*>(&object))
        geometry->KeepOwnMesh();
}

void KeepNumbers(mkdKinematicObject& object, Units units)
{
    // A shared mesh is copied first, so that the other objects using it keep theirs unchanged.
    if (auto* const geometry = dynamic_cast<mkdPolygonalGeometry*>(&object);
        geometry != nullptr && geometry->GetMesh().IsShared())
        geometry->SetMesh(misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*geometry->GetMesh()));
    object.SetUnits(units, true);
}

void Convert(mkdKinematicObject& object, Units units)
{
    if (auto* const axis = dynamic_cast<mkdTranslationalAxis*>(&object))
        ScaleAxis(*axis, units);
    else
        object.SetUnits(units);
}

template <class Scale>
void ScaleObjects(const vxRovanMachDef& definition, Units units, const Scale& scale)
{
    definition.ForEachObjectOfAllTrees(
        [&](const vxRovanMachDef::Object& object)
        {
            // This test keeps the job's parts, which have the new units after the second pass,
            // from being converted in the third. It also keeps an object held by two trees from
            // being scaled twice.
            if (object->GetUnits() != units)
                scale(*object, units);
        });
}

} // namespace

void ScaleToUnits(vxRovanMachDef& definition, Units units)
{
    ScaleObjects(definition, units, KeepOwnMesh);
    // The job comes first: as long as its parts share meshes with the machine, these must not be converted.
    ScaleObjects(definition,
                 units,
                 [](mkdKinematicObject& object, Units newUnits)
                 {
                     if (KindsOfTheJob.Contains(object.GetType()))
                         KeepNumbers(object, newUnits);
                 });
    ScaleObjects(definition, units, Convert);
    // Objects may have other units than the definition, so they are handled before this return.
    if (definition.GetUnits() == units)
        return;

    vxRovanMachDef::Matrix view = definition.GetViewTransform();
    const auto factor = static_cast<float>(measures::GetScaleFactor(definition.GetUnits(), units));
    // Only the translation is a length; the rotation has no units.
    view.SetTranslation(factor * view.GetTranslation());
    definition.SetViewTransform(view);

    // Copied before SetUnits, so that they still carry their old units when they are set again.
    const std::vector<vxGenericPostDef> postDefinitions = definition.GetPostDefinitions();
    definition.SetUnits(units, true);
    definition.SetPostDefinitions(postDefinitions); // converts them from their old units
}

std::set<misc::vxstring> FindPartsWithKeptNumbers(const vxRovanMachDef& definition)
{
    constexpr mkdObjectTypes Kinds =
        mkdObjectType::WorkPiece | mkdObjectType::StockGeometry | mkdObjectType::Fixture | mkdObjectType::TailStock;
    std::set<misc::vxstring> names;
    definition.ForEachObjectOfAllTrees(
        [&](const vxRovanMachDef::Object& object)
        {
            const auto* const part = dynamic_cast<const mkdPolygonalGeometry*>(object.Get());
            if (part == nullptr || !Kinds.Contains(part->GetType()) || !part->GetMesh() || !part->GetOwnMesh())
                return;
            const auto& own = *part->GetOwnMesh();
            // The shown mesh has the same numbers as the part's own one, although that one is in
            // other units. A shape with other points doesn't match.
            if (own.GetNumberOfTriangles() > 0 && own.GetUnits() != definition.GetUnits() &&
                own.GetPoints() == part->GetMesh()->GetPoints())
                names.insert(part->GetName());
        });
    return names;
}

} // namespace rovan::vxRovanMachDefHelper
