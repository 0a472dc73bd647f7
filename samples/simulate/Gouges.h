#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <string>
#include <vector>

/// Where an operation has cut deepest into the finished part.
struct Gouge
{
    vxRovanFacade::OperationIterator operation;
    vxRovanFacade::MoveIterator move;
    std::size_t moveCount; ///< how many moves of the operation have cut into it
    std::string text;      ///< such as "tool 3 cuts 12.49 mm into the part, the deepest of 5 such moves"
};

/// One for each operation that has done so.
/// @param report what OnGougeReport brings, which comes by itself at the end of the programme
std::vector<Gouge> ListGouges(vxRovanFacade& simulation, const vxRovanDeviationReport& report);
