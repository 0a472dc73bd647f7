/*
 * Reads a mesh file into a new mesh and turns the failures it catches into log entries, so that
 * the caller gets a mesh object even when nothing could be read.
 */
#include <rovan/machine/editing/partfiles.h>

#include <rovan/machine/v2xml/ReadMesh.h>
#include <rovan/messages/applicationlog.h>

#include <misc/files/filesystem.h>

namespace rovan
{
namespace
{

void LogFailure(const misc::vxstring& path, const misc::vxstring& reason)
{
    WriteToLog(u"There is no mesh in \"" + path + u"\": " + reason);
}

} // namespace

PartFile ReadPartFile(const misc::vxstring& path, mkdPolygonalGeometry::Units units)
{
    PartFile file{misc::MakeAutoPointer<cadcam::vxTMesh<float>>(units), {}};
    if (!misc::FileExists(path))
    {
        // An empty path means that no file was named, which is no failure to log.
        if (!path.empty())
            LogFailure(path, u"the file is missing.");
        return file;
    }
    try
    {
        vxIMachineStream stream(path);
        // The colours are assigned only after the whole read has succeeded; after a failure they
        // keep their defaults.
        file.colors = ReadMesh(stream, path, *file.mesh);
    }
    catch (const misc::vxException& error)
    {
        LogFailure(path, error.GetMessageWithHistory());
    }
    catch (const std::exception& error)
    {
        LogFailure(path, error.what());
    }
    return file;
}

} // namespace rovan
