/*
 * Turns moves, named matrices and single axis values into updates of the kinematics processor. A
 * move passes through Begin, which takes over the axis names and records the move in m_last, and
 * then through Pose. LeadsOn compares the next move with that record, to tell a way that the
 * simulation engine follows from a jump that it must not cut along. GetTransforms and
 * GetAxisValues take snapshots that RestoreTransforms and RestoreAxisValues put back, leaving out
 * what has gone or hasn't changed.
 */
#include <rovan/shell/motion/Motion.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/model/mkdGeometry.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/scripts/MachineScripts.h>
#include <rovan/shell/core/guards.h>
#include <rovan/verification/StockCutting.h>

#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <algorithm>

namespace shell
{
namespace
{

using rovan::mkdAxis;
using rovan::mkdCoordinateTransform;
using rovan::mkdGeometry;
using rovan::mkdObjectType;
using rovan::vxMapValue;
using rovan::vxRovanMachDef;

/// All that can be seen, and so can have a transform of its own.
constexpr rovan::mkdObjectTypes GeometryKinds = rovan::vxRovanMachDefHelper::SolidKinds | mkdObjectType::InitialStock;

// A cast to another type gives null, which counts as false, so a move without such an attribute
// changes no jaws.
bool ChangesJaws(const vxEnrichedPostedMove& move)
{
    return std::ranges::any_of(move.GetExtendedAttributes(),
                               [](const auto& attribute)
                               { return dynamic_cast<const vxChuckJawsStateChangeAttribute*>(attribute.Get()); });
}

void SetGeometryTransform(mkdGeometry& geometry, const mkdGeometry::Matrix& transform)
{
    // An equal matrix ends the call here, so that a geometry which already stands right isn't
    // placed again.
    if (geometry.GetGeometryTransform() == transform)
        return;
    geometry.SetGeometryTransform(transform);
    geometry.SetTransform(geometry.GetPlacement());
}

} // namespace

void Motion::ApplyMoveToKinematics(const Operation& operation, const Move& move)
{
    // Has to be asked before Begin, which overwrites m_last with this very move. Afterwards each
    // move would seem to go on from itself, and no jump would be noticed.
    if (!LeadsOn(operation, move))
        return PutMachineAt(operation, move);
    Begin(operation, move);
    m_core.engine->WorkUnsuspended([&] { Pose(m_axisNames, move); }); // also where the simulation catches up
}

void Motion::PutMachineAt(const Operation& operation, const Move& move)
{
    // A jump is recorded too, so that the move after it can lead on from where the jump has ended.
    Begin(operation, move);
    PutMachineAt(m_axisNames, move);
}

// Leaves m_last, the cached names and isMovedByHand as they are. The next programme move is thus
// still compared with the last one that went through Begin.
void Motion::PutMachineAt(std::span<const misc::vxstring> axisNames, const Move& move)
{
    // The guard needs a name: it has to live until Pose has returned, as an unnamed one would end
    // before the axes move.
    const rovan::vxDemsaVisualSyncGuard jump(*m_core.engine);
    Pose(axisNames, move);
}

void Motion::Pose(std::span<const misc::vxstring> axisNames, const Move& move)
{
    WarnOnChuckJawsStateChange(move);
    // Set before the axes, so that whoever hears of the new pose from the processor finds the
    // matching completion. A move without axis values does nothing more than this.
    m_core.position.completion = move.GetCompletionFactor();
    if (move.GetAxisCount() != 0)
        m_core.processor.UpdateAxesValues(axisNames, move.GetAxisValues(), move.IsPartial() || HasPhantomMove());
}

void Motion::Begin(const Operation& operation, const Move& move)
{
    TakeAxisNames(operation);
    m_last = {&operation, move.GetNciNr(), move.GetCompletionFactor()};
    // Number 0 stands for a move outside the programme. The next numbered move takes the mark
    // back.
    m_core.isMovedByHand = move.GetNciNr() == 0;
}

/// The texts of a programme's names never change, so mostly nobody has to look at them.
void Motion::TakeAxisNames(const Operation& operation)
{
    const opCollection::AxisNames::List& names = operation.axisNames.GetList();
    if (names == m_sharedAxisNames)
        return;
    // Both lists hold the same names in the same order, one to be compared and one for the
    // processor, so they have to change together.
    m_axisNames.clear();
    for (const auto& name : names)
        m_axisNames.push_back(*name);
    m_sharedAxisNames = names;
}

/// Whether tools have gone there from where the last move has ended. Moves that aren't in the programme always do so.
bool Motion::LeadsOn(const Operation& operation, const Move& move) const noexcept
{
    // After move 7 at 0.5, move 7 at 0.8 goes on, while 7 at 0.3 is a jump back and 8 is a jump as
    // well, because 7 wasn't finished. After 7 at 1, move 8 is next. Another operation makes a
    // numbered move a jump whatever its number, and so does the null operation at the start.
    const std::uint32_t number = move.GetNciNr();
    const bool goesOn = number == m_last.nciNr && move.GetCompletionFactor() >= m_last.completion;
    const bool isNext = number == m_last.nciNr + 1 && m_last.completion == 1;
    return number == 0 || (&operation == m_last.operation && (goesOn || isNext));
}

/// Beside a phantom move the others stand somewhere on their way.
bool Motion::HasPhantomMove() const
{
    if (m_core.programme->streamMoves.empty() || m_core.GetCurrentMove() == nullptr)
        return false;
    return std::ranges::any_of(m_core.GetMovesAt(*m_core.GetCurrentMove()),
                               [](const auto* move) { return move->IsPhantom(); });
}

/// Only the verification closes jaws on the part.
void Motion::WarnOnChuckJawsStateChange(const Move& move) const
{
    constexpr std::uint64_t HiddenJaws = 1200;
    constexpr std::uint32_t HiddenJawsText = 204;
    if (m_core.verification != nullptr && m_core.verification->IsEnabled())
        return;
    // With several streams the change of jaws can belong to a move of another channel at the same
    // place, so all of them are asked. Without streams the move can only speak for itself.
    const bool changesJaws =
        m_core.programme->streamMoves.empty()
            ? ChangesJaws(move)
            : std::ranges::any_of(m_core.GetMovesAt(move), [](const auto* other) { return ChangesJaws(*other); });
    if (changesJaws)
        m_core.Warn(HiddenJaws, HiddenJawsText);
}

void Motion::ApplyNamedTransforms(const Transforms& transforms, bool takesGeometries)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    Transforms ofCarriers;
    // Names of parts get their matrix here, one by one. All others, also unknown ones and parts
    // when takesGeometries is false, go to the processor together, and a single notification at
    // the end covers both groups.
    for (const auto& [name, matrix] : transforms)
        if (const auto found = objects.find(name);
            takesGeometries && found != objects.end() && GeometryKinds.Contains(found->second.type))
            SetGeometryTransform(*vxRovanMachDef::GetObject<mkdGeometry>(name, objects), matrix);
        else
            ofCarriers.emplace(name, matrix);
    m_core.processor.SetCoordinateTransformMatrices(ofCarriers);
    m_core.processor.NotifyTransformChanges();
}

// Multiplies onto the matrix that a part already has, where ApplyNamedTransforms replaces it. The
// same call made twice therefore moves the parts twice.
void Motion::ApplyGeometryTransforms(const Transforms& transforms)
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    for (const auto& [name, matrix] : transforms)
        if (objects.contains(name))
        {
            mkdGeometry& geometry = *vxRovanMachDef::GetObject<mkdGeometry>(name, objects);
            SetGeometryTransform(geometry, Transforms::mapped_type::Multiply(geometry.GetGeometryTransform(), matrix));
        }
    m_core.processor.NotifyTransformChanges();
}

// Parts whose matrix is the default one already are passed over by SetGeometryTransform.
// NotifyTransformChanges isn't called here, unlike in the two methods above.
void Motion::ResetGeometryTransforms()
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    m_core.processor.EnumerateObjects(
        [&](const misc::vxstring& name, const vxMapValue& /*entry*/)
        { SetGeometryTransform(*vxRovanMachDef::GetObject<mkdGeometry>(name, objects), {}); },
        GeometryKinds);
}

Motion::Transforms Motion::GetTransforms() const
{
    Transforms transforms;
    // The cast below isn't checked at run time. It relies on the filter at the end of this call,
    // so a kind may only be added there if its class derives from mkdCoordinateTransform.
    m_core.processor.EnumerateObjects(
        [&](const misc::vxstring& name, const vxMapValue& entry)
        {
            transforms.emplace(
                name, static_cast<const mkdCoordinateTransform&>(*entry.position->GetValue()).GetCurrentMatrix());
        },
        mkdObjectType::CoordinateTransform | mkdObjectType::MountAdapter);
    return transforms;
}

void Motion::RestoreTransforms(Transforms transforms)
{
    const Transforms present = GetTransforms();
    // Only matrices that differ from the present ones remain. If none does, the machine isn't set
    // up and no update is begun.
    std::erase_if(transforms,
                  [&](const auto& transform)
                  {
                      const auto found = present.find(transform.first);
                      return found == present.end() || found->second == transform.second;
                  });
    if (transforms.empty())
        return;
    const auto setUp = SettingUp(m_core);
    m_core.processor.BeginUpdate();
    m_core.processor.SetCoordinateTransformMatrices(transforms);
    m_core.processor.EndUpdate();
}

/// Scripts see a whole move. They can move all axes but the one that is set. An axis that the machine doesn't have
/// changes nothing here.
Motion::AxisValues Motion::HaveOthersFollow(const misc::vxstring& name, double value) const
{
    // An own share in the scripts keeps them alive until the call ends, even if the core gets
    // others meanwhile.
    const std::shared_ptr<rovan::MachineScripts> scripts = m_core.scripts;
    AxisValues axes = GetAxisValues();
    opCollection::AxisNames::List names;
    Move move;
    move.SetAxisCount(axes.size());
    for (auto& [axis, present] : axes)
    {
        move.SetAxisValue(names.size(), static_cast<float>(axis == name ? value : present));
        names.push_back(misc::MakeAutoPointer<misc::vxstring>(axis));
    }
    // The copy has been through the same rounding to float as the move. Compared with the double
    // values of the axes, a value such as 0.1 would look changed though no script had touched it.
    const Move before = move;
    if (scripts->GetModifierAxes().contains(name))
        scripts->ChangeMove(opCollection::AxisNames(names), move);

    // The axis that is set keeps its exact double, whatever a script made of it. With X set to
    // 100.1 and a script that moves only Y, the result holds X at 100.1 and the new Y, and no
    // other axis.
    AxisValues changes;
    for (std::size_t index = 0; index < axes.size(); ++index)
        if (axes[index].first == name)
            changes.emplace_back(name, value);
        else if (move.GetAxisValue(index) != before.GetAxisValue(index))
            changes.emplace_back(axes[index].first, static_cast<double>(move.GetAxisValue(index)));
    return changes;
}

void Motion::ApplyAxisValue(const misc::vxstring& name, double value, bool isAlone)
try
{
    const auto check = FullCheck(m_core);
    const bool leadsOthers = !isAlone && m_core.scripts != nullptr && m_core.scripts->HaveModifiers();
    // Scripts run before the mark and the update, so one that fails leaves both the mark and the
    // axes untouched.
    const AxisValues values = leadsOthers ? HaveOthersFollow(name, value) : AxisValues{{name, value}};
    m_core.isMovedByHand = true;
    m_core.processor.BeginUpdate();
    ApplyAxisValues(values);
    m_core.processor.EndUpdate();
}
catch (const misc::vxException& error)
{
    // This handler belongs to the whole function: the check from above has ended by now, but the
    // parameters can still be read. The first error goes along as the cause.
    const misc::vxstring call = u"vxRovanShell::ApplyAxisValue(" + name + u", " + misc::ToString(value, 6) + u")";
    throw exceptions::vxRovanException(
        codes::ErrorsOccurred,
        {{codes::ErrorsOccurred, u"Error(s) occurred "}, {codes::InFunction, u"in Function "}, {0, call}},
        &error);
}

void Motion::ApplyAxisValues(const AxisValues& values)
{
    for (const auto& [name, value] : values)
        m_core.processor.SetAxisValue(name, value, false);
}

Motion::AxisValues Motion::GetAxisValues() const
{
    AxisValues values;
    m_core.processor.EnumerateObjects(
        [&](const misc::vxstring& name, const vxMapValue& entry)
        { values.emplace_back(name, static_cast<const mkdAxis&>(*entry.position->GetValue()).GetValue()); },
        rovan::vxRovanMachDefHelper::AxisKinds);
    return values;
}

void Motion::RestoreAxisValues(AxisValues values)
{
    // An axis is looked up before its value is asked for, so that the processor is never asked for
    // one that has gone.
    std::erase_if(values,
                  [this](const auto& axis)
                  {
                      return !m_core.processor.GetObjectMap().contains(axis.first) ||
                             m_core.processor.GetAxisValue(axis.first) == axis.second;
                  });
    if (values.empty())
        return;
    const auto setUp = SettingUp(m_core);
    m_core.processor.BeginUpdate();
    m_core.processor.ApplyAxisValues(values);
    m_core.processor.EndUpdate();
}

std::vector<vxRovanAxis> Motion::GetAvailableAxes() const
{
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    std::vector<vxRovanAxis> axes;
    // All translational axes come before the rotational ones. The last argument is the negated
    // slider flag, while RefreshAxisTable passes that flag on as it is.
    for (const auto& [kind, type] : {std::pair(mkdObjectType::TranslationalAxis, vxRovanAxis::Translational),
                                     std::pair(mkdObjectType::RotationalAxis, vxRovanAxis::Rotational)})
        for (const misc::vxstring& name : rovan::vxRovanMachDefHelper::CollectNamesOfKind(objects, kind))
        {
            const mkdAxis& axis = *vxRovanMachDef::GetObject<mkdAxis>(name, objects);
            axes.emplace_back(name, type, axis.GetMinValue(), axis.GetMaxValue(), !axis.GetShowSlider());
        }
    return axes;
}

void Motion::RefreshAxisTable()
{
    // The table is filled anew rather than updated, so axes that the machine no longer has leave
    // no row behind.
    m_axes.Clear();
    m_axes.GetAxes().clear();
    m_core.processor.EnumerateObjects(
        [&](const misc::vxstring& name, const vxMapValue& entry)
        {
            const auto& axis = static_cast<const mkdAxis&>(*entry.position->GetValue());
            m_axes.GetAxes().push_back(
                {name, axis.GetValue(), axis.GetMinValue(), axis.GetMaxValue(), axis.GetShowSlider()});
        },
        rovan::vxRovanMachDefHelper::AxisKinds);
}

} // namespace shell
