#pragma once

#include <cstddef>
#include <functional>
#include <memory>

namespace platform
{

/// Does the work on this thread and on others at a time, and returns when all have come back. The others wait in the
/// process for such calls, since to start them takes longer than many a small piece of work.
/// @param work shares itself out among those who call it, and raises nothing
/// @param helperCount how many others may call it, as long as it hasn't ended on this thread; some may come late or not
/// at all
void DoWithHelpers(const std::function<void()>& work, std::size_t helperCount);

/// Work that one of these threads does while the caller goes on. A process that forks waits for it before.
class SideWork
{
public:
    SideWork();
    SideWork(const SideWork&) = delete;
    SideWork& operator=(const SideWork&) = delete;
    /// As Wait.
    ~SideWork();

    /// Waits for the work before.
    /// @param work raises nothing
    void Start(std::function<void()> work);

    /// Returns when the work is done. What nobody has begun yet is done here.
    void Wait() noexcept;

    [[nodiscard]] bool IsUnderWay() const noexcept;

private:
    struct Task;
    std::unique_ptr<Task> m_task; ///< null when there is none
};

} // namespace platform
