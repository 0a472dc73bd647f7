/*
 * Answers the host's questions about the loaded job, the place where the simulation stands, its
 * streams, its progress and the tool. The answers come from the shell of the present simulation,
 * mostly passed on as they are. The methods that do more turn a missing thing into a plain value,
 * such as null or 0, or work out a point or height from the machine's transforms and the current
 * operation.
 */
#include <rovan/errors/vxRovanException.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/machine/query/names.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/vxToolpathPostHelper.h>
#include <rovan/verification/StockCutting.h>

// The job

opCollection::vxRovanOperationList& vxRovanFacade::GetOperations()
{
    return GetSimulation()->shell.GetOperations();
}

// The same list for const callers, such as IsMoveListEmpty.
const opCollection::vxRovanOperationList& vxRovanFacade::GetOperations() const
{
    return GetSimulation()->shell.GetOperations();
}

vxRovanFacade::OperationIterator vxRovanFacade::GetOperationsBegin()
{
    return GetOperations().GetOperationListBegin();
}

vxRovanFacade::OperationIterator vxRovanFacade::GetOperationsEnd()
{
    return GetOperations().GetOperationListEnd();
}

bool vxRovanFacade::IsMoveListEmpty() const
{
    return GetOperations().Empty();
}

// The host gets a move object of its own, made from the first one in the list. The list has to
// have a move, so ask IsMoveListEmpty before.
misc::vxAutoPointer<opCollection::vxRovanComplexMove> vxRovanFacade::GetTheFirstMove()
{
    return misc::MakeAutoPointer<opCollection::vxRovanComplexMove>(*GetOperations().GetTheFirstMove());
}

misc::vxAutoPointer<opCollection::vxRovanComplexMove> vxRovanFacade::GetTheLastMove()
{
    return misc::MakeAutoPointer<opCollection::vxRovanComplexMove>(*GetOperations().GetTheLastMove());
}

// Where the simulation stands

vxRovanFacade::OperationIterator vxRovanFacade::GetCurrentOperation()
{
    return GetSimulation()->shell.GetCurrentOperation();
}

vxRovanFacade::MoveIterator vxRovanFacade::GetCurrentMove(double& fraction) const
{
    // Fraction and move come from the same shell, one right after the other, so that they belong
    // together: the fraction tells how far the returned move has got.
    const vxRovanShell& shell = GetSimulation()->shell;
    fraction = shell.GetModeStatus();
    return shell.GetCurrentMove();
}

vxRovanFacade::MoveIterator vxRovanFacade::GetCurrentMove() const
{
    return GetSimulation()->shell.GetCurrentMove();
}

misc::vxAutoPointer<vxRovanFacade::RTCPSetting> vxRovanFacade::GetCurrentRTCPModeSetting() const
{
    const shell::ToolPoint::Setting setting = GetSimulation()->shell.GetCurrentRTCPModeSetting();
    // Null means that no setting is in force. Otherwise the command and status are put into a new
    // object for the host.
    return setting != nullptr ? misc::MakeAutoPointer<RTCPSetting>(setting->command, setting->status) : nullptr;
}

// Streams

int vxRovanFacade::GetSelectedStream() const
{
    return GetSimulation()->shell.GetSelectedStream();
}

int vxRovanFacade::GetStreamsCount() const
{
    const vxRovanShell& shell = GetSimulation()->shell;
    // A negative selected stream stands for no stream at all, and the count is then 0 whatever the
    // shell would say.
    return shell.GetSelectedStream() < 0 ? 0 : static_cast<int>(shell.GetStreamsCount());
}

bool vxRovanFacade::IsStreamValid(int stream) const
{
    return GetSimulation()->shell.IsStreamValid(stream);
}

// How it runs, and how far

vxRovanSimulationStatus vxRovanFacade::GetSimulationStatus()
{
    return GetSimulation()->shell.GetSimulationStatus();
}

vxRovanFacade::Metrics vxRovanFacade::GetSimulationMetrics() const
{
    return GetSimulation()->shell.GetSimulationMetrics();
}

double vxRovanFacade::GetSimulationLength() const
{
    return GetSimulation()->shell.GetSimulationLength();
}

double vxRovanFacade::GetSimulationProgression(const opCollection::vxRovanComplexMove& move, double fraction) const
{
    // Without metrics from the caller, the progression is measured in those the simulation uses
    // now.
    return GetSimulationProgression(move, fraction, GetSimulationMetrics());
}

double vxRovanFacade::GetSimulationProgression(const opCollection::vxRovanComplexMove& move, double fraction,
                                               Metrics metrics) const
{
    // The shell gets just the number of the move, so the move object may be a copy, like those
    // from GetTheFirstMove.
    return GetSimulation()->shell.GetSimulationProgression(move.GetNciNr(), fraction, metrics);
}

bool vxRovanFacade::HasLengthModeInfo() const
{
    return GetSimulation()->shell.GetMeasures().HasLengthModeInfo();
}

bool vxRovanFacade::HasValidTimeBasedInfo() const
{
    return GetSimulation()->shell.HasValidTimeBasedInfo();
}

// The tool

vxRovanFacade::Point vxRovanFacade::GetToolTip() const
{
    return GetSimulation()->shell.GetToolTip();
}

vxRovanFacade::Point vxRovanFacade::GetToolTipInWorkpieceCoordinates()
{
    return GetPointOfTool(&tpgraphic::vxToolpathPostHelper::GetToolTipInWorkpieceCoordinates);
}

vxRovanFacade::Point vxRovanFacade::GetToolCenterInWorkpieceCoordinates()
{
    return GetPointOfTool(&tpgraphic::vxToolpathPostHelper::GetToolCenterInWorkpieceCoordinates);
}

// Shared by the tip and the centre, which differ only in the helper's method they pass in. The
// helper is built anew for each question from the operation at the current position, so the answer
// follows the simulation.
vxRovanFacade::Point vxRovanFacade::GetPointOfTool(Point (tpgraphic::vxToolpathPostHelper::*question)() const)
{
    const auto simulation = GetSimulation();
    vxRovanShell& shell = simulation->shell;
    const opCollection::vxRovanCoreOperation* const operation = shell.GetPosition().operation;
    // Before there is a current operation there is no tool job to look up, and the answer is a
    // default point.
    if (operation == nullptr)
        return {};
    const tpgraphic::vxToolpathPostHelper tool(
        shell, vxRovanToolAssociation::GetToolJob(*operation, *shell.GetProgramme(), shell.GetMachineDefinition()));
    return (tool.*question)();
}

/// Of several tools or workpieces, the last one counts.
float vxRovanFacade::GetToolTipToWorkpieceHeight() const
{
    using rovan::vxRovanMachDefHelper::CollectNamesOfKind;
    const auto simulation = GetSimulation();
    const rovan::vxMachineKinematicsProcessor& processor = simulation->shell.GetKinematicsProcessor();
    const auto tools = CollectNamesOfKind(processor.GetObjectMap(), rovan::mkdObjectType::HeldTool);
    const auto workpieces = CollectNamesOfKind(processor.GetObjectMap(), rovan::mkdObjectType::WorkPiece);
    // A 0 can thus mean that a tool or workpiece is missing as well as a true height of zero.
    if (tools.empty() || workpieces.empty())
        return 0;
    const auto& workpiece = processor.GetObjectTransform(workpieces.back());
    // These three elements are taken as the workpiece's own upward axis, so the height follows a
    // tilted workpiece.
    const Point up = {workpiece[2], workpiece[6], workpiece[10]};
    // The distance between the origins, measured along that axis. With up (0, 0, 1), the tool at
    // (5, 0, 120) and the workpiece at (0, 0, 20), the difference is (5, 0, 100) and the height
    // 100; with up (1, 0, 0) it would be 5. A tool below the workpiece's origin gives a negative
    // height.
    return Dot(up, processor.GetObjectTransform(tools.back()).GetTranslation() - workpiece.GetTranslation());
}
