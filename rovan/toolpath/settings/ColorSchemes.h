#pragma once

#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

#include <misc/core/vxAutoPointer.h>

#include <list>

namespace tpgraphic
{

/// Colour schemes, at most one for each draw mode, in the order in which they came.
template <class Held>
class ROVAN_API ColorSchemes
{
public:
    using ToolpathDrawModes = vxToolpathColorScheme::ToolpathDrawModes;

    ColorSchemes() = default;
    ColorSchemes(const ColorSchemes&) = default;
    /// Assigning an empty one changes nothing.
    ColorSchemes& operator=(const ColorSchemes& other);

    /// A table holds equal schemes, a list the very same ones.
    friend bool operator==(const ColorSchemes& left, const ColorSchemes& right) = default;

    /// False when there is one for that mode.
    bool AddColorScheme(const Held& scheme);
    /// Puts it in the place of the one for that mode; false when there is none.
    bool SetToolpathColorScheme(const Held& scheme);
    /// Whatever its values are, only the mode counts.
    bool RemoveColorScheme(const vxToolpathColorScheme& scheme);

    /// @throws vxRovanToolpathExceptionHandler "Mode not found!"
    [[nodiscard]] const Held& GetToolpathColorScheme(ToolpathDrawModes mode) const;

    void Clear() noexcept { m_schemes.clear(); }
    [[nodiscard]] bool Empty() const noexcept { return m_schemes.empty(); }
    [[nodiscard]] std::int32_t Size() const noexcept { return static_cast<std::int32_t>(m_schemes.size()); }

    [[nodiscard]] auto GetColorSchemeListBegin() noexcept { return m_schemes.begin(); }
    [[nodiscard]] auto GetColorSchemeListEnd() noexcept { return m_schemes.end(); }
    [[nodiscard]] auto GetColorSchemeListBegin() const noexcept { return m_schemes.begin(); }
    [[nodiscard]] auto GetColorSchemeListEnd() const noexcept { return m_schemes.end(); }

private:
    [[nodiscard]] std::list<Held>::const_iterator Find(ToolpathDrawModes mode) const;

    std::list<Held> m_schemes;
};

/// Has its own schemes.
using vxToolpathColorSchemeTable = ColorSchemes<vxToolpathColorScheme>;

/// Shares its schemes: whoever holds one sees what others change in it.
/// @throws vxException "Accessing VX_NULL pointer" for an empty pointer
using vxToolpathColorSchemeList = ColorSchemes<misc::vxAutoPointer<vxToolpathColorScheme>>;

extern template class ColorSchemes<vxToolpathColorScheme>;
extern template class ColorSchemes<misc::vxAutoPointer<vxToolpathColorScheme>>;

} // namespace tpgraphic
