#pragma once

#include <post/toolpaths/posttoolpath.h>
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

    /// The machine's directions have the length 1.
    [[nodiscard]] const vxMachDef& GetMachDef() const noexcept { return m_solver->GetMachine(); }

    /// The type is 1 for moves without rotary axes, and up to 4 for those with three.
    [[nodiscard]] std::uint32_t GetCreatorType() const noexcept
    {
        return 1 + static_cast<std::uint32_t>(GetMachDef().GetRotaryAxes().size());
    }

    [[nodiscard]] const vxMachDynamics& GetMachineDynamics() const noexcept { return m_solver->GetSetup().dynamics; }

    /// Where toolpaths and single moves lie on the part from now on, unless the options of a toolpath say otherwise.
    /// @param transform may be empty
    /// @param isUndone whether posted moves tell places and directions as if there were none
    void SetToolpathTransform(const misc::vxAutoPointer<const vxMachDef::Matrix>& transform, bool isUndone = false);
    [[nodiscard]] misc::vxAutoPointer<const vxMachDef::Matrix> GetToolpathTransform() const { return m_transform; }
    [[nodiscard]] bool HasToolpathTransform() const noexcept { return !m_transform.IsNull(); }

    /// Posts a tool that stands somewhere, whatever it did before. Ways that lead out of the limits are empty. On a
    /// machine with one rotary axis, ForceHeadAndTableRotation turns that as it does for toolpaths.
    /// @param move in the frame of the part as it lies on the machine: the workpiece transform has been applied
    /// @throws vxPostException LimitsExceeded when no way is left; UnsupportedMovement, NoSolutionForAngles,
    /// InvalidSawOrientation for directions that the machine can't give the tool; AbstractMove, SixAxisToolpath,
    /// WrongKind for a move of a kind that it doesn't make; UnknownMachineLimits
    [[nodiscard]] Solutions PostSingleMove(const cadcam::vxCNCMove& move, vxPostedMove::Type type) const;

    /// Posts all moves of a toolpath, and adds them to those that have been posted before. When it fails, these stay
    /// as they are.
    /// @param toolpath in the frame of the part; the workpiece transform of the machine applies to it
    /// @throws vxPostException as PostSingleMove does; MetricToolpath, InchToolpath for a toolpath in other units than
    /// the machine; see toolpaths/posttoolpath.h for the others
    void CreatePostedToolpath(const cadcam::vxToolPath& toolpath, const ToolpathOptions& options = {});

    /// The same with less memory: the moves of the toolpath are freed on the way.
    void CreatePostedToolpath(cadcam::vxToolPath&& toolpath, const ToolpathOptions& options = {});

    /// The moves have the order in which the machine goes through them.
    [[nodiscard]] const PostedSteps& GetPostedMoves() const noexcept { return m_postedMoves; }
    void ClearPostedMoves() noexcept { m_postedMoves.clear(); }

protected:
    /// @throws vxcadcamException NullVector for a machine with a direction that has no length
    vxPostedTPCreator(const vxMachDef& machine, const PostingSetup& setup);
    vxPostedTPCreator(const vxPostedTPCreator&) = default;
    vxPostedTPCreator& operator=(const vxPostedTPCreator&) = default;

private:
    [[nodiscard]] ToolpathOptions AddTransform(ToolpathOptions options) const;
    void AddSteps(PostedSteps steps, const ToolpathOptions& options);
    [[nodiscard]] const PostedStep* GetLastMove() const noexcept
    {
        return m_postedMoves.empty() ? nullptr : &m_postedMoves.back();
    }

    /// Adds or takes away whole turns, where they bring an axis within its limits or the setup asks for them.
    void TurnAsAsked(vxPostedMove& move) const;

    /// Whether the move leaves the limits that count. Widens the record by it.
    [[nodiscard]] bool CheckLimits(const vxPostedMove& move, vxAxisLimitsRecord& record) const;

    misc::vxAutoPointer<const PoseSolver> m_solver;
    misc::vxAutoPointer<const vxMachDef::Matrix> m_transform;
    bool m_isTransformUndone = false;
    PostedSteps m_postedMoves;
};

} // namespace post
