#pragma once

#include <misc/core/vxException.h>

namespace mmedia
{

/// Raised when a view gets nothing to draw with.
class ROVAN_API vxServiceInitializationException final : public misc::vxRaisable<vxServiceInitializationException>
{
public:
    /// @param errorCode what the system said
    vxServiceInitializationException(std::uint32_t errorCode, const misc::vxstring& message)
        : vxRaisable(0, u"Service initialization error: " + message), m_systemError(errorCode), m_detail(message)
    {
    }

    [[nodiscard]] std::uint32_t GetSystemError() const noexcept { return m_systemError; }
    [[nodiscard]] const misc::vxstring& GetDetail() const noexcept { return m_detail; }

private:
    std::uint32_t m_systemError;
    misc::vxstring m_detail;
};

} // namespace mmedia
