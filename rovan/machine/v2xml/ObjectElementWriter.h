#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/v2xml/SavedFiles.h>

class TiXmlElement;

namespace rovan
{

/// Writes the elements of objects into those of their parents.
class ObjectElementWriter final : private mkdKOConstVisitor
{
public:
    /// @param root of objects without a parent. Both must live as long as this object.
    ObjectElementWriter(TiXmlElement& root, SavedFiles& files) noexcept : m_root(root), m_files(files) {}

    /// @param objects each after its parent
    /// @throws misc::vxException with code 0 for a chain of objects so long that no reader would take it
    void Write(const std::vector<vxRovanMachDef::Placed>& objects);

private:
    void Visit(const mkdMountAdapter& adapter) override;
    void Visit(const mkdWireEDMHead& head) override;
    void Visit(const mkdInitialStock& stock) override;
    void Visit(const mkdTailStock& tailStock) override;
    void Visit(const mkdStockGeometry& stock) override;
    void Visit(const mkdFixture& fixture) override;
    void Visit(const mkdWorkPiece& workPiece) override;
    void Visit(const mkdTranslationalAxis& axis) override;
    void Visit(const mkdRotationalAxis& axis) override;
    void Visit(const mkdRevolvingSet& set) override;
    void Visit(const mkdCoordinateTransform& transform) override;
    void Visit(const mkdHeldTool& tool) override;
    void Visit(const mkdToolpathGeometry& toolpath) override;
    void Visit(const mkdPolygonalGeometry& geometry) override;

    TiXmlElement& AddElement(const char* name, const char* nameAttribute, const mkdKinematicObject& object);
    TiXmlElement& WritePart(const mkdPolygonalGeometry& part);
    TiXmlElement& WriteGeometry(const mkdGeometry& geometry, const misc::vxstring& fileName);

    /// All but the colour.
    void WriteSurface(TiXmlElement& element, const mmedia::vxAppearance& appearance);

    /// Returns the name by which the document finds the file, if there is one.
    [[nodiscard]] misc::vxstring SaveFile(const misc::vxstring& path);

    TiXmlElement& m_root;
    SavedFiles& m_files;
    TiXmlElement* m_parent = nullptr;
    std::map<const mkdKinematicObject*, TiXmlElement*> m_elements;
};

} // namespace rovan
