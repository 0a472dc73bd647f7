#include <rovan/shell/position/draggedtool.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/query/names.h>

#include <post/creators/choosing.h>
#include <post/creators/makepostedtpcreator.h>
#include <post/creators/vx5axRotaryMoveBuilder.h>
#include <post/creators/vx6axRotaryMoveBuilder.h>
#include <post/kinematics/machinepoints.h>
#include <post/moves/postedmoves.h>

#include <cadcam/toolpath/vx6axMove.h>

#include <algorithm>

namespace shell
{

namespace
{

using Point = cadcam::vxTPoint3d<double>;
using Matrix = cadcam::vxMatrix<double, 4, 4>;
using post::vxMachDef;
using post::vxPostedMove;
using PostedMove = misc::vxAutoPointer<vxPostedMove>;

constexpr std::size_t LinearAxisCount = 3;

// The objects that machines have by these names.
constexpr auto Tool = u"tool";
constexpr auto Workpiece = u"workpiece";
constexpr auto WorkpieceTransform = u"workpiece_transform";

/// What a move of the toolpath would say.
struct Pose
{
    Point tip;
    Point direction;
    Point offset = {}; ///< of the part
};

bool HasObject(const Core& core, const misc::vxstring& name)
{
    return core.processor.GetObjectMap().contains(name);
}

/// How the part lies on the machine in the current operation.
Matrix GetWorkpieceTransform(const Core& core)
{
    if (!HasObject(core, WorkpieceTransform))
        return {};
    if (const Core::Operation* const operation = core.position.operation)
        if (const auto found = operation->transforms.find(WorkpieceTransform); found != operation->transforms.end())
            return Matrix(found->second);
    return Matrix(rovan::vxRovanMachDef::GetObject<rovan::mkdCoordinateTransform>(WorkpieceTransform,
                                                                                  core.processor.GetObjectMap())
                      ->GetInitialMatrix());
}

/// A tool that can be seen from a workpiece keeps its direction.
Pose GetPose(const Core& core, const Point& tip, const Point& direction)
{
    const Matrix transform = GetWorkpieceTransform(core);
    if (!HasObject(core, Workpiece) || !HasObject(core, Tool))
        return {tip, direction, transform.GetTranslation()};
    const Matrix toPart =
        Matrix::Multiply(transform, Matrix(core.processor.GetObjectTransform(Workpiece)).GetInverse());
    Pose pose{tip, Point(GetToolAxisDirection(core))};
    pose.tip.Transform(toPart);
    pose.direction.Transform(toPart, true);
    return pose;
}

post::PostingSetup MakeSetup(const Point& offset)
{
    post::PostingSetup setup{.parameters = post::vxQDLParam(measures::vxUnitsFactory::Metric), .offset = offset};
    setup.parameters.angleSelectOtherPair = true;
    setup.parameters.machineLimits = post::vxQDLParam::AllLimits;
    return setup;
}

/// Posts one tool after another for the same machine.
class ToolPoster
{
public:
    /// @param angles at which the rotary axes stand
    ToolPoster(const misc::vxAutoPointer<const vxMachDef>& machine, const post::PostingSetup& setup,
               std::vector<double> angles)
        : m_machine(machine), m_setup(setup), m_angles(std::move(angles))
    {
    }

    /// The way for which the rotary axes turn the least.
    /// @throws post::vxPostException LimitsExceeded where there is none
    [[nodiscard]] PostedMove Post(const Pose& pose) const
    {
        auto [first, second] =
            MakePostedTPCreator(m_machine, m_setup)->PostSingleMove(*MakeMove(pose), vxPostedMove::Contour);
        KeepFreeAngle(first);
        KeepFreeAngle(second);
        if (!first || !second)
            return first ? first : second;
        const PostedMove present = first->Clone();
        SetPresentAngles(*present);
        return post::ChooseNearestSolution(*present, *first, *second, m_setup.parameters) == post::Solution::First
                   ? first
                   : second;
    }

private:
    /// A saw goes on to cut in the direction that it has.
    [[nodiscard]] misc::vxAutoPointer<cadcam::vxCNCMove> MakeMove(const Pose& pose) const
    {
        const cadcam::vx5axMove move{cadcam::vxCNCMove(pose.tip, pose.direction)};
        if (m_machine->GetMachineType() != vxMachDef::ChainSaw)
            return move.Clone();
        const auto& machine = post::vxMachDefUtils::CastTo<post::vx6axCSMachDef>(*m_machine);
        Point side = post::vxMachDefUtils::GetDirectionOnPart(machine, machine.GetSawDirection(), m_angles);
        side = side - Dot(side, pose.direction) * pose.direction;
        return cadcam::vx6axMove(move, 1 / GetLength(side) * side).Clone();
    }

    /// A tool along a rotary axis looks the same wherever that stands: so it stays.
    void KeepFreeAngle(const PostedMove& move) const
    {
        if (!move || move->GetAngleState() == post::AngleState::Determined)
            return;
        if (m_machine->GetMachineType() == vxMachDef::FiveAxis)
            KeepFreeAngle<post::vx5axRotaryMoveBuilder, post::vxPosted5axMove>(*move);
        else if (m_machine->GetMachineType() == vxMachDef::ChainSaw)
            KeepFreeAngle<post::vx6axRotaryMoveBuilder, post::vxPosted6axMove>(*move);
    }
    template <class Builder, class Move>
    void KeepFreeAngle(vxPostedMove& move) const
    {
        Move present;
        SetPresentAngles(present);
        Builder(*m_machine, m_setup).ResolveFreeAngle(present, post::vxPostedMoveCaster::CastTo<Move>(move));
    }

    void SetPresentAngles(vxPostedMove& move) const
    {
        const std::span<double> angles = move.GetAngles();
        std::copy_n(m_angles.begin(), std::min(m_angles.size(), angles.size()), angles.begin());
    }

    misc::vxAutoPointer<const vxMachDef> m_machine;
    post::PostingSetup m_setup;
    std::vector<double> m_angles;
};

} // namespace

cadcam::vxTPoint3d<float> GetToolTip(const Core& core)
{
    const auto tools =
        rovan::vxRovanMachDefHelper::CollectNamesOfKind(core.processor.GetObjectMap(), rovan::mkdObjectType::HeldTool);
    if (tools.empty())
        throw exceptions::vxRovanException(0, u"No tool object available ");
    return core.processor.GetObjectTransform(tools.front()).GetTranslation();
}

cadcam::vxTPoint3d<float> GetToolAxisDirection(const Core& core)
{
    const auto& place = core.processor.GetObjectTransform(Tool);
    return {place[2], place[6], place[10]};
}

void MoveToolTo(Core& core, Navigation& navigation, const cadcam::vxTPoint3d<float>& tip,
                const cadcam::vxTPoint3d<float>& direction)
{
    const auto machine = core.machine.GetPostingMachine();
    if (machine == nullptr)
        return;
    const std::vector<misc::vxstring>& names = core.machine.GetPostingAxisNames();
    std::vector<double> angles;
    for (std::size_t axis = LinearAxisCount; axis < names.size(); ++axis)
        angles.push_back(core.processor.GetAxisValue(names[axis]));

    const Pose pose = GetPose(core, Point(tip), Point(direction));
    const PostedMove posted = ToolPoster(machine, MakeSetup(pose.offset), std::move(angles)).Post(pose);
    const vxEnrichedPostedMove move = post::vxPostedMoveCaster::ToComplexMoveData(*posted);
    const std::size_t count = std::min<std::size_t>(names.size(), move.GetAxisCount());
    core.processor.UpdateAxesValues(std::span(names).first(count), move.GetAxisValues().first(count), false);
    navigation.OnCurrentMoveChanged();
}

} // namespace shell
