/*
 * Builds the record that posting needs from a simulated machine and one of its post definitions.
 * Read picks the definition, mounts the requested magazines on a copy, and hands both to one of
 * three builders, chosen by detection mode. The builders find tool and workpiece, collect the
 * axes, settle a third or fixed rotary axis, and fill the shared Record with the machine and the
 * axis names. Read adds initial values and spindles afterwards, as they depend on those results.
 * ReadAll repeats this for the whole list of definitions.
 */
#include <rovan/machine/posting/vxMachDefReader.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/posting/fixedplaces.h>
#include <rovan/machine/posting/fixedrotaryaxis.h>
#include <rovan/machine/posting/machineaxes.h>
#include <rovan/machine/posting/postingmachines.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <post/vxPostException.h>

#include <algorithm>
#include <set>

using namespace rovan;
using post::GenericAxis;
using post::vxMachDef;
using post::vxPostException;

namespace
{

using vxMachDefReader::Mountings;
using vxMachDefReader::Request;
using DetectionMode = vxGenericPostDef::DetectionMode;
using MachineType = vxGenericPostDef::MachineType;
using Record = vxPostDefinitionRecord;

constexpr PostingAxes::Point DefaultSawDirection{1, 0, 0};

/// The machine as it is while that is mounted.
class MountedMachine
{
public:
    // Without mountings the definition itself is used through a pointer, so it has to outlive this
    // object. With them the magazines go onto a clone, and the caller's machine stays as it was.
    MountedMachine(const vxRovanMachDef& definition, const Mountings& mountings) : m_definition(&definition)
    {
        if (mountings.empty())
            return;
        m_copy = definition.Clone(true);
        vxRovanMachDefHelper::MountSubDefinitions(*m_copy, mountings);
        m_definition = m_copy.Get();
    }

    [[nodiscard]] const vxRovanMachDef& Get() const noexcept { return *m_definition; }

private:
    misc::vxAutoPointer<vxRovanMachDef> m_copy;
    const vxRovanMachDef* m_definition;
};

vxGenericPostDef SelectPostDefinition(const vxRovanMachDef& definition, const misc::vxstring& identifier)
{
    const auto& all = definition.GetPostDefinitions();
    // An empty identifier first matches a definition without a name, wherever it stands in the
    // list, and then falls back to the first one. ReadAll relies on that: for the names "A" and ""
    // its second request is empty and has to give the second definition.
    const auto found = std::ranges::find(all, identifier, &vxGenericPostDef::name);
    if (found != all.end())
        return *found;
    if (!identifier.empty())
        throw vxPostException(post::codes::UnknownPostSettings);
    return all.empty() ? vxGenericPostDef(definition.GetUnits()) : all.front();
}

/// The post definition with the tool and the workpiece of the request.
vxGenericPostDef GetPostDefinition(const vxRovanMachDef& definition, const Request& request)
{
    vxGenericPostDef wanted = SelectPostDefinition(definition, request.identifier);
    if (!request.toolName.empty())
    {
        wanted.toolName = request.toolName;
        if (const auto spindle = wanted.spindles.find(request.toolName); spindle != wanted.spindles.end())
            wanted.toolSpindleDirection = spindle->second.direction;
    }
    // Goes into workpiece and not into workpieceName, because FindEnds asks workpiece first and
    // uses it without checking that the name exists.
    if (!request.workpieceName.empty())
        wanted.workpiece = request.workpieceName;

    // A third rotary axis with a range, say 0 to 90, is refused for milling whatever the detection
    // mode, before a machine is built. With 90 to 90 it passes as fixed.
    const GenericAxis* const third = wanted.FindAxis(GenericAxis::Type::Rotation, GenericAxis::Order::Third);
    if (third != nullptr && third->minimum != third->maximum && wanted.machineType == MachineType::Mill)
        throw vxPostException(post::codes::ThirdRotationAxisNotFixed);
    return wanted;
}

/// @throws vxRovanMachDefSemanticException 178 for a workpiece that the machine doesn't have
MachineEnds FindEnds(const vxRovanMachDef& definition, const vxGenericPostDef& wanted)
{
    const vxNameMap& names = definition.GetNameMap();
    const auto tool = names.find(wanted.toolName);
    // The name has to belong to a held tool. That of some other object counts as none, and the
    // machine's own tool is taken.
    const bool hasTool = tool != names.end() && tool->second.type == mkdObjectType::HeldTool;
    MachineEnds ends;
    ends.tool = hasTool ? wanted.toolName : vxRovanMachDefHelper::FindTool(names);

    // The other name is often one that no object has. It counts where the definition relies on the machine's names.
    misc::vxstring requested = wanted.workpiece;
    if (requested.empty() &&
        (names.contains(wanted.workpieceName) || wanted.detectionMode == DetectionMode::AutodetectSemiautomatic))
        requested = wanted.workpieceName;
    ends.workpiece = requested.empty() ? vxRovanMachDefHelper::FindWorkpiece(names)
                                       : vxRovanMachDefHelper::FindWorkpieceOf(names, requested);
    ends.isBelowRequested = !requested.empty() && ends.workpiece != requested;
    return ends;
}

vxMachDef::MachineMode GetMode(MachineType type)
{
    switch (type)
    {
    case MachineType::Mill:
        return vxMachDef::Milling;
    case MachineType::Turn:
        return vxMachDef::Turning;
    case MachineType::Contour:
        return vxMachDef::Contour;
    default:
        throw vxPostException(post::codes::UnknownMachineMode);
    }
}

/// In which the saw of the tool cuts.
std::optional<PostingAxes::Point> GetSawDirection(const vxGenericPostDef& wanted)
{
    const auto spindle = wanted.spindles.find(wanted.toolName);
    return spindle != wanted.spindles.end() ? spindle->second.secondDirection : std::nullopt;
}

vxMachDef::Transforms MakeTransforms(const std::optional<Place>& workpiece, const std::optional<Place>& tool)
{
    const auto share = [](const std::optional<Place>& place)
    { return place ? misc::vxAutoPointer<const Place>(misc::MakeAutoPointer<Place>(*place)) : nullptr; };
    return {.workpiece = share(workpiece), .tool = share(tool)};
}

/// Whether a third rotary axis turns, and isn't only fixed at some angle.
bool IsSaw(const PostingAxes& axes)
{
    return axes.rotary.size() == 3 && !axes.rotary[2].axis.IsLocked();
}

/// Of two rotary axes, and of the three of a saw, posting takes the first for that of the table.
void PutTableFirst(PostingAxes& axes)
{
    // The partition is stable, so axes of the same end keep their order: one of the head followed
    // by two of the table becomes the two of the table, unchanged, and then the head. Three axes
    // with a locked third are left as they are.
    if (axes.rotary.size() == 2 || IsSaw(axes))
        std::ranges::stable_partition(axes.rotary,
                                      [](const auto& axis) { return axis.position == PostingAxes::Position::Table; });
}

// Needs the linear axes in the order X, Y, Z and at most three of them, since the index goes
// straight into areReversed: with Y on the table, areReversed[1] becomes true. The rotary names
// follow in their present order, so this comes after sorting and removal.
void SetAxes(const PostingAxes& axes, Record& record)
{
    record.axisNames.clear();
    for (std::size_t index = 0; index < axes.linear.size(); ++index)
    {
        record.axisNames.push_back(axes.linear[index].name);
        record.areReversed[index] = axes.linear[index].position == PostingAxes::Position::Table;
    }
    for (const PostingAxes::Rotary& axis : axes.rotary)
        record.axisNames.push_back(axis.name);
}

/// None when the machine lacks one of the axes.
std::vector<double> GetInitialValues(const vxRovanMachDef& definition, const std::vector<misc::vxstring>& axisNames)
{
    const vxNameMap& names = definition.GetNameMap();
    std::vector<double> values;
    for (const misc::vxstring& name : axisNames)
    {
        const auto entry = names.find(name);
        const auto axis = entry != names.end() ? misc::DynamicPointerCast<mkdAxis>(entry->second.position->GetValue())
                                               : misc::vxAutoPointer<mkdAxis>();
        // One missing axis empties the whole list, because values belong to names by position and
        // a gap would shift the rest.
        if (!axis)
            return {};
        values.push_back(axis->GetInitialValue());
    }
    return values;
}

/// Directions are listed as they are with the locked axes at their angles.
void FindListedCarriers(const vxRovanMachDef& definition, PostingAxes& axes)
{
    FindCarriers(definition, axes);
    // Carriers are noted by index into rotary. The angle of a locked carrier is already in the
    // listed direction, so its bit is cleared, or that angle would count twice.
    for (PostingAxes::Linear& linear : axes.linear)
        for (std::size_t index = 0; index < axes.rotary.size(); ++index)
            if (axes.rotary[index].axis.IsLocked())
                linear.carriers.reset(index);
}

/// Post definitions list no transform that moves all axes of one end against those of the other. It counts all the
/// same, and moves the table and what stands on it. Where one turns the axes, they are taken as they are listed.
void MoveListedTable(const vxRovanMachDef& definition, const MachineEnds& ends, PostingAxes& axes,
                     std::optional<Place>& workpiecePlace)
try
{
    // With an empty set of axes, the two places alone collect the transforms. They are local, so
    // an exception from the call leaves the listed axes and the workpiece place as they were.
    PostingAxes none;
    std::optional<Place> head;
    std::optional<Place> table;
    MoveByTransformsAbove(definition, ends, none, head, table);
    if (!head && !table)
        return;
    // The head is taken as standing still: with a shift of 100 along Z for the head and 30 for the
    // table, the table moves by 30 - 100 = -70.
    const Place shift = Place::MultiplyAffine(head.value_or(Place()).GetInverse(), table.value_or(Place()));
    for (PostingAxes::Rotary& axis : axes.rotary)
        if (axis.position == PostingAxes::Position::Table)
            axis.axis.point.Transform(shift);
    workpiecePlace = Place::MultiplyAffine(shift, workpiecePlace.value_or(Place()));
}
catch (const vxPostException&)
{
}

/// Manual mode: the machine is what the post definition says. Only the places of tool and workpiece come from the
/// objects that it names.
void BuildListedMachine(const vxRovanMachDef& definition, const vxGenericPostDef& wanted, Record& record)
{
    PostingAxes axes = ListAxes(wanted);
    // Asked before the table axes go first, as that may put another axis in third place.
    const bool isSaw = IsSaw(axes);
    PutTableFirst(axes);
    FindListedCarriers(definition, axes);
    const MachineEnds ends = FindEnds(definition, wanted);
    // False when the definition gives just a workpieceName that no object has. The workpiece then
    // gets no place, and the record keeps the name as it is.
    const bool namesWorkpiece = !wanted.workpiece.empty() || wanted.workpieceName.empty() ||
                                definition.GetNameMap().contains(wanted.workpieceName);
    const bool namesTool = ends.tool == wanted.toolName;
    std::optional<Place> workpiecePlace = namesWorkpiece ? GetWorkpiecePlace(definition, ends) : std::nullopt;
    if (namesWorkpiece && namesTool)
        MoveListedTable(definition, ends, axes, workpiecePlace);
    PostingMachineRequest request{
        .units = wanted.GetUnits(),
        .spindleDirection = wanted.toolSpindleDirection,
        .transforms = MakeTransforms(workpiecePlace, namesTool ? GetToolPlace(definition, ends) : std::nullopt),
        .mode = GetMode(wanted.machineType)};
    if (isSaw)
        request.sawDirection = GetSawDirection(wanted);

    record.machine = MakePostingMachine(axes, request);
    if (wanted.dynamicDirection)
        record.machine->SetDynamicDirection(misc::MakeAutoPointer<PostingAxes::Point>(*wanted.dynamicDirection));
    record.workpieceName = namesWorkpiece ? ends.workpiece : wanted.workpieceName;
    SetAxes(axes, record);
}

/// Takes the limits from the post definition, and finds out whether the machine is a chain saw. Nothing else moves a
/// third rotary axis.
std::optional<PostingAxes::Point> CheckThirdAxis(const vxGenericPostDef& wanted, vxMachDef::MachineMode mode,
                                                 PostingAxes::Rotary& third)
{
    // The listed limits replace those of the machine before IsLocked is asked, so an axis that can
    // turn from 0 to 360 passes for milling when the definition holds it at 90 to 90.
    if (const GenericAxis* const limits = wanted.FindAxis(GenericAxis::Type::Rotation, GenericAxis::Order::Third))
    {
        third.axis.minimum = limits->minimum;
        third.axis.maximum = limits->maximum;
    }
    if (mode == vxMachDef::Turning)
        throw vxPostException(post::codes::NoTurning);
    if (mode == vxMachDef::Milling && !third.axis.IsLocked())
        throw vxPostException(post::codes::ThirdRotationAxisNotFixed);
    if (mode == vxMachDef::Milling)
        return std::nullopt;
    // The mode can be nothing but contour here, since turning has thrown and milling has returned
    // without a direction, which tells the caller to take the axis out.
    const auto sawDirection = GetSawDirection(wanted);
    if (!sawDirection)
        throw vxPostException(post::codes::NoContour);
    return sawDirection;
}

/// Semiautomatic mode: the post definition names the axes, and the machine tells where they are.
void BuildNamedMachine(const vxRovanMachDef& definition, const vxGenericPostDef& wanted, Record& record)
{
    const MachineEnds ends = FindEnds(definition, wanted);
    PostingAxes axes = wanted.axisOrderNames.empty() ? DetectAxes(definition, ends)
                                                     : FindAxes(definition, ends, wanted.axisOrderNames);
    TurnedEnds turned{wanted.toolSpindleDirection, GetToolPlace(definition, ends), GetWorkpiecePlace(definition, ends)};
    // Comes before a fixed axis is taken out, so that the turn is made about the axis where these
    // transforms have put it.
    MoveByTransformsAbove(definition, ends, axes, turned.toolPlace, turned.workpiecePlace);
    PostingMachineRequest request{.units = definition.GetUnits(), .mode = GetMode(wanted.machineType)};
    if (axes.rotary.size() == 3)
    {
        request.sawDirection = CheckThirdAxis(wanted, request.mode, axes.rotary[2]);
        if (!request.sawDirection)
        {
            record.fixedAxis.emplace(axes.rotary[2].name, axes.rotary[2].axis.minimum);
            RemoveFixedAxis(definition, 2, record.fixedAxis->second, axes, turned);
        }
    }
    // This order matters, and so does its place after the removal: carriers are indices into the
    // sorted list, and the points in the head depend on which axis is the outer one.
    SortAlongMachine(definition, axes.rotary);
    FindCarriers(definition, axes);
    RelatePointsInHead(axes);
    request.spindleDirection = turned.spindleDirection;
    request.transforms = MakeTransforms(turned.workpiecePlace, turned.toolPlace);
    record.machine = MakePostingMachine(axes, request);
    record.workpieceName = ends.workpiece;
    SetAxes(axes, record);
}

/// Automatic mode: all comes from the machine.
void BuildDetectedMachine(const vxRovanMachDef& definition, const vxGenericPostDef& wanted, Record& record)
{
    const MachineEnds ends = FindEnds(definition, wanted);
    PostingAxes axes = DetectAxes(definition, ends);
    TurnedEnds turned{{0, 0, 1}, GetToolPlace(definition, ends), GetWorkpiecePlace(definition, ends)};
    MoveByTransformsAbove(definition, ends, axes, turned.toolPlace, turned.workpiecePlace);
    // The tool place turns the default direction: a tilt of 90 degrees about X makes (0, 0, 1)
    // into (0, -1, 0). A fixed axis is taken out afterwards and can turn the result further.
    if (turned.toolPlace)
        turned.spindleDirection.Transform(*turned.toolPlace, true);
    if (const auto index = FindFixedAxis(definition, axes))
    {
        const misc::vxstring name = axes.rotary[*index].name;
        // The axis is held at its initial value. Calling front() relies on the name being that of
        // an axis in the machine, as the list is empty otherwise.
        record.fixedAxis.emplace(name, GetInitialValues(definition, {name}).front());
        RemoveFixedAxis(definition, *index, record.fixedAxis->second, axes, turned);
    }
    FindCarriers(definition, axes);
    RelatePointsInHead(axes);
    PostingMachineRequest request{.units = definition.GetUnits(),
                                  .spindleDirection = turned.spindleDirection,
                                  .transforms = MakeTransforms(turned.workpiecePlace, turned.toolPlace)};
    // The machine type of the definition plays no part in this mode: three rotary axes with an
    // unlocked third make a contour machine, and the rest keep the default of milling.
    if (IsSaw(axes))
    {
        request.mode = vxMachDef::Contour;
        request.sawDirection = DefaultSawDirection;
    }
    record.machine = MakePostingMachine(axes, request);
    record.toolName = ends.tool;
    record.workpieceName = ends.workpiece;
    SetAxes(axes, record);
}

void BuildMachine(const vxRovanMachDef& definition, const vxGenericPostDef& wanted, Record& record)
{
    switch (wanted.detectionMode)
    {
    case DetectionMode::ManualMode:
        return BuildListedMachine(definition, wanted, record);
    case DetectionMode::AutodetectSemiautomatic:
        return BuildNamedMachine(definition, wanted, record);
    default:
        return BuildDetectedMachine(definition, wanted, record);
    }
}

/// Which axes count has to be said in the post definition then.
bool HasTooManyAxes(const vxPostException& error)
{
    return error.GetErrorCode() == post::codes::TooManyTranslationAxes ||
           error.GetErrorCode() == post::codes::TooManyRotationAxes;
}

} // namespace

Record vxMachDefReader::Read(const vxRovanMachDef& definition, const Request& request)
{
    const vxGenericPostDef wanted = GetPostDefinition(definition, request);
    const MountedMachine machine(definition, request.mountings);
    const bool isAutomatic =
        wanted.detectionMode == DetectionMode::AutodetectFull || wanted.detectionMode == DetectionMode::NotGiven;
    Record record{.identifier = request.identifier,
                  .detectionMode = isAutomatic ? DetectionMode::AutodetectFull : wanted.detectionMode,
                  .toolName = wanted.toolName,
                  .dynamics = wanted.machineDynamics.value_or(post::vxMachDynamics()),
                  .parameters = wanted.parameters};
    try
    {
        BuildMachine(machine.Get(), wanted, record);
    }
    catch (const vxPostException& error)
    {
        // Just the automatic modes translate the error, since naming the axes in the definition is
        // the way out there. The first error goes along as the cause.
        if (isAutomatic && HasTooManyAxes(error))
            throw vxPostException(post::codes::TooManyAxesToDetect, &error);
        throw;
    }
    record.initialAxisValues = GetInitialValues(machine.Get(), record.axisNames);
    if (!isAutomatic)
        record.spindles = wanted.spindles;
    // In the automatic modes, and for a definition without spindles, one entry is made for the
    // tool in use. Its name comes from the record, because BuildDetectedMachine may have put
    // another tool there.
    if (record.spindles.empty())
        record.spindles[record.toolName].direction = record.machine->GetSpindleDirection();
    return record;
}

std::vector<Record> vxMachDefReader::ReadAll(const vxRovanMachDef& definition, const Mountings& mountings)
{
    const auto& all = definition.GetPostDefinitions();
    if (all.empty())
        return {Read(definition, {.mountings = mountings})};
    std::set<misc::vxstring> identifiers;
    // Read finds a definition by its name and would return the first of two namesakes twice, so
    // this is checked before a record is built.
    for (const vxGenericPostDef& each : all)
        if (!identifiers.insert(each.name).second)
            throw vxPostException(post::codes::DuplicatePostSettings);
    std::vector<Record> records;
    for (const vxGenericPostDef& each : all)
        records.push_back(Read(definition, {.identifier = each.name, .mountings = mountings}));
    return records;
}

misc::vxstring vxMachDefReader::FindTransformAbove(const vxRovanMachDef& definition, const misc::vxstring& objectName,
                                                   const Mountings& mountings, bool isStrict)
{
    const MountedMachine machine(definition, mountings);
    std::vector<misc::vxstring> transforms; // the nearest first
    for (const auto& object : vxRovanMachDefHelper::GetAncestors(machine.Get().GetNameMap(), objectName))
        if (object->GetType() == mkdObjectType::CoordinateTransform)
            transforms.push_back(object->GetName());
    const auto isAdapter = [](const misc::vxstring& name) { return name.find(u"adapter") != misc::vxstring::npos; };
    const auto other = std::ranges::find_if_not(transforms, isAdapter);
    // For the transforms "adapter1" and "holder", nearest first, the result is "holder" while
    // something is mounted and "adapter1" otherwise. With adapters alone, the nearest one is
    // returned. The test for "adapter" heeds case and finds it anywhere in the name.
    if (!mountings.empty() && other != transforms.end())
        return *other;
    if (transforms.empty() && isStrict)
        throw vxPostException(post::codes::NoTransformAbove);
    return transforms.empty() ? misc::vxstring() : transforms.front();
}
