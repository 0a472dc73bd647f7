#pragma once

#include <rovan/kinematics/PluginList.h>
#include <rovan/kinematics/vxKinematicLineApplier.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <functional>
#include <list>
#include <map>
#include <span>
#include <utility>
#include <vector>

namespace rovan
{

class mkdHeldTool;

/// Moves a machine: takes the values of its axes, places all its objects, and tells its plug-ins what has moved.
///
/// The objects are shared with whoever handed them over. Places are in the machine's coordinates. Values beyond an
/// axis's limits are taken and reported, not refused. One thread at a time drives a processor.
///
/// Errors are vxRovanMachDefException: 10 for an unknown object, 48 for a name that is taken, 114 for an unknown axis,
/// 137 for an unknown transform. An object of another kind than is needed raises misc::vxException "NMI".
class ROVAN_API vxMachineKinematicsProcessor
{
public:
    using Object = mkdKinematicTree::Object;
    using Node = mkdKinematicTree::Node;
    using Matrix = mkdKinematicObject::Matrix;
    using Plugin = PluginList::Plugin;
    using Definition = misc::vxAutoPointer<vxRovanMachDef>;
    /// Objects of a machine, each with the name of the magazine that is mounted on it.
    using Mountings = std::vector<std::pair<misc::vxstring, misc::vxstring>>;
    using AxisValues = std::vector<std::pair<misc::vxstring, double>>;

    /// Starts without objects.
    /// @param listens whether moving one object moves what it carries. Without that, only kinematic lines do.
    explicit vxMachineKinematicsProcessor(bool listens) : m_objects(listens) {}

    /// Moves copies of the definition's objects; only the meshes are shared.
    /// @param mountings null for none
    vxMachineKinematicsProcessor(const Definition& definition, const misc::vxAutoPointer<Mountings>& mountings);

    vxMachineKinematicsProcessor(const vxMachineKinematicsProcessor&) = delete;
    vxMachineKinematicsProcessor& operator=(const vxMachineKinematicsProcessor&) = delete;
    virtual ~vxMachineKinematicsProcessor() = default;

    // Objects

    /// Takes the objects of the definition's main tree over, after mounting the magazines in it, and places them all.
    void SetMachineDefinition(vxRovanMachDef& definition, const Mountings& mountings = {});

    /// An object takes up its place when its parent next moves.
    /// @param parent null for a top-level object
    virtual void AddObject(const Object& object, const Object& parent);
    /// Adds an object of another tree with all that stands below it.
    void AddSubtree(const Node& top, const Object& parent);
    /// The same without the object at the top, which may be the tree's root.
    void AddSubtrees(const Node& top, const Object& parent);

    /// Removes what stands below the object first, the lowest before what carries it.
    virtual void RemoveObject(const misc::vxstring& name);
    void RemoveChildren(const misc::vxstring& name);
    /// Plug-ins and kinematic lines stay.
    virtual void Clear();

    /// From now on the object is found under the new name. Its own name is the caller's to change.
    virtual void RenameObject(const misc::vxstring& oldName, const misc::vxstring& newName);

    // Plug-ins

    PluginList::Position AddPlugin(const Plugin& plugin)
    {
        m_tellsOfObjects = m_tellsOfObjects || plugin->HearsOfEachObject();
        m_objects.GetTree().SetTrackChanges(TracksChanges());
        return m_plugins.Add(plugin);
    }
    void RemovePlugin(const Plugin& plugin) { m_plugins.Remove(plugin); }
    void RemovePluginAt(PluginList::Position position) { m_plugins.Remove(position); }
    void RemoveAllPlugins() { m_plugins.Clear(); }
    [[nodiscard]] const PluginList::Plugins& GetPlugins() const noexcept { return m_plugins.Get(); }

    // Moving

    /// A step of a simulation: moves the machine and tells the plug-ins what has moved.
    /// @param values at least one for each axis
    /// @param isSilent don't report values beyond the limits
    /// @throws misc::vxException for too few values, and for one that is no finite number, before anything moves
    virtual void UpdateAxesValues(std::span<const misc::vxstring> axisNames, std::span<const float> values,
                                  bool isSilent);

    /// The same without telling what has moved. The operations below don't tell it either: whoever wants it to be told
    /// puts BeginUpdate and EndUpdate around them, or calls NotifyTransformChanges.
    virtual void ApplyAllAxesValues(std::span<const misc::vxstring> axisNames, std::span<const float> values,
                                    bool isSilent);
    virtual void SetAxisValue(const misc::vxstring& axisName, double value, bool isSilent);
    void ApplyAxisValues(const AxisValues& values);
    /// Gives all axes their initial values.
    void ResetAxes();

    /// Good until the transform gets its next matrix.
    virtual void SetCoordinateTransformMatrix(const misc::vxstring& name, const Matrix& matrix);
    /// The same for many, of which unknown ones are left out. What they carry jumps to its new place: to plug-ins it
    /// has not moved.
    virtual void SetCoordinateTransformMatrices(const std::map<misc::vxstring, Matrix>& matrices);
    /// Gives transforms and mount adapters the matrices of the machine definition, and axes those of their values.
    /// Tells what has moved.
    void RefreshCoordinateTransforms();

    void BeginUpdate();
    void EndUpdate();
    void NotifyTransformChanges();

    // Kinematic lines

    /// Has the object placed by a line of its own when lines are in use.
    void AddKinematicLine(const misc::vxstring& targetName);
    void ClearKinematicLines() noexcept { m_lines.clear(); }

    /// With lines, a step only places their targets. Axes keep their values and plug-ins hear no more than that a step
    /// begins. A machine with a wire moves as ever, for the wire depends on more than one line.
    void SetUseKinematicLines(bool uses);
    [[nodiscard]] bool IsUsingKinematicLines() const noexcept { return m_usesLines; }

    // Wires of eroding machines

    [[nodiscard]] virtual bool HasWireTool() const;
    /// The object that holds the wire of this head; empty when there is none.
    [[nodiscard]] virtual misc::vxstring GetWireEDMToolIDForGivenHead(const misc::vxstring& headName) const;
    /// Makes wires reach from head to head, as each step does.
    void UpdateWireTools();

    /// Puts everything where what carries it stands.
    void PlaceAll();

    // Questions

    /// The last one set, also beyond the limits. Kinematic lines don't change it.
    [[nodiscard]] virtual double GetAxisValue(const misc::vxstring& axisName) const;
    /// Shows later moves as well, as long as the object exists.
    [[nodiscard]] virtual const Matrix& GetObjectTransform(const misc::vxstring& name) const;
    /// The place of the first object as seen from the second.
    /// @throws misc::vxMathException SingularMatrix when the second one's place can't be inverted
    [[nodiscard]] Matrix GetRelativeObjectTransform(const misc::vxstring& name,
                                                    const misc::vxstring& referenceName) const;

    /// Objects by name, with their places in the tree.
    [[nodiscard]] const vxNameMap& GetObjectMap() const noexcept { return m_objects.GetNames(); }
    [[nodiscard]] std::list<misc::vxstring> GetObjectNames() const;
    [[nodiscard]] std::size_t GetChildCount(const misc::vxstring& name) const;
    /// Null for a top-level object.
    [[nodiscard]] Object GetParentObject(const misc::vxstring& name) const;
    /// All that carry the object, the nearest first. Empty for an unknown name.
    [[nodiscard]] std::vector<Object> GetKinematicChain(const misc::vxstring& name) const;

    void EnumerateObjects(const std::function<void(const misc::vxstring&, const vxMapValue&)>& function,
                          mkdObjectTypes types = mkdObjectTypes::All()) const;

    /// All objects with what carries them: each after its parent, and siblings by their names.
    [[nodiscard]] std::vector<NamedTree::Placed> GetObjectsTopDown() const { return m_objects.GetTopDown({}); }

private:
    struct LimitViolation
    {
        vxAxisLimitViolation kind = vxAxisLimitViolation::None;
        misc::vxstring axisName;
        double value = 0;
    };

    /// The axes of the last step, so that the next one need not look for them.
    struct BoundAxes
    {
        std::vector<misc::vxstring> names;
        std::vector<mkdAxis*> axes;
    };

    template <class Function>
    void MoveAtOnce(Function setValues);
    void SetValue(mkdAxis& axis, const misc::vxstring& axisName, double value, bool isSilent);
    void TellOfLimitViolations();
    void BindAxes(std::span<const misc::vxstring> axisNames);
    void OnEdited() noexcept;
    [[nodiscard]] bool MovesLinesOnly() const { return m_usesLines && !HasWireTool(); }
    [[nodiscard]] bool TracksChanges() const { return m_tellsOfObjects && !MovesLinesOnly(); }

    NamedTree m_objects;
    std::vector<misc::vxAutoPointer<const mkdHeldTool>> m_heldTools;
    PluginList m_plugins;
    bool m_tellsOfObjects = false; ///< some plug-in has wanted to hear of each
    std::vector<vxKinematicLineApplier> m_lines;
    bool m_usesLines = false;
    BoundAxes m_boundAxes;
    bool m_isMoving = false; ///< places are out of date until all values are set
    bool m_isInStep = false; ///< what has moved is still to be told
    std::vector<LimitViolation> m_violations;
};

} // namespace rovan
