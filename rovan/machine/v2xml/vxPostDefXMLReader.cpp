/*
 * Finds the post settings in a machine's xml file and turns them into definitions without building
 * the machine. The methods that take a path load the document first; CollectPostSettings then
 * gathers the elements in file order, and GetSource supplies the version and defaults they are
 * read with. The elements belong to the document, which must outlive the pointers to them.
 * MakeDefaultQDLParam stands apart and works from its arguments alone.
 */
#include <rovan/machine/v2xml/vxPostDefXMLReader.h>

#include <rovan/machine/v2xml/MachineDocumentReader.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/postsettingselement.h>
#include <rovan/machine/v2xml/sections.h>

#include <post/vxPostException.h>

#include <misc/xml/xmlfile.h>

#include <algorithm>
#include <cmath>
#include <tinyxml.h>

using namespace rovan;
using post::vxPostException;
using post::vxQDLParam;

namespace
{

using Units = vxPostDefXMLReader::Units;

std::vector<const TiXmlElement*> CollectPostSettings(const TiXmlDocument& document)
{
    std::vector<const TiXmlElement*> all;
    const auto collect = [&](const TiXmlElement& section)
    {
        if (IsNamed(section, "post_definition"))
            ForEachPostSettings(section, [&](const TiXmlElement& settings) { all.push_back(&settings); });
        // True keeps the walk going, so settings from further post_definition sections are
        // gathered too.
        return true;
    };
    ForEachSection(document, collect);
    return all;
}

misc::vxAutoPointer<TiXmlDocument> Load(const misc::vxstring& path)
{
    vxIMachineStream stream(path);
    // Outside the try block, or a missing file would be reported as a corrupted one.
    if (!stream.DefinitionFileExists())
        throw misc::vxException(0, u"Xml file not found.");
    try
    {
        return misc::ReadXmlFile(stream.OpenDefinitionFile()->GetFileName());
    }
    catch (const misc::vxException& error)
    {
        throw misc::vxException(0, u"Corrupted Xml file.", &error);
    }
}

misc::vxAutoPointer<TiXmlDocument> ReadMachineFile(const misc::vxstring& file)
{
    try
    {
        return misc::ReadXmlFile(file);
    }
    catch (const misc::vxException& error)
    {
        throw misc::vxException(0, u"Error reading machine xml file:" + error.GetMessage());
    }
}

/// A machine without machine data is metric.
Units ReadUnits(const TiXmlDocument& document)
{
    const TiXmlElement* const data = FindMachineData(document);
    const misc::vxstring text = data != nullptr ? GetText(*data, "units") : misc::vxstring(u"metric");
    // Only a document without machine data may leave out the units: with the element there, an
    // empty text raises NoUnits and one such as mm UnknownUnits.
    if (text.empty())
        throw vxPostException(post::codes::NoUnits);
    if (text != u"metric" && text != u"inch")
        throw vxPostException(post::codes::UnknownUnits);
    return text == u"inch" ? Units::Inch : Units::Metric;
}

/// What the definitions of a document have in common.
struct Source
{
    float version;
    vxQDLParam defaults; ///< in the units of the document
};

Source GetSource(const TiXmlDocument& document, const std::optional<vxQDLParam>& defaults)
{
    const Units units = ReadUnits(document);
    Source source{ReadVersion(document).value_or(vxRovanMachDef::GetCurrentVersion()),
                  defaults.value_or(vxQDLParam(units))};
    // The caller's defaults may be in other units, so they are brought to those of the document
    // before settings are read with them.
    source.defaults.SetUnits(units);
    return source;
}

bool IsZero(double angle)
{
    constexpr double Tolerance = 1e-12;
    return std::abs(angle) <= Tolerance;
}

} // namespace

std::vector<vxGenericPostDef> vxPostDefXMLReader::ReadPostDefinitions(const misc::vxstring& path) const
{
    const auto document = Load(path);
    const std::vector<const TiXmlElement*> all = CollectPostSettings(*document);
    // Returns before the units are looked at, so a file without post settings gives an empty list
    // even when its units are missing or unknown.
    if (all.empty())
        return {};
    const Source source = GetSource(*document, m_defaults);
    std::vector<vxGenericPostDef> definitions;
    // The qualified name is needed: inside this class, ReadPostSettings alone would mean the
    // method.
    for (const TiXmlElement* const settings : all)
        definitions.push_back(rovan::ReadPostSettings(*settings, source.version, source.defaults));
    return definitions;
}

// Needs neither units nor version, so it lists ids even where ReadPostDefinitions would reject the
// units. Each id has the same index as its definition there.
std::vector<misc::vxstring> vxPostDefXMLReader::ListPostSettingsIds(const misc::vxstring& path) const
{
    const auto document = Load(path);
    std::vector<misc::vxstring> ids;
    for (const TiXmlElement* const settings : CollectPostSettings(*document))
        ids.push_back(GetText(*settings, "id"));
    return ids;
}

vxGenericPostDef vxPostDefXMLReader::ReadPostSettings(const misc::vxstring& path, const misc::vxstring& id,
                                                      bool check) const
{
    vxIMachineStream stream(path);
    const misc::vxstring file = stream.OpenDefinitionFile()->GetFileName();
    return ReadPostDefinition(*ReadMachineFile(file), id, check);
}

vxGenericPostDef vxPostDefXMLReader::ReadPostDefinition(const TiXmlDocument& document, const misc::vxstring& id,
                                                        bool check) const
{
    const Source source = GetSource(document, m_defaults);
    const std::vector<const TiXmlElement*> all = CollectPostSettings(document);
    const auto matches = [&](const TiXmlElement* settings) { return id.empty() || GetText(*settings, "id") == id; };
    const auto found = std::ranges::find_if(all, matches);
    // Age counts only when no id is given: the first settings of an old file are then passed over,
    // while settings asked for by id are read whatever the version.
    const bool isTooOldToMatter = id.empty() && source.version < FirstPostSettingsVersion;
    if (found != all.end() && !isTooOldToMatter)
    {
        vxGenericPostDef definition = rovan::ReadPostSettings(**found, source.version, source.defaults);
        if (check)
            definition.ValidateAxes();
        return definition;
    }
    if (!id.empty())
        throw vxPostException(post::codes::UnknownPostSettings);
    // Reached only with an empty id. The caller gets a new definition that takes just its units
    // and version from the document.
    vxGenericPostDef nothing(source.defaults.GetUnits());
    nothing.version = source.version;
    return nothing;
}

vxQDLParam vxPostDefXMLReader::MakeDefaultQDLParam(Units units, vxQDLParam::MachineLimits limits,
                                                   std::optional<bool> selectFirstPair, bool filterDuplicates,
                                                   std::optional<std::pair<double, double>> startAngles,
                                                   std::optional<double> startAngle)
{
    vxQDLParam parameters(units);
    if (startAngles)
    {
        const auto [first, second] = *startAngles;
        // Exactly one angle must be zero to decide: (0, 90) selects the second solution with 90,
        // (90, 0) the first with 90. With (0, 0) or (30, 40) nothing is set here, and the branch
        // for selectFirstPair is skipped all the same.
        if (IsZero(first) != IsZero(second))
        {
            parameters.startAngleType = IsZero(first) ? vxQDLParam::SecondSolution : vxQDLParam::FirstSolution;
            parameters.preferredStartAngle = IsZero(first) ? second : first;
        }
    }
    else if (selectFirstPair)
    {
        parameters.autoAnglePair = false;
        parameters.angleSelectOtherPair = !*selectFirstPair;
    }
    parameters.angleChangeLimit = 360;
    // Chosen by units, not converted: 0.25 inch is 6.35 mm.
    parameters.interpolationDist = units == Units::Metric ? 5 : 0.25;
    parameters.interpolationDistEnable = false;
    parameters.interpolationStepEnable = false;
    parameters.interpolationRapidRateDistEnable = false;
    parameters.interpolationRapidRateStepEnable = false;
    parameters.poleHandling = vxQDLParam::FreezeAngleAroundPole;
    parameters.machineLimits = limits;
    parameters.retractDistForLargeAngleChange = 0;
    parameters.filterDuplicateMoves = filterDuplicates;
    parameters.toolpathTolerance = 1e-6;
    // Comes after startAngles and so wins over it: (0, 90) with startAngle 45 and selectFirstPair
    // true ends as the first solution at 45. Without selectFirstPair, startAngle has no effect.
    if (startAngle && selectFirstPair)
    {
        parameters.startRotationAngleEnable = true;
        parameters.startAngleType = *selectFirstPair ? vxQDLParam::FirstSolution : vxQDLParam::SecondSolution;
        parameters.preferredStartAngle = *startAngle;
    }
    return parameters;
}
