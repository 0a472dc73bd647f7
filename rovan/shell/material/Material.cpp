/*
 * Sets meshes, equipment, pieces and clamping back to the start, and turns the engine's cutting
 * off unless a verification is enabled.
 */
#include <rovan/shell/material/Material.h>

#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/verification/StockCutting.h>

namespace shell
{

void Material::Rewind()
{
    meshes.Rewind();
    equipment.Rewind();
    pieces.Rewind();
    clamping.Rewind();
    m_core.engine->SetCuttingDisabled(m_core.verification == nullptr || !m_core.verification->IsEnabled());
    m_core.engine->ResetStockToInitial();
}

} // namespace shell
