/*
 * Finds tool points in workpiece coordinates for the operation at the shell's current position.
 * Both public methods hand FindPoint a member function of the post helper, and it builds the tool
 * job and the helper afresh for that one question.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/operations/tooljobs/operationjobs.h>
#include <rovan/toolpath/vxToolpathPostHelper.h>

namespace
{

using tpgraphic::vxToolpathPostHelper;

vxRovanFacade::Point FindPoint(vxRovanShell& shell, vxRovanFacade::Point (vxToolpathPostHelper::*question)() const)
{
    // Without a current operation there is no tool to ask about, and the caller gets a
    // value-initialised point, not an error.
    const opCollection::vxRovanCoreOperation* const operation = shell.GetPosition().operation;
    if (operation == nullptr)
        return {};
    const auto job = vxRovanToolAssociation::GetToolJob(
        *operation, shell.GetProgramme()->GetOperations(), *shell.GetMachineDefinitionHolder().GetSimulationCopy());
    return (vxToolpathPostHelper(shell, job).*question)();
}

} // namespace

vxRovanFacade::Point vxRovanFacade::GetToolTipInWorkpieceCoordinates()
{
    return FindPoint(GetSimulation()->shell, &vxToolpathPostHelper::GetToolTipInWorkpieceCoordinates);
}

vxRovanFacade::Point vxRovanFacade::GetToolCenterInWorkpieceCoordinates()
{
    return FindPoint(GetSimulation()->shell, &vxToolpathPostHelper::GetToolCenterInWorkpieceCoordinates);
}
