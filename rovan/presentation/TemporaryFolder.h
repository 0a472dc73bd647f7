#pragma once

#include <misc/core/vxstring.h>

#include <memory>

namespace platform
{
class TemporaryFolder;
}

/// An empty folder that only this user may enter. It goes with all its content when the object does.
class TemporaryFolder
{
public:
    /// @throws misc::vxException with the system's reason
    TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    ~TemporaryFolder();

    /// Ends in a backslash.
    [[nodiscard]] misc::vxstring GetPath() const;

    /// Deletes those of processes that have ended without doing so. What can't be deleted stays.
    static void DeleteAbandoned() noexcept;

private:
    std::unique_ptr<platform::TemporaryFolder> m_folder;
};
