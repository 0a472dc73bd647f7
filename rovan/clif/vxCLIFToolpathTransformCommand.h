#pragma once

#include <rovan/clif/CLIFCommandOf.h>

#include <cadcam/values/vxMatrix.h>

#include <misc/core/Kept.h>
#include <misc/core/holdequal.h>

/// Places the tool path from here on.
class ROVAN_API vxCLIFToolpathTransformCommand final
    : public rovan::CLIFCommandOf<vxCLIFToolpathTransformCommand, vxCLIFCommandKind::ToolpathTransform>
{
public:
    using Transform = misc::vxAutoPointer<cadcam::vxMatrix<double, 4, 4>>;

    /// @param transform copies of the command share it; empty for none
    /// @param maintainAcrossOperations whether it holds beyond the operation's end
    /// @param isRelative to the transform so far
    vxCLIFToolpathTransformCommand(const Transform& transform = {}, bool maintainAcrossOperations = false,
                                   bool isRelative = false)
        : m_transform(transform), m_maintainAcrossOperations(maintainAcrossOperations), m_isRelative(isRelative)
    {
    }

    [[nodiscard]] const Transform& GetToolpathTransform() const noexcept { return m_transform; }
    [[nodiscard]] bool IsMaintainAcrossOperationsActive() const noexcept { return m_maintainAcrossOperations; }
    [[nodiscard]] bool IsRelative() const noexcept { return m_isRelative; }

    /// Whether the transform is relative doesn't count.
    bool operator==(const vxCLIFToolpathTransformCommand& other) const
    {
        return misc::HoldEqual(GetToolpathTransform(), other.GetToolpathTransform()) &&
               m_maintainAcrossOperations == other.m_maintainAcrossOperations;
    }

private:
    misc::Kept<Transform> m_transform;
    bool m_maintainAcrossOperations;
    bool m_isRelative;
};
