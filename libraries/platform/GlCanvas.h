#pragma once

#include <platform/GlContext.h>
#include <platform/GlTarget.h>
#include <platform/PixelSize.h>

#include <memory>
#include <vector>

namespace platform
{

class ViewWindow;

/// What views draw into: a context, a target, and the window that shows it. All views of one window share one canvas.
///
/// The picture stays after it was presented, with its depth, so it can be read, or drawn further.
///
///     const GlContextScope context(canvas.GetContext());
///     if (!canvas.Begin())
///         return; // nobody would see it
///     ... draw ...
///     canvas.Present();
class GlCanvas
{
public:
    /// @param window null for pictures that nobody sees; their size is set with SetSize
    /// @param context the host's, when all is to be drawn with that one; none for a new one
    /// @throws std::system_error when there is no OpenGL here
    explicit GlCanvas(std::shared_ptr<ViewWindow> window, int samples = 0, const GlContext& context = {});
    GlCanvas(const GlCanvas&) = delete;
    GlCanvas& operator=(const GlCanvas&) = delete;

    [[nodiscard]] const GlContext& GetContext() const noexcept { return m_context; }
    [[nodiscard]] const std::shared_ptr<ViewWindow>& GetWindow() const noexcept { return m_window; }

    /// Samples smooth the edges; 0 means none. Counts from the next Begin on.
    void SetSamples(int samples) noexcept { m_samples = samples; }
    [[nodiscard]] int GetSamples() const noexcept { return m_samples; }

    /// The size counts without a window. With one it has the window's size, whatever is set here.
    void SetSize(const PixelSize& size) noexcept { m_size = size; }
    [[nodiscard]] PixelSize GetSize() const;

    /// Lets OpenGL draw into the target, once that has the size of the window. The context must be current.
    /// @returns false when there is nothing to draw into, as while the window has no size
    bool Begin();

    /// Shows in the window what was drawn. Also for a window that was covered and has to be painted again. Without a
    /// window it only sees to it that all is drawn soon.
    void Present();

    /// Views that share a window each present what they draw. Within this scope they only say so, and the window
    /// changes once, at its end.
    class PresentOnce
    {
    public:
        explicit PresentOnce(GlCanvas& canvas) noexcept : m_canvas(canvas) { ++m_canvas.m_scopes; }
        ~PresentOnce();
        PresentOnce(const PresentOnce&) = delete;
        PresentOnce& operator=(const PresentOnce&) = delete;

    private:
        GlCanvas& m_canvas;
    };

    /// To be read from, after Begin and after Present alike.
    [[nodiscard]] const GlTarget& GetTarget() const noexcept { return *m_target; }

private:
    std::shared_ptr<ViewWindow> m_window;
    GlContext m_context;
    std::unique_ptr<GlTarget> m_target;
    PixelSize m_size;
    int m_samples;
    int m_scopes = 0;                    ///< that are open
    bool m_isWaiting = false;            ///< for the end of the last one
    std::vector<std::uint32_t> m_pixels; ///< on their way to the window
};

} // namespace platform
