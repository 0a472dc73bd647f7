/*
 * Turns timer messages into ticks of the simulation and passes questions and orders about the tool
 * on to it. The hidden window hands each tick message to OnSimulationTick, which gives way to
 * waiting input and otherwise calls Step. Without a simulation a tick does nothing, whereas the
 * tool methods throw.
 */
#include <rovan/control/vxRovanMachDefGUIController.h>

#include <rovan/control/DrivenSimulation.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/threads/vxEnhancedWinTimer.h>

#include <platform/InputSource.h>

namespace rovanGuiController
{

void vxRovanMachDefGUIController::CreateControlView()
{
    // The handler keeps a pointer to this controller, which must therefore stay where it is while
    // the window lives. Messages other than ticks are answered with 0.
    m_controlView.emplace([this](const platform::Message& message)
                          { return message.number == misc::vxEnhancedWinTimer::TickMessage ? OnSimulationTick() : 0; });
}

void vxRovanMachDefGUIController::DestroyControlView()
{
    m_controlView.reset();
}

platform::WindowHandle vxRovanMachDefGUIController::GetControlWindowHandle() const
{
    return m_controlView ? m_controlView->GetHandle() : platform::WindowHandle();
}

/// The user comes first: a tick that finds him waiting is left out. With a window, looking for him takes longer than
/// most ticks.
std::int64_t vxRovanMachDefGUIController::OnSimulationTick()
{
    if (platform::MayInputCome())
    {
        constexpr std::chrono::milliseconds interval(1);
        const auto now = std::chrono::steady_clock::now();
        // Input is looked for at most once in a millisecond as long as none is found; ticks in
        // between go straight to the step.
        if (now - m_lastWithoutInput >= interval)
        {
            // The time isn't noted here, so the very next tick looks again.
            if (platform::IsInputWaiting())
                return 1;
            m_lastWithoutInput = now;
        }
    }
    Step();
    return 1;
}

void vxRovanMachDefGUIController::Step()
{
    if (m_simulation != nullptr)
        m_simulation->Tick();
}

DrivenSimulation& vxRovanMachDefGUIController::GetSimulation() const
{
    if (m_simulation == nullptr)
        misc::ThrowNullAccess();
    return *m_simulation;
}

cadcam::vxTPoint3d<float> vxRovanMachDefGUIController::GetToolPosition() const
{
    return GetSimulation().GetToolPosition();
}

cadcam::vxTPoint3d<float> vxRovanMachDefGUIController::GetToolDirection() const
{
    return GetSimulation().GetToolAxisDirection();
}

void vxRovanMachDefGUIController::RepositionTool(const cadcam::vxTPoint3d<float>& tip,
                                                 const cadcam::vxTPoint3d<float>& direction)
{
    GetSimulation().MoveToolTo(tip, direction);
}

} // namespace rovanGuiController
