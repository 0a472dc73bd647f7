#pragma once

namespace misc
{

/// Of the calling thread: 0 is normal, -1 gives way to others. There are no further levels.
/// @throws vxException when the system refuses
[[nodiscard]] int GetCurrentThreadPriority();

/// A lower one than -1 counts as -1.
/// @throws vxException when the system refuses, and for one above normal, which only an administrator could have
void SetCurrentThreadPriority(int priority);

/// Lowers the priority of the calling thread until the scope ends, unless it is low already.
class vxScopedLowThreadPriority
{
public:
    /// @param enable false leaves everything as it is
    [[nodiscard]] explicit vxScopedLowThreadPriority(bool enable);
    vxScopedLowThreadPriority(const vxScopedLowThreadPriority&) = delete;
    vxScopedLowThreadPriority& operator=(const vxScopedLowThreadPriority&) = delete;

    /// Swallows a refusal: the thread then stays low.
    ~vxScopedLowThreadPriority();

private:
    bool m_lowered;
};

} // namespace misc
