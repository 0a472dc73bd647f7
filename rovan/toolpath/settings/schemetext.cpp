/*
 * Turns the text of an ini file into a colour scheme and back. Reading splits the text at
 * semicolons into parts and each part at commas into fields, then adds the entries to a scheme
 * whose mode is already set, and sorts them. The built-in schemes take the same way, starting from
 * the default entries of their mode.
 */
#include <rovan/toolpath/settings/schemetext.h>

#include <rovan/toolpath/settings/drawmodes.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/core/vxmiscException.h>

#include <span>

namespace tpgraphic
{
namespace
{

constexpr std::size_t FieldsPerColor = 3;
constexpr std::size_t FieldsPerEntry = 4;

using Fields = std::vector<misc::vxstring>;

// Serves both levels, first with ";" for the parts and then with "," for the fields in a part.
Fields Split(const misc::vxstring& text, const char16_t* separator)
{
    misc::vxTokenizer fields(separator, u"\"", true);
    fields.Tokenize(text);
    return fields.GetTokens();
}

// One bad component costs only itself; the entry and the rest of the list are kept.
float ReadPart(const misc::vxstring& text)
{
    try
    {
        return misc::FromString<float>(text);
    }
    catch (const vxmiscException&)
    {
        return 0;
    }
}

// Up to four fields are never uneven, since three are a colour without a value. Of longer lists, 8
// fields pass and 7 don't.
bool IsUneven(const Fields& fields)
{
    return fields.size() > FieldsPerEntry && fields.size() % FieldsPerEntry != 0;
}

// Takes the value as a copy, because AddRGB rewrites it. A value that AddRGB refuses as a
// duplicate is dropped without notice, so the first entry stays. The colour must have at least
// three fields.
void AddEntry(vxToolpathColorScheme& scheme, misc::vxstring value, std::span<const misc::vxstring> color)
{
    scheme.AddRGB(value, ReadPart(color[0]), ReadPart(color[1]), ReadPart(color[2]));
}

// The mode has to be set before the first entry, as AddRGB formats values according to it.
vxToolpathColorScheme MakeScheme(vxToolpathColorScheme::ToolpathDrawModes mode, bool isProgramSpecific)
{
    vxToolpathColorScheme scheme(isProgramSpecific);
    scheme.SetDrawMode(mode);
    return scheme;
}

} // namespace

vxToolpathColorScheme ReadScheme(vxToolpathColorScheme::ToolpathDrawModes mode, const misc::vxstring& text,
                                 bool restoreValues)
{
    // If this is false, a value in the text is replaced by its running number: "5,1,0,0;7,0,1,0"
    // then gives the values 1 and 2.
    const bool hasValues = restoreValues || text.find(u";") == misc::vxstring::npos;
    vxToolpathColorScheme scheme = MakeScheme(mode, hasValues);
    std::vector<Fields> parts;
    for (const misc::vxstring& part : Split(text, u";"))
        parts.push_back(Split(part, u","));
    if (parts.size() == 1 && IsUneven(parts.front()))
        parts.front() = Split(GetDrawMode(mode).defaultEntries, u",");

    std::uint32_t number = 1;
    for (const Fields& part : parts)
    {
        const std::span<const misc::vxstring> fields = part;
        // Three fields are a bare colour and get a number even when values are restored. The loop
        // below needs four fields and so skips such a part.
        if (fields.size() == FieldsPerColor)
            AddEntry(scheme, misc::ToString(number++), fields);
        // Fields that don't fill an entry are left out: a part of six gives one entry.
        for (std::size_t field = 0; field + FieldsPerEntry <= fields.size(); field += FieldsPerEntry, ++number)
            AddEntry(scheme, hasValues ? fields[field] : misc::ToString(number), fields.subspan(field + 1));
    }
    // Sort throws for this mode as soon as there are two entries.
    if (mode != vxToolpathColorScheme::RemovedMaterial) // which has no order
        scheme.Sort(true, false);
    return scheme;
}

misc::vxstring WriteScheme(const vxToolpathColorScheme& scheme, bool withValues)
{
    const auto getPart = [](float part) { return misc::ToString(part, 3); };
    misc::vxstring text;
    for (const auto& [value, color] : scheme.GetColorList())
    {
        // Without the values only the order tells the entries apart, and ReadScheme numbers them
        // from 1 again.
        if (withValues)
            text += value + u",";
        text += getPart(color.GetRed()) + u"," + getPart(color.GetGreen()) + u"," + getPart(color.GetBlue()) + u";";
    }
    return text;
}

vxToolpathColorScheme MakeBaseScheme(vxToolpathColorScheme::ToolpathDrawModes mode, bool isProgramSpecific)
{
    // The default entries are always read with their values. The scheme gets the caller's flag
    // only afterwards, as ReadScheme has set its own.
    vxToolpathColorScheme scheme = ReadScheme(mode, GetDrawMode(mode).defaultEntries, true);
    scheme.SetRestoreProgramSpecificParamsFlag(isProgramSpecific);
    return scheme;
}

} // namespace tpgraphic
