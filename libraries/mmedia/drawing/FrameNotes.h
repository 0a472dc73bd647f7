#pragma once

#include <platform/GlContextScope.h>

#include <cstdint>
#include <functional>
#include <memory>

namespace mmedia
{

/// Notes what OpenGL is told to draw, so that another thread can do that later.
///
/// OpenGL itself keeps it, in display lists. Meanwhile it also does all it is told, in a context that has nothing to
/// draw into. So whoever draws asks for its state as ever, and only loses what he makes of the pixels. What lies in
/// buffers would be copied into the lists: it is drawn with DrawWithFrame.
class FrameNotes
{
public:
    /// @param context without anything to draw into, of the share group in which the frame will be drawn
    explicit FrameNotes(const platform::GlContext& context);
    ~FrameNotes();
    FrameNotes(const FrameNotes&) = delete;
    FrameNotes& operator=(const FrameNotes&) = delete;

    /// @returns what draws it, once
    [[nodiscard]] std::function<void()> Finish();

    /// For who records a list of his own, which OpenGL doesn't allow within another one.
    class Pause
    {
    public:
        Pause();
        ~Pause();
        Pause(const Pause&) = delete;
        Pause& operator=(const Pause&) = delete;

    private:
        FrameNotes* const m_notes; ///< null where nobody takes any
    };

private:
    friend void DrawWithFrame(std::function<void()> draw);
    struct Steps;

    void PrepareList();
    void BeginList() const noexcept;
    void EndList();

    const platform::GlContextScope m_context;
    FrameNotes* const m_former;
    std::shared_ptr<Steps> m_steps;
    std::uint32_t m_list = 0; ///< that is being recorded
};

/// Draws at once or, where a frame is noted, when that is drawn. Then the state of OpenGL is the same as now but for
/// vertex arrays, which are as in a new context; and another thread calls, so it must keep all that it needs.
void DrawWithFrame(std::function<void()> draw);

} // namespace mmedia
