#pragma once

#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <span>

namespace tpgraphic
{

/// The colours of toolpaths as hosts read and change them. Changes last as long as this object.
class HostColorSchemes
{
public:
    using Scheme = vxToolpathColorScheme;

    /// @param iniFileName beside the host's program when it isn't a whole path. Without the file there are the built-in
    /// colours.
    explicit HostColorSchemes(const misc::vxstring& iniFileName);

    /// A copy; null for None and for numbers that are no mode.
    [[nodiscard]] misc::vxAutoPointer<Scheme> Get(Scheme::ToolpathDrawModes mode) const;

    /// In the place of the one with the same mode. One without a mode is left out.
    void Set(const Scheme& scheme);

    /// Gives each operation number a colour, and no others. Those that are there are kept if they are enough.
    /// @param numbers of the loaded operations in their order
    void FitToOperations(std::span<const std::uint32_t> numbers);

private:
    vxToolpathGraphicIniParams m_settings;
};

} // namespace tpgraphic
