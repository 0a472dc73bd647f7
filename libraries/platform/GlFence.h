#pragma once

namespace platform
{

/// Tells when OpenGL has done all that it was told before the fence was made, without waiting for it. The same context
/// has to be current for all calls.
class GlFence
{
public:
    GlFence();
    ~GlFence();
    GlFence(const GlFence&) = delete;
    GlFence& operator=(const GlFence&) = delete;

    /// Also true where nobody can tell, as after an error of the graphics card.
    [[nodiscard]] bool HasPassed() const;

private:
    void* const m_sync; ///< null where OpenGL is older than fences
};

} // namespace platform
