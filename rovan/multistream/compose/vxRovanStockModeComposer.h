#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/multistream/compose/stocktransitions.h>
#include <rovan/multistream/streams/StreamPart.h>
#include <rovan/operations/input/vxRovanOperationsProgramme.h>

#include <map>

/// Decides how each stock turns while several streams work. Two operations may say different things of one stock: then
/// it depends on how they begin.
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

    /// By the names of the stocks. Those of which no operation says anything may be missing.
    [[nodiscard]] const Modes& GetModes() const noexcept { return m_modes; }

private:
    using Mode = StockState::Mode;

    [[nodiscard]] StockState MakeStockState(const StreamPart& part) const;
    [[nodiscard]] const StockState* FindKnownState(const misc::vxstring& workpiece) const;
    [[nodiscard]] misc::vxstring GetStockName(const misc::vxstring& workpiece) const;
    [[nodiscard]] Mode GetPreviousMode(const misc::vxstring& stock) const;

    void MergeOperationModes(const Modes& modes, bool isUndefinedMove, bool wasUndefinedMove);
    void ApplyUndefinedMoveTransition(const StockState& first, const StockState& second);
    void ApplyMoveTypeTransition(const StockState& first, const StockState& second);

    const rovan::vxRovanMachDef& m_definition;
    const Operations& m_done;
    Modes m_modes;
    std::map<misc::vxstring, StockState> m_known; ///< the first one of each workpiece
};
