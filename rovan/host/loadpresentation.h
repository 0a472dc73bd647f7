#pragma once

#include <rovan/presentation/vxRovanPresentationParams.h>

class HostedSimulation;
class vxRovanFacade;

/// Loads a presentation into a simulation that has just begun.
/// @param folder of its files; ends in a backslash
void LoadPresentation(vxRovanFacade& facade, HostedSimulation& simulation, const vxRovanPresentationParams& params,
                      const misc::vxstring& folder);
