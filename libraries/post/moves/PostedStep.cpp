/*
 * Carries the moves of any machine through posting as one type: the constructor flattens the
 * angles into a fixed array with a count, Clone turns that count back into a concrete kind, and
 * two free functions compare neighbouring steps.
 */
#include <post/moves/PostedStep.h>

#include <post/moves/vxPosted3axMove.h>
#include <post/moves/vxPosted4axMove.h>
#include <post/moves/vxPosted5axMove.h>
#include <post/moves/vxPosted6axMove.h>

#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>

namespace post
{

// Expects a move of at most three angles, since the array holds no more.
PostedStep::PostedStep(const vxPostedMove& move, std::size_t source, bool isInserted)
    : vxPostedMove(move),
      m_source(source),
      m_pole(move.GetAngleState()),
      m_count(static_cast<std::uint8_t>(move.GetAngles().size())),
      m_isInserted(isInserted)
{
    std::ranges::copy(move.GetAngles(), m_angles.begin());
}

misc::vxAutoPointer<vxPostedMove> PostedStep::Clone() const
{
    // Source, pole and solution belong to PostedStep alone, so the clone is without them.
    switch (m_count)
    {
    case 0:
        return misc::MakeAutoPointer<vxPosted3axMove>(*this);
    case 1:
        return misc::MakeAutoPointer<vxPosted4axMove>(*this);
    case 2:
        return misc::MakeAutoPointer<vxPosted5axMove>(*this);
    default:
        return misc::MakeAutoPointer<vxPosted6axMove>(*this);
    }
}

double GetLargestTurn(const PostedStep& from, const PostedStep& to) noexcept
{
    double largest = 0;
    // Both steps need the same number of angles. From 350 to 10 degrees counts as 20; without
    // rotary axes the result is 0.
    for (std::size_t axis = 0; axis < to.GetAngles().size(); ++axis)
        largest = std::max(largest, misc::AngleDistance(from.GetAngles()[axis], to.GetAngles()[axis]));
    return largest;
}

bool TurnsToolRound(const PostedStep& from, const PostedStep& to) noexcept
{
    constexpr double Tolerance = 1e-6; // of unit vectors
    // Opposite unit vectors cancel out, as (0, 0, 1) and (0, 0, -1) do, while equal ones add up to
    // length 2.
    return GetLength(from.GetToolOrientation() + to.GetToolOrientation()) <= Tolerance;
}

} // namespace post
