/*
 * Moves verification settings between one settings record and an ini file, and hands some of them
 * to a verifier. Reading first settles which section holds the values for one programme, then goes
 * through the tolerances, the key table, the colour schemes and the cell size, and last settles
 * which tool parts may cut. Writing covers tolerances, table and colours within a single update of
 * the file. Both directions share the tables of keys and the flags that tell which tolerances the
 * file holds, so a tolerance that is no longer set can be taken out.
 */
#include <rovan/verification/settings/vxRovanVerificationParams.h>

#include <rovan/settings/IniFileUpdate.h>
#include <rovan/verification/settings/verificationkeys.h>

#include <engines/verifier/vxRovanVerifier.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>
#include <misc/files/namesetting.h>

#include <limits>

namespace
{

using rovan::VerificationKey;

constexpr std::u16string_view RestoreKey = u"RestoreProgramSpecificParams";

/// Empty without a value.
misc::vxstring Read(const misc::vxstring& file, const misc::vxstring& section, const misc::vxstring& key)
{
    constexpr unsigned int AnyLength = std::numeric_limits<std::int32_t>::max(); // lists can be long
    // The default is empty, so a missing key and an empty value look the same to callers.
    return misc::ReadIniString(section, key, {}, file, AnyLength);
}

template <class Number>
Number ReadNumber(const misc::vxstring& file, const misc::vxstring& section, const misc::vxstring& key,
                  const misc::vxstring& text)
{
    return misc::NameSettingOnFailure(section, key, file, [&] { return misc::FromString<Number>(text); });
}

// Answers for reading. A key of place BySession counts here too, so WriteToIni has to make its own
// exception for normal sessions.
bool IsOfProgram(const VerificationKey& key)
{
    return key.place == VerificationKey::Place::OfProgram || key.place == VerificationKey::Place::BySession;
}

void WriteOrRemove(IniFileUpdate& file, const misc::vxstring& section, const misc::vxstring& key,
                   const misc::vxstring& value)
{
    if (value.empty())
        file.Remove(section, key);
    else
        file.Write(section, key, value);
}

/// Takes the keys off the colours, for they name tools or operations of one programme. Colours without keys stay as
/// they are, and an entry that isn't whole is left out.
misc::vxstring RemoveColorKeys(const misc::vxstring& scheme)
{
    // "7,255,0,0;8,0,255,0" is split into two entries of four fields and becomes
    // "255,0,0;0,255,0;".
    misc::vxTokenizer entries(u";", u"\"", true);
    entries.Tokenize(scheme);
    misc::vxTokenizer fields(u",", u"\"", true);
    misc::vxstring colors;
    for (const misc::vxstring& entry : entries)
    {
        fields.Tokenize(entry);
        // One or three fields mean that there is no key. A single such entry decides for the whole
        // text, which goes back unchanged, and what was gathered so far is dropped.
        if (fields.GetTokenCount() == 1 || fields.GetTokenCount() == 3)
            return scheme;
        // Takes fields in groups of four and skips the first of each. With five fields the last is
        // left over, and with two nothing is added.
        for (std::size_t key = 0; key + 3 < fields.GetTokenCount(); key += 4)
            colors +=
                fields.GetToken(key + 1) + u"," + fields.GetToken(key + 2) + u"," + fields.GetToken(key + 3) + u";";
    }
    return colors;
}

} // namespace

vxRovanVerificationParams::vxRovanVerificationParams(const misc::vxstring& iniFileName,
                                                     const misc::vxstring& sectionName, bool readNow,
                                                     bool normalSession)
    : m_iniFileName(iniFileName), m_sectionName(sectionName), m_isNormalSession(normalSession)
{
    if (readNow && misc::FileExists(misc::GetIniFilePath(iniFileName)))
        ReadFromIni();
}

// The settings stay as they are, so WriteToIni then carries them into the new file.
void vxRovanVerificationParams::SetIniFileName(const misc::vxstring& name)
{
    m_iniFileName = name;
    // The flags told about the former file. Kept, they would let WriteTolerances remove keys from
    // the new one that this record never saw there.
    m_hasToleranceInFile = {};
}

misc::vxstring vxRovanVerificationParams::GetDefaultIniSection()
{
    return u"verifier";
}

// For the section "verifier" this gives "program_specific", for a section "mill" it gives
// "program_specificmill", so sections don't share their programme values.
misc::vxstring vxRovanVerificationParams::GetProgramSpecificParamsKey() const
{
    const misc::vxstring name = u"program_specific";
    return m_sectionName == GetDefaultIniSection() ? name : name + m_sectionName;
}

void vxRovanVerificationParams::ReadFromIni(misc::vxAutoPointer<bool> restoresProgramValues)
{
    m_settings.restoresProgramValues = misc::ParseIniInt(Read(m_iniFileName, m_sectionName, RestoreKey)) != 0;
    // The caller's choice holds for this reading only. The setting keeps what the file says, and
    // WriteToIni writes that back.
    const bool restores = restoresProgramValues ? *restoresProgramValues : m_settings.restoresProgramValues;
    // Without restoring, the keys of one programme are read too, but from the main section.
    const misc::vxstring programSection = restores ? GetProgramSpecificParamsKey() : m_sectionName;

    ReadTolerances();
    for (const VerificationKey& key : rovan::verificationKeys)
    {
        if (key.read == nullptr)
            continue;
        const misc::vxstring& section = IsOfProgram(key) ? programSection : m_sectionName;
        misc::vxstring text = Read(m_iniFileName, section, misc::vxstring(key.name));
        if (text.empty() && key.place == VerificationKey::Place::Inherited)
            text = Read(m_iniFileName, GetDefaultIniSection(), misc::vxstring(key.name));
        // The order is own section, then the usual one for inherited keys, then whenMissing. If
        // all of these give nothing, the setting keeps its value from before.
        if (!text.empty())
            misc::NameSettingOnFailure(section, key.name, m_iniFileName, [&] { key.read(m_settings, text); });
        else if (key.whenMissing != nullptr)
            key.read(m_settings, key.whenMissing);
    }
    // Unlike most keys of the table, a scheme that the file lacks becomes empty here and doesn't
    // keep its earlier value.
    for (const auto& [name, value] : rovan::colorKeys)
        m_settings.*value = Read(m_iniFileName, programSection, name);
    ReadCellSize();
    // Has to follow the loop over the table, so that points read there from the main section are
    // dropped as well.
    if (!restores)
        m_settings.partPoints.clear();

    // What removes material doesn't collide with it. Only the edge may do both.
    m_settings.cutsWithNCEdge &= !m_settings.checksNCEdge;
    // Checking wins: if both are on in the file, cutting is turned off. Setters don't do this, so
    // the rule holds only after a reading.
    m_settings.cutsWithArbor &= !m_settings.checksArbor;
    m_settings.cutsWithHolder &= !m_settings.checksHolder;
}

// Passes on the values of this moment; setters called later reach the verifier only with another
// call. Both lists must keep the same order: edge, NC edge, arbor, holder.
void vxRovanVerificationParams::ApplyTo(vxRovanVerifier& verifier) const
{
    verifier.SetCutParts({IsCutEdge(), IsCutNCEdge(), IsCutArbor(), IsCutHolder()});
    verifier.SetCheckedParts({IsCheckEdge(), IsCheckNCEdge(), IsCheckArbor(), IsCheckHolder()});
    verifier.SetDrawMode(static_cast<std::uint32_t>(GetWorkpieceDrawModes()));
    verifier.SetSelectionMode(static_cast<std::uint32_t>(GetSelectionMode()));
}

void vxRovanVerificationParams::ReadTolerances()
{
    // The index ties each entry of toleranceKeys to its flag, so a sixth tolerance needs a larger
    // m_hasToleranceInFile.
    for (std::size_t index = 0; const auto& [name, value] : rovan::toleranceKeys)
    {
        const misc::vxstring text = Read(m_iniFileName, m_sectionName, name);
        m_settings.*value =
            text.empty() ? NotSet : ReadNumber<float>(m_iniFileName, m_sectionName, misc::vxstring(name), text);
        // Set only after the number was parsed. If that throws, this flag and the later ones stay
        // as they were.
        m_hasToleranceInFile[index++] = !text.empty();
    }
}

/// An accuracy counts more than a precision.
void vxRovanVerificationParams::ReadCellSize()
{
    // With an accuracy in the file, the precision isn't looked at. With neither, the choice and
    // both values stay as they are.
    if (const misc::vxstring accuracy = Read(m_iniFileName, m_sectionName, u"accuracy"); !accuracy.empty())
    {
        m_settings.keyTolerance = KeyTolerance::Accuracy;
        m_settings.accuracy = ReadNumber<std::int32_t>(m_iniFileName, m_sectionName, u"accuracy", accuracy);
    }
    else if (const misc::vxstring precision = Read(m_iniFileName, m_sectionName, u"precision"); !precision.empty())
    {
        m_settings.keyTolerance = KeyTolerance::Precision;
        m_settings.precision = ReadNumber<float>(m_iniFileName, m_sectionName, u"precision", precision);
    }
}

void vxRovanVerificationParams::WriteToIni() const
{
    // The ini file may lie in a folder that doesn't exist yet.
    misc::CreateFolders(misc::GetParentFolder(misc::GetIniFilePath(m_iniFileName)), false);
    const misc::vxstring programSection = GetProgramSpecificParamsKey();
    IniFileUpdate::Run(
        m_iniFileName,
        [&](IniFileUpdate& file)
        {
            file.Write(m_sectionName, RestoreKey, m_settings.restoresProgramValues ? u"1" : u"0");
            WriteTolerances(file);
            for (const VerificationKey& key : rovan::verificationKeys)
            {
                const auto text = key.write != nullptr ? key.write(m_settings) : std::nullopt;
                // A BySession key goes to the main section in a normal session and to the
                // programme's section otherwise. OfProgram keys go to the latter in both cases.
                const bool isForAll = m_isNormalSession && key.place == VerificationKey::Place::BySession;
                if (text)
                    WriteOrRemove(
                        file, IsOfProgram(key) && !isForAll ? programSection : m_sectionName, key.name, *text);
            }
            WriteColors(file, m_sectionName);
            // Outside a normal session the main section has just got the colours without keys, so
            // the full schemes are kept here.
            if (!m_isNormalSession)
                WriteColors(file, programSection);
        });
}

void vxRovanVerificationParams::WriteTolerances(IniFileUpdate& file) const
{
    for (std::size_t index = 0; const auto& [name, value] : rovan::toleranceKeys)
    {
        const float tolerance = m_settings.*value;
        const bool isSet = tolerance != NotSet;
        // An unset tolerance that was never seen in the file is left alone; one that was seen gets
        // an empty text, which removes its key.
        if (isSet || m_hasToleranceInFile[index])
            WriteOrRemove(file, m_sectionName, name, isSet ? misc::ToString(tolerance, 0) : misc::vxstring());
        // Remembers what the file now holds, so a second writing doesn't remove the same key
        // again. This is why the flags are mutable.
        m_hasToleranceInFile[index++] = isSet;
    }
}

void vxRovanVerificationParams::WriteColors(IniFileUpdate& file, const misc::vxstring& section) const
{
    // Decides by the name of the section alone, also when WriteAnalysisProgramSpecificParams
    // writes to another file.
    const bool areWhole = m_isNormalSession || section == GetProgramSpecificParamsKey();
    for (const auto& [name, value] : rovan::colorKeys)
        file.Write(section, name, areWhole ? m_settings.*value : RemoveColorKeys(m_settings.*value));
}

void vxRovanVerificationParams::WriteProgramSpecificParams() const
{
    IniFileUpdate::Run(m_iniFileName,
                       [&](IniFileUpdate& file)
                       { file.Write(m_sectionName, RestoreKey, m_settings.restoresProgramValues ? u"1" : u"0"); });
}

// Leaves the tolerance flags alone, so the given file may differ from the record's own.
void vxRovanVerificationParams::WriteAnalysisProgramSpecificParams(misc::vxstring sectionName,
                                                                   misc::vxstring iniFileName) const
{
    IniFileUpdate::Run(iniFileName, [&](IniFileUpdate& file) { WriteColors(file, sectionName); });
}
