/*
 * Lets tools cut a stock by way of a verifier that is made at the first cut. Cut only queues a
 * movement; Execute has the verifier work off the queue, and runs when the tools change, when too
 * many cuts wait, or when TakeContacts or GetMesh want a result. Work that may raise goes through
 * OrGiveUp, which drops all results and blocks further cuts until Reset. The order of m_tools is
 * shared with the verifier, which names tools by their position there.
 */
#include <engines/simulation/CutStock.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <algorithm>
#include <utility>

namespace demsa
{
namespace
{

/// A wire is stretched anew at each step, and cuts the same with any length that reaches through.
bool IsSame(const vxSimulationTool& known, const vxSimulationTool& tool)
{
    // With any two wires taken for the same, the new length of a wire doesn't cost a new list of
    // tools at each step.
    return known == tool ||
           (cadcam::vxToolTypes::IsWireTool(*known.tool) && cadcam::vxToolTypes::IsWireTool(*tool.tool));
}

/// Of wires, which are thin, usual cells would miss a part of the cut.
/// @returns 0 for what the verifier takes by itself
float GetCellSize(const cadcam::vxTMesh<float>& stock, const cadcam::vxTool& tool)
{
    constexpr float UsualCellsAlongStock = 1000;
    constexpr float CellsAcrossWire = 1.6F;
    if (!cadcam::vxToolTypes::IsWireTool(tool))
        return 0;
    // Sizes compare only in the same units, and the copy keeps the caller's tool in its own.
    const auto wire = tool.Copy();
    wire->SetUnits(stock.GetUnits());
    // For a stock 200 long and a wire 0.25 thick, 200 / 1000 = 0.2 and 0.25 / 1.6 = 0.156, so the
    // wire decides. For a stock 100 long it is 0.1, and the stock decides.
    const auto& box = stock.GetBoundingBox();
    return std::min(std::max({box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()}) / UsualCellsAlongStock,
                    static_cast<float>(wire->GetBoundingBox(cadcam::ToolParts::CuttingPart).GetSizeX()) /
                        CellsAcrossWire);
}

} // namespace

template <class Work>
void CutStock::OrGiveUp(const Work& work)
{
    try
    {
        work();
    }
    catch (...)
    {
        // Reset clears the flag of failure, so the flag must be set after it. From then on Cut
        // returns at once and GetMesh gives the uncut stock, so the exception isn't raised again
        // and again.
        Reset();
        m_hasFailed = true;
        throw;
    }
}

void CutStock::Cut(std::int32_t toolNode, const vxSimulationTool& tool, const vxRigidFrame& from,
                   const vxRigidFrame& to, const Spindle* spindle)
{
    constexpr std::size_t MostWaiting = 5000;
    if (m_hasFailed || !m_uncut || m_uncut->GetNumberOfTriangles() == 0)
        return;
    OrGiveUp(
        [&]
        {
            if (m_verifier == nullptr)
            {
                // The tool of the first cut settles the size of the cells; it stays until a Reset.
                std::unique_ptr<vxRovanVerifier> verifier(CreateVerifier());
                verifier->SetPrecision(GetCellSize(*m_uncut, *tool.tool));
                verifier->SetStockModel(m_uncut, 0);
                m_verifier = std::move(verifier);
            }
            // Comes before the new cut is queued, as it may first have to execute those of the
            // former tools.
            SetCurrentTool(toolNode, tool);
            m_verifier->SetTurningSpindleMode(spindle != nullptr ? 1 : 0);
            if (spindle != nullptr)
            {
                m_verifier->SetTurningRotaryAxis(spindle->axis);
                m_verifier->SetTurningCentre(spindle->centre);
            }
            m_verifier->Cut(from, to);
            // The mesh from before this cut no longer holds; GetMesh asks for a new one.
            m_mesh = nullptr;
            // Keeps the queue from growing without limit when nobody asks for results.
            if (++m_waitingCount == MostWaiting)
                Execute();
        });
}

/// Each new list costs the verifier the bodies of all its tools.
void CutStock::SetCurrentTool(std::int32_t node, const vxSimulationTool& tool)
{
    auto known = std::ranges::find(m_tools, node, &KnownTool::node);
    if (known == m_tools.end() || !IsSame(known->tool, tool))
    {
        Execute(); // the old tools made these cuts
        // The iterator comes from insert, since growing may move the list. A known tool is
        // replaced where it stands, so the positions of the others stay the same.
        if (known == m_tools.end())
            known = m_tools.insert(known, {node, tool});
        known->tool = tool;
        std::vector<VerifierTool> tools;
        for (const KnownTool& each : m_tools)
            tools.push_back({each.tool.tool, static_cast<std::uint32_t>(each.tool.number)});
        m_verifier->SetTools(tools);
    }
    m_verifier->SetCurrentTool(static_cast<std::uint64_t>(known - m_tools.begin()));
}

void CutStock::Execute()
{
    // The count is above 0 only after a cut, so the verifier exists below this line.
    if (std::exchange(m_waitingCount, 0) == 0)
        return;
    // Contacts of parts outside the mask are dropped, and the set keeps repeated ones once. The
    // index leads to the right node only as long as m_tools is the list with which the cuts were
    // made.
    for (const CutRecord& record : m_verifier->ExecuteCuts())
        if (const std::uint32_t parts = record.contacts & cadcam::ToolParts::All; parts != 0)
            m_contacts.emplace(m_tools[record.tool].node, parts);
}

CutStock::Contacts CutStock::TakeContacts()
{
    // If this raises, the contacts gathered earlier are gone as well.
    OrGiveUp([this] { Execute(); });
    return std::exchange(m_contacts, {});
}

const CutStock::Mesh& CutStock::GetMesh()
{
    if (m_verifier == nullptr)
        return m_uncut;
    // Without a cut in between, callers get the same mesh again, by which PairCheck sees that
    // nothing has changed.
    if (!m_mesh)
        OrGiveUp(
            [this]
            {
                Execute();
                m_mesh = m_verifier->GetStockMesh();
            });
    return m_mesh;
}

void CutStock::Reset()
{
    // The uncut stock stays, and the next cut makes a new verifier from it.
    m_verifier.reset();
    m_tools.clear();
    m_waitingCount = 0;
    m_contacts.clear();
    m_mesh = nullptr;
    m_hasFailed = false;
}

} // namespace demsa
