#pragma once

#include <chrono>
#include <string_view>

namespace platform
{

/// Keeps other processes, and other threads of this one, from changing a file at the same time.
///
/// The lock lies on the folder that holds the file, so the file itself may be missing or be replaced meanwhile.
/// Whoever changes the file must ask for the lock, too; the end of a process frees its locks.
/// Other computers are not kept out of a network's file system, and nobody is where a file system knows no locks or a
/// user can't read the folder.
/// A thread that holds a lock must not ask for another one in the same folder: it would wait for itself.
class FileLock
{
public:
    /// Changes take a millisecond, but somebody may have been halted in the middle of one.
    static constexpr std::chrono::milliseconds Patience{10000};

    /// Waits until the lock is free. After it has waited in vain once, this process hardly waits again until it gets a
    /// lock: with a hundred values to write it would else stand still for a quarter of an hour.
    /// @throws std::system_error device_or_resource_busy when it has waited in vain
    [[nodiscard]] explicit FileLock(std::u16string_view path, std::chrono::milliseconds patience = Patience);
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;
    ~FileLock();

    /// False where there are no locks, so that others can have it, too.
    [[nodiscard]] bool IsHeld() const noexcept { return m_descriptor >= 0; }

    /// A program that gets it holds the lock, too, until it ends. -1 where there are no locks.
    [[nodiscard]] int GetDescriptor() const noexcept { return m_descriptor; }

private:
    int m_descriptor = -1;
};

} // namespace platform
