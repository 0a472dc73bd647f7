/*
 * Puts a job on a simulated sample machine and has the verification cut its stock, so that tests
 * can compare volumes and records. The free functions build tools, posted operations and changes
 * to the machine; CutStock loads them and starts the verification. Run then steps the shell
 * through the programme and passes on each new position, after which the cut mesh can be measured.
 * Both sides share the shell's position: the simulation moves it, and the verification is told of
 * it before the next step.
 */
#pragma once

#include <rovan/verification/stock/vxRovanVerification.h>

#include <tests/rovan/shell/Simulation.h>
#include <tests/support/Solids.h>

#include <cadcam/tools/revolved/vxChamferMill.h>
#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>

#include <numbers>

namespace tests
{

/// A move as hosts post it.
struct PostedMove
{
    // One value for each axis, in the order in which the operation names its axes.
    std::vector<float> values;
    bool isRapid = false;
    misc::vxAutoPointer<vxExtendedMoveAttribute> attribute = {};
    bool isSubMove = false;
};

using Tool = misc::vxAutoPointer<cadcam::vxTool>;

/// Flat, and as long as it is needed.
inline Tool MakeEndMill(double diameter, double fluteLength = 60)
{
    return misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = diameter,
                         .fluteLength = fluteLength,
                         .shoulderLength = fluteLength + 20,
                         .holder = cadcam::vxHolderDefinition(30, 30, measures::vxUnitsFactory::Metric),
                         .arbor = cadcam::vxArborDefinition(measures::vxUnitsFactory::Metric),
                         .units = measures::vxUnitsFactory::Metric});
}

/// Pointed, with an angle of 60 degrees.
inline Tool MakeEngraver(double tipDiameter = 0)
{
    // The flank leads at 30 degrees from the tip's radius to the outer radius of 3 mm, so its
    // height is the difference of the radii times the square root of 3: 5.2 mm for a sharp tip,
    // 4.33 mm for one of 1 mm.
    return misc::MakeAutoPointer<cadcam::vxChamferMill>(
        cadcam::MillBody{.diameter = tipDiameter,
                         .fluteLength = (3 - tipDiameter / 2) * std::numbers::sqrt3,
                         .shoulderLength = 25,
                         .holder = cadcam::vxHolderDefinition(30, 30, measures::vxUnitsFactory::Metric),
                         .arbor = cadcam::vxArborDefinition(measures::vxUnitsFactory::Metric),
                         .units = measures::vxUnitsFactory::Metric},
        cadcam::MillCorner{},
        cadcam::MillFlank{.taperAngle = 30, .outsideDiameter = 6});
}

inline vxRovanCADCAMInputOperation MakeOperation(const std::vector<misc::vxstring>& axes,
                                                 const std::vector<PostedMove>& moves,
                                                 const vxRovanCADCAMInputOperation::Tools& tools)
{
    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const PostedMove& posted : moves)
    {
        vxEnrichedPostedMove move(posted.values.size());
        for (std::size_t axis = 0; axis < posted.values.size(); ++axis)
            move.SetAxisValue(axis, posted.values[axis]);
        // The first move takes no time, since none comes before it; each later one takes 1.
        move.SetTime(toolpath->empty() ? 0.0F : 1.0F);
        move.SetRapid(posted.isRapid);
        move.SetSubMove(posted.isSubMove);
        if (posted.attribute)
            move.AddAttribute(posted.attribute);
        toolpath->push_back(move);
    }
    return {{}, axes, tools, {}, toolpath, u"Test", 10};
}

inline vxRovanCADCAMInputOperation MakeOperation(const std::vector<misc::vxstring>& axes,
                                                 const std::vector<PostedMove>& moves, const Tool& tool)
{
    return MakeOperation(axes, moves, {cadcam::vxEnrichedTool(tool, u"tool", 7)});
}

/// Has a machine take another stock.
inline std::function<void(Simulation&)> WithStock(const rovan::TargetGroup::Mesh& mesh)
{
    // The mesh is captured by value, because the function runs later than this call.
    return [mesh](Simulation& simulation)
    {
        rovan::vxRovanMachDef::GetObject<rovan::mkdStockGeometry>(
            u"stock", simulation.shell.GetKinematicsProcessor().GetObjectMap())
            ->SetMesh(mesh, {});
    };
}

/// A sample machine that cuts its stock, as the verification has it done.
class CutStock
{
public:
    using Operations = vxRovanOperationsProgramme::Operations;

    /// @param prepare changes the machine before the job comes
    CutStock(const std::string& machine, const Operations& operations, float precision = 0.5F,
             const std::function<void(Simulation&)>& prepare = {})
        : simulation(machine)
    {
        // Comes before the stock is looked up and the verification initialised, so that both find
        // the changed machine.
        if (prepare)
            prepare(simulation);
        simulation.Load(operations);
        group.stock = GetObject<rovan::mkdStockGeometry>(u"stock");
        group.workpiece = GetObject<rovan::mkdKinematicObject>(u"workpiece");
        verification.emplace(simulation.shell, group, 0);
        verification->SetHeldTools(FindToolPlaces());
        verification->GetVerifier()->SetPrecision(precision);
        verification->Initialize(rovan::vxRovanVerification::Start::Anew);
        BeginOperation();
    }

    template <class Object>
    [[nodiscard]] misc::vxAutoPointer<Object> GetObject(const misc::vxstring& name)
    {
        return rovan::vxRovanMachDef::GetObject<Object>(name, simulation.shell.GetKinematicsProcessor().GetObjectMap());
    }

    [[nodiscard]] rovan::vxRovanVerification::HeldTools FindToolPlaces()
    {
        rovan::vxRovanVerification::HeldTools places;
        for (const auto& [name, object] : simulation.shell.GetKinematicsProcessor().GetObjectMap())
            if (object.type == rovan::mkdObjectType::HeldTool)
                places.push_back(static_cast<const rovan::mkdHeldTool*>(object.position->GetValue().Get()));
        return places;
    }

    void BeginOperation()
    {
        rovan::vxRovanVerification::Tools tools;
        const auto& position = simulation.shell.GetPosition();
        // The entries point into the operation's own list, so they are good only as long as that
        // operation lives.
        for (const vxRovanToolData& tool : position.operation->tools)
            tools.emplace(tool.name, &tool);
        verification->BeginOperation(tools, position.operation->number, position);
    }

    /// The one that the simulation has just made.
    void CutMove()
    {
        const auto& move = *simulation.shell.GetPosition().move;
        verification->CutMove({.move = move, .position = static_cast<double>(move.GetNciNr())});
    }

    /// To the end of the programme, move by move.
    std::vector<CutRecord> Run()
    {
        verification->UpdateToolFrames();
        const auto& position = simulation.shell.GetPosition();
        // The step comes before the cut, so the move at which the shell stands when Run begins is
        // not passed to CutMove, but the last one is.
        while (!simulation.shell.GetProgramme()->IsLastMove(position.move))
        {
            const auto* const operation = position.operation;
            simulation.shell.GoToNextMove();
            Follow(operation != position.operation);
        }
        verification->ExecuteCuts();
        return verification->TakeRecords();
    }

    /// What is missing.
    [[nodiscard]] double GetCutVolume() const
    {
        // Measures against the mesh of the machine's own stock, which therefore has to stay whole
        // while the verification cuts.
        return GetVolume(*group.stock->GetMesh()) - GetVolume(*verification->GetMesh());
    }

    bool sortsOutPieces = false; ///< as the programme says, after each move

    // Members end in reverse order, so the verification, which is built from the shell and the
    // group, goes before both.
    Simulation simulation;
    rovan::TargetGroup group;
    std::optional<rovan::vxRovanVerification> verification;

private:
    void Follow(bool isNewOperation)
    {
        // The first move of a further operation goes to BeginOperation as part of the position and
        // is not cut as a move.
        if (isNewOperation)
            BeginOperation();
        else
            CutMove();
        if (!sortsOutPieces)
            return;
        // Pieces come apart only when the cuts are carried out, so asking for chunk work earlier
        // would miss those of this move.
        verification->ExecuteCuts();
        if (verification->HasPendingChunkWork())
            verification->ApplyKeepParts();
    }
};

} // namespace tests
