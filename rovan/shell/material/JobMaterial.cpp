#include <rovan/shell/material/JobMaterial.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void JobMaterial::LoadMaterial(const Meshes& /*meshes*/, vxIProgressDialogHandler* /*progress*/)
{
    ThrowNotBuilt();
}

void JobMaterial::ApplyCloneCommand(const vxCLIFCloneCommand& /*command*/)
{
    ThrowNotBuilt();
}

void JobMaterial::SetKeepMaterialOnLoad(bool /*keeps*/)
{
    ThrowNotBuilt();
}

void JobMaterial::Forget()
{
    m_workpieces.clear();
    m_fixtures.clear();
    if (!m_keepsMaterial)
        m_stocks.clear();
}

} // namespace shell
