#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

namespace misc
{

/// Messages from a text resource file, one for the whole process. The form of the file stands in MessageTexts.h.
///
/// It has no lock: it is set up when the application starts, and only read from then on.
class ROVAN_API vxResource
{
public:
    vxResource() = delete;

    /// Forgets the old file and its messages and reads the new one.
    /// @throws vxException as InitRes does
    static void SetResourceFile(const vxstring& name);

    /// Empty when there is none.
    [[nodiscard]] static vxstring GetResourceFileName();

    /// From version 1 on a file may hold menus, which are skipped. It starts as 0 and applies to files read later.
    /// @throws vxException for a version above 1
    static void SetVersion(const unsigned int& version);

    /// Reads the file again. A line of more than 2047 characters ends it.
    /// @throws vxException without a file, or for a line that can't be read; the messages before it are then there
    static void InitRes();

    /// Valid until the file is read again. Reads the file first when that hasn't worked yet.
    /// @throws vxException when there is no such message
    [[nodiscard]] static const vxstring& GetMsg(std::uint32_t number, const vxstring& section);

    static void Clear();
};

} // namespace misc
