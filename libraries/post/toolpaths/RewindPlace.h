#pragma once

#include <post/moves/PostedStep.h>
#include <post/toolpaths/AngleRange.h>

namespace post
{

/// While a toolpath is gone through: the last step after which an axis can be turned without interrupting a cut.
class ROVAN_API RewindPlace
{
public:
    /// Of the step after the place; 0 as long as there is none.
    [[nodiscard]] std::size_t GetNext() const noexcept { return m_next; }

    /// Of all angles from the place on.
    [[nodiscard]] const AngleRange& GetRange() const noexcept { return m_range; }

    void Advance(const PostedSteps& steps, std::size_t index, std::size_t axis);

private:
    void Choose(const PostedSteps& steps, std::size_t index, std::size_t axis);

    std::size_t m_next = 0;
    int m_rating = 0; ///< 0 during a cut
    AngleRange m_range;
};

} // namespace post
