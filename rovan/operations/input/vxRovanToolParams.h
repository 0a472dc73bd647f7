#pragma once

#include <misc/core/vxColor.h>

/// In which colours the parts of a tool are shown; black where nothing is said.
class ROVAN_API vxRovanToolParams
{
public:
    [[nodiscard]] misc::vxColor GetFluteColor() const noexcept { return m_flute; }
    void SetFluteColor(const misc::vxColor& color) noexcept { m_flute = color; }
    [[nodiscard]] misc::vxColor GetShaftColor() const noexcept { return m_shaft; }
    void SetShaftColor(const misc::vxColor& color) noexcept { m_shaft = color; }
    [[nodiscard]] misc::vxColor GetArborColor() const noexcept { return m_arbor; }
    void SetArborColor(const misc::vxColor& color) noexcept { m_arbor = color; }
    [[nodiscard]] misc::vxColor GetHolderColor() const noexcept { return m_holder; }
    void SetHolderColor(const misc::vxColor& color) noexcept { m_holder = color; }

    /// Up to 1e-6 in each component.
    bool operator==(const vxRovanToolParams&) const = default;

private:
    misc::vxColor m_flute;
    misc::vxColor m_shaft;
    misc::vxColor m_arbor;
    misc::vxColor m_holder;
};
