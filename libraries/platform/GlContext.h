#pragma once

#include <cstdint>
#include <memory>

namespace platform
{

struct GlContextSettings
{
    /// OpenGL tells of each mistake at once, to whoever sets a callback with glDebugMessageCallback. Costs time.
    bool isDebug = false;
};

/// A handle on a rendering context of OpenGL's compatibility profile. The last copy deletes the context, unless it
/// belongs to the host. The default value is "none", which can be current like any other.
///
/// Our own contexts need no screen and no window. They have no framebuffer but those that are made in them: see
/// GlTarget and GlCanvas. They all share their textures, buffers and display lists; framebuffers are never shared.
class GlContext
{
public:
    GlContext() = default;

    /// Doesn't make it current.
    /// @throws std::system_error when this machine has no OpenGL 3.0 or later
    [[nodiscard]] static GlContext Create(const GlContextSettings& settings = {});

    /// What OpenGL draws with on this thread: none, one of ours, or one that the host made through EGL or GLX. A handle
    /// on the host's also knows what it draws into.
    [[nodiscard]] static GlContext GetCurrent();

    /// Makes it the one of this thread, or none. False when the system refuses, as it does while another thread has it.
    bool MakeCurrent() const;

    /// Names those with which it shares its objects; 0 for none. No other group ever gets the same number.
    [[nodiscard]] std::uint64_t GetShareGroup() const noexcept;

    /// Whether it was made by Create; false for none.
    [[nodiscard]] bool IsOwn() const noexcept;

    [[nodiscard]] explicit operator bool() const noexcept { return m_context != nullptr; }

    /// Whether both name the same context, whatever it draws into.
    [[nodiscard]] friend bool operator==(const GlContext& left, const GlContext& right) noexcept
    {
        return left.IsSame(right);
    }

private:
    friend class GlContextRegistry;
    class Context;

    explicit GlContext(std::shared_ptr<const Context> context) noexcept;
    [[nodiscard]] bool IsSame(const GlContext& other) const noexcept;

    std::shared_ptr<const Context> m_context;
};

} // namespace platform
