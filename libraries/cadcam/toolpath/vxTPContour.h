/*
 * A section of a toolpath that is no link; its attributes are moved on to the base class.
 */
#pragma once

#include <cadcam/toolpath/vxTPSection.h>

namespace cadcam
{

/// Where the tool works.
class ROVAN_API vxTPContour final : public vxTPSection
{
public:
    explicit vxTPContour(Values attributes = {}) noexcept : vxTPSection(std::move(attributes)) {}

    [[nodiscard]] bool IsLink() const noexcept override { return false; }
};

} // namespace cadcam
