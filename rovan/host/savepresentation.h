#pragma once

#include <rovan/presentation/vxRovanPresentationParams.h>

class HostedSimulation;
class PresentationFiles;
class vxIRovanViewService;
class vxRovanFacade;

/// How the simulation is set and looked at now. Files that this needs go along.
[[nodiscard]] vxRovanPresentationParams DescribePresentation(vxRovanFacade& facade, HostedSimulation& simulation,
                                                             PresentationFiles& files);

/// How the picture looks now, apart from what its views show.
void DescribePicture(const vxIRovanViewService& service, vxRovanPresentationParams& params);
