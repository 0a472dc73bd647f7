/*
 * Turns the parsed XML of a machine into a vxRovanMachDef. ReadMachineData comes first, since the
 * reader takes units and version from the definition that it makes. Read then goes through the
 * sections, adds objects as it meets them, and holds back post definitions, collision groups and
 * mesh files until the walk is over, because these depend on what the whole document holds.
 * Warnings gather in members on the way, and GetWarnings adds those that need the finished tree.
 * Errors leave as exceptions, so a failed Read leaves the definition filled in part.
 */
#include <rovan/machine/v2xml/MachineDocumentReader.h>

#include <rovan/errors/machdeflocale.h>
#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/query/kinds.h>
#include <rovan/machine/query/walks.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/axiselement.h>
#include <rovan/machine/v2xml/matrixattribute.h>
#include <rovan/machine/v2xml/missingstocks.h>
#include <rovan/machine/v2xml/namelist.h>
#include <rovan/machine/v2xml/paths.h>
#include <rovan/machine/v2xml/postsettingselement.h>
#include <rovan/machine/v2xml/sections.h>
#include <rovan/machine/v2xml/transformelement.h>
#include <rovan/machine/v2xml/vxPostDefXMLReader.h>
#include <rovan/messages/errortext.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <iterator>
#include <string_view>
#include <tinyxml.h>

namespace rovan
{
namespace
{

using Units = vxRovanMachDef::Units;

// Both names lead to GeometryReader. ReadNestedObjects passes over a "base", however, so one is
// read only where ReadSection or ReadMagazine hands it on.
bool IsGeometry(const TiXmlElement& element)
{
    return IsNamed(element, "geometry") || IsNamed(element, "base");
}

// MakeKinematicObject tells these three apart and takes whatever is neither axis nor transform for
// a revolving set. A further name here needs a branch there.
bool IsKinematic(const TiXmlElement& element)
{
    return IsNamed(element, "axis") || IsNamed(element, "transform") || IsNamed(element, "revolving_set");
}

/// Tells in the history of each error to which element it belongs.
template <class Action>
void Within(const TiXmlElement& element, Action action)
{
    try
    {
        action();
    }
    catch (misc::vxException& error)
    {
        // Only geometries are named by "name". The others that come through here, post settings
        // among them, are looked up by "id".
        const misc::vxstring name = GetText(element, IsGeometry(element) ? "name" : "id");
        error.AddToHistory(
            {{0,
              u"<" + misc::vxstring(element.Value()) + u"> \"" + name + u"\", line " + misc::ToString(element.Row())}});
        // Throws the same object on, so its type and code stay as they were and the line just
        // added travels with it.
        throw;
    }
}

[[noreturn]] void ThrowMissing(const misc::vxstring& node, const misc::vxstring& id, std::uint32_t errorCode)
{
    throw vxRovanMachDefSemanticException(node, id, errorCode, GetErrorText(*GetMachDefLocale(), errorCode));
}

// What the file says goes before the default. The default only fills in for an empty text: "mm"
// throws even where default units are given.
Units ReadUnits(const TiXmlElement& machineData, const std::optional<Units>& defaultUnits)
{
    const misc::vxstring text = GetText(machineData, "units");
    if (text == u"metric")
        return Units::Metric;
    if (text == u"inch")
        return Units::Inch;
    if (!text.empty())
        throw vxRovanMachDefSemanticException(codes::UnknownUnits, text);
    if (!defaultUnits)
        ThrowMissing(u"machine_data", u"machine_data", codes::NoUnits);
    return *defaultUnits;
}

// Takes the names as they stand. Whether such objects exist can't be told yet, since they may come
// further down in the document; FindFault looks at that later.
vxCollisionGroup ReadCollisionSide(const TiXmlElement& element, const char* attribute)
{
    vxCollisionGroup side;
    for (const misc::vxstring& name : SplitNames(GetText(element, attribute)))
        side.AddName(name);
    return side;
}

// Both ends count: "A, B" cut at its comma alone leaves " B", which matches no object named "B".
// This only chooses the hint in the warning.
bool HasBlankAtEnd(std::u16string_view name) noexcept
{
    return name.starts_with(u' ') || name.ends_with(u' ');
}

/// The full path, beside the machine. Only where there is no such script, a relative folder may be one below that in
/// which the process is.
misc::vxstring FindScript(const misc::vxstring& name, const misc::vxstring& machineFolder)
{
    const misc::vxstring path = MakeAbsolute(name, machineFolder);
    const misc::vxstring other = MakeAbsolute(name);
    // A bare name never falls back to the process's folder, so a script of the same name that
    // happens to lie there isn't taken. If neither file exists, the path beside the machine is
    // returned, and that is the one the error shows.
    const bool hasFolder = !misc::vxFileName(name, false).GetFolder().empty();
    return hasFolder && !misc::FileExists(path) && misc::FileExists(other) ? other : path;
}

} // namespace

// Looks at the top level only, and the first known name settles it. A document with nothing but
// post definitions there is no machine.
bool HoldsMachine(const TiXmlDocument& document)
{
    for (const TiXmlElement* element = document.FirstChildElement(); element != nullptr;
         element = element->NextSiblingElement())
    {
        if (IsGeometry(*element) || IsKinematic(*element))
            return true;
        for (const char* const name : {"machine_definition", "machine_data", "magazine", "collcheck", "preprocessor"})
            if (IsNamed(*element, name))
                return true;
    }
    return false;
}

std::optional<float> ReadVersion(const TiXmlDocument& document)
{
    const TiXmlElement* const data = FindMachineData(document);
    if (data == nullptr)
        return std::nullopt;
    // An element without a version counts as format 1, unlike a document without machine data,
    // which has no version at all.
    constexpr float FirstVersion = 1;
    return GetText(*data, "version").empty() ? FirstVersion : GetNumber<float>(*data, "version");
}

misc::vxAutoPointer<vxRovanMachDef> ReadMachineData(const TiXmlDocument& document,
                                                    const vxV2XMLReader::Options& options)
{
    // Metric is only a start. Without machine data it stays, and neither the default units nor the
    // error for missing ones come into play.
    auto definition = misc::MakeAutoPointer<vxRovanMachDef>(Units::Metric, options.listens);
    if (const TiXmlElement* const data = FindMachineData(document))
    {
        definition->SetName(GetText(*data, "name"));
        definition->SetControllerName(GetText(*data, "controller"));
        // ReadVersion has a value here, since it makes the same search that has just found the
        // element. It still throws for a text that is no number.
        definition->SetVersion(*ReadVersion(document));
        definition->SetUnits(ReadUnits(*data, options.defaultUnits), true);
    }
    return definition;
}

// The mesh loader copies the units now, so the definition must have its final ones before. The
// geometry reader keeps a reference to the loader, which is why m_meshes is declared, and so
// built, ahead of m_geometries.
MachineDocumentReader::MachineDocumentReader(vxIMachineStream& stream, const misc::vxFileName& file,
                                             const vxV2XMLReader::Options& options, vxRovanMachDef& definition)
    : m_stream(stream),
      m_file(file),
      m_options(options),
      m_definition(definition),
      m_meshes(stream, definition.GetUnits()),
      m_geometries(stream, options, file.GetFolder(), m_meshes, definition)
{
}

void MachineDocumentReader::Read(const TiXmlDocument& document, vxIProgressHandlerBase* progress)
{
    const auto read = [this](const TiXmlElement& element)
    {
        ReadSection(element);
        return true;
    };
    ForEachSection(document, read);
    // The list is moved out, so a reader serves for one document only.
    m_definition.SetPostDefinitions(std::move(m_postDefinitions));
    // Stocks come after all sections, when it is known which are missing, and before ReadAll,
    // since they are given the loader as well.
    if (m_options.createMissingStocks)
        AddMissingStocks(m_definition, m_meshes);
    for (const auto& [id, group] : m_collisionGroups) // they may name the stocks
        m_definition.AddCollisionGroup(id, group.firstSide, group.secondSide, m_options.keepUnknownCollisionNames);
    // The files are read when every section has named its own. Finish needs the colours found in
    // them, so it can't run earlier, and it doesn't run at all when ReadAll throws.
    m_meshes.ReadAll(progress);
    m_geometries.Finish();
}

// Judges the collision groups anew at each call, against the tree as it then is. Before Read there
// are no groups, and the list lacks all that Read would find.
std::vector<misc::vxstring> MachineDocumentReader::GetWarnings() const
{
    std::vector<misc::vxstring> warnings = m_warnings;
    std::ranges::copy(m_geometries.GetWarnings(), std::back_inserter(warnings));
    for (const auto& [id, group] : m_collisionGroups)
        for (const vxCollisionGroup* const side : {&group.firstSide, &group.secondSide})
        {
            const misc::vxstring check = u"The collision check \"" + id + u"\" ";
            if (side->GetNames().empty())
                warnings.push_back(check + u"finds nothing, since one of its groups is empty.");
            // An empty fault means that the name is fine. A name used in several checks is
            // reported for each of them.
            for (const misc::vxstring& name : side->GetNames())
                if (const misc::vxstring fault = FindFault(name, *side); !fault.empty())
                    warnings.push_back(check + u"names \"" + name + u"\", which " + fault);
        }
    return warnings;
}

/// Where the machine has magazines, what moves something may be a place at which a part will be mounted. What the
/// machine itself has there is only meant by its own name.
misc::vxstring MachineDocumentReader::FindFault(const misc::vxstring& collisionObject,
                                                const vxCollisionGroup& side) const
{
    if (!m_definition.ContainsObjectInTree(collisionObject, {}))
        return HasBlankAtEnd(collisionObject.View())
                   ? u"is no object of the machine. Leave out the blanks beside the commas."
                   : u"is no object of the machine.";
    const auto node = m_definition.GetObjectNode(collisionObject);
    // Other kinds can be named as they are; only a transform may turn out to have nothing that
    // could collide.
    if (!vxRovanMachDefHelper::TransformKinds.Contains(node->GetValue()->GetType()))
        return {};
    auto parts = vxRovanMachDefHelper::CollectSubtree(*node);
    std::erase_if(parts, [](const auto& object) { return !vxRovanMachDefHelper::IsSolidKind(*object); });
    // Say the transform "Holder" moves the part "Clamp". A side that names both makes "Holder" a
    // place, and so does a "Holder" that moves no solid part. A side that names "Holder" alone
    // doesn't, as the user probably expects "Clamp" to be included.
    const bool isPlace =
        parts.empty() || std::ranges::any_of(parts, [&](const auto& part) { return side.Contains(part->GetName()); });
    // Without magazines nothing can be mounted later, so even a place gets the warning.
    if (isPlace && !m_definition.GetMagazineNames().empty())
        return {};
    return u"has no shape. Name the parts that it moves.";
}

void MachineDocumentReader::ReadSection(const TiXmlElement& element)
{
    // Name, controller, version and units were read by ReadMachineData; only the view transforms
    // are left. Whatever matches no name below goes to ReadObject, which skips it if it is no
    // object.
    if (IsNamed(element, "machine_data"))
        ReadViewTransforms(element);
    else if (IsNamed(element, "collcheck"))
        ReadCollisionCheck(element);
    else if (IsNamed(element, "preprocessor"))
        ReadPreprocessor(element);
    else if (IsNamed(element, "magazine"))
        ReadMagazine(element);
    else if (IsNamed(element, "post_definition"))
        ReadPostDefinitions(element);
    else
        ReadObject(element, {});
}

void MachineDocumentReader::ReadViewTransforms(const TiXmlElement& machineData)
{
    constexpr char Name[] = "view_transform";
    for (const TiXmlElement* child = machineData.FirstChildElement(Name); child != nullptr;
         child = child->NextSiblingElement(Name))
    {
        // The version is handed to the reading of the matrix and to the search for its faults, so
        // it must be in the definition by now.
        m_definition.SetViewTransform(ReadMatrix(*child, Name, m_definition.GetVersion()));
        WarnOfMatrix(*child, Name);
    }
}

void MachineDocumentReader::WarnOfMatrix(const TiXmlElement& element, const misc::vxstring& name)
{
    // A fault in a matrix is only told to the user; it doesn't stop the reading.
    if (misc::vxstring fault = FindMatrixFault(element, name, m_definition.GetVersion()); !fault.empty())
        m_warnings.push_back(std::move(fault));
}

void MachineDocumentReader::ReadCollisionCheck(const TiXmlElement& element)
{
    if (m_options.skipCollisionChecks)
        return;
    const misc::vxstring id = GetText(element, "id");
    const CollisionGroup group{id, ReadCollisionSide(element, "group1"), ReadCollisionSide(element, "group2")};
    // Of several checks with one id the first stays: try_emplace leaves it untouched and returns
    // false for the later one. The groups wait here until Read hands them to the definition.
    if (!m_collisionGroups.try_emplace(id, group).second)
        m_warnings.push_back(u"The collision check in line " + misc::ToString(element.Row()) +
                             u" is left out, since its id \"" + id + u"\" is that of another one.");
}

void MachineDocumentReader::ReadPreprocessor(const TiXmlElement& element)
{
    const misc::vxstring instance = GetText(element, "instance");
    // The instance is checked first, so an element that lacks both is reported for its instance.
    if (instance.empty())
        ThrowMissing(u"preprocessor", u"instance", codes::NoScriptInstanceName);
    const misc::vxstring name = GetText(element, "fileName");
    if (name.empty())
        ThrowMissing(u"preprocessor", u"fileName", codes::NoScriptFileName);

    const misc::vxstring path = FindScript(name, m_file.GetFolder());
    // A missing script ends the reading, whereas objects without a mesh file are just listed. The
    // file is noted as referenced only after this check.
    if (!misc::FileExists(path))
        throw vxRovanMachDefSemanticException(codes::NoScriptFile, misc::GetShownPath(path));
    // Any other type, or none, counts as Other without a warning.
    const bool isInserter = GetText(element, "type") == u"inserter";
    m_definition.AddReferencedFile(misc::vxFileName(path, false));
    m_definition.AddPreprocessorDefinition(
        {path, instance, isInserter ? vxPreprocessorRecord::Inserter : vxPreprocessorRecord::Other});
}

void MachineDocumentReader::ReadMagazine(const TiXmlElement& element)
{
    constexpr char Name[] = "head";
    for (const TiXmlElement* head = element.FirstChildElement(Name); head != nullptr;
         head = head->NextSiblingElement(Name))
    {
        const misc::vxstring name = GetText(*head, "name");
        // Heads of the same name share one tree, so only the first makes it. Objects in a head
        // without a name get the same place as those outside any magazine.
        if (!name.empty() && !m_definition.HasMagazineTree(name))
            m_definition.AddMagazineTree(name); // it may hold nothing yet
        for (const TiXmlElement* child = head->FirstChildElement(); child != nullptr;
             child = child->NextSiblingElement())
            ReadObject(*child, {{}, name});
    }
}

void MachineDocumentReader::ReadPostDefinitions(const TiXmlElement& element)
{
    if (m_options.skipPostDefinitions)
        return;
    // The defaults follow the machine's units, and all settings in this element start from them.
    const post::vxQDLParam defaults = vxPostDefXMLReader::MakeDefaultQDLParam(m_definition.GetUnits());
    const auto read = [&](const TiXmlElement& settings)
    {
        // The list grows over all such sections and reaches the definition at the end of Read.
        Within(settings,
               [&] { m_postDefinitions.push_back(ReadPostSettings(settings, m_definition.GetVersion(), defaults)); });
    };
    ForEachPostSettings(element, read);
}

void MachineDocumentReader::ReadObject(const TiXmlElement& element, const Place& place)
{
    const bool isGeometry = IsGeometry(element);
    // An unknown element ends here with all that it holds: its children aren't visited.
    if (!isGeometry && !IsKinematic(element))
        return;
    WarnOfDecimalComma(element);
    Object object;
    // Making and adding both run inside Within, so an error from either gets the element's line.
    // The nested objects are read outside of it, so an error in one of them names that element
    // alone and not each one above it. The object is declared outside because the children need it
    // as their parent.
    const auto addObject = [&]
    {
        object = isGeometry ? Object(m_geometries.Read(element)) : MakeKinematicObject(element, place.treeName);
        m_definition.AddObject(object, place.parent, place.treeName);
    };
    Within(element, addObject);

    // A geometry carries nothing: what stands in its element belongs beside it.
    if (isGeometry)
        ReadNestedObjects(element, {place.parent, {}});
    else if (object->GetType() != mkdObjectType::MountAdapter || m_definition.GetVersion() < EmptyAdaptersVersion)
        ReadNestedObjects(element, {object, place.treeName});
}

/// Of "700,5" only 700 is read. Whoever writes one such number writes many, so the first one does.
void MachineDocumentReader::WarnOfDecimalComma(const TiXmlElement& element)
{
    // The flag is part of the condition, so the first find ends this loop and those of all later
    // elements.
    for (const TiXmlAttribute* attribute = element.FirstAttribute(); attribute != nullptr && !m_hasDecimalComma;
         attribute = attribute->Next())
    {
        const std::string_view name = attribute->Name();
        const std::string_view value = attribute->Value();
        // These hold names or lists, where a comma is in its place.
        const bool isText = name == "id" || name == "name" || name == "values" || name == "valuetype";
        // Exactly one comma among digits and signs is taken for a decimal one. "700,5" is
        // reported; "1,2,3" has two commas, "A,B" has letters and "700.5" has no comma, so these
        // pass.
        if (isText || std::ranges::count(value, ',') != 1 || value.find_first_not_of("+-0123456789,") != value.npos)
            continue;
        m_hasDecimalComma = true;
        m_warnings.push_back(u"Numbers need a point. What follows the comma isn't read, as in line " +
                             misc::ToString(element.Row()) + u": " + misc::vxstring(attribute->Name()) + u"=\"" +
                             misc::vxstring(attribute->Value()) + u"\"");
    }
}

void MachineDocumentReader::ReadNestedObjects(const TiXmlElement& element, const Place& place)
{
    for (const TiXmlElement* child = element.FirstChildElement(); child != nullptr; child = child->NextSiblingElement())
        if (!IsNamed(*child, "base"))
            ReadObject(*child, place);
}

MachineDocumentReader::Object MachineDocumentReader::MakeKinematicObject(const TiXmlElement& element,
                                                                         const misc::vxstring& treeName)
{
    const misc::vxstring name = GetText(element, "id");
    // All three kinds need a name, so this comes before they are told apart. Within adds the line
    // by which the element can be found.
    if (name.empty())
        throw vxRovanMachDefSemanticException(codes::UnknownException, u": empty axis name encountered.");
    const Units units = m_definition.GetUnits();
    if (IsNamed(element, "axis"))
        return MakeAxis(element, name);
    if (IsNamed(element, "transform"))
    {
        WarnOfMatrix(element, name);
        // The last argument tells whether the transform belongs to the machine itself rather than
        // to the tree of a magazine.
        return ReadTransform(element, name, units, m_definition.GetVersion(), treeName.empty());
    }
    return ReadRevolvingSet(element, name, units);
}

MachineDocumentReader::Object MachineDocumentReader::MakeAxis(const TiXmlElement& element, const misc::vxstring& name)
{
    const AxisFromFile result =
        ReadAxis(element, name, m_definition.GetUnits(), m_stream.AcceptsInitialValuesOutsideLimits());
    // Such an axis is still made and added. Its name is kept for GetAxesOutsideLimits, so that the
    // caller can decide what to do.
    if (result.startsOutsideLimits)
        m_axesOutside.push_back(name);
    std::ranges::copy(result.warnings, std::back_inserter(m_warnings));
    return result.axis;
}

} // namespace rovan
