#pragma once

#include <rovan/verification/plugin/targetgroups.h>
#include <rovan/verification/precision/workpiecemodel.h>
#include <rovan/verification/stock/vxRovanVerification.h>

#include <misc/core/Attempts.h>

#include <algorithm>
#include <map>
#include <optional>
#include <utility>

class vxIProgressDialogHandler;

namespace rovan
{

/// Which stocks are cut: one for each workpiece, each with its verifier, as hosts count them.
///
/// Handlers hear of much that happens here, and may have the stocks unloaded. Whoever works with one holds a share.
class CutStocks
{
public:
    using Stock = std::shared_ptr<vxRovanVerification>;

    /// What hosts choose for all stocks, also for later ones.
    struct Settings
    {
        bool findsGougesAfterFastForward = true;
        bool verifierOption = true;
        bool showsEdges = false;
        misc::vxstring hostString;
        misc::vxstring iniFile;          ///< of the verifier's user interface
        misc::vxstring presentationFile; ///< from which stocks without settings of their own get some; empty for none
    };

    explicit CutStocks(VerifiedSimulation& simulation) : m_simulation(simulation) {}
    CutStocks(const CutStocks&) = delete;
    CutStocks& operator=(const CutStocks&) = delete;
    ~CutStocks();

    [[nodiscard]] std::size_t GetCount() const noexcept { return m_stocks.size(); }
    /// Null from GetCount() on.
    [[nodiscard]] Stock Get(std::size_t index) const noexcept { return index < GetCount() ? m_stocks[index] : Stock(); }
    /// Finds a stock by its name; null when there is none.
    [[nodiscard]] Stock Find(const misc::vxstring& name) const;

    /// Calls the function with each stock, whatever becomes of the others. It may unload them.
    /// @throws the first error, in the end
    template <class Function>
    void ForEach(const Function& function) const
    {
        const Visit visit(*this);
        misc::Attempts attempts;
        for (std::size_t index = 0; index < GetCount(); ++index)
            attempts.Try([&] { function(*m_stocks[index]); });
        attempts.Finish();
    }

    /// Whether the function says yes to one of them. It only looks: nobody may hear of anything meanwhile.
    template <class Function>
    [[nodiscard]] bool HasAny(const Function& function) const
    {
        return std::ranges::any_of(m_stocks, [&](const Stock& stock) { return function(*stock); });
    }

    // What there is to be cut

    /// The programme is another one.
    /// @param keeps the stocks of the one before go on
    void TakeProgramme(bool keeps);
    void ForgetTargets() { m_groups = {}; }

    // From start to end

    /// Begins with fresh stocks. How finely a stock is kept, judged and coloured stays as hosts have set it.
    /// @param keeps the stocks that there are go on as they are
    /// @param progress hears of it; may be null
    /// @throws what a stock raises, when the others are ready; it isn't cut then
    void Renew(bool keeps, vxIProgressDialogHandler* progress);
    void Unload();
    /// The same, but the next ones are kept and judged as these have been.
    void PutAway();
    /// The next stocks are other ones.
    void ForgetStockSettings() { m_stockSettings.clear(); }

    // While they are cut

    /// The machine holds other tools.
    void CollectTools();

    [[nodiscard]] Settings& GetSettings() noexcept { return m_settings; }
    [[nodiscard]] const Settings& GetSettings() const noexcept { return m_settings; }

private:
    /// What hosts have set for one stock.
    struct StockSettings
    {
        vxRovanVerification::PrecisionAdjuster adjuster;
        float precision = 0;
        float offset = 0;
        float threshold = 0;
        std::int32_t maxGouges = 0;
        std::int32_t maxExcesses = 0;
        bool tellsOfUncut = false;
        std::uint32_t drawMode = 0;
        std::uint32_t cutParts = 0;
        std::uint32_t checkedParts = 0;
    };

    /// While it lives, stocks stay that are unloaded meanwhile. A share in each would cost more than most visits.
    class Visit
    {
    public:
        explicit Visit(const CutStocks& stocks) noexcept : m_stocks(stocks) { ++m_stocks.m_visits; }
        Visit(const Visit&) = delete;
        Visit& operator=(const Visit&) = delete;
        ~Visit()
        {
            if (--m_stocks.m_visits == 0 && !m_stocks.m_former.empty())
                const auto gone = std::exchange(m_stocks.m_former, {});
        }

    private:
        const CutStocks& m_stocks;
    };

    void KeepSettings();
    void Create();
    void ChooseModel();
    void WarnOfMissingShapes() const;
    void Prepare(vxRovanVerification& stock);

    VerifiedSimulation& m_simulation;
    Settings m_settings;
    std::optional<TargetGroups> m_groups; ///< none until somebody has looked for them
    std::vector<Stock> m_stocks;
    mutable unsigned m_visits = 0;                           ///< under way, within each other
    mutable std::vector<Stock> m_former;                     ///< that somebody may still visit
    std::map<misc::vxstring, StockSettings> m_stockSettings; ///< by the name of the stock
    vxRovanVerification::HeldTools m_tools;
    std::optional<WorkpieceModel> m_model; ///< none until the programme has been looked through
};

} // namespace rovan
