#pragma once

#include <platform/FileLock.h>
#include <platform/file.h>

#include <memory>
#include <string>
#include <string_view>

namespace platform
{

/// An empty folder that only this user may enter. It goes with all its content when the object does.
class TemporaryFolder
{
public:
    /// @param kind the beginning of its name
    /// @throws std::system_error
    explicit TemporaryFolder(std::u16string_view kind, TemporaryContent content = TemporaryContent::Files);
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder();

    /// Ends in a backslash.
    [[nodiscard]] std::u16string GetPath() const;

    /// The folder isn't abandoned as long as somebody holds it.
    [[nodiscard]] const FileLock& GetLock() const noexcept { return *m_lock; }

    /// Deletes those of processes that have ended without doing so. What can't be deleted stays.
    static void DeleteAbandoned(std::u16string_view kind, TemporaryContent content = TemporaryContent::Files) noexcept;

private:
    std::u16string m_path;
    std::unique_ptr<FileLock> m_lock; ///< the end of the process frees it, however it ends
};

} // namespace platform
