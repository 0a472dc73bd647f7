/*
 * Builds the geometry of a machine from the elements of its definition, in two stages. Read finds
 * out the kind of an element and makes a tool, a toolpath or a part of it. Parts are also kept in
 * m_parts, together with their look and their mesh file. Finish goes through them, settles their
 * colours and collects those that have no triangles. It uses what the mesh files contain, so it
 * has to come after the last Read and after the meshes are loaded.
 */
#include <rovan/machine/v2xml/GeometryReader.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/model/makepart.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/filecolors.h>
#include <rovan/machine/v2xml/missingmesh.h>
#include <rovan/machine/v2xml/paths.h>
#include <rovan/machine/v2xml/toolelement.h>
#include <rovan/messages/applicationlog.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

namespace rovan
{
namespace
{

using Color = misc::vxColor;
using PolygonalGeometry = misc::vxAutoPointer<mkdPolygonalGeometry>;

/// Reads what may be left out.
float GetShare(const TiXmlElement& element, const char* attribute)
{
    return GetText(element, attribute).empty() ? 0 : GetNumber<float>(element, attribute);
}

const GeometryKind& ReadKind(const TiXmlElement& element, const misc::vxstring& name)
{
    misc::vxstring word = GetText(element, "objtype");
    // An element without a type gets one guessed from its name and file. The guess is looked up
    // like a written word, so an unknown one throws in the same way.
    if (word.empty())
        word = GuessGeometryKind(name, misc::ToLowerCopy(GetText(element, "geo")));
    const GeometryKind* const kind = FindGeometryKind(word);
    if (kind == nullptr)
        throw vxRovanMachDefSemanticException(codes::UnknownObjectType, word);
    return *kind;
}

/// The colour of the file counts. Without one it is that of the definition, which is then written into the file.
void UseFileColors(mmedia::vxAppearance& appearance, cadcam::vxSTLColorInfo& colors)
{
    if (!colors.hasColor)
        TakeColors(colors, appearance);
    ApplyFileColors(appearance, colors);
}

} // namespace

misc::vxAutoPointer<mkdGeometry> GeometryReader::Read(const TiXmlElement& element)
{
    const misc::vxstring name = GetText(element, "name");
    const GeometryKind& kind = ReadKind(element, name);
    switch (kind.type)
    {
    case mkdObjectType::HeldTool:
        // A tool gets its surface without the colour in "clr". It isn't put into m_parts either,
        // so Finish passes it by.
        return ReadTool(element,
                        name,
                        ReadSurface(element),
                        m_definition.GetUnits(),
                        m_definition.GetVersion(),
                        m_options.loadMeshes);
    case mkdObjectType::ToolpathGeometry:
        return ReadToolpath(element, name, kind);
    default:
        return ReadPart(element, name, kind);
    }
}

misc::vxAutoPointer<mkdGeometry> GeometryReader::ReadToolpath(const TiXmlElement& element, const misc::vxstring& name,
                                                              const GeometryKind& kind)
{
    const misc::vxstring file = ReadFileName(element, kind).GetFullPath();
    const auto toolpath = misc::MakeAutoPointer<mkdToolpathGeometry>(name, file, m_definition.GetUnits());
    // Toolpaths get their final look at once, since Finish doesn't see them.
    toolpath->SetAppearance(ReadAppearance(element));
    return toolpath;
}

misc::vxAutoPointer<mkdGeometry> GeometryReader::ReadPart(const TiXmlElement& element, const misc::vxstring& name,
                                                          const GeometryKind& kind)
{
    misc::vxFileName fileName = ReadFileName(element, kind);
    const MeshLoader::File* meshFile = nullptr;
    MeshLoader::Mesh mesh;
    // Stocks may lie in files that only material removal can read. Where such a file is missing, there may be a mesh.
    const bool isStockFile = kind.keepsItsFile && misc::ToLowerCopy(fileName.GetExtension()) == u"wp";
    // False in one case: a stock whose "wp" file exists. The part then keeps that file name and
    // gets no mesh at all. If "raw.wp" is missing, "raw.stl" is looked for instead. Other parts go
    // the usual way, whether their file exists or not.
    const bool hasMesh = !isStockFile || !misc::FileExists(fileName.GetFullPath());
    if (hasMesh)
    {
        if (isStockFile)
            fileName.SetExtension(u"stl");
        meshFile = m_options.loadMeshes ? FindMesh(kind.type, fileName) : nullptr;
        // A part whose file is missing or not to be loaded gets an empty mesh rather than none, so
        // its triangles can still be counted.
        mesh = meshFile != nullptr ? meshFile->mesh : m_meshes.MakeEmptyMesh();
    }
    PolygonalGeometry part = MakePart(
        kind.type, name, mesh, fileName.GetFullPath(), GetText(element, "associatedheadname"), m_definition.GetUnits());
    // The part is noted with a bare pointer to its mesh file, so m_meshes has to keep the file at
    // its address until Finish. A mesh is expected when loading is on and no material removal file
    // takes its place.
    m_parts.push_back({part, ReadAppearance(element), hasMesh && m_options.loadMeshes, meshFile});
    return part;
}

misc::vxFileName GeometryReader::ReadFileName(const TiXmlElement& element, const GeometryKind& kind)
{
    const misc::vxstring text = GetText(element, "geo");
    if (text.empty())
        return {};
    misc::vxFileName file(text, false);
    // For parts of the setup the mesh folder replaces the one in the text, even an absolute one:
    // "C:/old/vise.stl" is looked for as "vise.stl" in the mesh folder. Otherwise a relative path
    // starts at m_folder, and an absolute one stays as it is.
    if (kind.belongsToSetup && !m_options.meshFolder.empty())
        file.SetFolder(MakeAbsolute(m_options.meshFolder));
    else if (!misc::IsAbsolutePath(text))
        file.PrependFolder(m_folder);
    // Noted as the definition names it, whether or not it exists. If ReadPart or FindMesh later
    // turns to another file, that doesn't change this entry.
    m_definition.AddReferencedFile(file);
    return file;
}

misc::vxFileName GeometryReader::ReadReflectionFileName(const TiXmlElement& element)
{
    const misc::vxstring text = GetText(element, "reflectivityBitmapFileName");
    if (text.empty())
        return {};
    const misc::vxFileName bitmap(MakeAbsolute(text, m_folder), false);
    m_definition.AddReferencedFile(bitmap);
    // A reflection can consist of six images beside the named one, one for each side of a cube.
    // These are noted if they exist, the named one in either case.
    for (const char16_t* const face : {u"posx", u"posy", u"posz", u"negx", u"negy", u"negz"})
    {
        const misc::vxFileName file(bitmap.GetFolder() + face + u".bmp", false);
        if (misc::FileExists(file.GetFullPath()))
            m_definition.AddReferencedFile(file);
    }
    return bitmap;
}

mmedia::vxAppearance GeometryReader::ReadAppearance(const TiXmlElement& element)
{
    mmedia::vxAppearance appearance = ReadSurface(element);
    appearance.SetColor(GetColor(element, "clr"));
    return appearance;
}

mmedia::vxAppearance GeometryReader::ReadSurface(const TiXmlElement& element)
{
    mmedia::vxAppearance appearance;
    appearance.SetTransparency(GetShare(element, "alpha"));
    appearance.SetReflectivity(GetShare(element, "reflectivity"));
    appearance.SetReflectivityBitmapFileName(ReadReflectionFileName(element));
    return appearance;
}

const MeshLoader::File* GeometryReader::FindMesh(mkdObjectType type, const misc::vxFileName& file)
{
    // Find may come back with nothing. The second name is tried just then, so a file under the
    // usual name wins when both are there.
    std::optional<misc::vxstring> path = m_meshes.Find(file.GetFullPath());
    // Older machines call it by its German name.
    if (!path && type == mkdObjectType::WorkPiece && misc::ToLowerCopy(file.GetFileName()) == u"workpiece.stl")
        path = m_meshes.Find(file.GetFolder() + u"werkstueck.stl");
    // A path that was found can still lead to a file without content. Such a file isn't added to
    // the meshes, and the caller gets null as for a missing one.
    return path && !m_stream.IsMissingOrEmpty(*path) ? &m_meshes.Add(*path) : nullptr;
}

void GeometryReader::Finish()
{
    for (const Part& part : m_parts)
    {
        ApplyLook(part);
        // The order of the tests matters: a part with a material removal file has no mesh to ask,
        // and needsMesh is false for it.
        if (part.needsMesh && part.geometry->GetMesh()->GetNumberOfTriangles() == 0)
            NoteWithoutMesh(part);
    }
}

void GeometryReader::ApplyLook(const Part& part) const
{
    mmedia::vxAppearance appearance = part.appearance;
    std::optional<cadcam::vxSTLColorInfo> colors;
    // A copy, because UseFileColors may write into it. Parts that share a file must not get each
    // other's colours.
    if (part.file != nullptr)
        colors = part.file->colors;
    // Without colours from a file an empty set is created in place, which then takes those of the
    // definition. With the option off, the file's colours are still handed on below, but the look
    // stays that of the definition.
    if (m_options.useSTLColors)
        UseFileColors(appearance, colors ? *colors : colors.emplace());
    // Has to follow UseFileColors, which may just have filled the colours in.
    part.geometry->SetSTLColors(colors);
    part.geometry->SetAppearance(appearance);
    part.geometry->SetInitialAppearance(appearance);
}

void GeometryReader::NoteWithoutMesh(const Part& part)
{
    m_withoutMesh.push_back(part.geometry->GetName());
    const misc::vxstring& path = part.geometry->GetGeometryFileName();
    // The last argument tells whether a file was found at all. FindMesh gives null for a missing
    // file and for an empty one, so the path is looked up again to tell them apart.
    const misc::vxstring text = DescribeMissingMesh(*part.geometry, part.file != nullptr || m_meshes.Find(path));
    // A part of the setup without a file name causes no warning, though it is still listed and can
    // be logged. A part of the machine itself is warned about even then.
    if (!path.empty() || !GetGeometryKind(part.geometry->GetType()).belongsToSetup)
        m_warnings.push_back(text);
    // Each path is logged once, while warnings may repeat: two parts with the same missing "a.stl"
    // give two warnings and one line in the log. Parts without a path share the empty one, so the
    // first of them is logged.
    if (m_loggedPaths.insert(path).second)
        WriteToLog(text);
}

} // namespace rovan
