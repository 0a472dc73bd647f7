/*
 * Lets hosts look up and start external tools, which the simulation keeps by group and tool name.
 * Before a start, the settings passed along are brought up to what the picture shows now.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/savepresentation.h>
#include <rovan/host/vxRovanFacade.h>

void vxRovanFacade::ExecuteExternalTool(const misc::vxstring& group, const misc::vxstring& tool,
                                        const misc::vxstring& saveAs, vxIProgressDialogHandler* progress) const
{
    const auto simulation = GetSimulation();
    // A copy, so the simulation's own start-up parameters stay unchanged.
    vxRovanStartUpParams look = simulation->GetStartUpParams();
    if (simulation->GetPicture() != nullptr)
    {
        vxRovanPresentationParams now;
        // Only the SharedSettings part travels to the presentation parameters and back. What look
        // holds beyond it keeps its start-up value.
        static_cast<rovan::SharedSettings&>(now) = look;
        DescribePicture(m_viewService, now);
        static_cast<rovan::SharedSettings&>(look) = now;
    }
    simulation->ExecuteExternalTool(group, tool, saveAs, look, progress);
}

const externalTools::externalToolConfig& vxRovanFacade::GetExternalToolConfiguration(const misc::vxstring& group,
                                                                                     const misc::vxstring& tool) const
{
    return GetSimulation()->externalTools.GetConfiguration(group, tool);
}

const std::set<std::pair<misc::vxstring, misc::vxstring>>& vxRovanFacade::GetExternalTools() const
{
    return GetSimulation()->externalTools.GetTools();
}

bool vxRovanFacade::IsExternalToolAvailable(const misc::vxstring& group, const misc::vxstring& tool) const
{
    return GetSimulation()->externalTools.IsAvailable(group, tool);
}
