/*
 * Answers a host's calls about the stocks of a simulation, handing each on to the stock or the
 * verifier found under the given index. Calls that read or change the material itself first have
 * the pending cuts carried out by FinishCuts, and keep its share until they return. An index
 * without a stock is no error: setters then change no stock, and getters give a fallback value.
 * What holds for all stocks is kept in the settings of m_stocks and also handed to those that
 * exist already. m_progress is common to all stocks, so loading one of them concerns the others
 * too.
 */
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <rovan/control/vxRovanFacadeLink.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <misc/core/Attempts.h>
#include <misc/core/numbertext.h>
#include <misc/files/vxFileName.h>

// What hosts ask and choose: see rovan::vxIRovanVerification.

namespace rovan
{
namespace
{

/// Runs a command of the verifier in the mode in which it selects nothing.
void RunCommand(vxRovanVerifier& verifier, void (vxRovanVerifier::*command)())
{
    // Mode 3 stays as it is during the command; every other mode gives way to 6. A verifier in
    // mode 1 thus goes to 6, runs the command and returns to 1.
    constexpr std::uint32_t Keeps = 3;
    constexpr std::uint32_t Command = 6;
    const std::uint32_t mode = verifier.GetSelectionMode();
    if (mode != Keeps)
        verifier.SetSelectionMode(Command);
    misc::Attempts attempts;
    attempts.Try([&] { (verifier.*command)(); });
    // The old mode is back before Finish is called, so it is in place even if Finish throws.
    verifier.SetSelectionMode(mode);
    attempts.Finish();
}

/// One that lacks a cut is never given to anybody.
bool HasShape(const vxRovanVerification& stock)
{
    // IsActive comes first, since the verifier is asked for its stock only when the stock is
    // active.
    return stock.IsActive() && stock.GetVerifier()->HasStock();
}

// Callers rely on this never returning: they go on to use the shape right after their check. The
// name tells the host which of several stocks is meant.
[[noreturn]] void ThrowCantSave(const vxRovanVerification& stock)
{
    throw misc::vxException(0, u"This stock can't be saved, since it isn't cut: " + stock.GetStockName());
}

} // namespace

// Null when no stock has this index, which callers have to check. The result is a bare pointer
// that doesn't keep the stock alive.
vxRovanVerifier* vxRovanVerificationPlugin::FindVerifier(Index index) const
{
    const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index));
    return stock != nullptr ? stock->GetVerifier() : nullptr;
}

// Called after the new value is set, so that a handler that reads it back finds the new one.
void vxRovanVerificationPlugin::TellOfSettings() const
{
    m_simulation.GetNotificationDispatcher().NotifyChangedVerifierSettings();
}

/// With this index, or all.
template <class Function>
void vxRovanVerificationPlugin::ForSelected(Index index, const Function& function) const
{
    // An index without a stock means that the function isn't called at all. Callers that collect a
    // result in it must therefore start with a value for that case.
    if (index == All)
        m_stocks.ForEach(function);
    else if (const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index)))
        function(*stock);
}

/// Handlers hear of contacts then, and may even end the simulation.
/// @returns a share in it, to be kept by who still works with it
std::shared_ptr<const void> vxRovanVerificationPlugin::FinishCuts()
{
    // The share has to be taken before the cuts, as afterwards the simulation may already have
    // ended. A caller that drops the result gives up that protection at once, even though it still
    // goes on to use members.
    const std::shared_ptr<const void> share = m_simulation.GetFacadeLink().Hold();
    m_progress.ExecuteCuts();
    return share;
}

// Single stocks

/// The host may look at its stock.
vxRovanVerifier* vxRovanVerificationPlugin::GetVerifier(Index index)
{
    // The share covers the lookup, but ends with this call. It doesn't protect the pointer that
    // the host gets.
    const auto share = FinishCuts();
    return FindVerifier(index);
}

// Gives an empty name when no stock has this index.
misc::vxstring vxRovanVerificationPlugin::GetVerificationName(Index index) const
{
    const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index));
    return stock != nullptr ? stock->GetStockName() : misc::vxstring();
}

// The index is the one that the stock itself reports. An unknown name gives 0.
vxIRovanVerification::Index vxRovanVerificationPlugin::FindVerificationIndex(const misc::vxstring& name) const
{
    const CutStocks::Stock stock = m_stocks.Find(name);
    return stock != nullptr ? static_cast<Index>(stock->GetIndex()) : 0;
}

void vxRovanVerificationPlugin::RunVerifierCommandA(Index index)
{
    // Pending cuts aren't carried out first, and handlers of settings aren't told, since
    // RunCommand leaves the mode as it was.
    if (vxRovanVerifier* const verifier = FindVerifier(index))
        RunCommand(*verifier, &vxRovanVerifier::RunModeCommandA);
}

void vxRovanVerificationPlugin::RunVerifierCommandB(Index index)
{
    if (vxRovanVerifier* const verifier = FindVerifier(index))
        RunCommand(*verifier, &vxRovanVerifier::RunModeCommandB);
}

void vxRovanVerificationPlugin::SaveStock(Index index, misc::vxstring path)
{
    // Pending cuts have to be in the file too. The stock is looked up only afterwards, because
    // handlers that run during the cuts may change which stocks there are.
    const auto share = FinishCuts();
    const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index));
    if (stock == nullptr)
        return;
    // A single stock without a shape is an error here, whereas SaveStocks passes over such a stock
    // unless it has failed.
    if (!HasShape(*stock))
        ThrowCantSave(*stock);
    stock->GetVerifier()->SaveWorkpieceFile(path);
}

/// What has been cut after this move is cut again, since it is missing in the file.
void vxRovanVerificationPlugin::LoadStock(Index index, misc::vxstring path)
{
    // The order matters: pending cuts belong to the old shape, so they must be done before the
    // file replaces it.
    const auto share = FinishCuts();
    // StartHere below moves the common progress, hence for every stock. With a single stock there
    // is no other that could miss a cut, and this step is spared.
    if (m_stocks.GetCount() > 1)
        SynchronizePosition(); // so that the others lack nothing
    const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index));
    if (stock == nullptr)
        return;
    // The progress moves only after the file has been loaded. If loading throws, it stays where it
    // was.
    stock->LoadStock(path);
    m_progress.StartHere();
    // Gouges and excesses found on the former shape no longer fit the loaded one.
    m_simulation.GetNotificationDispatcher().NotifyGougeExcessReportInvalidate();
}

vxIRovanVerification::Mesh vxRovanVerificationPlugin::GetStockMesh(Index index, const misc::vxstring& path)
{
    const auto share = FinishCuts();
    const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index));
    // Both an unknown index and a stock without a shape give an empty mesh; unlike in SaveStock,
    // nothing is thrown.
    return stock != nullptr && HasShape(*stock) ? stock->GetVerifier()->GetStockMesh(path) : Mesh();
}

void vxRovanVerificationPlugin::SetVerifierOption(Index index, std::uint32_t value)
{
    if (const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index)))
    {
        stock->SetDrawMode(value);
        // Handlers are told only if there was a stock to change.
        TellOfSettings();
    }
}

void vxRovanVerificationPlugin::SetVerifierMode(Index index, std::uint32_t mode)
{
    if (vxRovanVerifier* const verifier = FindVerifier(index))
    {
        verifier->SetSelectionMode(mode);
        TellOfSettings();
    }
}

std::uint32_t vxRovanVerificationPlugin::GetVerifierMode(Index index) const
{
    const vxRovanVerifier* const verifier = FindVerifier(index);
    // 0 stands for a missing stock here, so it needn't be a mode that somebody has set.
    return verifier != nullptr ? verifier->GetSelectionMode() : 0;
}

void vxRovanVerificationPlugin::SetVerificationValueA(Index index, std::uint32_t model)
{
    if (const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index)))
    {
        stock->SetWorkpieceModel(model);
        TellOfSettings();
    }
}

std::uint32_t vxRovanVerificationPlugin::GetVerificationValueA(Index index) const
{
    const CutStocks::Stock stock = m_stocks.Get(static_cast<std::size_t>(index));
    // The fallback is 1 here, not 0 as in most getters of numbers in this class.
    return stock != nullptr ? stock->GetWorkpieceModel() : 1;
}

void vxRovanVerificationPlugin::SetVerifierParameter(Index index, float precision)
{
    if (vxRovanVerifier* const verifier = FindVerifier(index))
    {
        verifier->SetPrecision(precision);
        TellOfSettings();
    }
}

float vxRovanVerificationPlugin::GetVerificationValueB(Index index) const
{
    const vxRovanVerifier* const verifier = FindVerifier(index);
    return verifier != nullptr ? verifier->GetPrecision() : 0;
}

void vxRovanVerificationPlugin::SetToolSettings(Index index, const ToolPartSettings& settings, bool isForCurrentTool)
{
    if (vxRovanVerifier* const verifier = FindVerifier(index))
    {
        verifier->SetToolPartSettings(settings, isForCurrentTool);
        TellOfSettings();
    }
}

void vxRovanVerificationPlugin::GetToolSettings(Index index, ToolPartSettings& settings, bool isForCurrentTool) const
{
    // Without a verifier the settings of the caller stay untouched, so it should fill them before
    // the call if it reads them in any case.
    if (const vxRovanVerifier* const verifier = FindVerifier(index))
        settings = verifier->GetToolPartSettings(isForCurrentTool);
}

std::uint64_t vxRovanVerificationPlugin::QueryVerifierState(Index index)
{
    const vxRovanVerifier* const verifier = FindVerifier(index);
    return verifier != nullptr ? verifier->QueryState() : 0;
}

void vxRovanVerificationPlugin::ApplyVerifierRequest(Index index, void* request)
{
    // The request is passed on as it is, without a look at it; a missing verifier drops it
    // silently.
    if (vxRovanVerifier* const verifier = FindVerifier(index))
        verifier->ApplyRequest(request, 0);
}

void vxRovanVerificationPlugin::SetVerifierValueC(Index index, std::uint32_t value)
{
    if (vxRovanVerifier* const verifier = FindVerifier(index))
        verifier->SetFirstFixedValue(value);
}

void vxRovanVerificationPlugin::SetVerifierValueD(Index index, std::uint32_t value)
{
    if (vxRovanVerifier* const verifier = FindVerifier(index))
        verifier->SetSecondFixedValue(value);
}

void vxRovanVerificationPlugin::GetVerifiedPosition(
    Index index, misc::vxAutoPointer<opCollection::vxRovanOperationIterator>& operation,
    misc::vxAutoPointer<opCollection::vxRovanComplexMoveIterator>& move) const
{
    // The index only decides whether there is an answer, since the position is the same for all
    // stocks. Without a verifier both iterators keep what they held.
    if (FindVerifier(index) == nullptr)
        return;
    // Cleared before the place is known, so that a place without an operation gives two empty
    // iterators rather than old ones.
    operation = {};
    move = {};
    const opCollection::MovePlace last = m_progress.GetLastWholeMove();
    if (last.operation == nullptr)
        return;
    // One programme serves both iterators, so that operation and move belong together.
    const auto programme = m_simulation.GetProgramme();
    operation = misc::MakeAutoPointer<opCollection::vxRovanOperationIterator>(*programme, last.operation->index);
    move = misc::MakeAutoPointer<opCollection::vxRovanComplexMoveIterator>(last.move, programme->GetProgramme());
}

// All stocks, also those to come

bool vxRovanVerificationPlugin::GetGougesAfterFastForward() const
{
    // Read from the common settings and not from a stock, so there is an answer even before the
    // first stock exists.
    return m_stocks.GetSettings().findsGougesAfterFastForward;
}

void vxRovanVerificationPlugin::SetGougesAfterFastForward(bool isOn)
{
    // Two steps are needed: the common settings serve stocks that are made later, the loop those
    // that exist. Without either, stocks would differ by the time of their making.
    m_stocks.GetSettings().findsGougesAfterFastForward = isOn;
    m_stocks.ForEach([&](vxRovanVerification& stock) { stock.SetGougesAfterFastForwardIn3Axis(isOn); });
    TellOfSettings();
}

bool vxRovanVerificationPlugin::GetVerifierFlag() const
{
    return m_stocks.GetSettings().verifierOption;
}

void vxRovanVerificationPlugin::SetVerifierFlag(bool isOn)
{
    m_stocks.GetSettings().verifierOption = isOn;
    m_stocks.ForEach([&](vxRovanVerification& stock) { stock.SetVerifierOption(isOn); });
    TellOfSettings();
}

void vxRovanVerificationPlugin::SetGuiOption(bool isOn)
{
    m_stocks.GetSettings().showsEdges = isOn;
    m_stocks.ForEach([&](vxRovanVerification& stock) { stock.ShowEdges(isOn); });
    TellOfSettings();
}

misc::vxstring vxRovanVerificationPlugin::GetEngineSettingsPath() const
{
    return m_stocks.GetSettings().hostString;
}

void vxRovanVerificationPlugin::SetEngineSettingsPath(const misc::vxstring& path)
{
    m_stocks.GetSettings().hostString = path;
    // This one goes to the verifier of each stock, whereas the switches above go to the stock
    // itself.
    m_stocks.ForEach([&](const vxRovanVerification& stock) { stock.GetVerifier()->SetHostString(path); });
    TellOfSettings();
}

// Chunks of the stocks

float vxRovanVerificationPlugin::ProbeStock(Index index, std::int32_t chunk, const Point& direction, bool isPreview,
                                            bool isAnimated)
{
    const auto share = FinishCuts();
    // Stays -1 when no stock has this index. With All, each stock overwrites it, so the last one
    // visited decides: distances of 4 and then 2 give 2.
    float distance = -1;
    ForSelected(index,
                [&](vxRovanVerification& stock)
                { distance = stock.SelectChunk(chunk, direction, isPreview, isAnimated); });
    // Started once, after all chosen stocks have made their selection, and not once for each of
    // them.
    if (isAnimated)
        m_animation.Start();
    return distance;
}

void vxRovanVerificationPlugin::SetProbeValue(Index index, std::uint32_t chunk)
{
    // Pending cuts may still divide or remove material, so they are done before a chunk is picked
    // by its number.
    const auto share = FinishCuts();
    ForSelected(index, [&](vxRovanVerification& stock) { stock.DeleteChunk(chunk); });
}

void vxRovanVerificationPlugin::EndProbe(Index index)
{
    // Releasing needs no finished cuts, so none are carried out here and no share is held.
    ForSelected(index, [](vxRovanVerification& stock) { stock.ReleaseChunk(); });
}

// Reports

void vxRovanVerificationPlugin::SetExcessShown(Index index, bool isShown)
{
    // The reporter keeps its switches by index, not by stock. This check prevents a switch for an
    // index that has no stock.
    if (FindVerifier(index) != nullptr)
        m_reporter.SetShown(DeviationReporter::Kind::Excesses, static_cast<std::size_t>(index), isShown);
}

void vxRovanVerificationPlugin::SetGougesShown(Index index, bool isShown)
{
    if (FindVerifier(index) != nullptr)
        m_reporter.SetShown(DeviationReporter::Kind::Gouges, static_cast<std::size_t>(index), isShown);
}

bool vxRovanVerificationPlugin::IsExcessShown(Index index) const
{
    return m_reporter.IsShown(DeviationReporter::Kind::Excesses, static_cast<std::size_t>(index));
}

bool vxRovanVerificationPlugin::AreGougesShown(Index index) const
{
    return m_reporter.IsShown(DeviationReporter::Kind::Gouges, static_cast<std::size_t>(index));
}

void vxRovanVerificationPlugin::SetRelativeThreshold(float threshold, Index index)
{
    ForSelected(index, [&](vxRovanVerification& stock) { stock.SetDeviationThreshold(threshold); });
    // Told in any case, even when no stock has this index, unlike in SetVerifierMode.
    TellOfSettings();
}

void vxRovanVerificationPlugin::SetAbsoluteThreshold(float offset, Index index)
{
    ForSelected(index, [&](vxRovanVerification& stock) { stock.SetDeviationOffset(offset); });
    TellOfSettings();
}

void vxRovanVerificationPlugin::SetCollisionCheckingEnabled(bool isEnabled, Index index)
{
    ForSelected(index, [&](vxRovanVerification& stock) { stock.SetReportToollessDeviations(isEnabled); });
    TellOfSettings();
}

void vxRovanVerificationPlugin::SetReportLimitA(std::int32_t limit, Index index)
{
    ForSelected(index, [&](vxRovanVerification& stock) { stock.SetMaxGougeCount(limit); });
    TellOfSettings();
}

void vxRovanVerificationPlugin::SetReportLimitB(std::int32_t limit, Index index)
{
    ForSelected(index, [&](vxRovanVerification& stock) { stock.SetMaxExcessCount(limit); });
    TellOfSettings();
}

float vxRovanVerificationPlugin::GetRelativeThreshold(Index index) const
{
    constexpr float WithoutStock = 0.1F;
    // For All, the stock at 0 speaks for the others. They agree after a call of the setter with
    // All, but may differ once a single one has been set.
    const CutStocks::Stock stock = m_stocks.Get(index == All ? 0 : static_cast<std::size_t>(index));
    return stock != nullptr ? stock->GetDeviationThreshold() : WithoutStock;
}

float vxRovanVerificationPlugin::GetAbsoluteThreshold(Index index) const
{
    const CutStocks::Stock stock = m_stocks.Get(index == All ? 0 : static_cast<std::size_t>(index));
    return stock != nullptr ? stock->GetDeviationOffset() : 0;
}

bool vxRovanVerificationPlugin::IsCollisionCheckingEnabled(Index index) const
{
    const CutStocks::Stock stock = m_stocks.Get(index == All ? 0 : static_cast<std::size_t>(index));
    // False when there is no stock.
    return stock != nullptr && stock->GetReportToollessDeviations();
}

void vxRovanVerificationPlugin::SetStockDisplay(bool isOn, const misc::vxColor* color, Index index)
{
    ForSelected(index, [&](vxRovanVerification& stock) { stock.SetStockColorOverride(isOn, color); });
}

// Files of all stocks

/// Those without anything to write are left out, and don't count. Of those that couldn't be cut the host hears in the
/// end.
template <class Write>
void vxRovanVerificationPlugin::WriteStocks(const misc::vxstring& path, const Write& write)
{
    const auto share = FinishCuts();
    // Decided by the number of stocks, not of files. If only one of two stocks has a shape, its
    // file is still numbered.
    const bool areNumbered = m_stocks.GetCount() > 1;
    std::uint32_t number = 0;
    m_stocks.ForEach(
        [&](const vxRovanVerification& stock)
        {
            // Asked before the shape, since a failed stock without one would otherwise be left out
            // without a word.
            if (stock.HasFailed())
                ThrowCantSave(stock);
            if (!HasShape(stock))
                return;
            // Made anew from the path for each stock, so that numbers don't pile up in the name.
            // The number rises only for stocks that are written: of three stocks with the second
            // lacking a shape, the first gets _1 and the third _2.
            misc::vxFileName file(path, false);
            if (areNumbered)
                file.AppendToName(u"_" + misc::ToString(++number));
            write(*stock.GetVerifier(), file.GetFullPath());
        });
}

void vxRovanVerificationPlugin::SaveStocks(const misc::vxstring& path)
{
    WriteStocks(path, [](vxRovanVerifier& verifier, const misc::vxstring& file) { verifier.SaveWorkpieceFile(file); });
}

void vxRovanVerificationPlugin::ExportStocks(const misc::vxstring& path, double tolerance)
{
    WriteStocks(path,
                [tolerance](vxRovanVerifier& verifier, const misc::vxstring& file)
                { static_cast<void>(verifier.GetStockMesh(file, static_cast<float>(tolerance))); });
}

} // namespace rovan
