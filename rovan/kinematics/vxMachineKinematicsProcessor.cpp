/*
 * Keeps the tree of a machine's objects, places them by axis values and tells plug-ins what
 * happens. A step runs through UpdateAxesValues: BeginUpdate starts a fresh record of changes,
 * ApplyAllAxesValues checks the values and then moves either the kinematic lines or the axes, and
 * EndUpdate adjusts wires and reports what has moved. Limit violations are gathered while axes are
 * set and told once everything is placed. Edits of the tree end in OnEdited, because the axes
 * bound for the next step are plain pointers. Plug-ins may edit the tree or move axes when told,
 * so names and objects are copied beforehand and looked up again afterwards.
 */
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

#include <rovan/kinematics/axisvaluefaults.h>
#include <rovan/kinematics/wires.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/mounting.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>

#include <algorithm>
#include <cmath>
#include <exception>
#include <ranges>

namespace rovan
{
namespace
{

/// While it lives, whatever is placed seems to have been there all along.
class Jump
{
public:
    explicit Jump(mkdKinematicTree& tree) : m_tree(tree), m_before(tree.IsRebasingChanges())
    {
        m_tree.SetRebaseChanges(true);
    }
    Jump(const Jump&) = delete;
    Jump& operator=(const Jump&) = delete;
    // Jumps nest, as when RefreshCoordinateTransforms calls SetCoordinateTransformMatrices.
    // Restoring the former state rather than false keeps the outer one in force.
    ~Jump() { m_tree.SetRebaseChanges(m_before); }

private:
    mkdKinematicTree& m_tree;
    bool m_before;
};

/// Keeps a flag set while it lives.
class Raised
{
public:
    // Restores the former value, so a step within a step leaves the flag set for the outer one.
    explicit Raised(bool& flag) : m_flag(flag), m_before(std::exchange(flag, true)) {}
    Raised(const Raised&) = delete;
    Raised& operator=(const Raised&) = delete;
    ~Raised() { m_flag = m_before; }

private:
    bool& m_flag;
    bool m_before;
};

/// What hangs on an axis at such a value is nowhere, and would never collide.
void RequirePlace(double value)
{
    // The value is judged as a float: 1e9 still passes, 2e9 throws.
    if (const std::u16string_view fault = FindAxisValueFault(static_cast<float>(value)); !fault.empty())
        throw misc::vxException(0, fault);
}

/// Names of axes are short, and compared in each step: the library would go through them letter by letter.
bool AreSameNames(const misc::vxstring& one, const misc::vxstring& other) noexcept
{
    const std::u16string_view left = one;
    const std::u16string_view right = other;
    // An empty name has no front, so it is settled before the first letters are compared.
    return left.size() == right.size() && (left.empty() || (left.front() == right.front() && left == right));
}

} // namespace

vxMachineKinematicsProcessor::vxMachineKinematicsProcessor(const Definition& definition,
                                                           const misc::vxAutoPointer<Mountings>& mountings)
    : m_objects(true)
{
    // Mounting changes the definition that is passed on, so it gets a clone instead of the
    // caller's own.
    SetMachineDefinition(*definition->Clone(false), mountings ? *mountings : Mountings());
}

void vxMachineKinematicsProcessor::SetMachineDefinition(vxRovanMachDef& definition, const Mountings& mountings)
{
    vxRovanMachDefHelper::MountSubDefinitions(definition, mountings);
    AddSubtrees(definition.GetTree().GetRoot(), nullptr);
    {
        // The first placing of a machine is no move, hence the Jump. The scope must end before the
        // refresh below, so that everything is placed by then.
        const Jump jump(m_objects.GetTree());
        const mkdKinematicTree::Posing posing(m_objects.GetTree());
        for (const auto& top : m_objects.GetTree().GetRoot().GetChildren())
            top->GetValue()->SetTransform(Matrix());
    }
    RefreshCoordinateTransforms();
}

void vxMachineKinematicsProcessor::AddObject(const Object& object, const Object& parent)
{
    m_objects.AddObject(object, parent);
    if (const auto tool = misc::DynamicPointerCast<const mkdHeldTool>(object))
        m_heldTools.push_back(tool);
    // Bound axes are dropped before anyone is told, as a plug-in may answer with a step of its
    // own. The object is in the tree by then and can be found by name.
    OnEdited();
    // Copies: the caller's pointers may lie within a tree that a plug-in edits.
    m_plugins.Tell([added = object, carrier = parent](auto& plugin)
                   { plugin.OnObjectAdded(added.Get(), carrier.Get()); });
}

void vxMachineKinematicsProcessor::AddSubtree(const Node& top, const Object& parent)
{
    const Object object = top.GetValue();
    // Listed before the first object is added, since a plug-in told of it may edit the tree in
    // which the top stands. Unlike AddSubtrees, this adds the top itself too.
    const std::vector<NamedTree::Placed> carried = NamedTree::ListBelow(top, object);
    AddObject(object, parent);
    for (const auto& [part, carrier] : carried)
        AddObject(part, carrier);
}

void vxMachineKinematicsProcessor::AddSubtrees(const Node& top, const Object& parent)
{
    for (const auto& [object, carrier] : NamedTree::ListBelow(top, parent))
        AddObject(object, carrier);
}

/// Whoever is told of a removal may edit the tree. So objects are found again by the names under which they stand here,
/// and some may be gone already.
void vxMachineKinematicsProcessor::RemoveObject(const misc::vxstring& name)
{
    const misc::vxstring ownName = name; // the caller's may go with the object
    // What the object carries goes first, and plug-ins are told of each part while its carrier
    // still stands.
    RemoveChildren(ownName);
    if (!m_objects.Contains(ownName))
        return;
    // Told before the removal, so the object can still be looked up by its name. The captured
    // pointer holds it even if a plug-in removes it.
    m_plugins.Tell([object = m_objects.GetPosition(ownName)->GetValue()](auto& plugin)
                   { plugin.OnObjectRemoved(object.Get()); });
    if (!m_objects.Contains(ownName))
        return;
    // The tree hands back what it took out. Tools among that must leave m_heldTools too, or
    // HasWireTool would go on asking them.
    for (const Object& removed : m_objects.RemoveObject(m_objects.GetPosition(ownName)))
        std::erase_if(m_heldTools, [&](const auto& tool) { return tool.Get() == removed.Get(); });
    OnEdited();
}

void vxMachineKinematicsProcessor::RemoveChildren(const misc::vxstring& name)
{
    const misc::vxstring parentName = name;
    auto parent = m_objects.GetPosition(parentName);
    // Takes the first child again and again instead of iterating, because each removal changes the
    // list of children, and a plug-in may change it further or remove the parent.
    while (!parent->GetChildren().empty())
    {
        RemoveObject(m_objects.GetName(NamedTree::Position(*parent->GetChildren().front())));
        if (!m_objects.Contains(parentName))
            return;
        parent = m_objects.GetPosition(parentName);
    }
}

void vxMachineKinematicsProcessor::Clear()
{
    // Plug-ins hear of this once, while the objects still stand, and get no OnObjectRemoved for
    // each.
    m_plugins.Tell([](auto& plugin) { plugin.OnClear(); });
    m_objects.Clear();
    m_heldTools.clear();
    OnEdited();
}

void vxMachineKinematicsProcessor::RenameObject(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    m_objects.RenameEntry(oldName, newName);
    // The binding goes by names: without this, a step with the old name would still move the
    // renamed axis.
    OnEdited();
}

void vxMachineKinematicsProcessor::OnEdited() noexcept
{
    // The pointers to axes may outlive their objects after an edit; the next step looks them up by
    // name again.
    m_boundAxes = {};
}

/// Stores all values first and places everything in one pass. Nobody is told of anything before that is done.
template <class Function>
void vxMachineKinematicsProcessor::MoveAtOnce(Function setValues)
{
    std::exception_ptr failure;
    {
        // The scope ends before violations are told, so plug-ins find the machine placed. Failures
        // are caught within it, so that the flag is always reset and violations found up to then
        // are still told. Should a plug-in throw as well, its exception is the one that gets out.
        const mkdKinematicTree::Posing posing(m_objects.GetTree());
        m_isMoving = true;
        try
        {
            setValues();
        }
        catch (...)
        {
            failure = std::current_exception(); // what was set before stays, and is reported
        }
        m_isMoving = false;
    }
    TellOfLimitViolations();
    if (failure)
        std::rethrow_exception(failure);
}

void vxMachineKinematicsProcessor::SetValue(mkdAxis& axis, const misc::vxstring& axisName, double value, bool isSilent)
{
    const vxAxisLimitViolation violation = axis.SetValue(value);
    // Only queued here, with the value that was asked for; telling now would let a plug-in see a
    // machine that is half moved.
    if (!isSilent && violation != vxAxisLimitViolation::None)
        m_violations.push_back({violation, axisName, value});
}

void vxMachineKinematicsProcessor::TellOfLimitViolations()
{
    if (m_violations.empty())
        return;
    // The list is emptied first: a plug-in that moves an axis in answer gathers violations of its
    // own, and these aren't told twice.
    const std::vector<LimitViolation> violations = std::exchange(m_violations, {});
    std::exception_ptr failure;
    for (const auto& [kind, axisName, value] : violations)
        try
        {
            m_plugins.Tell([&](auto& plugin) { plugin.OnAxisLimitViolation(kind, axisName, value); });
        }
        catch (...)
        {
            if (!failure)
                failure = std::current_exception(); // the other limits are told all the same
        }
    if (failure)
        std::rethrow_exception(failure);
}

void vxMachineKinematicsProcessor::UpdateAxesValues(std::span<const misc::vxstring> axisNames,
                                                    std::span<const float> values, bool isSilent)
{
    BeginUpdate();
    std::exception_ptr failure;
    try
    {
        // The flag covers only this part. A step that a plug-in starts from OnLimitViolation's
        // round adds to the changes of this one, while a step from OnAfterApply starts a new
        // record.
        const Raised isInStep(m_isInStep);
        ApplyAllAxesValues(axisNames, values, isSilent);
    }
    catch (...)
    {
        failure = std::current_exception();
    }
    EndUpdate(); // where the machine stands now is looked at, even when somebody who was told of a limit has failed
    if (failure)
        std::rethrow_exception(failure);
}

void vxMachineKinematicsProcessor::ApplyAllAxesValues(std::span<const misc::vxstring> axisNames,
                                                      std::span<const float> values, bool isSilent)
{
    if (values.size() < axisNames.size())
        throw misc::vxException(0, u"There are fewer axis values than axes");
    // All values are checked before anything moves, so a bad one leaves the machine where it was.
    // With 3 names and 5 values, the last 2 are ignored.
    for (const float value : values.first(axisNames.size()))
        RequirePlace(value);
    // Axes aren't set on this path, so GetAxisValue keeps its old answer and no limits are
    // checked.
    if (MovesLinesOnly())
    {
        for (vxKinematicLineApplier& line : m_lines)
            line.Apply(axisNames, values);
        return;
    }
    BindAxes(axisNames);
    MoveAtOnce(
        [&]
        {
            for (std::size_t i = 0; i < axisNames.size(); ++i)
                SetValue(*m_boundAxes.axes[i], axisNames[i], values[i], isSilent);
        });
}

void vxMachineKinematicsProcessor::BindAxes(std::span<const misc::vxstring> axisNames)
{
    if (std::ranges::equal(axisNames, m_boundAxes.names, AreSameNames))
        return;
    // Filled aside and moved in at the end, so names and axes stay in step should a lookup throw.
    // The same names in another order are bound anew.
    BoundAxes bound;
    for (const misc::vxstring& name : axisNames)
    {
        bound.names.push_back(name);
        bound.axes.push_back(vxRovanMachDef::GetObject<mkdAxis>(name, GetObjectMap()).Get());
    }
    m_boundAxes = std::move(bound);
}

void vxMachineKinematicsProcessor::SetAxisValue(const misc::vxstring& axisName, double value, bool isSilent)
{
    RequirePlace(value);
    SetValue(*vxRovanMachDef::GetObject<mkdAxis>(axisName, GetObjectMap()), axisName, value, isSilent);
    // Within MoveAtOnce this is left to it, until all axes are placed.
    if (!m_isMoving)
        TellOfLimitViolations();
}

void vxMachineKinematicsProcessor::ApplyAxisValues(const AxisValues& values)
{
    MoveAtOnce(
        [&]
        {
            // Values are checked one at a time as they are set, so those before a bad one stay,
            // unlike in ApplyAllAxesValues.
            for (const auto& [axisName, value] : values)
                SetAxisValue(axisName, value, false);
        });
}

void vxMachineKinematicsProcessor::ResetAxes()
{
    MoveAtOnce(
        [&]
        {
            // Only axes go back; plain transforms keep their matrices. RefreshCoordinateTransforms
            // does it the other way round.
            for (const auto& [name, entry] : GetObjectMap())
                if (const auto* axis = dynamic_cast<const mkdAxis*>(entry.position->GetValue().Get()))
                    SetAxisValue(name, axis->GetInitialValue(), false);
        });
}

void vxMachineKinematicsProcessor::SetCoordinateTransformMatrix(const misc::vxstring& name, const Matrix& matrix)
{
    // An axis is a coordinate transform as well and can be given a matrix here, which holds until
    // its value is set again.
    vxRovanMachDef::GetObject<mkdCoordinateTransform>(name, GetObjectMap())->SetCurrentMatrix(matrix);
}

void vxMachineKinematicsProcessor::SetCoordinateTransformMatrices(const std::map<misc::vxstring, Matrix>& matrices)
{
    const Jump jump(m_objects.GetTree());
    const mkdKinematicTree::Posing posing(m_objects.GetTree());
    // Names that aren't in the tree are skipped.
    for (const auto& [name, matrix] : matrices)
        if (m_objects.Contains(name))
            vxMachineKinematicsProcessor::SetCoordinateTransformMatrix(name, matrix);
}

void vxMachineKinematicsProcessor::RefreshCoordinateTransforms()
{
    std::map<misc::vxstring, Matrix> matrices;
    for (const auto& [name, entry] : GetObjectMap())
        if (entry.type == mkdObjectType::CoordinateTransform || entry.type == mkdObjectType::MountAdapter)
            matrices.emplace(
                name, static_cast<const mkdCoordinateTransform&>(*entry.position->GetValue()).GetInitialMatrix());
    {
        const Jump jump(m_objects.GetTree());
        const mkdKinematicTree::Posing posing(m_objects.GetTree());
        for (const auto& [name, entry] : GetObjectMap())
            if (vxRovanMachDefHelper::AxisKinds.Contains(entry.type))
            {
                auto& axis = static_cast<mkdAxis&>(*entry.position->GetValue());
                static_cast<void>(axis.SetValue(axis.GetValue())); // it may have had a matrix instead
            }
        SetCoordinateTransformMatrices(matrices);
    }
    NotifyTransformChanges();
}

void vxMachineKinematicsProcessor::BeginUpdate()
{
    m_plugins.Tell([](auto& plugin) { plugin.OnBeforeApply(); });
    // Comes after OnBeforeApply, so what a plug-in moves there isn't reported as part of the step.
    if (!m_isInStep) // else a plug-in answers a limit violation by a step of its own
        m_objects.GetTree().ForgetChanges();
    m_objects.GetTree().SetTrackChanges(TracksChanges()); // another tool may have come
}

void vxMachineKinematicsProcessor::EndUpdate()
{
    // When only lines move, plug-ins hear neither of changed objects nor of the end of the step,
    // though OnBeforeApply was told.
    if (MovesLinesOnly())
        return;
    // Wires come before the report, so that their changes are part of it.
    if (HasWireTool())
        UpdateWireTools();
    NotifyTransformChanges();
    m_plugins.Tell([](auto& plugin) { plugin.OnAfterApply(); });
}

void vxMachineKinematicsProcessor::NotifyTransformChanges()
{
    if (!m_tellsOfObjects)
        return;
    std::vector<std::pair<Object, Matrix>> changes; // a plug-in may change the tree
    m_objects.GetTree().ForEachChange([&](const Object& object, const Matrix& before)
                                      { changes.emplace_back(object, before); });
    m_plugins.Tell(
        [&](auto& plugin)
        {
            if (!plugin.HearsOfEachObject())
                return;
            // Asked anew for each plug-in, as one told earlier may have removed the object. The
            // old place comes from the record, the new one is read at this moment.
            for (const auto& [object, before] : changes)
                if (m_objects.GetTree().Places(*object))
                    plugin.OnTransformChanged(object.Get(), before, object->GetTransform());
        });
}

void vxMachineKinematicsProcessor::AddKinematicLine(const misc::vxstring& targetName)
{
    const Object target = m_objects.GetPosition(targetName)->GetValue();
    // The chain is taken as it stands now; a line doesn't follow later changes of what carries its
    // target.
    m_lines.emplace_back(GetKinematicChain(targetName), target);
}

void vxMachineKinematicsProcessor::SetUseKinematicLines(bool uses)
{
    m_usesLines = uses;
    m_objects.GetTree().SetTrackChanges(TracksChanges());
}

bool vxMachineKinematicsProcessor::HasWireTool() const
{
    return std::ranges::any_of(m_heldTools, [](const auto& place) { return HoldsWire(*place); });
}

misc::vxstring vxMachineKinematicsProcessor::GetWireEDMToolIDForGivenHead(const misc::vxstring& headName) const
{
    const Node* const tool = FindToolOfHead(*m_objects.GetPosition(headName));
    return tool != nullptr ? tool->GetValue()->GetName() : misc::vxstring();
}

void vxMachineKinematicsProcessor::UpdateWireTools()
{
    StretchWires(m_objects, m_usesLines);
}

void vxMachineKinematicsProcessor::PlaceAll()
{
    for (const auto& top : m_objects.GetTree().GetRoot().GetChildren())
        top->GetValue()->SetTransform({});
    UpdateWireTools(); // one may still be turned to a head that has gone
}

double vxMachineKinematicsProcessor::GetAxisValue(const misc::vxstring& axisName) const
{
    return vxRovanMachDef::GetObject<mkdAxis>(axisName, GetObjectMap())->GetValue();
}

const vxMachineKinematicsProcessor::Matrix&
vxMachineKinematicsProcessor::GetObjectTransform(const misc::vxstring& name) const
{
    return m_objects.GetPosition(name)->GetValue()->GetTransform();
}

vxMachineKinematicsProcessor::Matrix
vxMachineKinematicsProcessor::GetRelativeObjectTransform(const misc::vxstring& name,
                                                         const misc::vxstring& referenceName) const
{
    // Turns a place on the machine into one seen from the reference: with the reference at x = 100
    // and the object at x = 130, neither rotated, the result is x = 30.
    return Matrix::Multiply(GetObjectTransform(referenceName).GetInverse(), GetObjectTransform(name));
}

std::list<misc::vxstring> vxMachineKinematicsProcessor::GetObjectNames() const
{
    const auto names = std::views::keys(GetObjectMap());
    return {names.begin(), names.end()};
}

std::size_t vxMachineKinematicsProcessor::GetChildCount(const misc::vxstring& name) const
{
    return m_objects.GetPosition(name)->GetChildren().size();
}

vxMachineKinematicsProcessor::Object vxMachineKinematicsProcessor::GetParentObject(const misc::vxstring& name) const
{
    return m_objects.GetPosition(name)->GetParent()->GetValue();
}

std::vector<vxMachineKinematicsProcessor::Object>
vxMachineKinematicsProcessor::GetKinematicChain(const misc::vxstring& name) const
{
    return vxRovanMachDefHelper::GetAncestors(GetObjectMap(), name);
}

void vxMachineKinematicsProcessor::EnumerateObjects(
    const std::function<void(const misc::vxstring&, const vxMapValue&)>& function, mkdObjectTypes types) const
{
    // Names are gathered beforehand, so an object that the function removes is left out, and one
    // that it adds isn't visited.
    for (const misc::vxstring& name : vxRovanMachDefHelper::CollectNamesOfKind(GetObjectMap(), types))
        if (const auto entry = GetObjectMap().find(name);
            entry != GetObjectMap().end()) // the function may edit the tree
            function(name, vxMapValue(entry->second));
}

} // namespace rovan
