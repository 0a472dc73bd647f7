#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/v2xml/MeshLoader.h>
#include <rovan/machine/v2xml/geometrykinds.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <set>

class TiXmlElement;

namespace rovan
{

/// Makes the geometries of a machine from their elements. Their looks depend on the colours in the mesh files, so they
/// come last.
class GeometryReader
{
public:
    using Options = vxV2XMLReader::Options;

    /// All must live as long as this object.
    /// @param folder of the machine's file
    GeometryReader(vxIMachineStream& stream, const Options& options, misc::vxstring folder, MeshLoader& meshes,
                   vxRovanMachDef& definition)
        : m_stream(stream), m_options(options), m_folder(std::move(folder)), m_meshes(meshes), m_definition(definition)
    {
    }

    /// Notes in the definition which files the object needs, but doesn't add the object.
    /// @throws vxRovanMachDefSemanticException 181 for an unknown type of object
    [[nodiscard]] misc::vxAutoPointer<mkdGeometry> Read(const TiXmlElement& element);

    /// To be called when the meshes are there.
    void Finish();

    /// Those whose files are missing or hold no triangles, in the order of the machine's file.
    [[nodiscard]] const std::vector<misc::vxstring>& GetObjectsWithoutMesh() const noexcept { return m_withoutMesh; }
    /// What the user should know of them. Parts of the job may come without a file.
    [[nodiscard]] const std::vector<misc::vxstring>& GetWarnings() const noexcept { return m_warnings; }

private:
    struct Part
    {
        misc::vxAutoPointer<mkdPolygonalGeometry> geometry;
        mmedia::vxAppearance appearance;
        bool needsMesh;
        const MeshLoader::File* file; ///< null when none was read
    };

    [[nodiscard]] misc::vxFileName ReadFileName(const TiXmlElement& element, const GeometryKind& kind);
    [[nodiscard]] misc::vxFileName ReadReflectionFileName(const TiXmlElement& element);

    /// All but the colour.
    [[nodiscard]] mmedia::vxAppearance ReadSurface(const TiXmlElement& element);
    [[nodiscard]] mmedia::vxAppearance ReadAppearance(const TiXmlElement& element);

    [[nodiscard]] misc::vxAutoPointer<mkdGeometry> ReadToolpath(const TiXmlElement& element, const misc::vxstring& name,
                                                                const GeometryKind& kind);
    [[nodiscard]] misc::vxAutoPointer<mkdGeometry> ReadPart(const TiXmlElement& element, const misc::vxstring& name,
                                                            const GeometryKind& kind);
    /// Null when there is none.
    [[nodiscard]] const MeshLoader::File* FindMesh(mkdObjectType type, const misc::vxFileName& file);
    void ApplyLook(const Part& part) const;
    void NoteWithoutMesh(const Part& part);

    vxIMachineStream& m_stream;
    const Options& m_options;
    misc::vxstring m_folder;
    MeshLoader& m_meshes;
    vxRovanMachDef& m_definition;
    std::vector<Part> m_parts;
    std::vector<misc::vxstring> m_withoutMesh;
    std::vector<misc::vxstring> m_warnings;
    std::set<misc::vxstring> m_loggedPaths;
};

} // namespace rovan
