#pragma once

#include <misc/core/vxException.h>

namespace misc
{

/// A stored setting that could not be reached. The kind gives the first words of the text, the detail stands behind.
class ROVAN_API vxParamStorageException final : public vxRaisable<vxParamStorageException>
{
public:
    enum Kind : std::uint32_t
    {
        Open,
        Read,
        Write,
        Delete
    };

    vxParamStorageException(Kind kind, const vxstring& detail);

    [[nodiscard]] Kind GetKind() const noexcept { return m_kind; }
    [[nodiscard]] const vxstring& GetDetail() const noexcept { return m_detail; }

private:
    Kind m_kind;
    vxstring m_detail;
};

} // namespace misc
