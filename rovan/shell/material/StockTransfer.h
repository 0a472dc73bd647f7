#pragma once

#include <rovan/shell/material/Clamping.h>

namespace shell
{

/// Takes what is left of a stock to another one: to the next spindle, or away from the bar.
class StockTransfer
{
public:
    StockTransfer(Core& core, View& view, Equipment& equipment, Clamping& clamping)
        : m_core(core), m_view(view), m_equipment(equipment), m_clamping(clamping)
    {
    }

    struct Part
    {
        misc::vxstring stock;
        misc::vxstring workpiece;
    };

    /// Once in an operation.
    void TransferStock(const Part& source, const Part& destination);
    /// Whether the stock has taken over another one since the simulation began.
    [[nodiscard]] bool HasReceived(const misc::vxstring& stock) const;
    /// See rovan::VerifiedSimulation.
    void CutOffReleasedComponents();
    /// Later operations don't take the part along any more.
    void DetachCutOffComponent(const Core::Operation& operation, const misc::vxstring& component);

    // Both are empty when there is none.

    [[nodiscard]] misc::vxstring FindWorkpieceBelow(const misc::vxstring& object) const;
    /// @param object also the name of a workpiece
    [[nodiscard]] misc::vxstring StockUnder(const misc::vxstring& object) const;

    /// The programme has gone.
    void Forget();
    /// The simulation starts again: gives the parts their meshes back. After the jump to the first move.
    void Rewind();

private:
    Core& m_core;
    View& m_view;
    Equipment& m_equipment;
    Clamping& m_clamping;
};

} // namespace shell
