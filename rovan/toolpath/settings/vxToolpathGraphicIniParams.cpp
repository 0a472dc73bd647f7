/*
 * Carries drawing settings between memory, ini files and systems of units. Files hold millimetres,
 * so reading fills the settings as metric and then scales them, while writing goes through a
 * metric copy. The colour schemes live twice, as values in a table and behind shared pointers in a
 * list; PutSchemes fills both in the order of the draw modes, so that a mode's number is also its
 * place. SetUnits rescales what is stored, and MakeSchemeInUnits brings the built-in schemes,
 * which are metric, to the current units.
 */
#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <rovan/settings/IniFileUpdate.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/settings/inikeys.h>
#include <rovan/toolpath/settings/schemetext.h>
#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <misc/core/numbertext.h>
#include <misc/files/inifile.h>

#include <algorithm>
#include <limits>
#include <utility>

namespace tpgraphic
{
namespace
{

// Longest text read for a single setting or for the name of the draw mode; the schemes are read
// with AnyLength instead.
constexpr std::uint32_t IniValueLength = 1000;
constexpr std::uint32_t AnyLength = std::numeric_limits<std::int32_t>::max(); // schemes of many operations are long

vxToolpathColorScheme::ToolpathDrawModes GetMode(std::size_t index)
{
    // Holds only while drawModes lists the modes in the order of the enum, from 0 on: index 1 has
    // to be Toolnumber, index 2 Operationnumber.
    return static_cast<vxToolpathColorScheme::ToolpathDrawModes>(index);
}

// Guards both accessors of m_axisChanges, so that the map gets no keys beyond the two that the
// constructor puts in.
void CheckDrawMode(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    if (mode != vxToolpathColorScheme::FirstRotaryAxisChange && mode != vxToolpathColorScheme::SecondRotaryAxisChange)
        throw vxRovanToolpathExceptionHandler(0, u"Unknown drawing mode passed in GenericAxisValueChange  module");
}

/// By what the values of a mode's colours are multiplied when lengths are multiplied by a factor.
double GetFactorOfValues(vxToolpathColorScheme::ToolpathDrawModes mode, double factorOfLengths)
{
    // With lengths times 0.5, a segment length of 10 becomes 5, but 4 degrees per unit become 8,
    // since the same turn is now spread over half as many units.
    switch (mode)
    {
    case vxToolpathColorScheme::SegmentLength:
        return factorOfLengths;
    case vxToolpathColorScheme::FirstRotaryAxisChange: // degrees for each unit of length
    case vxToolpathColorScheme::SecondRotaryAxisChange:
    case vxToolpathColorScheme::ToolAxisChange:
        return 1 / factorOfLengths;
    default: // angles, numbers and names
        return 1;
    }
}

void Scale(vxToolpathColorScheme& scheme, double factorOfLengths)
{
    // A factor of 1 must not go on to MultiplyValues, which throws for values that are names.
    if (const double factor = GetFactorOfValues(scheme.GetDrawMode(), factorOfLengths); factor != 1)
        scheme.MultiplyValues(factor);
}

/// Whoever set up the schemes of a program keeps that choice when he asks for the colours as built in.
template <class Schemes>
bool IsProgramSpecific(const Schemes& schemes, vxToolpathColorScheme::ToolpathDrawModes mode)
{
    // The number of the mode serves as a place in the schemes, so it has to be below their count.
    // Any other mode counts as not program-specific, which leaves it to the making of the scheme
    // to reject it.
    if (!IsDrawMode(mode) || static_cast<std::int32_t>(mode) >= schemes.Size())
        return false;
    // One container hands out schemes and the other pointers to them; the requires expression
    // picks the fitting access at compile time.
    const auto& scheme = schemes.GetToolpathColorScheme(mode);
    if constexpr (requires { scheme->GetDrawMode(); })
        return scheme->IsRestoreProgramSpecificParamsFlagEnabled();
    else
        return scheme.IsRestoreProgramSpecificParamsFlagEnabled();
}

} // namespace

vxToolpathGraphicIniParams::vxToolpathGraphicIniParams(bool writeSchemeValuesToSection)
    : m_axisChanges{{vxToolpathColorScheme::FirstRotaryAxisChange, {}},
                    {vxToolpathColorScheme::SecondRotaryAxisChange, {}}},
      m_writeSchemeValuesToSection(writeSchemeValuesToSection)
{
    // m_units is metric by now, through its initializer in the class, so the built-in schemes go
    // in unscaled.
    ResetColorSchemeList();
}

// The assignment sets all but m_axisScale, including m_writeSchemeValuesToSection, which has no
// initializer of its own.
vxToolpathGraphicIniParams::vxToolpathGraphicIniParams(const vxToolpathGraphicIniParams& other)
{
    *this = other;
}

vxToolpathGraphicIniParams& vxToolpathGraphicIniParams::operator=(const vxToolpathGraphicIniParams& other)
{
    m_units = other.m_units;
    m_settings = other.m_settings;
    m_schemeTable = other.m_schemeTable;
    m_schemeList = other.m_schemeList;
    m_axisChanges = other.m_axisChanges;
    m_iniFileName = other.m_iniFileName;
    m_restoreProgramSpecificParams = other.m_restoreProgramSpecificParams;
    m_writeSchemeValuesToSection = other.m_writeSchemeValuesToSection;
    return *this;
}

bool operator==(const vxToolpathGraphicIniParams& left, const vxToolpathGraphicIniParams& right)
{
    // Ties references, so nothing is copied for the comparison. A new member has to be added here
    // and in the assignment operator by hand.
    const auto getCompared = [](const vxToolpathGraphicIniParams& one)
    {
        return std::tie(one.m_units,
                        one.m_settings,
                        one.m_schemeTable,
                        one.m_schemeList,
                        one.m_axisChanges,
                        one.m_iniFileName,
                        one.m_restoreProgramSpecificParams,
                        one.m_writeSchemeValuesToSection);
    };
    return getCompared(left) == getCompared(right);
}

void vxToolpathGraphicIniParams::SetUnits(Units units)
{
    // The exchange stores the new units and hands the old ones to the scale factor, so the units
    // are set even when the factor is 1 and nothing else changes.
    const double factor = measures::GetScaleFactor(std::exchange(m_units, units), units);
    if (factor == 1)
        return;
    for (float ToolpathSettings::* const length : {&ToolpathSettings::toolAxisLength,
                                                   &ToolpathSettings::manualLayerThickness,
                                                   &ToolpathSettings::sectionMinValue,
                                                   &ToolpathSettings::sectionMaxValue})
        m_settings.*length = static_cast<float>(m_settings.*length * factor);
    for (auto scheme = m_schemeTable.GetColorSchemeListBegin(); scheme != m_schemeTable.GetColorSchemeListEnd();
         ++scheme)
        Scale(*scheme, factor);
    // Only schemes whose values depend on length get a new object; the others stay shared.
    for (auto shared = m_schemeList.GetColorSchemeListBegin(); shared != m_schemeList.GetColorSchemeListEnd(); ++shared)
        if (GetFactorOfValues((*shared)->GetDrawMode(), factor) != 1)
        {
            *shared = misc::MakeAutoPointer<vxToolpathColorScheme>(**shared); // copies of these settings keep theirs
            Scale(**shared, factor);
        }
}

void vxToolpathGraphicIniParams::ReadIni(const misc::vxstring& section, const misc::vxstring& fileName)
{
    // What is read is in millimetres, so the units are metric until SetUnits, as the last step,
    // converts everything to those that were set before.
    const Units units = std::exchange(m_units, measures::vxUnitsFactory::Metric);
    m_iniFileName = fileName;
    // The default goes in twice: for an entry that is missing, and for one whose text is of no
    // use.
    for (const IniKey& key : iniKeys)
        key.read(m_settings,
                 misc::ReadIniString(section, key.name, key.defaultText, fileName, IniValueLength),
                 key.defaultText);
    m_settings.drawMode = Schema2DrawMode(
        misc::ReadIniString(section, u"toolpathScheme", drawModes.front().schemeName, fileName, IniValueLength));
    // Has to be read before the schemes, since it picks their section. Without an entry the flag
    // keeps its present value.
    m_restoreProgramSpecificParams =
        misc::ReadIniBool(section, u"RestoreProgramSpecificParams", m_restoreProgramSpecificParams, fileName);
    ReadSchemes(m_restoreProgramSpecificParams ? vxRovanIniParams::GetProgramSpecificParamsKey() : section, fileName);
    SetUnits(units);
}

void vxToolpathGraphicIniParams::ReadSchemes(const misc::vxstring& section, const misc::vxstring& fileName)
{
    // The old schemes are replaced only after all new ones have been read, so an exception on the
    // way leaves them in place.
    std::vector<vxToolpathColorScheme> schemes;
    for (std::size_t index = 0; index < drawModes.size(); ++index)
    {
        const misc::vxstring text = misc::ReadIniString(
            section, drawModes[index].schemeName, drawModes[index].defaultEntries, fileName, AnyLength);
        schemes.push_back(ReadScheme(GetMode(index), text, m_restoreProgramSpecificParams));
    }
    PutSchemes(schemes);
}

void vxToolpathGraphicIniParams::WriteIni(const misc::vxstring& section, const misc::vxstring& fileName) const
{
    m_iniFileName = fileName;
    // The conversion to metric happens in a copy, so this object keeps its units, and its shared
    // schemes aren't scaled.
    vxToolpathGraphicIniParams written = *this;
    written.SetUnits(measures::vxUnitsFactory::Metric);
    IniFileUpdate::Run(fileName,
                       [&](IniFileUpdate& file)
                       {
                           file.Write(section, u"toolpathScheme", DrawMode2SchemaName(m_settings.drawMode));
                           written.WriteSchemes(section, file);
                           // Keys without a write function are only read.
                           for (const IniKey& key : iniKeys)
                               if (key.write != nullptr)
                                   file.Write(section, key.name, key.write(written.m_settings));
                       });
}

void vxToolpathGraphicIniParams::WriteSchemes(const misc::vxstring& section, IniFileUpdate& file) const
{
    const misc::vxstring programSection = vxRovanIniParams::GetProgramSpecificParamsKey();
    if (m_restoreProgramSpecificParams)
        file.Write(
            programSection, u"OperationNumberLegacyMode", misc::ToString(m_settings.operationNumberLegacyMode ? 1 : 0));
    // What is saved comes from the table, not from the shared list.
    for (auto scheme = m_schemeTable.GetColorSchemeListBegin(); scheme != m_schemeTable.GetColorSchemeListEnd();
         ++scheme)
    {
        const misc::vxstring key = DrawMode2SchemaName(scheme->GetDrawMode());
        // The flag decides about values in the ordinary section only; the program's section,
        // written next, gets them in any case.
        file.Write(section, key, WriteScheme(*scheme, m_writeSchemeValuesToSection));
        file.Write(programSection, key, WriteScheme(*scheme, true));
    }
}

misc::vxstring vxToolpathGraphicIniParams::DrawMode2SchemaName(ToolpathDrawModes mode)
{
    return tpgraphic::GetDrawMode(mode).schemeName;
}

vxToolpathColorScheme::ToolpathDrawModes
vxToolpathGraphicIniParams::Schema2DrawMode(const misc::vxstring& name) noexcept
{
    // The place in the table is the mode. An entry that is missing in the file arrives here as the
    // first name, found at place 0, which is None as well.
    const auto mode = std::ranges::find(drawModes, name.View(), &DrawMode::schemeName);
    return mode == drawModes.end() ? vxToolpathColorScheme::None
                                   : GetMode(static_cast<std::size_t>(mode - drawModes.begin()));
}

vxToolpathColorScheme vxToolpathGraphicIniParams::MakeSchemeInUnits(ToolpathDrawModes mode,
                                                                    bool isProgramSpecific) const
{
    vxToolpathColorScheme scheme = MakeBaseScheme(mode, isProgramSpecific);
    Scale(scheme, measures::GetScaleFactor(measures::vxUnitsFactory::Metric, m_units));
    return scheme;
}

vxToolpathColorScheme vxToolpathGraphicIniParams::GetBaseColorScheme(ToolpathDrawModes mode) const
{
    return MakeSchemeInUnits(mode, IsProgramSpecific(m_schemeTable, mode));
}

misc::vxAutoPointer<vxToolpathColorScheme>
vxToolpathGraphicIniParams::GetDefaultColorScheme(ToolpathDrawModes mode) const
{
    // A new object, so the caller can change it without touching the list.
    return misc::MakeAutoPointer<vxToolpathColorScheme>(MakeSchemeInUnits(mode, IsProgramSpecific(m_schemeList, mode)));
}

void vxToolpathGraphicIniParams::ResetColorSchemeList()
{
    std::vector<vxToolpathColorScheme> schemes;
    for (std::size_t index = 0; index < drawModes.size(); ++index)
        schemes.push_back(MakeSchemeInUnits(GetMode(index), false));
    PutSchemes(schemes);
}

void vxToolpathGraphicIniParams::PutSchemes(const std::vector<vxToolpathColorScheme>& schemes)
{
    m_schemeTable.Clear();
    m_schemeList.Clear();
    for (const vxToolpathColorScheme& scheme : schemes)
    {
        m_schemeTable.AddColorScheme(scheme);
        // The list gets a copy of its own, apart from the one in the table.
        m_schemeList.AddColorScheme(misc::MakeAutoPointer<vxToolpathColorScheme>(scheme));
    }
}

void vxToolpathGraphicIniParams::SetColorSchemeList(const vxToolpathColorSchemeList& list)
{
    m_schemeList = list;
    auto scheme = m_schemeTable.GetColorSchemeListBegin();
    // Pairs the two by place, not by mode, and stops at the shorter one.
    for (auto shared = m_schemeList.GetColorSchemeListBegin();
         shared != m_schemeList.GetColorSchemeListEnd() && scheme != m_schemeTable.GetColorSchemeListEnd();
         ++shared)
        *scheme++ = **shared;
}

void vxToolpathGraphicIniParams::SetColorSchemeTable(const vxToolpathColorSchemeTable& table)
{
    m_schemeTable = table;
    auto shared = m_schemeList.GetColorSchemeListBegin();
    // Writes through the pointers of the list, so whoever shares these schemes gets the new
    // colours.
    for (auto scheme = m_schemeTable.GetColorSchemeListBegin();
         scheme != m_schemeTable.GetColorSchemeListEnd() && shared != m_schemeList.GetColorSchemeListEnd();
         ++scheme)
        **shared++ = *scheme;
}

const vxTpIniAxisChange& vxToolpathGraphicIniParams::GetTpIniAxisChange(const ToolpathDrawModes& mode) const
{
    CheckDrawMode(mode);
    // The entry is there for both modes that pass the check, because the constructor adds them and
    // nothing removes them.
    return m_axisChanges.at(mode);
}

void vxToolpathGraphicIniParams::SetTpIniAxisChange(const vxTpIniAxisChange& change, const ToolpathDrawModes& mode)
{
    CheckDrawMode(mode);
    m_axisChanges[mode] = change;
}

} // namespace tpgraphic
