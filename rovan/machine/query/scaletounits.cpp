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

/// The same allowed values in other units.
class ScaledValidator final : public misc::vxValueValidatorVisitor
{
public:
    ScaledValidator(const misc::vxValueValidator& validator, double factor) : m_factor(factor)
    {
        validator.AcceptVisitor(*this);
    }

    [[nodiscard]] const mkdAxis::Validator& Get() const noexcept { return m_validator; }

private:
    void Visit(const misc::vxSteppingBasedDiscreteValueValidator& validator) override
    {
        m_validator = misc::MakeAutoPointer<misc::vxSteppingBasedDiscreteValueValidator>(
            validator.GetMinimum() * m_factor, validator.GetMaximum() * m_factor, validator.GetStep() * m_factor);
    }

    void Visit(const misc::vxListBasedDiscreteValueValidator& validator) override
    {
        std::vector<double> values = validator.GetValues();
        for (double& value : values)
            value *= m_factor;
        m_validator = misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator>(std::move(values));
    }

    double m_factor;
    mkdAxis::Validator m_validator;
};

/// The axis itself converts only its limits and its initial value.
void ScaleAxis(mkdTranslationalAxis& axis, Units units)
{
    const double factor = measures::GetScaleFactor(axis.GetUnits(), units);
    axis.SetUnits(units);
    if (axis.GetValueValidator())
        axis.SetValueValidator(ScaledValidator(*axis.GetValueValidator(), factor).Get());
    axis.SetValue(axis.GetValue() * factor);
}

void KeepNumbers(mkdKinematicObject& object, Units units)
{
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

void ScaleObjects(const vxRovanMachDef& definition, mkdObjectTypes types, Units units,
                  void (&scale)(mkdKinematicObject&, Units))
{
    definition.ForEachObjectOfAllTrees(
        [&](const vxRovanMachDef::Object& object)
        {
            if (types.Contains(object->GetType()) && object->GetUnits() != units)
                scale(*object, units);
        });
}

} // namespace

void ScaleToUnits(vxRovanMachDef& definition, Units units)
{
    // The job comes first: as long as its parts share meshes with the machine, these must not be converted.
    ScaleObjects(definition, KindsOfTheJob, units, KeepNumbers);
    ScaleObjects(definition, mkdObjectTypes::All() - KindsOfTheJob, units, Convert);
    if (definition.GetUnits() == units)
        return;

    vxRovanMachDef::Matrix view = definition.GetViewTransform();
    const auto factor = static_cast<float>(measures::GetScaleFactor(definition.GetUnits(), units));
    view.SetTranslation(factor * view.GetTranslation());
    definition.SetViewTransform(view);

    const std::vector<vxGenericPostDef> postDefinitions = definition.GetPostDefinitions();
    definition.SetUnits(units, true);
    definition.SetPostDefinitions(postDefinitions); // converts them from their old units
}

} // namespace rovan::vxRovanMachDefHelper
