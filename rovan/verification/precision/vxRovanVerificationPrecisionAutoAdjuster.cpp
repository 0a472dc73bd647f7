/*
 * Decides how much finer the cells of a stock may be, and keeps the sheet that explains the
 * decision up to date. The constructor reads the settings, checks the tools and registers the
 * sheet, and the destructor takes the sheet out again. AdjustPrecision later turns the size set by
 * the host into the one to use, and only then are the tools followed through the programme. The
 * verdict and the factor travel in m_info, which both the checks and the sheet use.
 */
#include <rovan/verification/precision/vxRovanVerificationPrecisionAutoAdjuster.h>

#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/verification/precision/thintools.h>
#include <rovan/verification/precision/tooltraces.h>
#include <rovan/verification/precision/vxRovanVerificationPrecisionSheetFeeder.h>

#include <misc/core/numbertext.h>
#include <misc/files/inifile.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Adjuster = VerifierUtil::vxvPrecisionAutoAdjuster;

// A tool that several operations use is listed once for each of them.
Adjuster::Tools GetTools(const opCollection::vxRovanOperationListImpl& programme)
{
    Adjuster::Tools tools;
    for (const auto& operation : programme.GetOperations())
        for (const vxRovanToolData& tool : operation->tools)
            tools.push_back(tool.tool);
    return tools;
}

/// What is divided when nobody has set a size: the middle accuracy for stocks that are cut from all sides. The factors
/// make it finer than what the verifier takes by itself.
float GetUsualPrecision(const cadcam::vxTMesh<float>& stock)
{
    // A stock of 200 x 100 x 20 gets cells of 200 / 400 = 0.5, as its longest side decides.
    constexpr float CellsAlongStock = 400;
    const auto& box = stock.GetBoundingBox();
    return std::max({box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()}) / CellsAlongStock;
}

} // namespace

vxRovanVerificationPrecisionAutoAdjuster::vxRovanVerificationPrecisionAutoAdjuster(VerifiedSimulation& simulation,
                                                                                   const TargetGroup& group,
                                                                                   const Mesh& stock,
                                                                                   const misc::vxstring& iniFile,
                                                                                   std::uint32_t section)
    : m_simulation(simulation),
      m_stockName(group.stock->GetName()),
      m_workpieceName(group.workpiece ? group.workpiece->GetName() : misc::vxstring()),
      m_stock(stock),
      m_adjuster(stock, simulation.GetProgramme()->GetOverallMoveCount())
{
    // The settings come first, so that the check already works with them; its verdict in m_info is
    // what CanAdjust and the sheet read afterwards.
    const bool hasSheet = ReadSettings(iniFile, section);
    m_adjuster.CheckApplicability(GetTools(*simulation.GetProgramme()), m_info);
    if (!hasSheet || !m_adjuster.GetSettings().isEnabled)
        return;
    m_sheet = std::make_unique<vxRovanVerificationPrecisionSheetFeeder>();
    m_sheet->SetInfo(m_adjuster.GetSettings(), m_info);
    m_simulation.GetShownStocks().AddInformationProvider(*m_sheet);
}

vxRovanVerificationPrecisionAutoAdjuster::~vxRovanVerificationPrecisionAutoAdjuster()
{
    // The shown stocks refer to the sheet without owning it, so it is taken out here, before the
    // members are destroyed.
    if (m_sheet != nullptr)
        m_simulation.GetShownStocks().RemoveInformationProvider(*m_sheet);
}

misc::vxstring vxRovanVerificationPrecisionAutoAdjuster::GetIniFile(const misc::vxstring& chosen)
{
    return chosen.empty() ? vxRovanIniParams::GetExecutablesDirectory() + u"vxverifiergui.ini" : chosen;
}

/// A section of the stock's own stands over the common one.
/// @returns whether a sheet is wanted
bool vxRovanVerificationPrecisionAutoAdjuster::ReadSettings(const misc::vxstring& iniFile, std::uint32_t section)
{
    const misc::vxstring file = GetIniFile(iniFile);
    const auto read = [&](const misc::vxstring& name)
    {
        // Called first for the common section and then for the stock's own, so that values read
        // later replace earlier ones.
        m_adjuster.ReadSettings(file, name);
        return misc::ReadIniBool(name, u"precautoadjustmentdisplayonscreeninfo", false, file);
    };
    const bool hasSheet = read(u"verifier");
    return section == 0 ? hasSheet : read(u"verifier" + misc::ToString(section));
}

bool vxRovanVerificationPrecisionAutoAdjuster::CanAdjust() const noexcept
{
    return m_info.verdict == Adjuster::Verdict::Suitable;
}

float vxRovanVerificationPrecisionAutoAdjuster::AdjustPrecision(float precision, bool isWanted)
{
    // Both sizes are kept to make repeated starts harmless. With 0.1 from the host and a factor of
    // 2 the result is 0.05; when that 0.05 comes back, it is traced to 0.1 and gives 0.05 again,
    // not 0.025.
    const float before = m_adjustment.before = GetChosenPrecision(precision);
    // ComputeFactor goes through the whole programme, so it is called only when its result is
    // going to be used.
    const float factor = isWanted && CanAdjust() ? ComputeFactor() : 1;
    // A factor of 1 passes the size on as it is, even a 0 that nobody has set. A size set by the
    // host is only divided, while the usual one is also fitted to thin tools.
    if (factor == 1)
        m_adjustment.after = before;
    else if (before > 0)
        m_adjustment.after = before / factor;
    else
        m_adjustment.after = FitCellToTools(GetUsualPrecision(*m_stock) / factor, m_simulation, m_stockName, *m_stock);
    return m_adjustment.after;
}

float vxRovanVerificationPrecisionAutoAdjuster::ComputeFactor()
{
    // This refills m_info, so the sheet needs a new copy of it afterwards.
    m_adjuster.ComputeAdjustment(FollowTools(m_simulation, m_stockName, m_workpieceName), m_info);
    if (m_sheet != nullptr)
        m_sheet->SetInfo(m_adjuster.GetSettings(), m_info);
    return m_info.factor;
}

void vxRovanVerificationPrecisionAutoAdjuster::ShowInfoSheet(bool shows)
{
    if (m_sheet != nullptr)
        m_sheet->SetVisible(shows);
}

} // namespace rovan
