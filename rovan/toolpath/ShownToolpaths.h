#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <misc/core/vxAutoPointer.h>

namespace tpgraphic
{

/// The ways of the tools as they are drawn, as far as the simulation has to do with them. Without a picture there are
/// none.
class ShownToolpaths
{
public:
    using HostGraphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;

    virtual ~ShownToolpaths() = default;

    /// Makes them of the loaded operations. What the first moves of the programme change is shown from Complete on.
    virtual void Build() = 0;
    virtual void Complete() = 0;

    /// Adds what the host has drawn itself; may be empty.
    virtual void SetHostGraphic(const HostGraphic& graphic) = 0;
    /// Empty when nothing is drawn.
    [[nodiscard]] virtual HostGraphic GetFirstGraphic() const = 0;

    /// Works them out again, since what carries them has changed.
    virtual void Refresh() = 0;
};

} // namespace tpgraphic
