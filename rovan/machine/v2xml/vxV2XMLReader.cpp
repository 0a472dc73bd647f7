/*
 * Finds the definition's file, parses it, and has MachineDocumentReader fill the machine that
 * ReadMachineData has begun. The Read that takes only options ends in the one that takes a
 * document, which also keeps the lists of axes, objects and warnings for the getters.
 */
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/v2xml/MachineDocumentReader.h>
#include <rovan/machine/v2xml/paths.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>
#include <misc/xml/xmlfile.h>

#include <tinyxml.h>

namespace rovan
{
namespace
{

/// @throws vxRovanMachDefSemanticException 175 when there is none
misc::vxFileName FindFile(vxIMachineStream& stream)
{
    const misc::vxFileName file(MakeAbsolute(stream.OpenDefinitionFile()->GetFileName()), false);
    if (!misc::FileExists(file.GetFullPath()))
        throw vxRovanMachDefSemanticException(codes::NoFile, misc::GetShownPath(file.GetFullPath()));
    return file;
}

misc::vxAutoPointer<TiXmlDocument> ReadDocument(const misc::vxstring& path)
{
    try
    {
        return misc::ReadXmlFile(path);
    }
    catch (const misc::vxException& error)
    {
        throw vxRovanMachDefSemanticException(codes::CorruptedXmlFile, misc::GetShownPath(path), &error);
    }
}

} // namespace

misc::vxAutoPointer<vxRovanMachDef> vxV2XMLReader::Read(const Options& options)
{
    return Read(*ReadDocument(FindFile(m_stream).GetFullPath()), options);
}

misc::vxAutoPointer<vxRovanMachDef> vxV2XMLReader::Read(const TiXmlDocument& document, const Options& options)
{
    // The file must exist even when the document comes from the caller: errors name it, and
    // MachineDocumentReader is given it.
    const misc::vxFileName file = FindFile(m_stream);
    if (!HoldsMachine(document))
    {
        // Handed on as the cause, so that this case carries a reason just as a parse failure does.
        const misc::vxException reason(0, u"The document holds no machine.");
        throw vxRovanMachDefSemanticException(codes::CorruptedXmlFile, misc::GetShownPath(file.GetFullPath()), &reason);
    }
    const misc::vxAutoPointer<vxRovanMachDef> definition = ReadMachineData(document, options);
    MachineDocumentReader reader(m_stream, file, options, *definition);
    reader.Read(document, m_progress);
    // Copied only after a complete read: when something above throws, the getters still answer
    // with what they held before.
    m_axesOutside = reader.GetAxesOutsideLimits();
    m_withoutMesh = reader.GetObjectsWithoutMesh();
    m_warnings = reader.GetWarnings();
    return definition;
}

} // namespace rovan
