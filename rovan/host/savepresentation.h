#pragma once

#include <rovan/presentation/vxRovanPresentationParams.h>

class HostedSimulation;
class PresentationFiles;
class vxRovanFacade;

/// How the simulation is set and looked at now. Files that this needs go along.
[[nodiscard]] vxRovanPresentationParams DescribePresentation(vxRovanFacade& facade, HostedSimulation& simulation,
                                                             PresentationFiles& files);
