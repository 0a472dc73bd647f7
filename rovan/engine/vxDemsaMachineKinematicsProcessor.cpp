/*
 * Drives a machine through the base processor and has the simulation engine follow, or sends steps
 * to the engine alone. In the first mode UpdateAxesValues raises a mark; ApplyAllAxesValues takes
 * it, brings the engine's tree up to date, lets the base class apply the values and then moves the
 * engine. m_changeCount tells whether the values were changed again on the way, in which case the
 * engine isn't moved. In engine-only mode the setters write to both sides, and axis values are
 * read from the engine.
 */
#include <rovan/engine/vxDemsaMachineKinematicsProcessor.h>

#include <rovan/messages/LogErrors.h>

#include <engines/collision/vxCollisionCheckHelper.h>
#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <misc/core/ValueScope.h>

#include <array>

namespace rovan
{
namespace
{

/// The name of an object, and behind it the part of a tool that it was.
misc::vxstring GetComponentId(const misc::vxstring& name, std::uint32_t parts)
{
    using Helper = vxCollisionCheckHelper;
    // The index is the number of the bit: 0 for the cutting part up to 3 for the holder, so the
    // order must stay. The lowest bit that is set wins: with bits 1 and 2 set, index 1 names the
    // part and index 2 isn't looked at.
    constexpr std::array Names{&Helper::GetToolCuttingPartID,
                               &Helper::GetToolNonCuttingPartID,
                               &Helper::GetToolArborPartID,
                               &Helper::GetToolHolderPartID};
    // The whole tool goes by the plain name, and so does a mask without any of the four bits, such
    // as 0.
    if (parts != cadcam::ToolParts::All)
        for (std::size_t part = 0; part < Names.size(); ++part)
            if ((parts & 1U << part) != 0)
                return name + u" " + Names[part]();
    return name;
}

} // namespace

vxDemsaMachineKinematicsProcessor::vxDemsaMachineKinematicsProcessor(demsa::vxEngine& engine, bool isEngineOnly)
    : vxMachineKinematicsProcessor(true), m_engine(engine), m_adapter(engine), m_isEngineOnly(isEngineOnly)
{
    // The adapter is a member of this object, so it is handed over as borrowed: nobody else may
    // delete it.
    AddPlugin(misc::Borrow<vxMachineKinematicsProcessorPlugin>(&m_adapter));
}

void vxDemsaMachineKinematicsProcessor::EnsureNotCalledIfDemsaOnly(const char16_t* function) const
{
    // Steps go past the base class in this mode, so whatever builds on the base class's axis
    // values would work with old ones.
    if (m_isEngineOnly)
        throw misc::vxException(0,
                                misc::vxstring(u"rovan::vxDemsaMachineKinematicsProcessor::EnsureNotCalledIfDemsaOnly: "
                                               u"rovan::vxDemsaMachineKinematicsProcessor::") +
                                    function + u" should not be called");
}

void vxDemsaMachineKinematicsProcessor::TellOfCollisions(const demsa::vxCollisionReport& report) const
{
    if (m_handler == nullptr)
        return;
    for (const demsa::vxCollisionRecord& record : report)
    {
        // The adapter throws for a node that isn't of this machine. That ends the report here,
        // when the records before it have been told already.
        const misc::vxstring first = m_adapter.FindKinematicObject(m_engine.FindNodeById(record.firstNode)).GetName();
        const misc::vxstring second = m_adapter.FindKinematicObject(m_engine.FindNodeById(record.secondNode)).GetName();
        // Generic, since the two kinds of event share no more than the setters used here. The
        // event comes by value and gets its component names before it is sent.
        const auto tell = [&](auto event, const auto& send)
        {
            event.SetFirstObjectCollidingComponentId(GetComponentId(first, record.firstParts));
            event.SetSecondObjectCollidingComponentId(GetComponentId(second, record.secondParts));
            send(event);
        };
        if (record.isCollision)
            tell(vxRovCollisionEvent(first, second, 0, 0),
                 [this](const auto& event) { m_handler->OnCollisionEvent(event, 0); });
        else
            tell(vxRovProximityEvent(first, second, record.threshold, record.value),
                 [this](const auto& event) { m_handler->OnProximityEvent(event); });
    }
}

// Moving

void vxDemsaMachineKinematicsProcessor::UpdateAxesValues(std::span<const misc::vxstring> axisNames,
                                                         std::span<const float> values, bool isSilent)
{
    // The base class isn't asked at all, so isSilent plays no part here.
    if (m_isEngineOnly)
        return MoveEngine(axisNames, values);
    // Only a call that comes while this mark is up counts as a step. ApplyAllAxesValues called on
    // its own changes the machine and leaves the engine where it is.
    const misc::ValueScope step(m_isInStep, true);
    vxMachineKinematicsProcessor::UpdateAxesValues(axisNames, values, isSilent);
}

/// The engine goes on from where the machine stood. What it can't do keeps the machine from nothing. Whoever hears of a
/// limit may have taken the machine elsewhere, which is no way that tools cut.
void vxDemsaMachineKinematicsProcessor::ApplyAllAxesValues(std::span<const misc::vxstring> axisNames,
                                                           std::span<const float> values, bool isSilent)
{
    EnsureNotCalledIfDemsaOnly(u"ApplyAllAxesValues");
    // The exchange comes first, so the mark is used up even when kinematic lines are in use. A
    // further call from within the base class then finds it down and isn't taken for a step.
    const bool isStep = std::exchange(m_isInStep, false) && !IsUsingKinematicLines();
    // Taken before the base class runs. If the count becomes 8 here and a listener calls
    // SetAxisValue, it is 9 afterwards, and the engine isn't moved.
    const std::uint64_t change = ++m_changeCount;
    // This must come before the new values are applied: synchronized afterwards, the engine would
    // already stand at the end of the step and have no way left to cut along.
    if (isStep)
        LogErrors([this] { m_adapter.Synchronize(); });
    vxMachineKinematicsProcessor::ApplyAllAxesValues(axisNames, values, isSilent);
    if (isStep && change == m_changeCount)
        LogErrors([&] { MoveEngine(axisNames, values); });
}

/// While the engine's picture needn't follow, the machine is only put somewhere.
void vxDemsaMachineKinematicsProcessor::MoveEngine(std::span<const misc::vxstring> axisNames,
                                                   std::span<const float> values)
{
    // The loop below reads a value for each name. Values beyond the last name are ignored.
    if (values.size() < axisNames.size())
        throw misc::vxException(0, u"There are fewer axis values than axes");
    std::vector<demsa::vxEngine::AxisValue> axes;
    for (std::size_t axis = 0; axis < axisNames.size(); ++axis)
        axes.push_back({m_engine.FindNodeByName(axisNames[axis]).GetId(), values[axis]});
    // Only a real move yields a report. While vxDemsaPlugin has the following suspended, this
    // option is off, and no collision is told.
    if (m_engine.GetSimulationOptions().GetSynchronizeVisualAxis())
        TellOfCollisions(m_engine.MoveAxes(axes));
    else
        m_engine.SetAxesValues(axes);
}

/// Axes that are set one after the other don't go the way that a step would take.
void vxDemsaMachineKinematicsProcessor::SetAxisValue(const misc::vxstring& axisName, double value, bool isSilent)
{
    // Lets a step that is under way in ApplyAllAxesValues notice that its values no longer hold.
    ++m_changeCount;
    vxMachineKinematicsProcessor::SetAxisValue(axisName, value, isSilent);
    if (m_isEngineOnly)
        demsa::vxAxisNode(m_engine.FindNodeByName(axisName)).SetValue(static_cast<float>(value));
}

void vxDemsaMachineKinematicsProcessor::SetCoordinateTransformMatrix(const misc::vxstring& name, const Matrix& matrix)
{
    vxMachineKinematicsProcessor::SetCoordinateTransformMatrix(name, matrix);
    // GetObjectTransform answers from the engine in this mode, so the engine must have the matrix
    // at once. Otherwise it gets it with the next Synchronize.
    if (m_isEngineOnly)
        demsa::vxTransformationNode(m_engine.FindNodeByName(name)).SetLocalMatrix(matrix);
}

void vxDemsaMachineKinematicsProcessor::SetCoordinateTransformMatrices(const std::map<misc::vxstring, Matrix>& matrices)
{
    if (m_isEngineOnly)
        for (const auto& [name, matrix] : matrices)
            demsa::vxTransformationNode(m_engine.FindNodeByName(name)).SetLocalMatrix(matrix);
    vxMachineKinematicsProcessor::SetCoordinateTransformMatrices(matrices);
}

// Questions

/// The engine stretches wires by itself.
bool vxDemsaMachineKinematicsProcessor::HasWireTool() const
{
    return !m_isEngineOnly && vxMachineKinematicsProcessor::HasWireTool();
}

misc::vxstring vxDemsaMachineKinematicsProcessor::GetWireEDMToolIDForGivenHead(const misc::vxstring& headName) const
{
    EnsureNotCalledIfDemsaOnly(u"GetWireEDMToolIDForGivenHead");
    return vxMachineKinematicsProcessor::GetWireEDMToolIDForGivenHead(headName);
}

double vxDemsaMachineKinematicsProcessor::GetAxisValue(const misc::vxstring& axisName) const
{
    // The engine is given floats: what was set as 0.1 comes back from it as about 0.1000000015.
    return m_isEngineOnly ? demsa::vxAxisNode(m_engine.FindNodeByName(axisName)).GetValue()
                          : vxMachineKinematicsProcessor::GetAxisValue(axisName);
}

const vxDemsaMachineKinematicsProcessor::Matrix&
vxDemsaMachineKinematicsProcessor::GetObjectTransform(const misc::vxstring& name) const
{
    // An invalid node stands for two cases, the normal mode and an object that the engine has no
    // node of; the base class answers both. Both branches below must yield references, or the
    // result would refer to a temporary.
    const demsa::vxMachineItemNode node = m_isEngineOnly ? m_engine.FindNodeByName(name) : demsa::vxMachineItemNode();
    return node.IsValidHandle() ? node.GetGlobalMatrix() : vxMachineKinematicsProcessor::GetObjectTransform(name);
}

vxDemsaMachineKinematicsProcessor::Matrix
vxDemsaMachineKinematicsProcessor::GetEngineRelativeTransform(const misc::vxstring& name,
                                                              const misc::vxstring& referenceName) const
{
    // Asks the engine in either mode. With both unrotated, the reference at x = 100 and the object
    // at x = 130, the result is a shift of 30.
    return Matrix::Multiply(m_engine.FindNodeByName(referenceName).GetGlobalMatrixInverted(),
                            m_engine.FindNodeByName(name).GetGlobalMatrix());
}

} // namespace rovan
