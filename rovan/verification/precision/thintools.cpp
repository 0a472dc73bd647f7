/*
 * Finds the thinnest tools of a programme, wires apart from the others, and makes the cells of a
 * stock small enough for them. GetCutters collects measured copies of the tools, and Note keeps
 * the least thickness of each sort. FitCellToTools judges pointed tools by their width at the
 * depth they really reach, for which it moves the machine in a detour. Other tools count with
 * their plain thickness.
 */
#include <rovan/verification/precision/thintools.h>

#include <rovan/messages/LogErrors.h>
#include <rovan/verification/precision/CutDepths.h>

#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>
#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <algorithm>

namespace rovan
{
namespace
{

// A tool 0.8 wide asks for cells of 0.5.
constexpr float CellsAcrossTool = 1.6F;
constexpr double NegligibleDepth = 0.03; ///< in cells; such cuts may come from rounding

/// Below this height above its tip.
double GetWidth(const cadcam::vxTool& tool, double height)
{
    constexpr double Tolerance = 0.01; // of the height
    double radius = 0;
    for (const auto& body : cadcam::vxRevolvedToolApproximation(static_cast<const cadcam::vxRevolvedTool&>(tool))
                                .GetBodies(cadcam::ToolParts::CuttingPart))
    {
        const auto points = cadcam::PolygonizeGeometry(body, Tolerance * height).GetPoints();
        for (std::size_t i = 1; i < points.size(); ++i)
        {
            // Sorted by height, since an outline may run up or down. For a level segment part
            // becomes 1, so nothing is divided by 0.
            const auto& [low, high] =
                std::minmax(points[i - 1], points[i], [](const auto& a, const auto& b) { return a.y < b.y; });
            if (low.y > height)
                continue;
            // Cuts the segment off at the height. From (0, 0) to (3, 3) with height 1, part is
            // 1/3, the radius 1 and the width 2.
            const double part = high.y > height ? (height - low.y) / (high.y - low.y) : 1;
            radius = std::max({radius, low.x, low.x + part * (high.x - low.x)});
        }
    }
    return 2 * radius;
}

// GetWidth casts to a revolved tool without a check, so this has to be asked first.
bool IsRevolved(const cadcam::vxTool& tool)
{
    return cadcam::vxToolTypes(tool).GetFamily() == cadcam::vxToolTypes::Family::Revolved;
}

/// Where it is widest. 0 for a tool that cuts nothing.
double GetThickness(const cadcam::vxTool& tool)
{
    if (cadcam::vxToolTypes::IsWireTool(tool))
        return static_cast<const cadcam::vxWireTool&>(tool).GetDiameter();
    const auto box = tool.GetBoundingBox(cadcam::ToolParts::CuttingPart);
    if (!box.IsInitialized())
        return 0;
    // The height limits it too: a disc 50 wide and 2 high has a thickness of 2.
    if (IsRevolved(tool)) // the box of a chamfer mill is as wide as its tip
        return std::min(GetWidth(tool, box.GetSizeZ()), box.GetSizeZ());
    return std::min({box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()});
}

/// Whether little is seen of its cuts unless they are deep.
bool IsPointed(const cadcam::vxTool& tool, double cell)
{
    // With a cell of 1, a cone that is 0.3 wide at height 0.15 is pointed; a flat mill of 10
    // isn't.
    return IsRevolved(tool) && GetWidth(tool, 0.15 * cell) < CellsAcrossTool * cell;
}

/// A tool of the programme, in the units of the stock.
struct Cutter
{
    // Belongs to the programme, so a cutter mustn't outlive that.
    opCollection::vxRovanCoreOperation* operation;
    misc::vxstring name;
    misc::vxAutoPointer<cadcam::vxTool> tool;
    double thickness;
};

/// All that remove material, but for inserts. What has no sound shape can't cut.
std::vector<Cutter> GetCutters(const VerifiedSimulation& simulation, measures::vxMeasurable::Units units)
{
    std::vector<Cutter> cutters;
    for (const auto& operation : simulation.GetProgramme()->GetOperations())
        for (const vxRovanToolData& data : operation->tools)
            if (data.tool && !data.isAdditive && !cadcam::vxToolTypes::IsTurningTool(*data.tool))
            {
                // Copied, because changing the units would otherwise alter the tool of the
                // programme.
                const auto tool = data.tool->Copy();
                tool->SetUnits(units);
                // A tool whose measuring throws is never added. The same tool appears once for
                // each operation that uses it, since its depth may differ there.
                LogErrors([&] { cutters.push_back({operation.get(), data.name, tool, GetThickness(*tool)}); });
            }
    return cutters;
}

void Note(ThinnestTools& thinnest, const cadcam::vxTool& tool, double thickness)
{
    // 0 means that there is none yet, and a thickness of 0 is passed over: 0, 6, 0, 4 leave 4.
    float& least = cadcam::vxToolTypes::IsWireTool(tool) ? thinnest.wire : thinnest.other;
    if (thickness > 0 && (least == 0 || thickness < least))
        least = static_cast<float>(thickness);
}

} // namespace

ThinnestTools FindThinnestTools(const VerifiedSimulation& simulation, measures::vxMeasurable::Units units)
{
    ThinnestTools thinnest;
    for (const Cutter& cutter : GetCutters(simulation, units))
        Note(thinnest, *cutter.tool, cutter.thickness);
    return thinnest;
}

float FitCellToTools(float cell, VerifiedSimulation& simulation, const misc::vxstring& stockName,
                     const cadcam::vxTMesh<float>& stock)
{
    ThinnestTools thinnest;
    std::vector<Cutter> pointed;
    for (Cutter& cutter : GetCutters(simulation, stock.GetUnits()))
        if (IsPointed(*cutter.tool, cell))
            pointed.push_back(std::move(cutter));
        else
            Note(thinnest, *cutter.tool, cutter.thickness);
    const auto measure = [&]
    {
        // One object for all pointed tools, so that the sorted stock is reused across operations.
        CutDepths depths(simulation, stockName, stock);
        for (const Cutter& cutter : pointed)
        {
            // Stays empty when the search fails or finds no cut that counts; the plain thickness
            // is then used.
            std::optional<double> depth;
            LogErrors( // what the machine can't do isn't cut either
                [&] { depth = depths.Find(*cutter.operation, cutter.name, NegligibleDepth * cell); });
            Note(thinnest, *cutter.tool, depth ? GetWidth(*cutter.tool, *depth / 2) : cutter.thickness);
        }
    };
    // The detour is spared when no tool is pointed.
    if (!pointed.empty())
        simulation.GetWalk().MakeDetour(measure);

    // Keeps tools other than wires from refining the cell beyond a quarter. With a cell of 1, a
    // thickness of 0.8 gives 0.5, 0.16 would give 0.1 but is held at 0.25, and 8 leaves 1.
    constexpr float MostDivision = 4;
    float fitted = cell;
    if (thinnest.other > 0)
        fitted = std::min(cell, std::max(thinnest.other / CellsAcrossTool, cell / MostDivision));
    // Wires have no such limit: one of 0.16 does bring the cell down to 0.1.
    return thinnest.wire > 0 ? std::min(fitted, thinnest.wire / CellsAcrossTool) : fitted;
}

} // namespace rovan
