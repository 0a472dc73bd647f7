#pragma once

#include <cstdint>

/// For the sources of this folder only.
namespace platform
{

/// Where this process draws with EGL: the first graphics card that can do it, else the processor. It has nothing to do
/// with the screen, so pictures can be drawn without one, and are copied to windows.
class GlDisplay
{
public:
    using Handle = void*; ///< as EGL's types are

    /// @throws std::system_error when nothing here can draw; the next call tries again
    [[nodiscard]] static const GlDisplay& Get();

    [[nodiscard]] Handle GetHandle() const noexcept { return m_display; }

    /// A new context that shares its objects with all others made here.
    /// @throws std::system_error
    [[nodiscard]] Handle CreateContext(bool isDebug) const;

private:
    explicit GlDisplay(Handle display) noexcept : m_display(display) {}
    [[nodiscard]] static GlDisplay Find();
    [[nodiscard]] bool Prepare();
    [[nodiscard]] Handle TryCreateContext(bool isDebug) const;

    Handle m_display;
    Handle m_config = nullptr;
    Handle m_shared = nullptr; ///< a context that never goes, and keeps what the others share
};

} // namespace platform
