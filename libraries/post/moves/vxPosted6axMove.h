#pragma once

#include <post/moves/PostedMoveOf.h>

namespace post
{

/// A move of a machine with three rotary axes. One that guides a saw also has a direction to cut in.
class ROVAN_API vxPosted6axMove final : public PostedMoveOf<vxPosted6axMove, 3>
{
public:
    using PostedMoveOf::PostedMoveOf;

    [[nodiscard]] bool HasSawOrientation() const noexcept { return !m_sawOrientation.IsNull(); }
    /// @throws vxPostException InvalidSawOrientation when there is none
    [[nodiscard]] const Point& GetSawOrientation() const;
    void SetSawOrientation(const Point& direction);

private:
    [[nodiscard]] bool IsEqualTo(const vxPostedMove& other) const override;

    misc::vxAutoPointer<const Point> m_sawOrientation;
};

} // namespace post
