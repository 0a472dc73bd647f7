#pragma once

#include <string_view>

namespace platform
{

/// Keeps other processes, and other threads of this one, from changing a file at the same time.
///
/// The lock lies on the folder that holds the file, so the file itself may be missing or be replaced meanwhile.
/// Whoever changes the file must ask for the lock, too. Waits until it is free; the end of a process frees its locks.
/// A file system that knows no locks keeps nobody out, and neither does a user who can't read the folder.
/// A thread that holds a lock must not ask for another one in the same folder: it would wait for itself.
class FileLock
{
public:
    explicit FileLock(std::u16string_view path);
    FileLock(const FileLock&) = delete;
    FileLock& operator=(const FileLock&) = delete;
    ~FileLock();

private:
    int m_descriptor = -1;
};

} // namespace platform
