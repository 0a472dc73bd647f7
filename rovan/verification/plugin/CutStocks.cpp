/*
 * Builds, equips and takes down the stocks of a simulation, one for each target group. Renew runs
 * the whole sequence: it finds groups, creates stocks, collects tools, chooses a workpiece model,
 * then prepares and reinitializes each stock, and each step uses what the ones before it left in
 * the members. Settings outlive a stock because they are stored under its name and applied to the
 * next one of that name. Since handlers may unload stocks in the middle of a call, the code works
 * on copies or holds shares.
 */
#include <rovan/verification/plugin/CutStocks.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/verification/plugin/presentationfiles.h>
#include <rovan/verification/stock/vxRovanVerifierNotificationHandler.h>

#include <algorithm>

namespace rovan
{

CutStocks::~CutStocks()
{
    // Unload rethrows what a stock raised, and an exception that leaves a destructor would end the
    // program.
    LogErrors([this] { Unload(); });
}

CutStocks::Stock CutStocks::Find(const misc::vxstring& name) const
{
    const auto found = std::ranges::find(m_stocks, name, [](const Stock& stock) { return stock->GetStockName(); });
    return found != m_stocks.end() ? *found : Stock();
}

void CutStocks::TakeProgramme(bool keeps)
{
    // The model is dropped even if the stocks go on, so that the next Renew chooses it for the new
    // programme.
    m_model = {};
    if (!keeps)
        ForgetTargets();
}

void CutStocks::Renew(bool keeps, vxIProgressDialogHandler* progress)
{
    // Must come first: it empties the list, which makes Create run below, and stores the settings
    // that Prepare reads.
    if (!keeps)
        PutAway();
    if (!m_groups)
        m_groups = FindTargetGroups(m_simulation);
    if (m_stocks.empty())
        Create();
    // Goes before ChooseModel, which takes the tools into account, and after Create, so that new
    // stocks get them too.
    CollectTools();
    if (!m_model)
        ChooseModel();

    // The copy keeps each stock alive during the calls and shows by comparison whether a handler
    // has replaced or unloaded them.
    const std::vector<Stock> stocks = m_stocks;
    misc::Attempts attempts;
    for (const Stock& stock : stocks)
        attempts.Try(
            [&]
            {
                Prepare(*stock);
                if (m_stocks == stocks) // else a handler has come in between
                    stock->Reinitialize(keeps, progress);
            });
    if (m_stocks == stocks)
        attempts.Try([this] { WarnOfMissingShapes(); });
    attempts.Finish();
}

/// Who has asked for cut stocks and gets none is told why. One that is empty may still get what another one hands over.
void CutStocks::WarnOfMissingShapes() const
{
    misc::vxstring names;
    for (const Stock& stock : m_stocks)
    {
        // One stock with a shape is enough to keep quiet.
        if (stock->HasShape())
            return;
        // The first name follows a colon, later ones a comma: stocks A and B give ": A, B".
        names += (names.empty() ? u": " : u", ") + stock->GetStockName();
    }
    m_simulation.GetNotificationDispatcher().NotifyWarningMessage(
        {VerificationWarning,
         names.empty() ? misc::vxstring(u"Nothing is cut, since the machine has no stock.")
                       : u"Nothing is cut, since there is no shape for the stock" + names});
}

void CutStocks::KeepSettings()
{
    // Entries of stocks that no longer exist stay, so a name that comes back finds its settings
    // again.
    for (const Stock& stock : m_stocks)
        m_stockSettings.insert_or_assign(stock->GetStockName(),
                                         StockSettings{.adjuster = stock->GetPrecisionAdjuster(),
                                                       .precision = stock->GetVerifier()->GetPrecision(),
                                                       .offset = stock->GetDeviationOffset(),
                                                       .threshold = stock->GetDeviationThreshold(),
                                                       .maxGouges = stock->GetMaxGougeCount(),
                                                       .maxExcesses = stock->GetMaxExcessCount(),
                                                       .tellsOfUncut = stock->GetReportToollessDeviations(),
                                                       .drawMode = stock->GetDrawMode(),
                                                       .cutParts = stock->GetCutPartsMask(),
                                                       .checkedParts = stock->GetCheckedPartsMask()});
}

/// A stock refers to its group, so both go together.
void CutStocks::Create()
{
    struct Pair
    {
        Pair(VerifiedSimulation& simulation, const std::shared_ptr<TargetGroup>& theGroup, std::size_t index)
            : group(theGroup), stock(simulation, *group, static_cast<std::uint32_t>(index))
        {
        }
        // Declared before the stock, so it is built first and destroyed last; the stock refers to
        // it throughout.
        std::shared_ptr<TargetGroup> group;
        vxRovanVerification stock;
    };
    std::vector<Stock> stocks;
    for (const auto& group : *m_groups)
    {
        const auto pair = std::make_shared<Pair>(m_simulation, group, stocks.size());
        // This share points to the stock but owns the whole pair, so whoever holds the stock also
        // keeps its group.
        stocks.emplace_back(pair, &pair->stock);
    }
    m_stocks = std::move(stocks);
}

void CutStocks::ChooseModel()
{
    std::vector<const mkdStockGeometry*> stocks;
    for (const auto& group : *m_groups)
        stocks.push_back(group->stock.Get());
    m_model = ChooseWorkpieceModel(m_simulation, stocks, m_tools);
}

// Needs m_model to be set. Remembered settings win over the presentation file, which is read only
// for a stock without any.
void CutStocks::Prepare(vxRovanVerification& stock)
{
    stock.SetGougesAfterFastForwardIn3Axis(m_settings.findsGougesAfterFastForward);
    stock.SetVerifierOption(m_settings.verifierOption);
    stock.ShowEdges(m_settings.showsEdges);
    stock.SetHostString(m_settings.hostString);
    const auto known = m_stockSettings.find(stock.GetStockName());
    bool needsGeneralModel = false;
    if (known != m_stockSettings.end() && known->second.adjuster != nullptr)
        needsGeneralModel = stock.SetPrecisionAdjuster(known->second.adjuster);
    else
        needsGeneralModel = stock.EnsurePrecisionAdjuster(m_settings.iniFile);
    if (known != m_stockSettings.end())
    {
        stock.GetVerifier()->SetPrecision(known->second.precision);
        stock.SetDeviationOffset(known->second.offset);
        stock.SetDeviationThreshold(known->second.threshold);
        stock.SetMaxGougeCount(known->second.maxGouges);
        stock.SetMaxExcessCount(known->second.maxExcesses);
        stock.SetReportToollessDeviations(known->second.tellsOfUncut);
        stock.SetDrawMode(known->second.drawMode);
        stock.SetCutPartsMask(known->second.cutParts);
        stock.SetCheckedPartsMask(known->second.checkedParts);
    }
    else if (!m_settings.presentationFile.empty())
        ReadStockSettings(m_settings.presentationFile, stock);
    // The general model replaces the chosen one for this stock alone; m_model stays as it is for
    // the others.
    stock.SetWorkpieceModel(static_cast<std::uint32_t>(needsGeneralModel ? WorkpieceModel::FromAllSides : *m_model));
}

void CutStocks::Unload()
{
    // The list is emptied before any Release, so a handler that calls back finds no stocks, and a
    // nested Unload has nothing to do.
    const std::vector<Stock> stocks = std::exchange(m_stocks, {});
    // ForEach passes plain references, so stocks unloaded during a visit are parked here until the
    // outermost visit ends.
    if (m_visits > 0)
        m_former.insert(m_former.end(), stocks.begin(), stocks.end());
    misc::Attempts attempts;
    for (const Stock& stock : stocks)
        attempts.Try([&] { stock->Release(); });
    attempts.Finish();
}

void CutStocks::PutAway()
{
    // Reads the settings from the live stocks, so it has to precede Unload.
    KeepSettings();
    Unload();
}

/// Those that come later in the order of their names come first.
void CutStocks::CollectTools()
{
    m_tools.clear();
    m_simulation.GetKinematicsProcessor().EnumerateObjects(
        [this](const misc::vxstring& /*name*/, const vxMapValue& entry)
        { m_tools.push_back(static_cast<const mkdHeldTool*>(entry.position->GetValue().Get())); },
        mkdObjectType::HeldTool);
    std::ranges::sort(m_tools, std::greater(), [](const mkdHeldTool* tool) { return tool->GetName(); });
    ForEach([this](vxRovanVerification& stock) { stock.SetHeldTools(m_tools); });
}

} // namespace rovan
