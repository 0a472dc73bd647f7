#pragma once

#include <rovan/operations/moves/vxRovanCoreMove.h>
#include <rovan/verification/VerifiedStock.h>

#include <functional>
#include <vector>

class vxIProgressDialogHandler;

namespace rovan
{

/// Cuts the stocks along with the simulation, as that sees it. It hears of new positions as a notification handler.
/// Whoever uses it allows for there being none.
class StockCutting
{
public:
    using Move = opCollection::vxRovanCoreMove;

    /// How a stock is cut.
    struct StockInfo
    {
        std::uint32_t workpieceModel = 0; ///< see vxIRovanVerification::SetVerificationValueA
        std::uint32_t cuttingParts = 0;   ///< of the tools; see vxRovanVerification::PartMask
        VerifiedStock::Box uncut;
    };

    virtual ~StockCutting() = default;

    [[nodiscard]] virtual bool IsEnabled() const = 0;
    virtual void SetEnabled(bool isEnabled) = 0;

    // While the machine moves

    virtual void OnBeforeApply() = 0;

    /// For a move that no programme holds, which the machine has just made. A phantom move only finishes what waits.
    /// @param start where the axes of the operation stood before
    virtual void Cut(const Move& start, const Move& move) = 0;
    /// Cuts what waits, at the end of a step.
    virtual void ExecutePendingCuts() = 0;
    /// Shows the stocks in the middle of a run, roughly when many cuts come.
    /// @param draw is told whether that is so
    virtual void ShowCuts(const std::function<void(bool isHurried)>& draw) = 0;
    /// The simulation has jumped.
    virtual void SynchronizePosition() = 0;
    /// The NCI number of the last move that was cut; 0 when there is none.
    [[nodiscard]] virtual std::uint32_t GetLastVerifiedNciNr() const = 0;
    /// So many moves are cut at a time in a long run.
    [[nodiscard]] virtual std::uint32_t GetBatchSize() const { return 1; }
    [[nodiscard]] virtual std::uint32_t GetTotalCutCount() const = 0;

    // Stocks

    /// Begins with fresh stocks.
    virtual void Restart() = 0;
    /// Whether the stocks outlive the next load.
    virtual void SetKeepMaterial(bool keeps) = 0;
    /// Null for a name that is no stock's.
    [[nodiscard]] virtual VerifiedStock* FindStock(const misc::vxstring& name) = 0;
    // Files of all stocks: see vxIRovanVerification
    virtual void SaveStocks(const misc::vxstring& path) = 0;
    virtual void ExportStocks(const misc::vxstring& path, double tolerance) = 0;
    /// Of all stocks, for reports.
    [[nodiscard]] virtual std::vector<StockInfo> GetStockInfos() const = 0;
    /// Whether there is one that couldn't be cut on, so that nobody sees what tools touch of it.
    [[nodiscard]] virtual bool HasFailedStock() const { return false; }

    /// Tells of the progress of long work.
    /// @param handler null for nobody
    /// @returns the one before
    virtual vxIProgressDialogHandler* SetProgressHandler(vxIProgressDialogHandler* handler) = 0;

    /// The tools have other colours.
    virtual void RefreshToolColours() = 0;
    /// @param isOn whether the object with this name stands out
    virtual void HighlightObject(const misc::vxstring& name, bool isOn) = 0;
};

} // namespace rovan
