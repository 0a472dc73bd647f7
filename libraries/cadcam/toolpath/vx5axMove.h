#pragma once

#include <cadcam/toolpath/vxCNCMove.h>

namespace cadcam
{

/// A move of a tool that tilts on its way.
class ROVAN_API vx5axMove : public vxCNCMove
{
public:
    /// What the creator of a toolpath may add to its moves.
    struct Extension
    {
        Point firstPoint = {};
        Point secondPoint = {};
        double value = 0;       ///< also bits that are no number
        bool hasPoints = false; ///< whether the first point has been set
    };

    vx5axMove() = default;
    explicit vx5axMove(const vxCNCMove& move) noexcept : vxCNCMove(move) {}
    vx5axMove(const vxCNCMove& move, const Extension& extension) noexcept : vxCNCMove(move), m_extension(extension) {}

    [[nodiscard]] Kind GetKind() const noexcept override { return Kind::FiveAxis; }
    [[nodiscard]] misc::vxAutoPointer<vxCNCMove> Clone() const override;

    [[nodiscard]] const Extension& GetExtension() const noexcept { return m_extension; }
    void SetExtension(const Extension& extension) noexcept { m_extension = extension; }

private:
    Extension m_extension;
};

} // namespace cadcam
