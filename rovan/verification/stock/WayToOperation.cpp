#include <rovan/verification/stock/WayToOperation.h>

#include <algorithm>

namespace rovan
{
namespace
{

vxRigidFrame Shift(vxRigidFrame frame, const cadcam::vxTPoint3d<float>& shift)
{
    const auto way = RotateByQuaternion({frame.qw, frame.qx, frame.qy, frame.qz}, shift);
    frame.x += way.x;
    frame.y += way.y;
    frame.z += way.z;
    return frame;
}

bool Touches(const std::vector<CutRecord>& records, std::uint32_t tool, std::uint32_t parts)
{
    return std::ranges::any_of(
        records, [&](const CutRecord& record) { return record.tool == tool && (record.contacts & parts) != 0; });
}

} // namespace

void WayToOperation::Begin(const StockTools& tools)
{
    m_before.clear();
    for (const StockTool& tool : tools.GetAll())
        m_before.emplace(tool.place, Before{tool.shape, tool.now, tool.place->GetTransform().GetTranslation()});
}

void WayToOperation::FindStart(const Step& step, const StockTools& tools)
{
    constexpr std::uint32_t AllParts = CutRecord::Edge | CutRecord::Shaft | CutRecord::Arbor | CutRecord::Holder;
    m_starts.assign(tools.GetAll().size(), {});
    StockTools others = tools; // those that have stayed where they were aren't among them
    for (std::size_t i = 0; StockTool & tool : others.GetAll())
    {
        Start& start = m_starts[i++];
        const auto found = m_before.find(tool.place);
        if (!tool.index || !tool.now || found == m_before.end())
            continue;
        const auto& [shape, frame, tip] = found->second;
        const StockTools::Matrix& place = tool.place->GetTransform();
        start.shift = tip - place.GetTranslation();
        start.shift.Transform(place.GetRotation().GetInverse());
        if (shape && frame && *shape == *tool.shape && AreFramesEqual(*frame, *tool.now))
            tool.index.reset();
        tool.now = Shift(*tool.now, start.shift);
        tool.before = *tool.now;
        tool.between.clear();
    }
    if (std::ranges::none_of(others.GetAll(), [](const StockTool& tool) { return tool.index.has_value(); }))
        return;
    const std::vector<CutRecord> contacts = Try(step, true, others);
    for (std::size_t i = 0; const StockTool& tool : others.GetAll())
        m_starts[i++].isPossible = !tool.index || !Touches(contacts, *tool.index, AllParts);
}

WayToOperation::Findings WayToOperation::Find(const Step& step, const StockTools& tools)
{
    StockTools shifted = tools;
    ShiftWays(shifted);
    Findings findings = {Try(step, step.move.IsRapid(), shifted)};
    if (step.move.IsRapid())
        return findings;
    const std::vector<CutRecord> atRapid = Try(step, true, shifted);
    findings.lacksCut = std::ranges::any_of(tools.GetAll(),
                                            [&](const StockTool& tool)
                                            {
                                                return tool.index && Touches(atRapid, *tool.index, CutRecord::Edge) &&
                                                       !Touches(findings.contacts, *tool.index, CutRecord::Edge);
                                            });
    return findings;
}

/// The less, the nearer they come to the end.
void WayToOperation::ShiftWays(StockTools& tools) const
{
    for (std::size_t i = 0; StockTool & tool : tools.GetAll())
    {
        const auto& [shift, isPossible] = m_starts.at(i++);
        if (!isPossible)
        {
            tool.before = *tool.now;
            tool.between.clear();
            continue;
        }
        tool.before = Shift(tool.before, shift);
        const auto count = static_cast<float>(tool.between.size() + 1);
        for (float left = count - 1; vxRigidFrame & frame : tool.between)
            frame = Shift(frame, left-- / count * shift);
    }
}

std::vector<CutRecord> WayToOperation::Try(const Step& step, bool isRapid, const StockTools& tools)
{
    m_verifier.BeginPieces();
    m_cutter.CutStraight(step, isRapid, tools);
    std::vector<CutRecord> records = m_verifier.ExecuteCuts();
    m_verifier.EndPieces(false);
    std::erase_if(records, [](const CutRecord& record) { return record.contacts == 0; });
    return records;
}

} // namespace rovan
