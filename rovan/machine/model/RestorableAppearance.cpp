/*
 * Keeps the first appearance that is set as the one to return to, and takes only the two colours
 * back from it.
 */
#include <rovan/machine/model/RestorableAppearance.h>

namespace rovan
{

void RestorableAppearance::Set(const mmedia::vxAppearance& appearance)
{
    m_current = appearance;
    if (m_hasInitial)
        return;
    m_hasInitial = true;
    m_initial = m_current;
}

void RestorableAppearance::RestoreColors()
{
    if (!m_hasInitial)
        return;
    m_current.SetColor(m_initial.GetColor());
    m_current.SetSecondColor(m_initial.GetSecondColor());
}

} // namespace rovan
