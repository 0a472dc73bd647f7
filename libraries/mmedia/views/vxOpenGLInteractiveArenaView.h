#pragma once

#include <mmedia/arena/vxOpenGLInteractiveArena.h>
#include <mmedia/views/vxOpenGLView.h>

#include <functional>

namespace mmedia
{

/// Shows an arena in its part of the window.
class vxOpenGLInteractiveArenaView final : public vxOpenGLView
{
public:
    using Arena = misc::vxAutoPointer<vxOpenGLInteractiveArena>;
    using RedrawCallback = std::function<void(vxOpenGLInteractiveArena&)>;

    /// @param showsSelection whether the arena has a frame while the view is the active one
    vxOpenGLInteractiveArenaView(Arena arena, misc::vxstring name, bool showsSelection);

    [[nodiscard]] const Arena& GetArena() const noexcept { return m_arena; }
    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }

    /// Whether the frame follows the selection. Switched off while several views change together.
    [[nodiscard]] bool GetUpdateFlag() const noexcept { return m_showsSelection; }
    void SetUpdateFlag(bool showsSelection) noexcept { m_showsSelection = showsSelection; }

    /// What is called instead of the arena's Draw. With none, nothing is drawn.
    void SetRedrawCallback(RedrawCallback callback) { m_redraw = std::move(callback); }

    void DrawContent() override;

private:
    void Layout() override;
    void OnSelectedChanged() override;

    Arena m_arena;
    misc::vxstring m_name;
    bool m_showsSelection;
    RedrawCallback m_redraw;
};

} // namespace mmedia
