#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/multistream/compose/stocktransitions.h>
#include <rovan/multistream/streams/StreamPart.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <map>
#include <set>
#include <vector>

/// Decides how each stock turns while several streams work. Of those that say something of a stock, the ones that work
/// on it count. When they say different things, it depends on how they begin.
class vxRovanStockModeComposer
{
public:
    using Modes = vxRovanCADCAMInputOperation::SpindleModes;
    using Operations = vxRovanOperationsProgramme::Operations;

    /// @param done the operations that are complete
    vxRovanStockModeComposer(const rovan::vxRovanMachDef& definition, const Operations& done) noexcept
        : m_definition(definition), m_done(done)
    {
    }

    /// Streams come by their numbers.
    void AddInputOperation(const StreamPart& part);

    /// By the names of the stocks, or of the chucks that turn them. Those of which no operation says anything may be
    /// missing.
    [[nodiscard]] Modes GetModes() const;

private:
    using Mode = StockState::Mode;

    [[nodiscard]] Modes NameStocks(const vxRovanCADCAMInputOperation& operation) const;
    [[nodiscard]] std::vector<misc::vxstring> FindStocks(const vxRovanCADCAMInputOperation& operation) const;
    [[nodiscard]] misc::vxstring FindWorkpiece(const misc::vxstring& name,
                                               const vxRovanCADCAMInputOperation::Mountings& mountings) const;
    [[nodiscard]] StockState MakeStockState(const StreamPart& part, const Modes& modes) const;
    [[nodiscard]] const StockState* FindKnownState(const misc::vxstring& workpiece) const;
    [[nodiscard]] misc::vxstring GetStockName(const misc::vxstring& workpiece) const;
    [[nodiscard]] Mode GetPreviousMode(const misc::vxstring& stock) const;

    void MergeOperationModes(const Modes& modes, const misc::vxstring& ownStock, bool isUndefinedMove);
    void ApplyUndefinedMoveTransition(const StockState& first, const StockState& second);
    void ApplyMoveTypeTransition(const StockState& first, const StockState& second);

    const rovan::vxRovanMachDef& m_definition;
    const Operations& m_done;
    Modes m_modes;
    Modes m_waitingModes;                         ///< of operations that haven't begun
    std::set<misc::vxstring> m_worked;            ///< the stocks on which the others work
    std::map<misc::vxstring, StockState> m_known; ///< the first one of each workpiece
};
