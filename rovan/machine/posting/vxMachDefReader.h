#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/posting/vxPostDefinitionRecord.h>

/// Leads from the machine that is simulated to the one that posting works with.
///
/// A post definition of the machine may list the axes itself (manual mode), name those that count, or leave it to the
/// machine's trees, as does a machine without post definitions. Nothing here changes the machine.
namespace vxMachDefReader
{

/// Objects of the machine, each with the name of the magazine that is mounted on it meanwhile.
using Mountings = std::vector<std::pair<misc::vxstring, misc::vxstring>>;

struct Request
{
    misc::vxstring identifier = {};    ///< of the post definition; empty for the first one
    misc::vxstring toolName = {};      ///< empty for that of the post definition, or else of the machine
    misc::vxstring workpieceName = {}; ///< the same; it may also name what carries the workpiece
    Mountings mountings = {};
};

/// @throws post::vxPostException UnknownPostSettings for an unknown identifier, TooManyAxesToDetect where a post
/// definition has to say which axes count, and others for a machine that posting can't work with
/// @throws rovan::vxRovanMachDefSemanticException 178 for an unknown workpiece
[[nodiscard]] ROVAN_API vxPostDefinitionRecord Read(const rovan::vxRovanMachDef& definition,
                                                    const Request& request = {});

/// One for each post definition of the machine, in their order, or the only one of a machine without any.
/// @throws post::vxPostException DuplicatePostSettings where two have the same name, and as Read does
[[nodiscard]] ROVAN_API std::vector<vxPostDefinitionRecord> ReadAll(const rovan::vxRovanMachDef& definition,
                                                                    const Mountings& mountings = {});

/// Reads the first one, or that of the request, from the file of a machine. Beside one of a version that had no post
/// definitions yet, old software has kept them in a file of the same name with the extension "kvr": it counts then. It
/// also does where the machine's own trees don't tell which axes posting is to use, and no post definition lists them.
/// @throws vxQuadrelException NoMachineFile for a file with another extension than "xml"
[[nodiscard]] ROVAN_API vxPostDefinitionRecord ReadFile(const misc::vxstring& machineFile, const Request& request = {});

/// The nearest coordinate transform that carries the object. Where something is mounted, those called "adapter" count
/// only when there is no other.
/// @param isStrict whether it is an error that there is none; else the name is empty then
/// @throws post::vxPostException NoTransformAbove
[[nodiscard]] ROVAN_API misc::vxstring FindTransformAbove(const rovan::vxRovanMachDef& definition,
                                                          const misc::vxstring& objectName, const Mountings& mountings,
                                                          bool isStrict);

} // namespace vxMachDefReader
