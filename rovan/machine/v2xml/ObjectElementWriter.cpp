/*
 * Writes the objects of a machine as XML elements and hands their files to m_files. Write visits
 * each object, and the Visit method for its type picks the element's name and attributes.
 * AddElement hangs the element below that of the parent and remembers it for the children, so
 * parents must come before what they carry. Geometries also go through WritePart or SaveFile,
 * which decide whether a file is copied, a mesh is written out, or just a name is kept.
 */
#include <rovan/machine/v2xml/ObjectElementWriter.h>

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTailStock.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/axiselement.h>
#include <rovan/machine/v2xml/geometrykinds.h>
#include <rovan/machine/v2xml/toolelement.h>
#include <rovan/machine/v2xml/transformelement.h>

#include <cadcam/stl/binarystl.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/xml/xmlfile.h>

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

/// Whether the file carries a colour that the part has no more. It would count when the machine is read.
bool HasOldColors(const mkdPolygonalGeometry& part)
{
    // Without a colour in the part there is nothing to compare, and the file isn't opened.
    if (!part.GetSTLColors() || !part.GetSTLColors()->hasColor)
        return false;
    std::string header(cadcam::STLHeaderSize, ' ');
    std::size_t size = header.size();
    misc::vxStdInputStream(part.GetGeometryFileName()).Read(header.data(), size);
    const cadcam::vxSTLColorInfo colors = cadcam::ParseSTLHeader(header);
    return colors.hasColor && colors.color != part.GetSTLColors()->color;
}

/// Files of material removal can't be replaced by a mesh.
bool HasGoodFile(const mkdPolygonalGeometry& part)
{
    const misc::vxstring& path = part.GetGeometryFileName();
    // The extension is compared in lower case, so "WP" counts as well. Such a file only has to
    // exist, while a mesh file must also match the part in shape and colour.
    const bool isMesh = misc::ToLowerCopy(misc::vxFileName(path, false).GetExtension()) != u"wp";
    // IsThere comes first, so HasOldColors opens only a file that exists.
    return IsThere(path) && !(isMesh && (part.IsFileOutdated() || HasOldColors(part)));
}

// Counts all nodes above, the document included: its root element has depth 1.
std::size_t GetDepth(const TiXmlElement& element)
{
    std::size_t depth = 0;
    for (const TiXmlNode* node = element.Parent(); node != nullptr; node = node->Parent())
        ++depth;
    return depth;
}

} // namespace

void ObjectElementWriter::Write(const std::vector<vxRovanMachDef::Placed>& objects)
{
    for (const auto& [object, parent] : objects)
    {
        // at() throws for a parent that hasn't been written yet, instead of placing the object
        // wrongly.
        m_parent = parent ? m_elements.at(parent.Get()) : &m_root;
        std::as_const(*object).AcceptVisitor(*this);
    }
}

TiXmlElement& ObjectElementWriter::AddElement(const char* name, const char* nameAttribute,
                                              const mkdKinematicObject& object)
{
    // Checked before anything is inserted, so the object that is too deep leaves no element
    // behind.
    if (GetDepth(*m_parent) >= misc::DeepestXmlElement)
        throw misc::vxException(0,
                                u"The machine can't be saved: too many objects stand above \"" + object.GetName() +
                                    u"\", one on the other.");
    // TinyXML inserts a copy of what it is given, so the element to fill in is the returned one
    // and not the argument.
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

// An adapter shares the element name of a plain transform, so the name alone doesn't tell them
// apart.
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

void ObjectElementWriter::Visit(const mkdWireEDMHead& head)
{
    // The head is a part like others with one more attribute, which is added to the element that
    // WritePart returns.
    SetText(WritePart(head), "associatedheadname", head.GetAssociatedHeadName());
}

// A toolpath isn't polygonal, so there is no mesh that could take the place of its file.
void ObjectElementWriter::Visit(const mkdToolpathGeometry& toolpath)
{
    WriteGeometry(toolpath, SaveFile(toolpath.GetGeometryFileName()));
}

// Doesn't use WriteGeometry, since a tool has no single colour: "clr" is left out, the surface is
// that of the holder, and WritePartColors adds the colours of the parts.
void ObjectElementWriter::Visit(const mkdHeldTool& tool)
{
    TiXmlElement& element = AddElement("geometry", "name", tool);
    SetText(element, "geo", SaveFile(tool.GetGeometryFileName()));
    WriteSurface(element, tool.GetHolderPartInitialAppearance());
    SetText(element, "objtype", GetGeometryKind(tool.GetType()).word);
    WritePartColors(element, tool);
}

TiXmlElement& ObjectElementWriter::WritePart(const mkdPolygonalGeometry& part)
{
    const misc::vxstring& path = part.GetGeometryFileName();
    const bool keepsItsFile = GetGeometryKind(part.GetType()).keepsItsFile || !HasTriangles(part);
    // A part without triangles can only refer to its file. One with triangles keeps the file if
    // its kind does so and the file is still good; otherwise the mesh is written out, so changes
    // to the shape aren't lost.
    const bool hasOnlyItsMesh = HasTriangles(part) && !(keepsItsFile && HasGoodFile(part));
    return WriteGeometry(part, hasOnlyItsMesh ? m_files.AddMesh(part) : SaveFile(path));
}

TiXmlElement& ObjectElementWriter::WriteGeometry(const mkdGeometry& geometry, const misc::vxstring& fileName)
{
    TiXmlElement& element = AddElement("geometry", "name", geometry);
    const mmedia::vxAppearance& appearance = geometry.GetInitialAppearance();
    SetText(element, "geo", fileName);
    SetColor(element, "clr", appearance.GetColor());
    WriteSurface(element, appearance);
    SetText(element, "objtype", GetGeometryKind(geometry.GetType()).word);
    return element;
}

void ObjectElementWriter::WriteSurface(TiXmlElement& element, const mmedia::vxAppearance& appearance)
{
    const mmedia::vxAppearanceTexture& reflection = appearance.GetReflection();
    SetNumber(element, "alpha", appearance.GetTransparency(), ShareDecimals);
    SetNumber(element, "reflectivity", reflection.GetIntensity(), ShareDecimals);
    // The bitmap goes the same way as a geometry's file, so it is saved along with the machine.
    SetText(element, "reflectivityBitmapFileName", SaveFile(reflection.GetBitmapFileName().GetFullPath()));
}

misc::vxstring ObjectElementWriter::SaveFile(const misc::vxstring& path)
{
    // For a missing file the name stays without its folder, so the element still tells which file
    // it was. A bare name is never copied, since IsThere refuses it, and comes out unchanged.
    return IsThere(path) ? m_files.AddCopy(path) : misc::vxFileName(path, false).GetFileName();
}

} // namespace rovan
