#pragma once

#include <rovan/view/MachineView.h>
#include <rovan/view/TurningSpindle.h>

#include <mmedia/arena/vxOpenGLInteractiveArena.h>

namespace rovan
{

/// Shows in one view which way the spindles turn: bands of arrows run around what they hold.
class SpindleArrows
{
public:
    /// @param imageModule the path of a library that may have images of its own for the arrows
    SpindleArrows(mmedia::vxOpenGLInteractiveArena& arena, const misc::vxstring& imageModule)
        : m_arena(&arena), m_imageModule(imageModule)
    {
    }

    void Set(const std::vector<TurningSpindle>& spindles);

    /// To be called before each frame. There are no arrows around what the view doesn't show.
    void Update(const MachineView& machine, bool areShown);

private:
    struct Bands
    {
        std::vector<TurningSpindle::Object> parts;
        misc::vxAutoPointer<mmedia::vx3dGraphicObject> graphic;
    };

    mmedia::vxOpenGLInteractiveArena* m_arena;
    misc::vxstring m_imageModule;
    std::map<misc::vxstring, Bands> m_bands;
};

} // namespace rovan
