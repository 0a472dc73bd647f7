#pragma once

#include <rovan/machine/v2xml/GeometryReader.h>

#include <post/vxGenericPostDef.h>

class TiXmlDocument;

namespace rovan
{

/// False for a document of another kind. An empty machine is one, too.
[[nodiscard]] bool HoldsMachine(const TiXmlDocument& document);

/// The version of the document's format. Nothing without machine data, so for a file of another kind, too.
/// @throws misc::vxException NoNumberInText for one that is no number
[[nodiscard]] std::optional<float> ReadVersion(const TiXmlDocument& document);

/// A new machine with what the document says of it as a whole.
/// @throws vxRovanMachDefSemanticException 70 for a machine without units, 180 for unknown ones
[[nodiscard]] misc::vxAutoPointer<vxRovanMachDef> ReadMachineData(const TiXmlDocument& document,
                                                                  const vxV2XMLReader::Options& options);

/// Adds to a machine what its document holds beside that: objects, collision groups, magazines and scripts.
class MachineDocumentReader
{
public:
    /// All must live as long as this object.
    /// @param file the document's full path, from which other files are looked for
    MachineDocumentReader(vxIMachineStream& stream, const misc::vxFileName& file, const vxV2XMLReader::Options& options,
                          vxRovanMachDef& definition);

    /// @param progress may be null
    void Read(const TiXmlDocument& document, vxIProgressHandlerBase* progress);

    [[nodiscard]] const std::vector<misc::vxstring>& GetAxesOutsideLimits() const noexcept { return m_axesOutside; }
    [[nodiscard]] const std::vector<misc::vxstring>& GetObjectsWithoutMesh() const noexcept
    {
        return m_geometries.GetObjectsWithoutMesh();
    }
    /// See vxV2XMLReader::GetWarnings.
    [[nodiscard]] std::vector<misc::vxstring> GetWarnings() const;

private:
    using Object = vxRovanMachDef::Object;

    /// Where new objects are added.
    struct Place
    {
        Object parent; ///< null for the top of the tree
        misc::vxstring treeName;
    };

    void ReadSection(const TiXmlElement& element);
    void ReadViewTransforms(const TiXmlElement& machineData);
    void ReadMagazine(const TiXmlElement& element);
    void ReadPreprocessor(const TiXmlElement& element);
    void ReadCollisionCheck(const TiXmlElement& element);
    void ReadPostDefinitions(const TiXmlElement& element);

    /// An object and those in its element. An element that stands for no object is skipped.
    void ReadObject(const TiXmlElement& element, const Place& place);
    void ReadNestedObjects(const TiXmlElement& element, const Place& place);
    [[nodiscard]] Object MakeKinematicObject(const TiXmlElement& element, const misc::vxstring& treeName);
    void WarnOfDecimalComma(const TiXmlElement& element);
    void WarnOfMatrix(const TiXmlElement& element, const misc::vxstring& name);
    [[nodiscard]] misc::vxstring FindFault(const misc::vxstring& collisionObject, const vxCollisionGroup& side) const;
    [[nodiscard]] Object MakeAxis(const TiXmlElement& element, const misc::vxstring& name);

    vxIMachineStream& m_stream;
    misc::vxFileName m_file;
    const vxV2XMLReader::Options& m_options;
    vxRovanMachDef& m_definition;
    MeshLoader m_meshes;
    GeometryReader m_geometries;
    vxRovanMachDef::CollisionGroups m_collisionGroups; ///< not yet checked
    std::vector<vxGenericPostDef> m_postDefinitions;
    std::vector<misc::vxstring> m_axesOutside;
    bool m_hasDecimalComma = false;
    std::vector<misc::vxstring> m_warnings; ///< of what moves otherwise than the user thinks
};

} // namespace rovan
