/*
 * Puts together the sentence that tells the user why a part has no mesh, from the part's name, its
 * file name and whether that file exists.
 */
#include <rovan/machine/v2xml/missingmesh.h>

#include <misc/files/filesystem.h>

namespace rovan
{

misc::vxstring DescribeMissingMesh(const mkdPolygonalGeometry& part, bool hasFile)
{
    const misc::vxstring& path = part.GetGeometryFileName();
    // An empty path is checked first, since hasFile says nothing about a file that was never
    // named.
    const misc::vxstring reason = path.empty() ? misc::vxstring(u"its \"geo\" names no file.")
                                               : u"the file \"" + misc::GetShownPath(path) +
                                                     (hasFile ? u"\" holds no triangles." : u"\" is missing.");
    return u"No mesh for \"" + part.GetName() + u"\": " + reason;
}

} // namespace rovan
