#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <misc/core/vxAutoPointer.h>

class vxRovanPluginNotificationHandler;

namespace tpgraphic
{

/// The ways of the tools as they are drawn, as far as the simulation has to do with them.
class ShownToolpaths
{
public:
    using HostGraphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;

    using Follower = misc::vxAutoPointer<vxRovanPluginNotificationHandler>;

    virtual ~ShownToolpaths() = default;

    /// There is another programme, whose first operation begins next. Each workpiece has a toolpath geometry beside it.
    virtual void TakeProgramme() = 0;
    /// The programme is about to go.
    virtual void Forget() = 0;

    /// What the host has drawn itself; may be empty.
    virtual void SetHostGraphic(const HostGraphic& graphic) = 0;
    /// The same; empty when there is none.
    [[nodiscard]] virtual HostGraphic GetHostGraphic() const = 0;

    /// Parts have been mounted or taken off, on which toolpaths are drawn.
    virtual void OnPartsChanged() = 0;

    /// Parts or tools stand elsewhere than when the toolpaths were worked out.
    virtual void OnPartsMoved() = 0;
    /// Works them out anew if that has happened and somebody sees them. To be called when the simulation stands at a
    /// move.
    virtual void Renew() = 0;

    /// Marks in them what the simulation finds. It hears all that handlers hear, and is to hear runs that are hidden
    /// from those, too.
    [[nodiscard]] virtual Follower GetFollower() const = 0;
};

} // namespace tpgraphic
