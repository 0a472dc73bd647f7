#pragma once

#include <cadcam/toolpath/vxTPSection.h>

namespace cadcam
{

/// How the tool gets from one contour to the next.
class ROVAN_API vxTPLink final : public vxTPSection
{
public:
    explicit vxTPLink(Values attributes = {}) noexcept : vxTPSection(std::move(attributes)) {}

    [[nodiscard]] bool IsLink() const noexcept override { return true; }

    /// Tells posting what the link is for.
    [[nodiscard]] std::int32_t GetCode() const noexcept { return m_code; }
    void SetCode(std::int32_t code) noexcept { m_code = code; }

private:
    std::int32_t m_code = 2;
};

} // namespace cadcam
