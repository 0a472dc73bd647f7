/*
 * Tests the way of each tool from the end of one operation to the beginning of the next, and
 * reports contacts and cuts that are lacking. Find settles for each tool where its way starts,
 * skips the tools that get through freely, and lets the cutter run the rest as a trial. Where the
 * way isn't known, the start is set to the end, so that only the place itself is tested. Trials go
 * through Try, which discards their cuts after reading the records.
 */
#include <rovan/verification/stock/WayToOperation.h>

#include <rovan/verification/stock/wayahead.h>

#include <algorithm>
#include <cmath>

namespace rovan
{
namespace
{

bool IsTurned(const vxRigidFrame& from, const vxRigidFrame& to)
{
    constexpr float NoTurn = 0.99999F; // half a degree hardly bends the way
    // The sum is the cosine of half the angle between the two turns; its sign doesn't matter, as a
    // quaternion and its negative mean the same turn. One degree gives 0.99996 and counts as
    // turned.
    return std::abs(from.qw * to.qw + from.qx * to.qx + from.qy * to.qy + from.qz * to.qz) < NoTurn;
}

WayToOperation::Box GetRoom(const StockTool& tool)
{
    // Units are converted on a copy, so the tool's own shape keeps its units.
    const auto converted = tool.shape->Copy();
    converted->SetUnits(tool.place->GetUnits());
    const auto box = converted->GetBoundingBox(cadcam::ToolParts::All);
    using Point = cadcam::vxTPoint3d<float>;
    return box.IsInitialized() ? WayToOperation::Box{Point(box.min), Point(box.max)} : WayToOperation::Box();
}

/// Whether a plane along a side of either box lies between them.
/// @param frame of the first, as the second one sees it
bool AreApart(const WayToOperation::Box& first, const vxRigidFrame& frame, const WayToOperation::Box& second)
{
    const mkdKinematicObject::Matrix place = GetMatrix(frame);
    WayToOperation::Box placedFirst = first;
    placedFirst.Transform(place);
    WayToOperation::Box placedSecond = second;
    placedSecond.Transform(place.GetInverse());
    // One separating test is enough. Boxes that are apart only along a slanting plane can still
    // fail both, which errs towards not being clear.
    return !placedFirst.Intersects(second) || !placedSecond.Intersects(first);
}

} // namespace

WayToOperation::Findings WayToOperation::Find(const Place& last, const Step& step, const mkdStockGeometry& stock,
                                              const Box& uncut, StockTools tools)
{
    std::vector<std::uint32_t> straight; // the tools whose way is known
    bool isFree = true;
    // The tools were passed by value, so the starts set here don't reach the caller.
    for (StockTool& tool : tools.GetAll())
    {
        if (!tool.index || !tool.now)
            continue;
        std::optional<vxRigidFrame> start;
        if (tool.isChanged)
        {
            start = FindStartOfChanged(last, stock, uncut, tool);
            // This has to be settled before IsFree, which tests the way from there to the present
            // place.
            tool.before = start.value_or(*tool.now);
        }
        if (IsFree(tool))
            continue;
        // Asked only for a tool that touches something. Without room the start is dropped, and
        // since GoesStraight refuses changed tools, only the place where the operation begins
        // counts.
        if (start && !HasRoomAfter(m_simulation, *tool.place, last))
            start.reset();
        if (start || GoesStraight(last, stock, tool))
            straight.push_back(*tool.index);
        else
            tool.before = *tool.now;
        isFree = false;
    }
    if (isFree)
        return {};
    const bool isRapid = step.move.IsRapid();
    return {Try([&] { m_cutter.CutStraight(step, isRapid, tools); }),
            !isRapid && !straight.empty() && LacksCut(step, straight, tools)};
}

/// What the next move cuts from where the operation begins isn't missing: a plunge leaves nothing.
bool WayToOperation::LacksCut(const Step& step, const std::vector<std::uint32_t>& straight, const StockTools& tools)
{
    // Here the tools stand still at the beginning of the operation. They cut there at feed first,
    // so that material is already gone when the same trial runs the way at rapid.
    StockTools atEnd = tools;
    for (StockTool& tool : atEnd.GetAll())
        tool.before = tool.now.value_or(tool.before);
    const std::vector<CutRecord> contacts = Try(
        [&]
        {
            m_cutter.CutStraight(step, false, atEnd);
            m_cutter.CutStraight(step, true, tools);
        });
    return std::ranges::any_of(contacts,
                               [&](const CutRecord& record)
                               {
                                   return (record.contacts & CutRecord::Edge) != 0 &&
                                          std::ranges::find(straight, record.tool) != straight.end();
                               });
}

/// As it is nearly always.
bool WayToOperation::IsFree(const StockTool& tool) const
{
    // Needs a tool with index and present frame. The verifier keeps this tool and the rapid mode
    // afterwards.
    m_verifier.SetCurrentTool(*tool.index);
    m_verifier.SetRapidMode(true);
    return m_verifier.IsFree(tool.before, *tool.now);
}

bool WayToOperation::GoesStraight(const Place& last, const mkdStockGeometry& stock, const StockTool& tool) const
{
    if (tool.isChanged || IsTurned(tool.before, *tool.now) ||
        last.operation->mountings != m_simulation.GetPosition().operation->mountings)
        return false;
    // The remembered frame counts only if it is where the last operation really left this place.
    const std::optional<vxRigidFrame> start = FindPlaceAfter(m_simulation, *tool.place, stock, last);
    return start && AreFramesEqual(*start, tool.before);
}

/// Boxes do: a tool that stands in a pocket, or where there was a part of the stock, hasn't been brought there.
std::optional<vxRigidFrame> WayToOperation::FindStartOfChanged(const Place& last, const mkdStockGeometry& stock,
                                                               const Box& uncut, const StockTool& tool) const
{
    const std::optional<vxRigidFrame> start = FindPlaceAfter(m_simulation, *tool.place, stock, last);
    if (!start || IsTurned(*start, *tool.now))
        return {};
    const Box room = GetRoom(tool);
    const bool isClear = AreApart(room, *start, uncut) && AreApart(room, *start, m_verifier.GetBoundingBox());
    return isClear ? start : std::nullopt;
}

/// Takes back what is cut.
template <class Function>
std::vector<CutRecord> WayToOperation::Try(const Function& cut)
{
    m_verifier.BeginPieces();
    cut();
    // The records have to be fetched before the pieces end, as that drops the cuts. Records
    // without contact go too, so an empty result means that nothing was touched.
    std::vector<CutRecord> records = m_verifier.ExecuteCuts();
    m_verifier.EndPieces(false);
    std::erase_if(records, [](const CutRecord& record) { return record.contacts == 0; });
    return records;
}

} // namespace rovan
