#include <rovan/machine/v2xml/ObjectElementWriter.h>

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTailStock.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/axiselement.h>
#include <rovan/machine/v2xml/geometrykinds.h>
#include <rovan/machine/v2xml/transformelement.h>

#include <misc/files/filesystem.h>

#include <tinyxml.h>

namespace rovan
{
namespace
{

/// A file of a bare name would be looked for in whatever folder the process is in.
bool IsThere(const misc::vxstring& path)
{
    return !misc::vxFileName(path, false).GetFolder().empty() && misc::FileExists(path);
}

bool HasTriangles(const mkdPolygonalGeometry& part)
{
    return part.GetMesh() && part.GetMesh()->GetNumberOfTriangles() > 0;
}

[[noreturn]] void Refuse(const char16_t* kind)
{
    throw misc::vxException(0, misc::vxstring(u"Objects of the type \"") + kind + u"\" can't be written yet.");
}

} // namespace

void ObjectElementWriter::Write(const std::vector<vxRovanMachDef::Placed>& objects)
{
    for (const auto& [object, parent] : objects)
    {
        m_parent = parent ? m_elements.at(parent.Get()) : &m_root;
        std::as_const(*object).AcceptVisitor(*this);
    }
}

TiXmlElement& ObjectElementWriter::AddElement(const char* name, const char* nameAttribute,
                                              const mkdKinematicObject& object)
{
    TiXmlElement& element = *m_parent->InsertEndChild(TiXmlElement(name))->ToElement();
    m_elements[&object] = &element;
    SetText(element, nameAttribute, object.GetName());
    return element;
}

void ObjectElementWriter::Visit(const mkdTranslationalAxis& axis)
{
    WriteAxis(AddElement("axis", "id", axis), axis);
}

void ObjectElementWriter::Visit(const mkdRotationalAxis& axis)
{
    WriteAxis(AddElement("axis", "id", axis), axis);
}

void ObjectElementWriter::Visit(const mkdCoordinateTransform& transform)
{
    WriteTransform(AddElement("transform", "id", transform), transform);
}

void ObjectElementWriter::Visit(const mkdMountAdapter& adapter)
{
    WriteTransform(AddElement("transform", "id", adapter), adapter);
}

void ObjectElementWriter::Visit(const mkdRevolvingSet& set)
{
    WriteRevolvingSet(AddElement("revolving_set", "id", set), set);
}

void ObjectElementWriter::Visit(const mkdPolygonalGeometry& geometry)
{
    WritePart(geometry);
}

void ObjectElementWriter::Visit(const mkdWorkPiece& workPiece)
{
    WritePart(workPiece);
}

void ObjectElementWriter::Visit(const mkdFixture& fixture)
{
    WritePart(fixture);
}

void ObjectElementWriter::Visit(const mkdTailStock& tailStock)
{
    WritePart(tailStock);
}

void ObjectElementWriter::Visit(const mkdStockGeometry& stock)
{
    WritePart(stock);
}

void ObjectElementWriter::Visit(const mkdInitialStock& stock)
{
    WritePart(stock);
}

void ObjectElementWriter::Visit(const mkdToolpathGeometry& toolpath)
{
    const misc::vxstring& path = toolpath.GetGeometryFileName();
    WriteGeometry(toolpath, IsThere(path) ? m_files.AddCopy(path) : misc::vxFileName(path, false).GetFileName());
}

void ObjectElementWriter::Visit(const mkdHeldTool& /*tool*/)
{
    Refuse(u"tool");
}

void ObjectElementWriter::Visit(const mkdWireEDMHead& /*head*/)
{
    Refuse(u"wireedmhead");
}

void ObjectElementWriter::WritePart(const mkdPolygonalGeometry& part)
{
    const misc::vxstring& path = part.GetGeometryFileName();
    const bool keepsItsFile = GetGeometryKind(part.GetType()).keepsItsFile || !HasTriangles(part);
    if (keepsItsFile && IsThere(path))
        WriteGeometry(part, m_files.AddCopy(path));
    else if (HasTriangles(part))
        WriteGeometry(part, m_files.AddMesh(part));
    else
        WriteGeometry(part, misc::vxFileName(path, false).GetFileName());
}

void ObjectElementWriter::WriteGeometry(const mkdGeometry& geometry, const misc::vxstring& fileName)
{
    TiXmlElement& element = AddElement("geometry", "name", geometry);
    const mmedia::vxAppearance& appearance = geometry.GetInitialAppearance();
    const misc::vxColor& color = appearance.GetColor();
    const misc::vxFileName& bitmap = appearance.GetReflection().GetBitmapFileName();
    const bool hasBitmap = IsThere(bitmap.GetFullPath());

    SetText(element, "geo", fileName);
    SetNumber(element, "clrr", color.GetRed(), PlaceDecimals);
    SetNumber(element, "clrg", color.GetGreen(), PlaceDecimals);
    SetNumber(element, "clrb", color.GetBlue(), PlaceDecimals);
    SetNumber(element, "alpha", appearance.GetTransparency(), ShareDecimals);
    SetNumber(element, "reflectivity", appearance.GetReflection().GetIntensity(), ShareDecimals);
    SetText(element, "reflectivityBitmapFileName",
            hasBitmap ? m_files.AddCopy(bitmap.GetFullPath()) : bitmap.GetFileName());
    SetText(element, "objtype", GetGeometryKind(geometry.GetType()).word);
}

} // namespace rovan
