/*
 * Carries a host's own settings between its members and two sections of an ini file. The section
 * "startup" is used whichever set the process has chosen, and the machine limits have a section to
 * themselves. Reading mostly offers the present value of a member as the default, so it can be
 * repeated on a filled object. Writing puts out all members in one update.
 */
#include <rovan/settings/vxRovanIntegrationIniParams.h>

#include <rovan/settings/IniSection.h>
#include <rovan/settings/iniforms.h>
#include <rovan/settings/vxRovanIniParams.h>

using namespace iniforms;

namespace
{

constexpr char16_t WindowStyle[] = u"WndStyle";
constexpr char16_t ReportFile[] = u"ReportFile";
constexpr char16_t JobSetupFile[] = u"JobSetupFile";
constexpr char16_t StockMode[] = u"GenerateStockMode";
constexpr char16_t StockFile[] = u"StockFile";
constexpr char16_t StockTolerance[] = u"SaveStockTolerance";
constexpr char16_t ReportNotOnTop[] = u"ReportFileNotOnTop";
constexpr char16_t MachineLimits[] = u"MachineLimits";

// Passed for the three file names and the tolerance; flags, mode and limits use the ordinary
// lookup.
constexpr auto OwnOnly = IniSection::Lookup::OwnOnly;

} // namespace

vxRovanIntegrationIniParams::vxRovanIntegrationIniParams(const misc::vxstring& iniFileName) : m_iniFileName(iniFileName)
{
    Read();
}

void vxRovanIntegrationIniParams::Read()
{
    const IniSection startUp(m_iniFileName, vxRovanIniParams::GetCurrentSettingsKey());
    // The old value is both the text for a missing key and the fallback given to the parser.
    const auto readFlag = [&](const char16_t* key, bool old)
    { return NonZero.parse(startUp.Read(key, NonZero.print(old)), old); };

    m_windowStyle = readFlag(WindowStyle, m_windowStyle);
    m_reportFile = startUp.Read(ReportFile, m_reportFile, OwnOnly);
    m_jobSetupFile = startUp.Read(JobSetupFile, m_jobSetupFile, OwnOnly);
    // A missing key gives 0 and so resets the mode, whereas a 3 or a -1 fails the range test and
    // leaves the old one.
    const int mode = Whole<int>.parse(startUp.Read(StockMode, u"0"), 0);
    if (mode >= 0 && mode <= 2)
        m_stockMode = static_cast<GenerateStockMode>(mode);
    m_stockFile = startUp.Read(StockFile, m_stockFile, OwnOnly);
    // When this throws, the members above already have their new values, while the flag and the
    // limits below keep the old ones.
    m_stockTolerance = Distance<float>.parse(startUp.Read(StockTolerance, {}, OwnOnly), 0);
    m_reportNotOnTop = readFlag(ReportNotOnTop, m_reportNotOnTop);

    using Limits = post::vxQDLParam::MachineLimits;
    const IniSection post(m_iniFileName, GetPostSettingsKey());
    m_machineLimits =
        Whole<Limits>.parse(post.Read(MachineLimits, Whole<Limits>.print(m_machineLimits)), m_machineLimits);
}

void vxRovanIntegrationIniParams::Write() const
{
    IniFileUpdate::Run(m_iniFileName, [this](IniFileUpdate& file) { Write(file); });
}

void vxRovanIntegrationIniParams::Write(IniFileUpdate& file) const
{
    IniSection startUp(file, vxRovanIniParams::GetCurrentSettingsKey());
    startUp.Write(WindowStyle, Flag.print(m_windowStyle));
    startUp.Write(ReportFile, m_reportFile);
    startUp.Write(JobSetupFile, m_jobSetupFile);
    startUp.Write(StockMode, misc::ToString(static_cast<int>(m_stockMode)));
    startUp.Write(StockFile, m_stockFile);
    startUp.Write(StockTolerance, misc::ToString(m_stockTolerance, 0));
    startUp.Write(ReportNotOnTop, Flag.print(m_reportNotOnTop));
    // Goes through the file, because the section object above is bound to "startup".
    file.Write(GetPostSettingsKey(), MachineLimits, misc::ToString(static_cast<int>(m_machineLimits)));
}
