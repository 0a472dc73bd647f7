#pragma once

#include <cadcam/toolpath/ToolpathLevel.h>
#include <cadcam/toolpath/vxTPGenericAttributes.h>
#include <cadcam/toolpath/vxTPSectionFit.h>

namespace cadcam
{

/// A piece of a toolpath with one purpose: a vxTPContour or a vxTPLink.
class ROVAN_API vxTPSection : public ToolpathLevel<vxTPSectionFit>, public vxTPGenericAttributes
{
public:
    virtual ~vxTPSection();

    /// Otherwise it is a vxTPContour.
    [[nodiscard]] virtual bool IsLink() const noexcept = 0;

    /// The kind that slices make for moves that have no section yet.
    [[nodiscard]] static misc::vxAutoPointer<vxTPSection> MakeUsual();

protected:
    explicit vxTPSection(Values attributes) noexcept : vxTPGenericAttributes(std::move(attributes)) {}
    vxTPSection(const vxTPSection&) = default;
    vxTPSection& operator=(const vxTPSection&) = default;
};

} // namespace cadcam
