/*
 * Turns the axes of a machine tree into the lists that posting uses, either by walking up from
 * both ends or by given names. An axis counts as part of the table when it carries the workpiece
 * and as part of the head when it carries the tool. Other functions then find a rotary axis that
 * can be held still, sort the rotary axes and note which of them carry the linear ones.
 * FindCarriers stores indices into the rotary list, so it has to run after the last change to that
 * list.
 */
#include <rovan/machine/posting/machineaxes.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/posting/linearaxisletters.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

using namespace rovan;
using post::vxPostException;

namespace
{

using Point = PostingAxes::Point;
using Position = PostingAxes::Position;

PostingAxes::Linear MakeLinear(const mkdAxis& axis, Position position)
{
    const Point direction(axis.GetDirection());
    return {axis.GetName(),
            position == Position::Head ? direction : -direction,
            axis.GetMinValue(),
            axis.GetMaxValue(),
            position};
}

PostingAxes::Rotary MakeRotary(const mkdRotationalAxis& axis, Position position)
{
    return {axis.GetName(),
            {Point(axis.GetDirection()), Point(axis.GetRotationCenter()), axis.GetMinValue(), axis.GetMaxValue()},
            position};
}

/// What carries the end, but not the other one.
std::vector<const mkdAxis*> CollectAxes(const vxNameMap& names, const misc::vxstring& end, const misc::vxstring& other)
{
    // The pointers are borrowed from the objects of the definition, and hold only as long as these
    // stay in it. The nearest axis to the end comes first.
    std::vector<const mkdAxis*> axes;
    for (const auto& object : vxRovanMachDefHelper::GetAncestors(names, end))
    {
        if (vxRovanMachDefHelper::FindInSubtree(names, object->GetName(), other))
            break;
        if (vxRovanMachDefHelper::IsAxis(*object))
            axes.push_back(static_cast<const mkdAxis*>(object.Get()));
    }
    return axes;
}

/// Of an axis that is asked for by its name. It may be meant for another tool of the machine.
Position GetPosition(const vxNameMap& names, const misc::vxstring& axis, const MachineEnds& ends)
{
    // FindAxis refuses an axis that carries both ends, so at most one of these two tests can
    // succeed for the axes used here. An axis that carries neither belongs to the head if a held
    // tool of any name stands below it, else to the table.
    if (vxRovanMachDefHelper::FindInSubtree(names, axis, ends.tool))
        return Position::Head;
    if (vxRovanMachDefHelper::FindInSubtree(names, axis, ends.workpiece))
        return Position::Table;
    const bool carriesTool = !vxRovanMachDefHelper::FindFirstOfKindBelow(names, axis, mkdObjectType::HeldTool).empty();
    return carriesTool ? Position::Head : Position::Table;
}

/// What carries both ends moves neither against the other, and counts as missing.
template <class Axis>
misc::vxAutoPointer<Axis> FindAxis(const vxNameMap& names, const misc::vxstring& name, const MachineEnds& ends,
                                   std::uint32_t error)
{
    const auto entry = names.find(name);
    const auto axis = entry != names.end() ? misc::DynamicPointerCast<Axis>(entry->second.position->GetValue())
                                           : misc::vxAutoPointer<Axis>();
    // An unknown name, an object of another kind and an axis that carries both ends all lead to
    // the error that the caller chose.
    if (!axis || (vxRovanMachDefHelper::FindInSubtree(names, name, ends.tool) &&
                  vxRovanMachDefHelper::FindInSubtree(names, name, ends.workpiece)))
        throw vxPostException(error);
    return axis;
}

/// Whether an axis only stands at certain angles. One with fine steps turns as any other.
bool IsIndexing(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    constexpr double Finest = 0.1; // degrees
    const vxNameMap& names = definition.GetNameMap();
    const auto entry = names.find(name);
    const auto axis = entry != names.end() ? misc::DynamicPointerCast<mkdAxis>(entry->second.position->GetValue())
                                           : misc::vxAutoPointer<mkdAxis>();
    // Without a validator, an axis can take any angle and isn't indexing.
    if (!axis || !axis->GetValueValidator())
        return false;
    const misc::vxValueValidator<double>* const validator = axis->GetValueValidator().Get();
    const auto* const steps = dynamic_cast<const misc::vxSteppingBasedDiscreteValueValidator<double>*>(validator);
    const auto* const list = dynamic_cast<const misc::vxListBasedDiscreteValueValidator<double>*>(validator);
    // Steps of 0.05 degrees count as continuous, steps of 5 as indexing. An empty list of angles
    // doesn't make an axis indexing, and a validator of any other kind does.
    return !(steps != nullptr && std::abs(steps->GetStep()) < Finest) &&
           !(list != nullptr && list->GetValues().empty());
}

} // namespace

PostingAxes DetectAxes(const vxRovanMachDef& definition, const MachineEnds& ends)
{
    std::vector<PostingAxes::Linear> linear;
    PostingAxes axes;
    const auto add = [&](const mkdAxis& axis, Position position)
    {
        if (const auto* const rotary = dynamic_cast<const mkdRotationalAxis*>(&axis))
            axes.rotary.push_back(MakeRotary(*rotary, position));
        else
            linear.push_back(MakeLinear(axis, position));
    };
    const vxNameMap& names = definition.GetNameMap();
    for (const mkdAxis* const axis : CollectAxes(names, ends.workpiece, ends.tool))
        add(*axis, Position::Table);
    std::vector<const mkdAxis*> head = CollectAxes(names, ends.tool, ends.workpiece);
    // The walk starts at the tool, but the list has to end there. With a workpiece on C, C on A,
    // and a tool on B, the rotary axes come out as C, A, B.
    std::ranges::reverse(head);
    for (const mkdAxis* const axis : head)
        add(*axis, Position::Head);

    // OrderByLetters takes exactly three axes, so both a surplus and a shortage must be ruled out
    // before the elements are read.
    if (linear.size() > 3)
        throw vxPostException(post::codes::TooManyTranslationAxes);
    if (axes.rotary.size() > 3)
        throw vxPostException(post::codes::TooManyRotationAxes);
    if (linear.size() < 3)
        throw vxPostException(post::codes::MissingTranslationAxis);
    axes.linear = OrderByLetters({linear[0], linear[1], linear[2]});
    return axes;
}

PostingAxes FindAxes(const vxRovanMachDef& definition, const MachineEnds& ends,
                     std::span<const misc::vxstring> axisNames)
{
    // At least three names are needed to fill X, Y and Z, and the rest leaves at most three rotary
    // axes.
    if (axisNames.size() < 3 || axisNames.size() > 6)
        throw vxPostException(post::codes::TooManyTranslationAxes);
    const vxNameMap& names = definition.GetNameMap();
    PostingAxes axes;
    for (std::size_t index = 0; index < axisNames.size(); ++index)
    {
        const misc::vxstring& name = axisNames[index];
        if (index < axes.linear.size())
            axes.linear[index] =
                MakeLinear(*FindAxis<mkdTranslationalAxis>(names, name, ends, post::codes::MissingTranslationAxis),
                           GetPosition(names, name, ends));
        else
            axes.rotary.push_back(
                MakeRotary(*FindAxis<mkdRotationalAxis>(names, name, ends, post::codes::WrongAxisNames),
                           GetPosition(names, name, ends)));
    }
    return axes;
}

std::optional<std::size_t> FindFixedAxis(const vxRovanMachDef& definition, const PostingAxes& axes)
{
    // AreParallel is given the tolerance as a square.
    constexpr double SquareTolerance = cadcam::ParallelSine * cadcam::ParallelSine;
    // Counts down from the end, so of several candidates the last in the list is taken. The test
    // comes before the decrement takes effect in the body, which keeps the unsigned index valid
    // for an empty list.
    for (std::size_t index = axes.rotary.size(); index-- > 0;)
    {
        const PostingAxes::Rotary& axis = axes.rotary[index];
        const auto isAlong = [&axis](const PostingAxes::Rotary& other)
        { return &other != &axis && cadcam::AreParallel(axis.axis.direction, other.axis.direction, SquareTolerance); };
        if (IsIndexing(definition, axis.name) && std::ranges::any_of(axes.rotary, isAlong))
            return index;
    }
    return std::nullopt;
}

void SortAlongMachine(const vxRovanMachDef& definition, std::span<PostingAxes::Rotary> axes)
{
    const auto getPlace = [&](const PostingAxes::Rotary& axis)
    {
        const auto depth =
            static_cast<std::ptrdiff_t>(vxRovanMachDefHelper::GetAncestors(definition.GetNameMap(), axis.name).size());
        // Depth is the number of ancestors. Table axes at depths 3 and 2 get -4 and -3, head axes
        // at 1 and 4 get 1 and 4, which sorts from the workpiece down to the base and out to the
        // tool. The extra -1 keeps a table axis at depth 0 before a head axis at depth 0. The size
        // is made signed first, as an unsigned one would wrap when negated.
        return axis.position == Position::Table ? -depth - 1 : depth;
    };
    std::ranges::stable_sort(axes, {}, getPlace);
}

void FindCarriers(const vxRovanMachDef& definition, PostingAxes& axes)
{
    for (PostingAxes::Linear& linear : axes.linear)
    {
        bool isTurned = false;
        for (std::size_t index = 0; index < axes.rotary.size(); ++index)
        {
            const PostingAxes::Rotary& rotary = axes.rotary[index];
            const bool isCarrier =
                vxRovanMachDefHelper::FindInSubtree(definition.GetNameMap(), rotary.name, linear.name);
            linear.carriers[index] = isCarrier;
            isTurned |= isCarrier && !cadcam::AreParallel(rotary.axis.direction,
                                                          linear.direction,
                                                          cadcam::ParallelSine * cadcam::ParallelSine);
        }
        // Carriers are dropped only when none of them turns the axis. A Z axis carried by C along
        // Z and by B along Y keeps both, since B changes its direction. Carried by C alone, it
        // keeps none.
        if (!isTurned)
            linear.carriers.reset();
    }
}
