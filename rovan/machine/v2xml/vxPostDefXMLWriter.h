#pragma once

#include <rovan/machine/v2xml/vxIMachineStream.h>

#include <post/vxGenericPostDef.h>

/// Writes post definitions into the file of a machine, and leaves all else there as it is. Who saves the machine itself
/// needs none of this: vxV2XMLWriter writes them along with it.
class ROVAN_API vxPostDefXMLWriter
{
public:
    using Definitions = std::vector<vxGenericPostDef>;

    static void WritePostDefinitions(vxIMachineStream& stream, const Definitions& definitions, bool clearExisting)
    {
        WriteToFile(stream.OpenDefinitionFile()->GetFileName(), definitions, clearExisting, false);
    }

    /// Without definitions nothing happens. A file of an older version is saved anew in the current one, with all that
    /// belongs to it. Where there is none, a machine without objects is made.
    /// @param clearExisting else the definitions are added to those in the file
    /// @param createNew in the place of the file that is there
    /// @throws misc::vxException with code 0, "Corrupted Xml file." or for a version newer than the current one
    static void WriteToFile(const misc::vxstring& path, const Definitions& definitions, bool clearExisting,
                            bool createNew);
};
