#pragma once

#include <rovan/verification/plugin/targetgroups.h>
#include <rovan/verification/stock/vxRovanVerification.h>

#include <map>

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
        misc::vxstring hostString;
        misc::vxstring iniFile; ///< of the verifier's user interface
    };

    CutStocks(VerifiedSimulation& simulation, vxRovanVerifierHandle::RedrawRequest redraw);
    CutStocks(const CutStocks&) = delete;
    CutStocks& operator=(const CutStocks&) = delete;
    ~CutStocks();

    [[nodiscard]] std::size_t GetCount() const noexcept { return m_stocks.size(); }
    /// Null from GetCount() on.
    [[nodiscard]] Stock Get(std::size_t index) const noexcept { return index < GetCount() ? m_stocks[index] : Stock(); }
    /// By the name of the stock; null when there is none.
    [[nodiscard]] Stock Find(const misc::vxstring& name) const;

    /// Calls the function with each stock. It may unload them.
    template <class Function>
    void ForEach(const Function& function) const
    {
        for (std::size_t index = 0; index < GetCount(); ++index)
        {
            const Stock stock = m_stocks[index];
            function(*stock);
        }
    }

    // What there is to be cut

    /// The programme is another one, on the same machine or not.
    void FindTargets();
    [[nodiscard]] bool HasTargets() const noexcept { return !m_groups.empty(); }
    void ForgetTargets();

    // From start to end

    /// Begins with fresh stocks. What hosts have set for reports of a stock stays.
    /// @param keeps the stocks that there are go on as they are
    /// @param progress hears of it; may be null
    /// @throws what a stock raises, when the others are ready; it isn't cut then
    void Renew(bool keeps, vxIProgressDialogHandler* progress);
    void Unload();
    /// The next stocks are judged as the host wants it at first.
    void ForgetReportSettings() { m_reportSettings.clear(); }

    // While they are cut

    /// The machine holds other tools.
    void CollectTools();

    [[nodiscard]] Settings& GetSettings() noexcept { return m_settings; }
    [[nodiscard]] const Settings& GetSettings() const noexcept { return m_settings; }

private:
    /// By which deviations are judged, and the cells.
    struct ReportSettings
    {
        vxRovanVerification::PrecisionAdjuster adjuster;
        float offset = 0;
        float threshold = 0;
    };

    void KeepReportSettings();
    void Create();
    void Prepare(vxRovanVerification& stock);

    VerifiedSimulation& m_simulation;
    const vxRovanVerifierHandle::RedrawRequest m_redraw;
    Settings m_settings;
    TargetGroups m_groups;
    std::vector<Stock> m_stocks;
    std::map<misc::vxstring, ReportSettings> m_reportSettings; ///< by the name of the stock
    std::uint32_t m_workpieceModel = 3;
};

} // namespace rovan
