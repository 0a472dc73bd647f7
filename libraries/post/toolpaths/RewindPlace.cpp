#include <post/toolpaths/RewindPlace.h>

#include <post/toolpaths/drawingback.h>

namespace post
{
namespace
{

/// How good a place moves of a type are for turning an axis back, 0 for those that cut.
int Rate(vxPostedMove::Type type) noexcept
{
    using enum vxPostedMove::Type;
    switch (type)
    {
    case Contour:
    case RewindApproach:
        return 0;
    case EntryMacro:
        return 2;
    case Approach:
        return 3;
    case ConnectionInClearanceArea:
        return 4;
    case ExitMacro:
        return 5;
    case Retract:
    case RewindRetract:
        return 6;
    default:
        return 1; // none, but the tool is on its way between two cuts
    }
}

/// Many toolpaths only say which moves are rapid. The first of these draws the tool back, and does so up to its end.
int Rate(const PostedStep& step) noexcept
{
    using enum vxPostedMove::Type;
    const bool isPlainLink = step.IsRapid() && step.GetMoveType() == Contour;
    return Rate(!isPlainLink ? step.GetMoveType() : step.IsInserted() ? Approach : ConnectionInClearanceArea);
}

} // namespace

void RewindPlace::Advance(const PostedSteps& steps, std::size_t index, std::size_t axis)
{
    if (index > 0)
        Choose(steps, index, axis);
    m_range.Add(steps[index].GetAngles()[axis]);
}

/// Of the steps between two cuts, takes the one that is likely to be the furthest from the part.
void RewindPlace::Choose(const PostedSteps& steps, std::size_t index, std::size_t axis)
{
    const PostedStep& previous = steps[index - 1];
    const int rating = Rate(previous);
    const bool isLastBest = rating >= Rate(vxPostedMove::ExitMacro);
    if (rating == 0)
        m_rating = 0;
    else if (rating > std::max(m_rating, 1) || (rating == m_rating && isLastBest))
    {
        m_rating = rating;
        m_next = index;
        m_range = {};
        if (!LeadsThroughAir(previous, steps[index]))
            m_range.Add(previous.GetAngles()[axis]);
    }
}

} // namespace post
