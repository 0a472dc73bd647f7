#pragma once

class vxRovanFacade;

namespace rovan
{

class vxSimulationCommandsProcessingService;

/// Adds the commands of the command file under their keywords. The header of the service lists them.
void AddBuiltInCommands(vxSimulationCommandsProcessingService& service, vxRovanFacade& facade);

} // namespace rovan
