/*
 * Decides whether two records of extended move data are equal.
 */
#include <post/moves/vxExtendedPostedMove.h>

#include <post/moves/nearness.h>

bool vxExtendedPostedMove::operator==(const vxExtendedPostedMove& other) const noexcept
{
    if (isFirstPointSet != other.isFirstPointSet || valueB != other.valueB || isInserted != other.isInserted)
        return false;
    // The flags are equal by now, so this one's speaks for both.
    return !isFirstPointSet || (post::IsNear(firstPoint, other.firstPoint) &&
                                post::IsNear(secondPoint, other.secondPoint) && valueA == other.valueA);
}
