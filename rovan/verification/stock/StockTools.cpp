/*
 * Keeps what the verifier of a stock has to know about each tool on the machine. SetPlaces says
 * which holders there are, Send passes their usable tools on and numbers them, and Follow moves
 * each tool's last frame to the start of its next way. KeepStart and ReturnToStart save and
 * restore the current frame. The number from Send selects the tool in later cuts, so Send has to
 * run again when the places have changed.
 */
#include <rovan/verification/stock/StockTools.h>

#include <rovan/machine/query/names.h>
#include <rovan/operations/tooljobs/jobobjects.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace rovan
{
namespace
{

/// What a tool may do in an operation. One without a job there only collides.
ToolPartSettings GetSettings(ToolPartSettings settings, bool isAdditive, bool hasJob)
{
    // An additive tool never removes with its cutting part, and adds only with a job. Without a
    // job no part of any tool removes. A removing tool with a job keeps the settings that it came
    // with, except that its cutting part doesn't add.
    ToolPartSettings::Flags& cuttingPart = settings.parts[ToolPartSettings::CuttingPart];
    if (isAdditive)
        cuttingPart[ToolPartSettings::Removes] = 0;
    if (!hasJob)
        for (ToolPartSettings::Flags& part : settings.parts)
            part[ToolPartSettings::Removes] = 0;
    cuttingPart[ToolPartSettings::Adds] = isAdditive && hasJob ? 1 : 0;
    return settings;
}

/// Material is laid on one stock: that of the tool's job or, in an operation without jobs, that of the machine.
bool IsLaidOn(const misc::vxstring& stock, const misc::vxstring& tool, const StockTools::Operation& operation,
              const vxRovanMachDef& machine)
{
    if (operation.toolJobs.empty())
        return vxRovanMachDefHelper::FindStock(machine.GetNameMap()) == stock;
    return std::ranges::any_of(operation.toolJobs,
                               [&](const auto& job)
                               {
                                   return job.toolName == tool &&
                                          vxRovanToolAssociation::FindObjectOfTypeForToolJob(
                                              job, machine, mkdObjectType::StockGeometry, true) == stock;
                               });
}

// The larger distance from the origin to the lowest and to the highest corner of the cutting
// part's box: corners (-3, -3, 0) and (3, 3, 4) give about 4.2 and 5.8, so 5.8. The units are
// converted in a copy, which leaves the shared tool as it is. Without a box the reach is 0, and
// MoveCutter notes no additions.
float GetLayingReach(const cadcam::vxTool& tool, measures::vxMeasurable::Units units)
{
    const auto converted = tool.Copy();
    converted->SetUnits(units);
    const auto box = converted->GetBoundingBox(cadcam::ToolParts::CuttingPart);
    return box.IsInitialized() ? static_cast<float>(std::max(GetLength(box.min), GetLength(box.max))) : 0;
}

} // namespace

void StockTools::SetPlaces(const Places& places)
{
    std::vector<StockTool> tools;
    for (const mkdHeldTool* const place : places)
    {
        // A holder that was there before keeps its frames and its index; a new one starts without
        // any. The entry is moved out, so a holder should be listed only once.
        const auto known = std::ranges::find(m_tools, place, &StockTool::place);
        tools.push_back(known != m_tools.end() ? std::move(*known) : StockTool());
        tools.back().place = place;
    }
    m_tools = std::move(tools);
}

void StockTools::Send(vxRovanVerifier& verifier, const Definitions& definitions, const Operation* operation,
                      const misc::vxstring& stock, const vxRovanMachDef& machine)
{
    m_names.clear();
    std::vector<VerifierTool> sent;
    std::vector<ToolPartSettings> settings;
    for (StockTool& tool : m_tools)
    {
        // Tools that are skipped below must not keep an old index, or they would cut as another
        // tool.
        tool.index.reset();
        const misc::vxstring name = tool.place->GetName();
        const auto found = definitions.find(name);
        const vxRovanToolData* const definition = found != definitions.end() ? found->second : nullptr;
        const bool isDefined = definition != nullptr && definition->tool;
        // A defined tool takes precedence over the one that the machine holds.
        const mkdHeldTool::Tool& shape = isDefined ? definition->tool : tool.place->GetTool();
        if (tool.place->IsExcluded() || !shape)
            continue;
        const bool isAdditive = isDefined && definition->isAdditive;
        // Without an operation all tools have a job. Otherwise an additive one needs this stock to
        // be the one it is laid on, while a removing one needs its name among the jobs, or an
        // operation that has none.
        const bool hasJob =
            operation == nullptr ||
            (isAdditive ? IsLaidOn(stock, name, *operation, machine)
                        : operation->toolJobs.empty() ||
                              std::ranges::find(operation->toolJobs, name, &Operation::Defines::ToolJob::toolName) !=
                                  operation->toolJobs.end());
        // Only tools that are sent are counted: with the second of three excluded, the others get
        // 0 and 1.
        tool.index = static_cast<std::uint32_t>(sent.size());
        tool.layingReach = isAdditive && hasJob ? GetLayingReach(*shape, tool.place->GetUnits()) : 0;
        sent.push_back({shape, isDefined ? definition->number : 0});
        settings.push_back(GetSettings(verifier.GetToolPartSettings(false), isAdditive, hasJob));
        m_names.push_back(name);
    }
    // The tools have to be there before one can be made current, so their settings have waited in
    // a list of the same order.
    verifier.SetTools(sent);
    for (std::size_t index = 0; index < sent.size(); ++index)
    {
        verifier.SetCurrentTool(index);
        verifier.SetToolPartSettings(settings[index], true);
    }
    SendColors(verifier);
}

void StockTools::SendColors(vxRovanVerifier& verifier) const
{
    for (const StockTool& tool : m_tools)
        if (tool.index)
        {
            // No index goes with the colour, so the order has to be that in which Send has
            // numbered the tools.
            const misc::vxColor& color = tool.place->GetCuttingPartAppearance().GetColor();
            verifier.AddToolColor(color.GetRed(), color.GetGreen(), color.GetBlue(), 1);
        }
}

void StockTools::Follow(const Matrix& stock)
{
    for (StockTool& tool : m_tools)
    {
        const vxRigidFrame now = tool.frames.Find(stock, tool.place->GetTransform());
        // At the first call there is no earlier frame, so the way starts and ends at the same
        // place. Later the old frame becomes the start.
        tool.before = std::exchange(tool.now, now).value_or(now);
        tool.between = std::exchange(tool.passed, {});
    }
}

void StockTools::KeepStart()
{
    for (StockTool& tool : m_tools)
        tool.start = tool.now;
}

void StockTools::ReturnToStart()
{
    // Only the current frame is set back; the next Follow makes it the start of the way. A tool
    // that had no frame at KeepStart has none again.
    for (StockTool& tool : m_tools)
        tool.now = tool.start;
}

bool StockTools::HasRisen() const
{
    // With several tools the question has no single answer, so it is false, as it is before the
    // first Follow.
    if (m_tools.size() != 1 || !m_tools.front().now)
        return false;
    const vxRigidFrame& from = m_tools.front().before;
    const vxRigidFrame& to = *m_tools.front().now;
    // Compared exactly, in the frame that Follow has found: the smallest shift in x or y means
    // that the tool hasn't simply risen.
    return to.x == from.x && to.y == from.y && to.z > from.z;
}

} // namespace rovan
