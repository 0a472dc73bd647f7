#pragma once

#include <misc/core/vxAutoPointer.h>

#include <functional>

class vxIProgressDialogHandler;
class vxRovanShell;
class vxRovanSimulationReport;
class vxRovanStartUpParams;

namespace externalTools
{

/// The simulation of which external tools are told.
struct DescribedSimulation
{
    vxRovanShell& shell;
    const vxRovanStartUpParams& params; ///< with the look that the user's picture has now
    std::function<void()> restart;
    std::function<misc::vxAutoPointer<vxRovanSimulationReport>(vxIProgressDialogHandler*)> createReport;
    vxIProgressDialogHandler* progress; ///< null for none
};

} // namespace externalTools
