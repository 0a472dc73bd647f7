/*
 * Keeps the state that new cuts are stored with, replays the waiting cuts before the verifier
 * executes, and drops them when cutting is stopped or the stock is replaced. Settings made while
 * cuts wait may not have reached the verifier yet, so the getters ask the state first.
 */
#include <rovan/verification/stack/vxRovanVerificationBuffering.h>

void vxRovanVerificationBuffering::SetCurrentTool(std::uint64_t index)
{
    // Passed on even while cuts wait: the replay starts with no known tool and sets the one of its
    // first cut itself.
    vxKervaDecorator::SetCurrentTool(index);
    m_state.tool = index;
}

void vxRovanVerificationBuffering::SetCutTag(double tag)
{
    if (m_queue.IsEmpty())
        vxKervaDecorator::SetCutTag(tag);
    m_state.tag = tag;
}

void vxRovanVerificationBuffering::SetOperation(std::uint32_t operation)
{
    vxKervaDecorator::SetOperation(operation);
    // Only noted, as the call above has already passed it on.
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

std::vector<CutRecord> vxRovanVerificationBuffering::ExecuteCuts()
{
    // Must come first, so that the waiting cuts are among those executed. If it throws, the queue
    // is empty all the same and the next line isn't reached.
    m_queue.Replay(GetVerifier());
    return GetVerifier().ExecuteCuts();
}

bool vxRovanVerificationBuffering::EndPieces(bool areKept)
{
    const bool areGone = vxKervaDecorator::EndPieces(areKept);
    // On false the waiting cuts stay.
    if (areGone)
        m_queue = {};
    return areGone;
}

void vxRovanVerificationBuffering::StopCutting()
{
    vxKervaDecorator::StopCutting();
    m_queue = {};
}

void vxRovanVerificationBuffering::ResetCutState(std::int32_t value)
{
    vxKervaDecorator::ResetCutState(value);
    m_queue = {};
    // The settings are kept and go along with the next cut.
    m_state.tool = 0;
    m_state.tag = 0;
}

void vxRovanVerificationBuffering::SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum,
                                                 const Point& maximum)
{
    vxKervaDecorator::SetStockModel(mesh, tolerance, minimum, maximum);
    m_queue = {};
}

void vxRovanVerificationBuffering::LoadWorkpieceFile(const misc::vxstring& path)
{
    vxKervaDecorator::LoadWorkpieceFile(path);
    m_queue = {};
}
