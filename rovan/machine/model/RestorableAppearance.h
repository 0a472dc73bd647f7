#pragma once

#include <mmedia/values/vxAppearance.h>

namespace rovan
{

/// How something looks, and how it looked first: what a highlight is taken back to.
class ROVAN_API RestorableAppearance
{
public:
    [[nodiscard]] const mmedia::vxAppearance& Get() const noexcept { return m_current; }

    /// The first appearance that is ever set becomes the initial one, too.
    void Set(const mmedia::vxAppearance& appearance);

    [[nodiscard]] const mmedia::vxAppearance& GetInitial() const noexcept { return m_initial; }
    void SetInitial(const mmedia::vxAppearance& appearance) { m_initial = appearance; }

    /// Both colours become the initial ones, and all else stays.
    void RestoreColors();

private:
    mmedia::vxAppearance m_current;
    mmedia::vxAppearance m_initial;
    bool m_hasInitial = false;
};

} // namespace rovan
