#pragma once

#include <misc/core/vxstring.h>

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
    [[nodiscard]] const misc::vxstring& GetPath() const noexcept { return m_path; }

private:
    misc::vxstring m_path;
};
