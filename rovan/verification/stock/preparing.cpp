/*
 * Hands a verifier its stock, its target, the safety distances and the range of its deviation
 * colours, and works out how the stock sits on its spindle. For the stock, a cell size is settled
 * first, from the host's precision or else from the tools; then the model goes over with any room
 * for added material, and a warning follows if a tool is too thin for the cells. Placing and
 * turning both rest on the first rotational axis in the chain that carries the stock.
 */
#include <rovan/verification/stock/preparing.h>

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/settings/vxRovanProximityDetectionParameters.h>
#include <rovan/verification/precision/thintools.h>
#include <rovan/verification/stack/vxRovanVerifierHandle.h>
#include <rovan/verification/stock/vxRovanVerifierNotificationHandler.h>

#include <cadcam/values/vectors.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <cmath>

namespace rovan
{
namespace
{

using Point = VerifiedStock::Point;
using Box = VerifiedStock::Box;

/// As far as the longest tool of the programme reaches; 0 when none adds material.
float GetReachForAdding(const VerifiedSimulation& simulation, measures::vxMeasurable::Units units)
{
    bool isAdding = false;
    double reach = 0;
    for (const auto& operation : simulation.GetProgramme()->GetOperations())
        for (const vxRovanToolData& data : operation->tools)
            if (data.tool)
            {
                // The units are set on a copy, so that the tool in the programme keeps its own.
                const auto tool = data.tool->Copy();
                tool->SetUnits(units);
                const auto box = tool->GetBoundingBox(cadcam::ToolParts::Shaft | cadcam::ToolParts::Arbor);
                // Tools that only cut count towards the reach, too; a single additive one is
                // enough for it to be returned.
                reach = std::max({reach, box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()});
                isAdding = isAdding || data.isAdditive;
            }
    return isAdding ? static_cast<float>(reach) : 0;
}

/// Where material may be added: about the stock and the part.
Box GetRoomForAdding(Box room, const TargetGroup& group, float reach)
{
    constexpr float Spare = 0.05F;
    if (const auto part = misc::DynamicPointerCast<mkdPolygonalGeometry>(group.workpiece); part && part->GetMesh())
        room.Extend(part->GetMesh()->GetBoundingBox());
    for (const auto axis : cadcam::Axes<Point>)
    {
        const float low = room.min.*axis - reach;
        const float high = room.max.*axis + reach;
        // The spare twentieth is taken of the coordinate, not of the size of the box, and the
        // result is rounded outwards: a lower side at 0 with a reach of 50 gives -50, then -52.5,
        // then -53. An upper one at 100 gives 150, 157.5 and 158.
        room.min.*axis = std::floor(low - Spare * std::abs(low));
        room.max.*axis = std::ceil(high + Spare * std::abs(high));
    }
    return room;
}

/// The part in the coordinates of the stock, in which it may stand anywhere.
/// @param mesh of the part
TargetGroup::Mesh GetMeshSeenFrom(const mkdStockGeometry& stock, const mkdPolygonalGeometry& part,
                                  const TargetGroup::Mesh& mesh)
{
    constexpr float Rounding = 1e-5F;
    // Read from the right: out of the part's coordinates into the common ones, then into those of
    // the stock.
    const auto place = mkdKinematicObject::Matrix::Multiply(stock.GetTransform().GetInverse(), part.GetTransform());
    if (place.IsIdentity(Rounding))
        return mesh;
    // The mesh is shared with whoever handed it in, so a copy is moved.
    auto moved = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*mesh);
    moved->Transform(place);
    return moved;
}

/// In its own units.
TargetGroup::Mesh LoadShape(const misc::vxstring& file)
{
    // A verifier of its own reads the file, so that the one being prepared isn't touched.
    const vxRovanVerifierHandle saved;
    saved->LoadWorkpieceFile(file);
    return saved->GetStockMesh();
}

using Spindle = misc::vxAutoPointer<const mkdRotationalAxis>;

/// The nearest axis that turns the stock; null for one that can't turn.
Spindle FindSpindle(VerifiedSimulation& simulation, const mkdStockGeometry& stock)
{
    const auto carriers = simulation.GetKinematicsProcessor().GetKinematicChain(stock.GetName());
    // The first match is the nearest axis, as the chain starts at the stock.
    const auto found = std::ranges::find(carriers, mkdObjectType::RotationalAxis, &mkdKinematicObject::GetType);
    return found != carriers.end() ? misc::DynamicPointerCast<const mkdRotationalAxis>(*found) : Spindle();
}

/// Hosts hear of a tool of which little is seen. How deep pointed ones cut is only known afterwards: see CutProgress.
void WarnOfThinTools(VerifiedSimulation& simulation, const ThinnestTools& tools, float cell)
{
    constexpr float CellsAcrossTool = 1.5F;
    // A width of 0 stands for no such tool. When one of them is 0, the sum is just the other: 0
    // and 2 give 2. Two zeros give 0, and no warning.
    const float thinnest =
        tools.wire > 0 && tools.other > 0 ? std::min(tools.wire, tools.other) : tools.wire + tools.other;
    // With cells of 0.1 the limit is 0.15, so a tool of 0.12 is told of and one of 0.2 isn't.
    if (thinnest == 0 || thinnest >= CellsAcrossTool * cell)
        return;
    simulation.GetNotificationDispatcher().NotifyWarningMessage(
        {VerificationWarning,
         u"The stock is kept in cells of " + misc::ToStringTrimmed(cell, 4) + u", so that a tool as thin as " +
             misc::ToStringTrimmed(thinnest, 4) + u" removes too little of it. Smaller cells would show its cuts."});
}

} // namespace

void TellSafetyDistances(const VerifiedSimulation& simulation, vxRovanVerifier& verifier)
{
    const vxRovanProximityDetectionParameters distances = simulation.GetToolPartsSafetyDistances();
    verifier.SetHolderProximity(static_cast<float>(distances.GetToolHolderProximityThreshold()));
    verifier.SetArborProximity(static_cast<float>(distances.GetToolArborProximityThreshold()));
    verifier.SetShaftProximity(static_cast<float>(distances.GetToolShaftProximityThreshold()));

    constexpr float Negligible = 1e-6F;
    const bool isOn = simulation.IsProximityDetectionEnabled() && distances.IsToolPartsProximityDetectionEnabled();
    // The present settings are read, changed in one flag for each part and written back, so that
    // the rest of them stays.
    ToolPartSettings settings = verifier.GetToolPartSettings(false);
    const auto tell = [&](ToolPartSettings::Part part, float distance)
    { settings.parts.at(part)[ToolPartSettings::TellsNearMisses] = isOn && distance > Negligible ? 1 : 0; };
    // The distances are read back from the verifier, so they have to be set before this.
    tell(ToolPartSettings::Holder, verifier.GetHolderProximity());
    tell(ToolPartSettings::Arbor, verifier.GetArborProximity());
    tell(ToolPartSettings::Shaft, verifier.GetShaftProximity());
    verifier.SetToolPartSettings(settings, false);
}

void TellStock(VerifiedSimulation& simulation, const TargetGroup& group, const UncutStock& stock,
               vxRovanVerifier& verifier)
{
    const TargetGroup::Mesh mesh = stock.mesh ? stock.mesh : LoadShape(stock.file);
    // Only a mesh just loaded from a file is brought to the units of the stock; one that was
    // handed in is used as it is.
    if (!stock.mesh)
        mesh->SetUnits(group.stock->GetUnits());
    const float precision = verifier.GetPrecision();
    const Box& box = mesh->GetBoundingBox();
    constexpr float CellsAlongStock = 1000; // which the verifier takes where nothing is said
    // A stock whose longest side is 200 would get cells of 0.2.
    const float usual = std::max({box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()}) / CellsAlongStock;
    // A precision set by the host wins; 0 leaves the choice to the tools.
    const float cell = precision > 0 ? precision : FitCellToTools(usual, simulation, group.stock->GetName(), *mesh);
    // Has to come before the model is handed over. If the tools ask for 0.05 where 0.2 is usual,
    // the verifier is told; a cell as large as the usual one needs no word.
    if (cell < usual)
        verifier.SetPrecision(cell);
    const float reach = GetReachForAdding(simulation, mesh->GetUnits());
    const Box room = reach > 0 ? GetRoomForAdding(box, group, reach) : Box{{}, {}};
    try
    {
        verifier.SetStockModel(mesh, static_cast<float>(simulation.GetTolerances().stl), room.min, room.max);
    }
    catch (const misc::vxException& error) // there may be several
    {
        throw misc::vxException(error.GetErrorCode(), u"This stock can't be cut: " + group.stock->GetName(), &error);
    }
    // Otherwise the next call would take the fitted cell for a wish of the host and no longer fit
    // it to the tools.
    verifier.SetPrecision(precision); // as the host knows it
    WarnOfThinTools(simulation, FindThinnestTools(simulation, mesh->GetUnits()), cell);
}

TargetGroup::Mesh TakeSavedStock(const misc::vxstring& file, measures::vxMeasurable::Units units,
                                 vxRovanVerifier& verifier)
{
    // Read before the verifier is touched: a file that can't be loaded throws here, and the old
    // stock stays. It also shows the units on which the way of loading depends.
    const TargetGroup::Mesh mesh = LoadShape(file);
    if (mesh->GetUnits() == units)
        verifier.LoadWorkpieceFile(file);
    else
    {
        // The verifier's own loading would bring the stock in the units of the file, so the
        // converted shape goes over as a new model.
        mesh->SetUnits(units);
        verifier.SetStockModel(mesh, 0);
    }
    return mesh;
}

bool TellTarget(VerifiedSimulation& simulation, const TargetGroup& group, vxRovanVerifier& verifier)
{
    const auto part = misc::DynamicPointerCast<mkdPolygonalGeometry>(group.workpiece);
    const TargetGroup::Mesh mesh = part ? simulation.GetShownStocks().GetUncutMesh(*part) : TargetGroup::Mesh();
    if (!mesh || mesh->GetNumberOfTriangles() == 0)
        return false;
    try
    {
        // The verifier compares in the coordinates of the stock, so the part is moved there first.
        verifier.SetTargetModel(GetMeshSeenFrom(*group.stock, *part, mesh), true);
    }
    catch (const misc::vxException& error) // the stock can be cut all the same
    {
        simulation.GetNotificationDispatcher().NotifyWarningMessage(
            {VerificationWarning, u"Gouges and excess material can't be found: " + error.GetMessageWithHistory()});
        return false;
    }
    const auto tolerance = static_cast<float>(simulation.GetTolerances().target);
    verifier.SetTargetModelTolerance(tolerance);
    verifier.SetDeviationTolerance(tolerance);
    // Reached only once the target has been taken. After a refusal neither the tolerances nor this
    // check are set by this call.
    verifier.EnableDeviationCheck(true);
    return true;
}

void TellDeviationColors(const VerifiedSimulation& simulation, vxRovanVerifier& verifier)
{
    VerifierUtil::ColorScheme* const scheme = verifier.GetColorScheme(vxRovanVerifier::DrawMode::Deviation);
    if (scheme == nullptr)
        return;
    // The range is a width, so a sign is dropped; the offset below keeps its own.
    scheme->SetColorRange(static_cast<float>(std::abs(simulation.GetTolerances().collision)));
    scheme->SetColorRangeOffset(static_cast<float>(simulation.GetTolerances().targetOffset));
}

mkdKinematicObject::Matrix GetPlaceOnSpindle(VerifiedSimulation& simulation, const mkdStockGeometry& stock)
{
    const Spindle spindle = FindSpindle(simulation, stock);
    if (!spindle || spindle->GetValue() == 0)
        return stock.GetTransform();
    // From the right: the inverse takes the stock into the coordinates that turn with the spindle,
    // and the spindle's own transform puts it back without the turn. At 0 both would cancel out,
    // so the stock's transform is returned directly above.
    return mkdKinematicObject::Matrix::Multiply(
        spindle->GetTransform(),
        mkdKinematicObject::Matrix::Multiply(spindle->GetChildTransform().GetInverse(), stock.GetTransform()));
}

std::optional<TurningAxis> FindTurningAxis(VerifiedSimulation& simulation, const mkdStockGeometry& stock,
                                           const Box& uncut)
{
    const Spindle spindle = FindSpindle(simulation, stock);
    if (!spindle)
        return {};
    const mkdRotationalAxis& turning = *spindle;
    const auto place = mkdKinematicObject::Matrix::Multiply(stock.GetTransform().GetInverse(), turning.GetTransform());
    Point direction = turning.GetDirection();
    direction.Transform(place, true);
    direction = cadcam::GetNormalized(direction);
    Point centre = turning.GetRotationCenter();
    centre.Transform(place);

    const std::array lengths = {std::abs(direction.x), std::abs(direction.y), std::abs(direction.z)};
    const auto nearest = static_cast<std::size_t>(std::ranges::max_element(lengths) - lengths.begin());
    // The largest component decides: (0.1, 0, -0.99) gives index 2, whichever way the axis points.
    const auto along = cadcam::Axes<Point>[nearest];
    const bool isEmpty = uncut.min.*along > uncut.max.*along;
    // An empty box has no middle; 0 then leaves the centre at height 0 and the miss at 0.
    const float middle = isEmpty ? 0 : (uncut.min.*along + uncut.max.*along) / 2;
    const float half = isEmpty ? 0 : (uncut.max.*along - uncut.min.*along) / 2;
    // Scaled so that the component along the line is 1. The largest component of a unit vector is
    // at least 0.57, so the division can't meet 0.
    const Point slope = 1 / direction.*along * direction;
    Point across = slope;
    across.*along = 0;
    // The line crosses the true axis at the middle of the stock, so the miss is equal at both
    // ends. With a slope of (0.01, 0, 1) and a stock from 0 to 100, half is 50 and the miss 0.5.
    return TurningAxis{
        static_cast<VerifiedStock::Axis>(nearest), centre + (middle - centre.*along) * slope, half * GetLength(across)};
}

} // namespace rovan
