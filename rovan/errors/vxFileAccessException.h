#pragma once

#include <rovan/errors/vxRovanException.h>

namespace exceptions
{

/// 62: a file is there, but can't be used.
class ROVAN_API vxFileAccessException final : public misc::vxRaisable<vxFileAccessException, vxRovanException>
{
public:
    enum accessMode : std::int32_t
    {
        Read,
        Write,
        ReadWrite
    };

    vxFileAccessException(const misc::vxstring& fileName, accessMode mode);

    /// @throws misc::vxException "File does not exist: ...", also for a folder
    /// @throws vxFileAccessException when it can't be opened
    static void CheckReadable(const misc::vxstring& path);
    static void CheckWritable(const misc::vxstring& path);

    [[nodiscard]] const misc::vxstring& GetFileName() const noexcept { return m_fileName; }
    [[nodiscard]] accessMode GetAccessMode() const noexcept { return m_accessMode; }

    // The message stays as it is.
    void SetFileName(const misc::vxstring& fileName) { m_fileName = fileName; }
    void SetAccessMode(accessMode mode) noexcept { m_accessMode = mode; }

private:
    misc::vxstring m_fileName;
    accessMode m_accessMode;
};

} // namespace exceptions
