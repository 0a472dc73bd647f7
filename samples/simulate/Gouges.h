#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <string>
#include <vector>

/// A move that has cut into the finished part.
struct Gouge
{
    vxRovanFacade::OperationIterator operation;
    vxRovanFacade::MoveIterator move;
    std::string text; ///< such as "tool 3 cuts 12.5 mm into the part"
};

/// @param report what OnGougeReport brings, which comes by itself at the end of the programme
std::vector<Gouge> ListGouges(vxRovanFacade& simulation, const vxRovanDeviationReport& report);
