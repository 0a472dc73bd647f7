/*
 * Keeps a host's own set of colour schemes, read once from an ini file if there is one. Get hands
 * out copies, so what a caller alters in one counts only when it comes back through Set.
 * FitToOperations builds a whole new scheme and stores it the same way.
 */
#include <rovan/toolpath/HostColorSchemes.h>

#include <rovan/settings/vxRovanIniParams.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>

#include <set>

namespace tpgraphic
{

HostColorSchemes::HostColorSchemes(const misc::vxstring& iniFileName)
{
    const misc::vxstring path = vxRovanIniParams::GetFullPathRelativeToExeLocation(iniFileName);
    if (misc::FileExists(path))
        m_settings.ReadIni(vxRovanIniParams::GetCurrentSettingsKey(), path);
}

misc::vxAutoPointer<vxToolpathColorScheme> HostColorSchemes::Get(Scheme::ToolpathDrawModes mode) const
{
    // A mode placed behind RemovedMaterial in the enumeration would get null here until this limit
    // is moved.
    if (mode <= Scheme::None || mode > Scheme::RemovedMaterial)
        return nullptr;
    return misc::MakeAutoPointer<Scheme>(m_settings.GetColorSchemeTable().GetToolpathColorScheme(mode));
}

void HostColorSchemes::Set(const Scheme& scheme)
{
    vxToolpathColorSchemeTable table = m_settings.GetColorSchemeTable();
    if (table.SetToolpathColorScheme(scheme))
        m_settings.SetColorSchemeTable(table);
}

void HostColorSchemes::FitToOperations(std::span<const std::uint32_t> numbers)
{
    constexpr auto Mode = Scheme::Operationnumber;
    // Else the colours count the operations, also those with the same number.
    const std::size_t count = m_settings.GetOperationNumberLegacyMode()
                                  ? std::set<std::uint32_t>(numbers.begin(), numbers.end()).size()
                                  : numbers.size();
    const Scheme& current = m_settings.GetColorSchemeTable().GetToolpathColorScheme(Mode);
    // With 5 entries and 3 needed, the first 3 stay as they are. With 2 entries and 3 needed, the
    // colours come from the base scheme and the values become 1, 2 and 3.
    const bool isEnough = current.Size() >= count;
    const Scheme source = isEnough ? current : m_settings.GetBaseColorScheme(Mode);

    Scheme fitted(current.IsRestoreProgramSpecificParamsFlagEnabled());
    fitted.SetDrawMode(Mode);
    for (std::size_t index = 0; index < count; ++index)
    {
        // The remainder starts again at the first colour when the base scheme has too few.
        const auto& [value, color] = source.GetColorList()[index % source.Size()];
        misc::vxstring text = isEnough ? value : misc::ToString(index + 1);
        fitted.AddRGB(text, color.GetRed(), color.GetGreen(), color.GetBlue());
    }
    Set(fitted);
}

} // namespace tpgraphic
