#pragma once

#include <rovan/operations/input/vxRovanSimulation.h>

/// Whole simulations in files: jobs with their tools, stocks and toolpaths, but without the machine.
class ROVAN_API vxRovanSerializationServices
{
public:
    /// An old file stays as it was until the new one is whole.
    /// @throws vxmiscException CantWrite with the file's name, and what vxRovanSerializer raises
    static void SaveSimulationObject(const vxRovanSimulation& simulation, const misc::vxstring& fileName);

    /// @throws vxmiscException UnexpectedEndOfInput for a file that can't be opened, and what vxRovanDeserializer
    /// raises
    [[nodiscard]] static misc::vxAutoPointer<vxRovanSimulation>
    RetrieveSimulationObject(const misc::vxstring& fileName);
};
