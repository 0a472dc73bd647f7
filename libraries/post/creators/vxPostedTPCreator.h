#pragma once

#include <post/creators/PostingSetup.h>
#include <post/creators/sources.h>
#include <post/vxAxisLimitsRecord.h>

namespace post
{

/// Turns what a tool does to the part into what the axes of one machine do. There is a class for each kind of machine;
/// makepostedtpcreator.h takes the right one.
class ROVAN_API vxPostedTPCreator
{
public:
    /// The two ways in which the rotary axes give the tool its direction. A machine with fewer than two has one way at
    /// most, the first.
    using Solutions = std::array<misc::vxAutoPointer<vxPostedMove>, 2>;

    virtual ~vxPostedTPCreator();

    /// With directions of length 1.
    [[nodiscard]] virtual const vxMachDef& GetMachDef() const noexcept = 0;

    /// Posts a tool that stands somewhere, whatever it did before. Ways that lead out of the limits are empty.
    /// @param move in the frame of the part as it lies on the machine: the workpiece transform has been applied
    /// @throws vxPostException LimitsExceeded when no way is left; UnsupportedMovement, NoSolutionForAngles,
    /// InvalidSawOrientation for directions that the machine can't give the tool; AbstractMove, SixAxisToolpath,
    /// WrongKind for a move of a kind that it doesn't make; UnknownMachineLimits
    [[nodiscard]] Solutions PostSingleMove(const cadcam::vxCNCMove& move, vxPostedMove::Type type) const;

protected:
    explicit vxPostedTPCreator(const PostingSetup& setup) : m_setup(setup) {}
    vxPostedTPCreator(const vxPostedTPCreator&) = default;
    vxPostedTPCreator& operator=(const vxPostedTPCreator&) = default;

    /// Whether the way with the smaller angles comes first.
    [[nodiscard]] bool PrefersNearestToZero() const noexcept
    {
        return m_setup.parameters.autoAnglePair && m_setup.parameters.firstSolutionCloseTo0Enable;
    }

private:
    /// All ways, within the limits or not.
    [[nodiscard]] virtual Solutions Solve(const cadcam::vxCNCMove& move, const MoveNotes& notes) const = 0;

    /// Adds or takes away whole turns, where they bring an axis within its limits or the setup asks for them.
    void TurnAsAsked(vxPostedMove& move) const;

    /// Whether the move leaves the limits that count. Widens the record by it.
    [[nodiscard]] bool CheckLimits(const vxPostedMove& move, vxAxisLimitsRecord& record) const;

    PostingSetup m_setup;
};

} // namespace post
