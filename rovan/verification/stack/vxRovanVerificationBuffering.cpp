#include <rovan/verification/stack/vxRovanVerificationBuffering.h>

#include <algorithm>
#include <iterator>
#include <utility>

void vxRovanVerificationBuffering::SetCurrentTool(std::uint64_t index)
{
    if (!m_aside.IsUnderWay())
        GetVerifier().SetCurrentTool(index);
    m_state.tool = index;
}

void vxRovanVerificationBuffering::SetCutTag(double tag)
{
    if (m_queue.IsEmpty() && !m_aside.IsUnderWay())
        GetVerifier().SetCutTag(tag);
    m_state.tag = tag;
}

void vxRovanVerificationBuffering::SetOperation(std::uint32_t operation)
{
    vxKervaDecorator::SetOperation(operation);
    std::get<std::optional<vxSetOperationCmd>>(m_state.settings) = {operation};
}

std::uint32_t vxRovanVerificationBuffering::GetTurningSpindleMode() const
{
    const auto& own = std::get<std::optional<vxSetTurningSpindleModeCmd>>(m_state.settings);
    return own ? std::get<0>(own->arguments) : vxKervaDecorator::GetTurningSpindleMode();
}

vxRovanVerifier::Parts vxRovanVerificationBuffering::GetToolPartFlagsA() const
{
    const auto& own = std::get<std::optional<vxSetCutPartsCmd>>(m_state.settings);
    return own ? std::get<0>(own->arguments) : vxKervaDecorator::GetToolPartFlagsA();
}

void vxRovanVerificationBuffering::Execute(vxBufferedCmdQueue& queue)
{
    queue.Replay(GetVerifier());
    std::ranges::move(GetVerifier().ExecuteCuts(), std::back_inserter(m_records));
}

/// What is made on the side.
void vxRovanVerificationBuffering::Finish()
{
    m_aside.Wait();
    std::exchange(m_attempts, {}).Finish();
}

std::vector<CutRecord> vxRovanVerificationBuffering::ExecuteCuts()
{
    Finish();
    Execute(m_queue);
    return std::exchange(m_records, {});
}

std::vector<CutRecord> vxRovanVerificationBuffering::ExecuteCutsAside()
{
    constexpr std::size_t Fewest = 100; // fewer take less time than calling another thread for them
    Finish();
    if (m_queue.GetSize() < Fewest || !GetVerifier().CanExecuteAside())
        return ExecuteCuts();
    std::vector<CutRecord> records = std::exchange(m_records, {});
    m_tolerance = GetVerifier().GetTolerance();
    std::swap(m_queue, m_batch);
    const auto execute = [this]
    {
        while (!m_batch.IsEmpty()) // also what comes after a cut that is refused
            m_attempts.Try([this] { Execute(m_batch); });
    };
    m_aside.Start(execute);
    return records;
}

float vxRovanVerificationBuffering::GetTolerance() const
{
    return m_aside.IsUnderWay() ? m_tolerance : GetVerifier().GetTolerance();
}

void vxRovanVerificationBuffering::BeginPieces()
{
    Finish();
    Execute(m_queue); // which can't be taken back with them
    GetVerifier().BeginPieces();
}

bool vxRovanVerificationBuffering::EndPieces(bool areKept)
{
    const bool areGone = vxKervaDecorator::EndPieces(areKept);
    if (areGone)
        m_queue = {};
    return areGone;
}

void vxRovanVerificationBuffering::Drop()
{
    m_queue = {};
    m_batch = {};
    m_records.clear();
    m_attempts = {};
}

void vxRovanVerificationBuffering::StopCutting()
{
    vxKervaDecorator::StopCutting();
    Drop();
}

void vxRovanVerificationBuffering::ResetCutState(std::int32_t value)
{
    vxKervaDecorator::ResetCutState(value);
    Drop();
    m_state.tool = 0;
    m_state.tag = 0;
}

void vxRovanVerificationBuffering::SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum,
                                                 const Point& maximum)
{
    vxKervaDecorator::SetStockModel(mesh, tolerance, minimum, maximum);
    Drop();
}

void vxRovanVerificationBuffering::LoadWorkpieceFile(const misc::vxstring& path)
{
    vxKervaDecorator::LoadWorkpieceFile(path);
    Drop();
}
