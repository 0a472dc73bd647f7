#pragma once

#include <cadcam/toolpath/vxCNCMove.h>

namespace cadcam
{

/// A move of a tool that keeps its direction.
class ROVAN_API vx3axMove final : public vxCNCMove
{
public:
    using vxCNCMove::vxCNCMove;

    [[nodiscard]] Kind GetKind() const noexcept override { return Kind::ThreeAxis; }
    [[nodiscard]] misc::vxAutoPointer<vxCNCMove> Clone() const override;
};

} // namespace cadcam
