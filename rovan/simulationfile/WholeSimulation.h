#pragma once

#include <rovan/operations/input/vxRovanSimulation.h>
#include <rovan/simulationfile/TemporaryFolder.h>

#include <memory>
#include <optional>

/// A simulation that has brought its machine along in one file.
struct WholeSimulation
{
    vxRovanSimulation simulation;
    std::shared_ptr<const TemporaryFolder> folder = std::make_shared<const TemporaryFolder>(); ///< of the machine
    std::optional<misc::vxstring> machine; ///< the full path of its definition; nothing when the file has none
};

/// vxRovanSerializationServices reads such a file, too, without the machine.
/// @param machine the full path of its definition, in a folder with all its files and nothing else
void SaveWholeSimulation(const vxRovanSimulation& simulation, const misc::vxstring& machine,
                         const misc::vxstring& path);

/// Also reads files without a machine, of all versions.
/// @throws misc::vxException for what is damaged
[[nodiscard]] WholeSimulation LoadWholeSimulation(const misc::vxstring& path);
